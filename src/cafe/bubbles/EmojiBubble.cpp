/*
 * Runs the angry face over a table as a small two-state machine. Setup binds a table, a place and
 * a tap action; from then on OnUpdate compares the table's mood with _showing and calls SetShowing
 * just on a change. Going back to the pool clears the table, which is what stops the polling.
 */
#include "cafe/bubbles/EmojiBubble.h"

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "core/pools/ObjectPoolProject.h"
#include "gamedata/FeatureController.h"
#include "platform/animation/Animator.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "screens/hud/ScreenCafeRoot.h"

REGISTER(EmojiBubble)

namespace {

const int EMOJI_SHOW = Animator::Id("Show");
const int EMOJI_RESET = Animator::Id("Reset");
const int EMOJI_REMOVE = Animator::Id("Remove");

/// Behind the table's ring timer.
constexpr int EMOJI_SORT_OFFSET = -1;

}  // namespace

void EmojiBubble::OnCreate() { CafeController::_OnExitCafe->Add<&EmojiBubble::OnExitCafe>(*this); }

// Starts hidden and untappable, so the first OnUpdate that finds an unhappy guest counts as a
// change and brings up the face.
void EmojiBubble::Initialise() {
    _button->SetInteractable(false);
    _showing = false;
    if (_goVisuals) _goVisuals->SetActive(false);
    if (_anims) _anims->SetBool(EMOJI_SHOW, false);
}

void EmojiBubble::Setup(Ref<Tile> table, Vec3 worldPosition, Callback<> onPressed) {
    _worldPosition = worldPosition;
    _tileOwner = table;
    _OnButtonPressed = std::move(onPressed);
    // The order is worked out from _worldPosition, so this has to follow its assignment: at z = -3
    // it is 3 - 1 = 2.
    SetSortOrder(EMOJI_SORT_OFFSET);
}

void EmojiBubble::ReturnToPool() {
    _tileOwner = nullptr;
    _OnButtonPressed = nullptr;
    if (_goVisuals) _goVisuals->SetActive(false);
    if (const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance()) root->RemoveEmojiBubble(this);
    ObjectPoolProject::ReturnObjectToPool(ePooledObjects::EMOJI_BUBBLE, Object());
}

void EmojiBubble::OnExitCafe(GameDefines::ECafe) { ReturnToPool(); }

void EmojiBubble::OnUpdate() {
    if (!_tileOwner) return;
    // The flags ask about ordering guests and leave out paying ones, in the same order as in
    // Popup::UpdateEmoji.
    const bool isUnhappy = _tileOwner->HasUnhappyCustomers(true, false);
    if (isUnhappy != _showing) SetShowing(isUnhappy);
}

void EmojiBubble::SetShowing(bool isShowing) {
    _showing = isShowing;
    // Hiding is left to the animation.
    if (isShowing && _goVisuals) _goVisuals->SetActive(true);
    if (_anims) {
        _anims->SetBool(EMOJI_SHOW, isShowing);
        _anims->SetTrigger(isShowing ? EMOJI_RESET : EMOJI_REMOVE);
    }
    _button->SetInteractable(isShowing);
    if (!isShowing) ShieldPlace();
}

void EmojiBubble::BtnOnPressed() {
    // While the face is being animated away _showing is already false, so a late tap does nothing.
    if (_showing && FeatureController::IsFeatureHappiness() && !IsTapRefused(_tileOwner)) AcceptTap("POP");
}
