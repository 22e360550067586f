/*
 * Holds what the gauges share: whether they can be charged, which level to show, and the
 * animator's tap and pulse. A derived class asks ShowableLevel() first and passes the result to
 * ChangeLevel(). That one remembers the level, so the caller can skip the rest of its work while
 * nothing has changed.
 */
#include "screens/hud/speed/SpeedGaugeWidget.h"

#include "cafe/CafeController.h"
#include "economy/buffs/CafeSpeedController.h"
#include "platform/animation/Animator.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "tutorial/FtueController.h"

REGISTER(SpeedGaugeWidget)

const int SpeedGaugeWidget::ANIMATOR_ID_TAP_HASH = Animator::Id("TAP");
const int SpeedGaugeWidget::ANIMATOR_ID_TAP_PULSE = Animator::Id("IS_PULSE");

void SpeedGaugeWidget::OnCreate() {
    Component::OnCreate();
    CafeSpeedController::_OnRushHourModifier->Add<&SpeedGaugeWidget::OnRushHourModifier>(*this);
    // Leaving the café stops the pulse, even if the rush hour has not reported its end.
    CafeController::_OnExitCafe->Add<&SpeedGaugeWidget::OnExitCafe>(*this);
}

bool SpeedGaugeWidget::CanBeCharged() {
    const Ref<CafeSpeedController> gauge = CafeSpeedController::_pInstance();
    return gauge && !gauge->_pIsRushHourModifierActive() && !FtueController::IsSet(&FtueModuleBase::_pBlockSpeedMeter);
}

std::optional<std::size_t> SpeedGaugeWidget::ShowableLevel(const Ref<RichText>& levelText) {
    const Ref<CafeSpeedController> gauge = CafeSpeedController::_pInstance();
    if (!levelText || !gauge) return std::nullopt;
    const auto level = static_cast<std::size_t>(gauge->_pCafeSpeedLevel());
    // Five texts allow levels 0 to 4: level 4 shows "x5" and level 5 gives none. A negative level
    // turns into a huge number in the cast and is refused too.
    return level < _speedTextLookup.size() ? std::optional(level) : std::nullopt;
}

bool SpeedGaugeWidget::ChangeLevel(std::size_t level, RichText& levelText) {
    // The remembered level starts at 0, so a gauge that begins at level 0 keeps the look it has in
    // the scene.
    if (level == _currentLevel) return false;
    _currentLevel = level;
    // There is no check here: the level must be one that ShowableLevel() let through.
    levelText.SetText(_speedTextLookup[level]);
    if (level < _textMaterials.size()) levelText.SetMaterial(_textMaterials[level]);
    return true;
}

void SpeedGaugeWidget::AnimateTap() {
    if (_animator) _animator->SetTrigger(ANIMATOR_ID_TAP_HASH);
}

void SpeedGaugeWidget::OnRushHourModifier(bool isRushHour) {
    if (_animator) _animator->SetBool(ANIMATOR_ID_TAP_PULSE, isRushHour);
}
