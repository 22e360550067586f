#include "ui/widgets/ShineController.h"

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/UiRect.h"

REGISTER(ShineController)

void ShineController::OnStart() {
    Component::OnStart();
    MoveTo(_shineStartPos);
}

void ShineController::SinglePulse() {
    MoveTo(_shineStartPos);
    _shineActive = _shinePulse = true;
}

void ShineController::OnUpdate() {
    Component::OnUpdate();
    if (!_shineActive) return;
    const float progress = _shinePos + _shineSpeed * Clock::Delta();
    const bool isAcross = progress >= _shineMaxPos - _shineMinPos;
    if (isAcross && _shinePulse) _shineActive = _shinePulse = false;
    MoveTo(isAcross ? 0 : progress);
}

void ShineController::MoveTo(float progress) {
    _shinePos = progress;
    UiRect& rect = UiRect::Of(Object());
    rect.SetAnchoredPosition({_shinePos + _shineMinPos, rect.AnchoredPosition().y});
}
