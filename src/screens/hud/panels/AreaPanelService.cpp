/*
 * Carries what the service pages share: Setup takes the level cap and draws the figures, DoUpgrade
 * charges before the base class upgrades, and GoTo switches the current area before the overlay
 * redraws.
 */
#include "screens/hud/panels/AreaPanelService.h"

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaBase.h"
#include "flow/camera/CameraController.h"
#include "platform/object/Registration.h"
#include "screens/hud/panels/PanelPayments.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"

REGISTER(AreaPanelService)

void AreaPanelService::Setup() {
    _maxLevel = _page.maxLevel;
    ShowFigures();
    ScreenOverlayAreas::_pInstance()->ToggleNavButtons(true);
}

void AreaPanelService::DoUpgrade() {
    // A refused payment ends here, before the shake and the upgrade.
    if (!PanelPayments::TryPayMoneyUnlessFree(_isFree, _upgradeCost, _page.reason)) return;
    if (const Ref<CameraController> camera = CameraController::_pInstance()) camera->DoCameraShake();
    AreaPanelBase::DoUpgrade();
    PanelPayments::SendSpendEvent();
}

void AreaPanelService::GoTo(GameDefines::EAreaType areaType) {
    CafeController::_pInstance()->SetCurrentAreaByType(areaType);
    ScreenOverlayAreas::_pInstance()->RefreshPageContent();
}

std::string AreaPanelService::StaffText() const {
    int level = 0, maxLevel = 0;
    _area->GetAreaUpgradeLevels(EAreaUpgradeType::EXTRA_STAFF, level, maxLevel);
    // The level counts from 0, so level 2 reads as "3".
    return std::to_string(level + 1);
}
