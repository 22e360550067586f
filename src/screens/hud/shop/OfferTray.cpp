/*
 * Folds several lasting offers behind one HUD button. OnCreate gathers the offers once, OnPressed
 * folds or unfolds the tray, and OnUpdate checks whether the button is still needed and whether
 * the player has turned elsewhere. The tray starts folded whenever the component is enabled.
 */
#include "screens/hud/shop/OfferTray.h"

#include <algorithm>

#include "cafe/CafeSound.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Control.h"
#include "screens/ScreenBaseProject.h"
#include "screens/hud/panels/CafeUpgradePanel.h"
#include "screens/hud/shop/BundlePermanentHud.h"

REGISTER(OfferTray)

void OfferTray::OnCreate() {
    Component::OnCreate();
    _offers = _tray->GetAllBelow<BundlePermanentHud>(SceneObject::Which::ALL);
}

void OfferTray::OnEnable() {
    Component::OnEnable();
    _tray->SetActive(false);
}

void OfferTray::OnUpdate() {
    Component::OnUpdate();
    // Reads each offer's own switch, so the button can stay while the tray around the offers is
    // folded.
    _button->SetActive(
        std::ranges::any_of(_offers, [](const Ref<BundlePermanentHud>& offer) { return offer->Object().IsActive(); }));
    if (_tray->IsActive() && !IsInUse()) _tray->SetActive(false);
}

bool OfferTray::IsInUse() const {
    const Ref<Control> pressed = Control::Selected();
    // With nothing selected, or another screen on top, this is false and an open tray folds on the
    // next update.
    return pressed && pressed->Object().GetAbove<OfferTray>() && ScreenBaseProject::IsBaseScreenOnTop();
}

void OfferTray::OnPressed() {
    // A double tap would fold it again.
    if (Pointers::IsSecondTap()) return;
    _tray->SetActive(!_tray->IsActive());
    // The offer of a zone would lie over the tray, and does not mind presses on the HUD.
    if (const Ref<CafeUpgradePanel> zone = CafeUpgradePanel::_pInstance(); zone && zone->Object().IsActive())
        zone->ClosePanel();
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
    CameraController::OnUIButtonPressed();
}
