#include "screens/hud/panels/AreaBoostPanel.h"

#include "cafe/areas/CafeAreaBase.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "screens/hud/panels/AreaPanelBase.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "ui/widgets/AdButton.h"

REGISTER(AreaBoostPanel)

void AreaBoostPanel::OnCreate() {
    Component::OnCreate();
    if (_adButton) _adButton->_OnPressed.Add<&AreaBoostPanel::OnWatchAd>(*this);
}

void AreaBoostPanel::OnDestroy() {
    if (_adButton) _adButton->_OnPressed.RemoveAll(*this);
    Component::OnDestroy();
}

void AreaBoostPanel::Refresh() {
    const Ref<CafeAreaBase> area = Panels::CurrentArea();
    if (!area) return;
    _isWatchingAd = false;
    _area = area;
}

void AreaBoostPanel::BtnOnClose() { Object().SetActive(false); }

void AreaBoostPanel::OnWatchAd() {
    if (_isWatchingAd) return;
    _isWatchingAd = true;
    if (ProjectAdFacade::ShowRewardVideo("TableUpgradeBoost", Callback<bool>::To<&AreaBoostPanel::OnAdFinished>(*this)))
        return;
    Log::Error("[AreaBoostPanel] BtnOnWatchAd: Failed to show ad");
    _isWatchingAd = false;
}

void AreaBoostPanel::OnAdFinished(bool giveReward) {
    _isWatchingAd = false;
    if (!giveReward) return;
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::TABLE_UPGRADE_BOOST,
                                               ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
    _area->BoostToNextMegaUpgrade();
    // A late reward can find the overlay closed.
    const Ref<AreaPanelBase> panel = ScreenOverlayAreas::_pInstance()->_pCurrentAreaContent();
    if (panel && Panels::CurrentArea()) panel->Refresh();
    BtnOnClose();
}
