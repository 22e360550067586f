/*
 * Builds the road of happiness stages, glides it to the stage that matters to the player, and
 * sells the VIP pass. Opening the screen starts a routine that copies a template for each stage
 * over several frames; its callback then starts the scroll, as the stage's card has to exist
 * first. A glide is a countdown that OnUpdate works off, so a new target simply replaces the old
 * one. Buying the pass switches the VIP parts and builds the road anew, without scrolling. The
 * tutorial's road lesson locks both closing and buying.
 */
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"

#include <algorithm>
#include <ranges>
#include <string>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "core/helpers/DeveloperKeys.h"
#include "economy/happiness/HappinessController.h"
#include "economy/happiness/HappinessReward.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/FeatureController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/ButtonLook.h"
#include "platform/ui/ContentFitter.h"
#include "platform/ui/RichText.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "tutorial/FtueController.h"
#include "ui/UIExtensions.h"

REGISTER(ScreenOverlayHappinessRewardRoad)

namespace {

constexpr auto VIP_PASS = PurchaseFacadeBridge::EPurchaseItemId::HAPPINESS_VIP;
// Spreads the copying, so that a long road does not hold up one frame: 25 stages are built as 10,
// 10 and 5.
constexpr int STAGES_BUILT_IN_A_FRAME = 10;
constexpr float TOP_OF_ROAD = 1;
constexpr float VIP_CASH_SOUND_DELAY = 0.25f, VIP_REVEAL_SOUND_DELAY = 1.5f;

bool IsRoadLessonRunning() { return FtueController::IsModuleRunning(FtueModuleBase::EModuleType::HAPPINESS_1); }

}  // namespace

bool ScreenOverlayHappinessRewardRoad::IsVipPassOwned() {
    const Ref<IAPBundleController> bundles = IAPBundleController::_pInstance();
    return bundles && bundles->IsBundlePurchased(VIP_PASS);
}

void ScreenOverlayHappinessRewardRoad::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    // Taps on the café stay off until OnExitScreen turns them on again; the two calls must stay
    // paired.
    CameraController::_pCanTapTiles(false);

    ShowVipState(IsVipPassOwned());
    std::string price;
    // If no price can be had, the text stays as it was.
    if (!IsVipPassOwned() && ProjectPurchaseFacade::TryGetCostString(VIP_PASS, price)) _txtPrice->SetText(price);
    PopulateRewards(Callback<>(*this, [this] {
        // A running tutorial module steers the view itself, so the road does not glide by its own
        // choice then.
        if (!FtueController::_pIsFtueModuleActive()) StartRoutine(ScrollToPlayersStage());
    }));
}

void ScreenOverlayHappinessRewardRoad::OnExitScreen() {
    ScreenBaseProject::OnExitScreen();
    CameraController::_pCanTapTiles(true);
    // A glide that is cut short must not go on at the next visit.
    if (std::exchange(_countDownAutoScroll, 0) > 0) DisableScrolling(false);
}

void ScreenOverlayHappinessRewardRoad::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    UpdateAutoScroll();
    if (_btnClose) ButtonLook::SetLocked(*_btnClose, IsRoadLessonRunning());
    if (IsDeveloperKeyPressed("C")) HighlightFirstCafePrise();
}

void ScreenOverlayHappinessRewardRoad::BtnOnClose() {
    if (IsRoadLessonRunning() || _pCurrentTweenType() == ScreenTweenType::TweenOut) return;
    CameraController::OnUIButtonPressed();
    EndFlow();
    PlaySound("INTERACT");
    if (HappinessController::_pIsCafeAwaitingUnlock()) CafeController::ExitCafe();
}

// ---- the stages

void ScreenOverlayHappinessRewardRoad::PopulateRewards(Callback<> onComplete) {
    const Ref<HappinessController> happiness = HappinessController::_pInstance();
    // On this way out onComplete is not called, and a road that was built before stays as it is.
    if (!FeatureController::IsFeatureHappiness() || !happiness || !_goRewardTemplateNormal ||
        !_goRewardTemplateMilestone || !IsActiveAndEnabled())
        return;
    // Must come before the clearing: a routine still at work would go on adding its stages to the
    // new road.
    _building.Stop();
    for (const Ref<HappinessReward>& reward : _rewards | std::views::reverse) SceneObject::Destroy(reward->Object());
    _rewards.clear();
    _building = BuildRewards(std::move(onComplete));
    StartRoutine(_building);
}

