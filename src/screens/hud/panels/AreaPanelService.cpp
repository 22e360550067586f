#include "screens/hud/panels/AreaPanelService.h"

#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaBase.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "screens/Elements.h"
#include "screens/hud/panels/PanelPayments.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "ui/UIData.h"

REGISTER(AreaPanelService)

void AreaPanelService::Setup() {
    _maxLevel = _page.maxLevel;
    ShowFigures();
    ScreenOverlayAreas::_pInstance()->ToggleNavButtons(true);
}

void AreaPanelService::DoUpgrade() {
    if (!PanelPayments::TryPayMoneyUnlessFree(_isFree, _upgradeCost, _page.reason)) return;
    if (const Ref<CameraController> camera = CameraController::_pInstance()) camera->DoCameraShake();
    AreaPanelBase::DoUpgrade();
    PanelPayments::SendSpendEvent();
}

void AreaPanelService::GoTo(GameDefines::EAreaType areaType) {
    CafeController::_pInstance()->SetCurrentAreaByType(areaType);
    ScreenOverlayAreas::_pInstance()->RefreshPageContent();
}

std::string AreaPanelService::SecondsText(double seconds) {
    constexpr std::string_view LOCALISED_NODE_SEC = "SHARED_SEC";
    return GlobalDefines::DoubleToFormattedString(seconds, UIData::_pMoneyPrefix(), false, true) +
           ColourFormatted(UIData::_pAreaSpeedPrefix()) + " " + Elements::Localised(LOCALISED_NODE_SEC);
}

std::string AreaPanelService::StaffText() const {
    int level = 0, maxLevel = 0;
    _area->GetAreaUpgradeLevels(EAreaUpgradeType::EXTRA_STAFF, level, maxLevel);
    return std::to_string(level + 1);
}
