/*
 * Shows the café's speed as a dial. Each update turns the needle to the controller's normalised
 * time, while the text, the centre picture and the segments are touched only when the level
 * changes. Taps arrive from the camera controller, and here they do no more than play the
 * animation.
 */
#include "screens/hud/speed/CafeSpeedMeter.h"

#include "economy/buffs/CafeSpeedController.h"
#include "flow/camera/CameraController.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"

REGISTER(CafeSpeedMeter)

void CafeSpeedMeter::OnCreate() {
    SpeedGaugeWidget::OnCreate();
    CameraController::_OnTapAnywhere->Add<&CafeSpeedMeter::OnTapAnywhere>(*this);
}

void CafeSpeedMeter::OnEnable() {
    SpeedGaugeWidget::OnEnable();
    // Keeps the needle from showing its old angle until the first update.
    TurnNeedle(0);
    Refresh();
}

void CafeSpeedMeter::OnUpdate() {
    SpeedGaugeWidget::OnUpdate();
    const Ref<CafeSpeedController> gauge = CafeSpeedController::_pInstance();
    if (!gauge) return;
    TurnNeedle(gauge->_pEventTimeNormalised());
    Refresh();
}

/// The pivot lies on its back, so that a growing angle goes clockwise.
void CafeSpeedMeter::TurnNeedle(float share) {
    // A share of 0.5 gives 0.5 * 240 = 120 degrees.
    if (_gaugePivot) _gaugePivot->SetLocalEuler({180, 0, share * MAX_GAUGE_ANGLE});
}

void CafeSpeedMeter::Refresh() {
    const std::optional<std::size_t> level = ShowableLevel(_currentSpeedText);
    // The text can be dereferenced, since ShowableLevel() gives no level without it.
    if (!level || !ChangeLevel(*level, *_currentSpeedText)) return;
    if (_centerBg && *level < _centerSprites.size()) _centerBg->SetSprite(_centerSprites[*level]);
    for (std::size_t i = 0; i < _segmentCanvas.size(); ++i) {
        // Level 2 belongs to index 1: that segment grows and is drawn above its neighbours. At
        // level 0 none is in focus.
        const bool isFocused = *level == i + 1;
        _segmentCanvas[i]->SetSortingOrder(isFocused ? FOCUSED_SEGMENT_ORDER : SEGMENT_ORDER);
        _segmentCanvas[i]->Object().SetLocalScale(Vec3(isFocused ? SEGMENT_FOCUSED_SCALE_MULITPLIER : 1));
    }
}

void CafeSpeedMeter::OnTapAnywhere() {
    if (CanBeCharged()) AnimateTap();
}