Routine ScreenOverlayHappinessRewardRoad::BuildRewards(Callback<> onComplete) {
    // A road that is built anew keeps its length meanwhile, or the view would be pushed back up.
    const Ref<ContentFitter> fitter = _goRewardTemplateNormal->Parent()->Get<ContentFitter>();
    if (fitter) fitter->SetEnabled(false);
    for (int index = 0; index < HappinessController::_pInstance()->_pMaxHappinesStage(); ++index) {
        AddReward(index);
        if ((index + 1) % STAGES_BUILT_IN_A_FRAME == 0) co_await EndOfFrame();
    }
    // The length has to be right again before onComplete, because the scroll that may follow
    // measures the road.
    if (fitter) fitter->SetEnabled(true);
    onComplete();
}

void ScreenOverlayHappinessRewardRoad::AddReward(int index) {
    using enum GameDefines::EHappinessReward;
    const auto type = HappinessController::_pInstance()->GetDataFromLevelIndex(index)._rewardType;
    // Coins and minutes of cash look plain; every other kind of reward gets the milestone card.
    // Both kinds go under the same parent, in the order of the stages.
    const SceneObject& original =
        type == GOLD_COIN || type == MINS_CASH ? *_goRewardTemplateNormal : *_goRewardTemplateMilestone;
    SceneObject& copy = SceneObject::Copy(original, &*_goRewardTemplateNormal->Parent());
    if (const Ref<HappinessReward> reward = copy.Get<HappinessReward>()) {
        reward->SetUp(index);
        _rewards.push_back(reward);
        // Taken anew with each road, since the card of the previous one has been destroyed.
        if (index == 0) {
            _firstReward = reward;
            _posFirstReward = reward->_pPosBtn();
        }
    }
    // Shown only after SetUp, so the card appears with its own stage's content.
    copy.SetActive(true);
    // Only as the screen comes in: a road that is built anew for a new VIP must not jump.
    if (!_pIsShowing()) OverlayParts::RaiseCard(copy, index);
}

// ---- scrolling

Routine ScreenOverlayHappinessRewardRoad::ScrollToPlayersStage() {
    // Gives the layout a frame to place the new cards, whose bounds are measured next.
    co_await EndOfFrame();
    // The check for an empty road also protects PlayersStage, which takes 1 from the number of
    // rewards.
    if (!_rewards.empty()) SetAutoScrollPosition(*_rewards[PlayersStage()]->_pRectTrans());
}

/// The current stage, which is also the only one whose free reward can wait. While none does, VIP rewards that were
/// left behind come first.
std::size_t ScreenOverlayHappinessRewardRoad::PlayersStage() const {
    const HappinessController& happiness = *HappinessController::_pInstance();
    // The index can run past the road, as the last stage repeats: 23 on a road of 20 cards becomes
    // 19, the last card.
    const auto current = std::min(static_cast<std::size_t>(happiness._pCurrentHappinessIndex()), _rewards.size() - 1);
    if (happiness._pReadyForLevelUp() || !IsVipPassOwned()) return current;
    // Finds the earliest VIP reward left behind. With the player at 7 and one waiting at 3 it
    // stops at 3; with none waiting it ends at 7.
    std::size_t stage = 0;
    while (stage < current && !happiness.IsRewardAvailableToClaim(static_cast<int>(stage), true)) ++stage;
    return stage;
}

void ScreenOverlayHappinessRewardRoad::SetAutoScrollPosition(const UiRect& target) {
    constexpr int VERTICAL = 1;
    // The player's drag would pull against the glide. UpdateAutoScroll gives scrolling back at the
    // end, or OnExitScreen if the screen goes first.
    DisableScrolling(true);
    const UiRect& view = _scrollRect->Viewport();
    const auto centreY = [](const Rect& rect) { return rect.y + rect.height / 2; };
    const float offCentre =
        centreY(view.LocalRect()) - centreY(UIExtensions::TransformBoundsTo(&target, view.Object()));
    const float distance = UIExtensions::NormalizeScrollDistance(*_scrollRect, VERTICAL, offCentre);
    // Position 1 is the top and 0 the bottom. From 1, a distance of 0.3 leads to 0.7; a distance
    // of -0.2 would lead to 1.2 and is held at 1, so cards near the ends can't be centred.
    StartAutoScroll(std::clamp(_scrollRect->VerticalPosition() - distance, 0.0f, TOP_OF_ROAD));
}

