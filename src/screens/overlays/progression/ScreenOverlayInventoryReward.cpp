/*
 * Plays the clip and sound of a newly unlocked item, then tells the goals once when the player
 * collects it and ends the flow.
 */
#include "screens/overlays/progression/ScreenOverlayInventoryReward.h"

#include <utility>

#include "cafe/CafeSound.h"
#include "economy/goals/GoalsController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(ScreenOverlayInventoryReward)

namespace {
/// When the clip opens the present.
constexpr float PRESENT_OPENS_SECONDS = 1;
}  // namespace

void ScreenOverlayInventoryReward::Setup(Sprite icon, const std::string& name) {
    Elements::SetText(_txtName, name);
    Elements::SetSprite(_image, icon);
}

void ScreenOverlayInventoryReward::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    _isComplete = false;
    if (_animation) {
        _animation->Rewind();
        _animation->Play();
    }
    PlayCafeSound("REVEAL", PRESENT_OPENS_SECONDS);
}

void ScreenOverlayInventoryReward::BtnOnCollect() {
    // The first tap gets the old false and goes on. Further taps find true and return, so the goal
    // is not counted twice; OnShowScreen clears the flag.
    if (std::exchange(_isComplete, true)) return;
    GoalsController::InteriorDesignController_OnUnlockedItem();
    EndFlow();
}
