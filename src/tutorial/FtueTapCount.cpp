#include "tutorial/FtueTapCount.h"

#include <fmt/format.h>

#include "cafe/CafeController.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenLayerTopMain.h"

REGISTER(FtueTapCount)

namespace {
constexpr float COUNT_RISE = 200, COUNT_RISE_SECONDS = 1, COUNT_SHRINK_SECONDS = 0.25f;
/// From the middle of the top bar's lower row to the middle of a count that just clears it.
constexpr float COUNT_BELOW_BAR = 120;
/// Far enough to the left to hide neither the bubble nor the hand.
constexpr float COUNT_SIDESTEP = 220;

/// In a low window there is no room above what is tapped: the count then rises beside it.
void KeepCountBelowTopBar(SceneObject& count) {
    const Ref<ScreenLayerTopMain> bar = ScreenLayerTopMain::_pInstance();
    if (!bar) return;
    const float room = count.ToLocal(bar->_pHappinessUiPosition()).y - COUNT_BELOW_BAR;
    if (room < COUNT_RISE) count.SetPosition(count.ToWorld({-COUNT_SIDESTEP, room - COUNT_RISE, 0}));
}
}  // namespace

void FtueTapCount::OnCreate() {
    Component::OnCreate();
    _rect = Object().Get<UiRect>();
    Object().SetActive(false);
}

void FtueTapCount::Show(int tapCount, int maxTapCount, Vec3 worldPosition) {
    if (!_txtTapCount || !_rect) return;
    Object().SetActive(true);
    const Ref<CafeController> cafe = CafeController::_pInstance();
    if (Vec3 place; cafe && cafe->TryGetCanvasPoint(worldPosition, place)) {
        SetPosition(place);
        KeepCountBelowTopBar(Object());
    }
    _txtTapCount->SetText(fmt::format("{}/{}", tapCount, maxTapCount));
    FloatAway();
}

void FtueTapCount::FloatAway() {
    SceneObject& content = _contentRect->Object();
    Tween::KillAllOf(content);
    content.SetLocalPosition(Vec3(0));
    content.SetLocalScale(Vec3(1));
    Tween::Move(content, {0, COUNT_RISE, 0}, COUNT_RISE_SECONDS, Tween::Space::LOCAL).OnComplete(*this, [this] {
        Tween::Scale(_contentRect->Object(), 0, COUNT_SHRINK_SECONDS).OnComplete(*this, [this] {
            Object().SetActive(false);
        });
    });
}
