/*
 * Plays the short life of a pooled payment element as one sequence. An amount rises and may fly on
 * to the money counter; a burst icon scatters and then flies to a given place. Both paths end in
 * AppendVanishing, which shrinks the element, returns it to its pool and then calls back. Being
 * disabled ends the sequence early, and leaving the café returns the elements that are still
 * active.
 */
#include "screens/hud/PaymentUI.h"

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "core/pools/ObjectPoolProject.h"
#include "gamedata/GlobalDefines.h"
#include "platform/base/Random.h"
#include "platform/frame/Sequence.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenLayerTopMain.h"

REGISTER(PaymentUI)

namespace {
// Lengths are in the world units of the canvas.
constexpr float LEAST_RISE = 0.15f, MOST_RISE = 0.25f, LEAST_RISE_SECONDS = 2, MOST_RISE_SECONDS = 2.5f;
constexpr float MOST_SCATTER = 0.25f, LEAST_SCATTER_SECONDS = 0.75f, MOST_SCATTER_SECONDS = 1.2f;
constexpr float FLIGHT_SECONDS = 0.5f, VANISHING_SECONDS = 0.15f;
constexpr Colour AMOUNT_SUFFIX_COLOUR{1, 1, 1, 1};

// True once the icon's upper edge is above the lower edge of the map button, with y counted
// upwards. An icon at 900 that is 60 high reaches a button that begins at 950. Without a top bar
// it is false.
bool ReachesTopBar(const UiRect& icon) {
    const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance();
    const Ref<Button> lowest = topBar ? topBar->_pMapButton() : nullptr;
    const Rect place = icon.ScreenRect();
    return lowest && place.y + place.height > lowest->Get<UiRect>()->ScreenRect().y;
}
}  // namespace

void PaymentUI::OnCreate() {
    Component::OnCreate();
    CafeController::_OnExitCafe->Add<&PaymentUI::OnExitCafe>(*this);
}

void PaymentUI::OnLateUpdate() {
    FloatingElement::OnLateUpdate();
    // The icon crosses the edge of the top bar during its flight, so its layer has to be chosen
    // anew in each frame.
    if (_isFromCafe) PassUnderPages();
}

void PaymentUI::OnDisable() {
    // The sequence must not run on in an element that lies in the pool, where it would move the
    // next user's picture and return it too early.
    _sequence.FinishSilently();
    Component::OnDisable();
}

void PaymentUI::OnExitCafe(GameDefines::ECafe) {
    // An inactive element is passed over, so that one already in its pool is not returned twice.
    if (Object().IsActive()) ReturnToPool();
}

void PaymentUI::ReturnToPool() { ObjectPoolProject::ReturnObjectToPool(_poolToReturnTo, Object()); }

void PaymentUI::SetCanvas(bool isExplosion) {
    if (!_canvas) return;
    // Only money that is not a full-size burst goes on the low layer.
    const bool isOnTop = !_pIsMoney() || isExplosion;
    _canvas->SetSortingLayer(isOnTop ? TOP_LAYER_NAME : DEFAULT_LAYER_NAME);
    _canvas->SetSortingOrder(isOnTop ? TOP_SORTING_ORDER : DEFAULT_SORTING_ORDER);
}

/// Under the lower bar, too, but not under the counter on which it lands.
void PaymentUI::PassUnderPages() {
    if (!_canvas || !_rectTransform) return;
    const bool isLanding = ReachesTopBar(*_rectTransform);
    _canvas->SetSortingLayer(isLanding ? TOP_BAR_LAYER_NAME : DEFAULT_LAYER_NAME);
    _canvas->SetSortingOrder(isLanding ? TOP_SORTING_ORDER : DEFAULT_SORTING_ORDER);
}

void PaymentUI::ShowPicture(bool isBurst) {
    if (_labelObj) _labelObj->SetActive(!isBurst);
    if (_burstObj) _burstObj->SetActive(isBurst);
}