void ScreenOverlayHappinessRewardRoad::StartAutoScroll(float target) {
    _countDownAutoScroll = TIME_AUTO_SCROLL;
    _targetAutoScroll = target;
}

void ScreenOverlayHappinessRewardRoad::UpdateAutoScroll() {
    if (_countDownAutoScroll <= 0) return;
    _countDownAutoScroll = std::max(0.0f, _countDownAutoScroll - Clock::Delta());
    const float share = 1 - _countDownAutoScroll / TIME_AUTO_SCROLL;
    // Mixes from the present position, not from where the glide began, so each frame covers a
    // share of the way that is left. From 1 towards 0.5, a share of a half gives 0.75. The share
    // reaches 1 in the last frame, which lands exactly on the target.
    _scrollRect->SetVerticalPosition(glm::mix(_scrollRect->VerticalPosition(), _targetAutoScroll, share));
    // The comparison is exact because max has cut the countdown to 0. The check at the top then
    // keeps later frames from moving the view.
    if (_countDownAutoScroll == 0) DisableScrolling(false);
}

void ScreenOverlayHappinessRewardRoad::DisableScrolling(bool disable) {
    if (_scrollRect) _scrollRect->SetVertical(!disable);
}

void ScreenOverlayHappinessRewardRoad::SnapScollRectToTop() {
    if (_scrollRect) _scrollRect->SetNormalisedPosition({0, TOP_OF_ROAD});
}

void ScreenOverlayHappinessRewardRoad::HighlightFirstCafePrise() {
    const auto prize = std::ranges::find_if(_rewards, [](const Ref<HappinessReward>& reward) {
        return reward->_pRewardType() == GameDefines::EHappinessReward::CAFE;
    });
    if (!_scrollRect || prize == _rewards.end()) return;
    // The stage below it goes to the middle: there the prize would be hidden by the manager, who speaks of it.
    const auto below = prize + 1 == _rewards.end() ? prize : prize + 1;
    // If the prize is on the last stage there is none below, and it is centred itself.
    SetAutoScrollPosition(*(*below)->_pRectTrans());
    PlayHighlight();
}

// ---- the VIP pass

void ScreenOverlayHappinessRewardRoad::HighlichtVipPurchase() {
    if (!_scrollRect) return;
    StartAutoScroll(TOP_OF_ROAD);
    PlayHighlight();
}

void ScreenOverlayHappinessRewardRoad::PlayHighlight() { Elements::Play(_animVipPurchase); }

void ScreenOverlayHappinessRewardRoad::ShowVipState(bool isOwned) {
    _goVipPurchase->SetActive(!isOwned);
    _goVipInactive->SetActive(!isOwned);
    _goVipActive->SetActive(isOwned);
}

void ScreenOverlayHappinessRewardRoad::BtnOnPurchaseVip() {
    // The purchase is not started during the lesson, without the bundle controller that knows of
    // the pass, or when the pass is owned.
    if (IsRoadLessonRunning() || !IAPBundleController::_pInstance() || IsVipPassOwned()) return;
    PlaySound("INTERACT");
    ProjectPurchaseFacade::MakePurchase(
        VIP_PASS, Callback<bool>::To<&ScreenOverlayHappinessRewardRoad::OnVipPurchaseAttemptFinished>(*this));
}

void ScreenOverlayHappinessRewardRoad::OnVipPurchaseAttemptFinished(bool purchased) {
    // A failed or cancelled attempt leaves the screen as it is, still offering the pass.
    if (!purchased) return;
    PlayCafeSound("POP");
    PlayCafeSound("CASH", VIP_CASH_SOUND_DELAY);
    PlayCafeSound("REVEAL", VIP_REVEAL_SOUND_DELAY);
    ShowVipState(true);
    // Each card is set up again now that the pass is owned. No callback is given, so the view
    // stays where the player had it.
    PopulateRewards();
}
