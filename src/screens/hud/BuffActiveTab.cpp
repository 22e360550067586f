/*
 * A press flips a flag and loads a countdown. Each frame runs the countdown, picks the target from
 * the flag and moves the panel one spring step towards it. Position and velocity carry over
 * between frames, so a press in mid-slide turns the panel round without a jump.
 */
#include "screens/hud/BuffActiveTab.h"

#include <cmath>

#include "flow/camera/CameraController.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"

REGISTER(BuffActiveTab)

void BuffActiveTab::SetDescText(const std::string& text) {
    if (_descText) _descText->SetText(text);
}

void BuffActiveTab::SetIconText(const std::string& text) {
    if (_iconText) _iconText->SetText(text);
}

void BuffActiveTab::BtnOnClick() {
    _showDescription = !_showDescription;
    _showDescriptionTimer = _showDescription ? DESCRIPTION_SECONDS : 0;
    CameraController::OnUIButtonPressed();
}

void BuffActiveTab::OnUpdate() {
    Component::OnUpdate();
    if (_showDescription) {
        _showDescriptionTimer -= Clock::Delta();
        _showDescription = _showDescriptionTimer > 0;
    }
    _destPos = _showDescription ? SHOWN_POSITION : HIDDEN_POSITION;
    MoveTowardsDestination(Clock::Delta());
    if (_rectTransInfoBg) _rectTransInfoBg->Object().SetLocalPosition({_currPos, 0, 0});
}

/// One step of a critically damped spring.
void BuffActiveTab::MoveTowardsDestination(float seconds) {
    constexpr float STIFFNESS = 2 / SMOOTH_TIME;
    const float offset = _currPos - _destPos;
    // This solves the spring exactly, so a long frame cannot make it swing out. At rest 250 short
    // of the target, a step of 0.1 s has a push of -250 and a decay of 0.37, which leaves about
    // 184 to go.
    const float push = (_vel + STIFFNESS * offset) * seconds;
    const float decay = std::exp(-STIFFNESS * seconds);
    _vel = (_vel - STIFFNESS * push) * decay;
    _currPos = _destPos + (offset + push) * decay;
}