void PaymentUI::Initialise(double amount, Callback<> onComplete) {
    SetCanvas(false);
    ShowPicture(false);
    if (_amountText) _amountText->SetText(GlobalDefines::DoubleToFormattedString(amount, AMOUNT_SUFFIX_COLOUR));
    if (_rectTransform) {
        _rectTransform->Object().SetLocalScale(Vec3(1));
        const float rise = Random::Range(LEAST_RISE, MOST_RISE);
        const float seconds = Random::Range(LEAST_RISE_SECONDS, MOST_RISE_SECONDS);
        Sequence sequence;
        sequence.Append(Rise(rise, seconds));
        const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance();
        if (_moveToUI && topBar) {
            sequence.Call(Callback<>::To<&PaymentUI::LeavePlace>(*this));
            // The counter's position is read now, not when the flight starts 2 to 2.5 s later.
            AppendFlight(sequence, topBar->_pMoneyUiPosition());
        }
        // With the flight, the callback comes 2.65 to 3.15 s after the start: the rise, 0.5 s of
        // flight and 0.15 s of shrinking.
        AppendVanishing(sequence, std::move(onComplete));
    }
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_CASH);
}

void PaymentUI::InitialiseExplosion(Vec3 destination, ePooledObjects poolToReturnTo, Callback<> onReachedDestination,
                                    float scale, bool isFromCafe) {
    SetCanvas(scale == 1);
    _isFromCafe = isFromCafe;
    // SetCanvas may just have put a full-size icon on the top layer, and this takes it down at
    // once.
    if (_isFromCafe) PassUnderPages();
    ShowPicture(true);
    if (_amountText) _amountText->SetText("");
    if (!_rectTransform) return;
    // The landing reads this to tell the top bar which counter to punch, and the end reads it to
    // find the pool.
    _poolToReturnTo = poolToReturnTo;
    SceneObject& element = _rectTransform->Object();
    element.SetLocalScale(Vec3(scale));
    const float dy = Random::Range(-MOST_SCATTER, MOST_SCATTER);
    const float dx = Random::Range(-MOST_SCATTER, MOST_SCATTER);
    const float seconds = Random::Range(LEAST_SCATTER_SECONDS, MOST_SCATTER_SECONDS);
    Sequence sequence;
    // Each icon draws its own offset and time, so the icons of a burst spread out and land one
    // after another, 1.25 to 1.7 s after the start.
    sequence.Append(Tween::Move(element, element.Position() + Vec3(dx, dy, 0), seconds));
    AppendFlight(sequence, destination);
    sequence.Call(std::move(onReachedDestination));
    AppendVanishing(sequence, {});
}

/// Sideways it sets off sooner than upwards, which bends the way into a curve.
void PaymentUI::AppendFlight(Sequence& sequence, Vec3 destination) {
    SceneObject& element = _rectTransform->Object();
    // The two moves run together, and each is kept to its own axes, or they would overwrite each
    // other's position.
    sequence.Append(Tween::Move(element, destination, FLIGHT_SECONDS).Only(Axis::Y | Axis::Z).Eased(Ease::IN))
        .Join(Tween::Move(element, destination, FLIGHT_SECONDS).Only(Axis::X).Eased(Ease::IN_OUT_SINE))
        .Call(*this, [this] {
            // The top bar is looked up on landing, since it may have gone during the flight. The
            // punch comes before the burst's own callback, which is added after it.
            if (const auto topBar = ScreenLayerTopMain::_pInstance()) topBar->PunchCounter(_poolToReturnTo);
        });
}

void PaymentUI::AppendVanishing(Sequence& sequence, Callback<> onGone) {
    sequence.Append(Tween::Scale(_rectTransform->Object(), 0, VANISHING_SECONDS));
    // The element goes back first, so the callback may borrow from the same pool but must not
    // count on this element any more.
    sequence.OnComplete(*this, [this, onGone = std::move(onGone)] {
        ReturnToPool();
        onGone();
    });
    // OnDisable can only end what is stored here, so a sequence built without this method would
    // outlive the element's use.
    _sequence = sequence;
}
