/*
 * Counts the time since the screen was shown and asks once for the game scene to be loaded.
 */
#include "debug/screens/ScreenPrototype.h"

#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/object/Registration.h"
#include "ui/screens/ScreenHelper.h"

REGISTER(ScreenPrototype)

void ScreenPrototype::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    _showTimer = 0;
    _isWaiting = true;
}

void ScreenPrototype::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    if (!_isWaiting) return;
    _showTimer += Clock::Delta();
    const bool isImpatient = !Input::Touches().empty() || Input::IsAnyKeyHeld();
    // Only a touch or key of this very frame counts: one at 0.3 seconds is forgotten, one at 2
    // seconds loads at once.
    if (_showTimer <= (isImpatient ? TIME_TO_SHOW_MIN : TIME_TO_SHOW_MAX)) return;
    _isWaiting = false;
    ScreenHelper::ShowLoadingScreenLoadSceneAndShowScreen("Game", "ScreenInLevel", {});
}
