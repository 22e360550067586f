/*
 * Fades the pointing hand in and out and places it on the canvas. The Show methods position the
 * hand and set _isFadeIn; OnUpdate then moves the alpha towards that goal, and ends the screen
 * once a fade-out is nearly done. A Show call during a fade-out turns it back.
 */
#include "tutorial/ScreenOverlayFtue.h"

#include <algorithm>
#include <cmath>

#include "cafe/CafeController.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/UiRect.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(ScreenOverlayFtue)

namespace {
constexpr float HAND_GONE_ALPHA = 0.1f;
/// How far the hand reaches to the right of its fingertip, and below it, in canvas units.
constexpr Vec2 HAND_REACH{200, 200};
}  // namespace

void ScreenOverlayFtue::OnCreate() {
    WithInstance::OnCreate();
    if (_canvasGroup) _canvasGroup->SetAlpha(0);
}

void ScreenOverlayFtue::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    if (!_canvasGroup) return;
    // A share of the remaining distance, not a fixed amount: a 0.02 s frame covers a tenth. The
    // cap stops a long frame from overshooting.
    const float step = std::min(Clock::Delta() * FADE_SPEED, 1.0f);
    _canvasGroup->SetAlpha(std::lerp(_canvasGroup->Alpha(), _isFadeIn ? 1.0f : 0.0f, step));
    // The alpha only creeps towards 0, so a threshold decides when the hand is gone.
    if (!_isFadeIn && _canvasGroup->Alpha() < HAND_GONE_ALPHA) EndFlow();
}

void ScreenOverlayFtue::ShowFtueHandAtWorldPosition(Vec3 position, bool showHighlighter) {
    ShowHand();
    const Ref<CafeController> cafe = CafeController::_pInstance();
    if (Vec3 place; cafe && cafe->TryGetCanvasPoint(position, place)) ShowFtueHandAtUiPosition(place, showHighlighter);
}

void ScreenOverlayFtue::ShowFtueHandAtUiPosition(Vec3 position, bool /*showHighlighter*/) {
    ShowHand();
    if (!_ftueHandRect) return;
    _ftueHandRect->SetPosition(position);
    TurnHandIntoView();
}

void ScreenOverlayFtue::ShowHand() {
    _isFadeIn = true;
    if (_ftueHandRect) _ftueHandRect->Object().SetActive(true);
}

/// At the right or the lower edge it comes from the other side.
void ScreenOverlayFtue::TurnHandIntoView() {
    SceneObject& hand = _ftueHandRect->Object();
    // The distances to the right and lower edges, as y points up. On a canvas 1000 wide, a hand at
    // x 350 has 150 left, less than its reach, and is mirrored.
    const Vec2 room = UiRect::Of(Object()).Size() / 2.0f - Vec2(hand.LocalPosition()) * Vec2(1, -1);
    hand.SetLocalScale({room.x < HAND_REACH.x ? -1 : 1, room.y < HAND_REACH.y ? -1 : 1, 1});
}

Vec2 ScreenOverlayFtue::Fingertip() const {
    return _screenFacade()->_pUIMainCanvas()->ToPixels(_ftueHandRect->Position());
}
