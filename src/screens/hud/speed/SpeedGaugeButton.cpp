/*
 * Shows the café's speed on a button with a bar, a marker and the time left, and hands a press to
 * the speed controller as a boost. The bar and the time follow every update, the marker and the
 * backgrounds only a change of level.
 */
#include "screens/hud/speed/SpeedGaugeButton.h"

#include <string>

#include "economy/buffs/CafeSpeedController.h"
#include "flow/camera/CameraController.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"

REGISTER(SpeedGaugeButton)

void SpeedGaugeButton::OnEnable() {
    SpeedGaugeWidget::OnEnable();
    Refresh();
}

void SpeedGaugeButton::OnUpdate() {
    SpeedGaugeWidget::OnUpdate();
    const Ref<CafeSpeedController> gauge = CafeSpeedController::_pInstance();
    if (gauge && _progressSlider) _progressSlider->SetValue(gauge->_pEventTimeNormalised());
    Refresh();
}

void SpeedGaugeButton::Refresh() {
    const std::optional<std::size_t> level = ShowableLevel(_makerText);
    if (!level) return;
    std::string timeLeft;
    // The controller exists, or there would have been no level. If it writes nothing, the label is
    // emptied.
    CafeSpeedController::_pInstance()->TryGetTimeRemainingFormatted(timeLeft);
    if (_timeRemainingText) _timeRemainingText->SetText(timeLeft);

    // The time left changes while the level stays the same, so it has to be set before this exit.
    if (!ChangeLevel(*level, *_makerText)) return;
    if (_markerImage && *level < _markerSprites.size()) _markerImage->SetSprite(_markerSprites[*level]);
    for (std::size_t i = 0; i < _gaugeBgs.size(); ++i) _gaugeBgs[i]->SetActive(i == *level);
}

void SpeedGaugeButton::BtnOnPress() {
    if (!CanBeCharged()) return;
    CameraController::OnUIButtonPressed();
    AnimateTap();
    CafeSpeedController::_pInstance()->OnBoostCafeSpeed(SECONDS_PER_PRESS);
}
