/*
 * Shows the free and VIP rewards of one stage and pays them out when their buttons are pressed.
 * SetUp must run first: it copies the stage's data from the controller and finds the marker and
 * tracker that later calls use. A press is checked, then recorded by the controller, and only then
 * are the visuals updated, the prize given and the claim reported. The free side also announces
 * the claim through a shared event, which progress trackers listen to. Both sides use the same
 * helpers, told apart by a flag.
 */
#include "economy/happiness/HappinessReward.h"

#include <fmt/format.h>

#include "cafe/CafeSound.h"
#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessProgressTracker.h"
#include "economy/happiness/HappinessRewardCard.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/InventoryItemBase.h"
#include "gamedata/LocalisedNode.h"
#include "platform/base/Random.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/overlays/progression/HappinessLevelMarker.h"
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"
#include "services/ads/InterstitialAdController.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "ui/AmountTexts.h"
#include "ui/PlainText.h"

REGISTER(HappinessReward)

namespace {

constexpr bool FREE_SIDE = false, VIP_SIDE = true;

void ShowPrize(Image& image, const Sprite& picture, const Ref<RichText>& text, const std::string& name) {
    image.SetSprite(picture);
    image.SetKeepsAspect(true);
    Elements::SetText(text, name);
}

Ref<InventoryItemBase> ItemOfCurrentCafe(GameDefines::EInventoryItem item) {
    return InventoryController::GetInventoryItemData(item, GameController::_pCurrentCafe());
}

void ShowPrizeItem(Image& image, const Ref<RichText>& text, GameDefines::EInventoryItem itemType) {
    if (const Ref<InventoryItemBase> item = ItemOfCurrentCafe(itemType))
        ShowPrize(image, item->_pIcon(), text, item->GetLocalisedMenuItemName());
}

}  // namespace

Vec3 HappinessReward::_pPosBtn() const { return (_btn ? _btn->Object() : Object()).Position(); }

Ref<UiRect> HappinessReward::_pRectTrans() const { return Object().Get<UiRect>(); }

double HappinessReward::GetCashRewardAmount(int minutes) {
    constexpr double SECONDS_IN_A_MINUTE = 60;
    // The idle income is taken as an amount per second: at 2 a second, 5 minutes give 2 * 60 * 5 =
    // 600.
    return CurrencyController::GetCafeIdleIncome(GameController::_pCurrentCafe()) * SECONDS_IN_A_MINUTE * minutes;
}

// ---- showing

void HappinessReward::SetUp(int indexLevel) {
    if (!HappinessController::_pInstance()) return;
    _levelMarker = Object().GetBelow<HappinessLevelMarker>(SceneObject::Which::ALL);
    _progressTracker = Object().GetBelow<HappinessProgressTracker>(SceneObject::Which::ALL);
    // The index and the stage data must be set before ShowPrizes, because CashText uses the index
    // to ask whether the reward was claimed.
    _indexLevel = indexLevel;
    _datalevel = HappinessController::_pInstance()->GetDataFromLevelIndex(indexLevel);
    ShowPrizes();

    _vipActive = ScreenOverlayHappinessRewardRoad::IsVipPassOwned();
    _cgButtonVIP->SetAlpha(_vipActive ? ALPHA_ACTIVE : ALPHA_INACTIVE);
    _goLockVip->SetActive(!_vipActive);
    ShowClaimState(FREE_SIDE);
    ShowClaimState(VIP_SIDE);

    // The marker takes a stage number, which is one more than the index: index 0 is shown as stage
    // 1, and its tracker belongs to stage 2.
    _levelMarker->UpdateVisuals(indexLevel + 1);
    _progressTracker->UpdateVisuals(indexLevel + 2);  // it leads down to the next stage
}

void HappinessReward::ShowPrizes() {
    using enum GameDefines::EHappinessReward;
    const HappinessController::LevelData& stage = _datalevel;
    if (stage._rewardType == GOLD_COIN) {
        ShowAmounts(SPRITE_GOLD, fmt::format("x {}", stage._amountFree), fmt::format("x {}", stage._amountVip));
    } else if (stage._rewardType == MINS_CASH) {
        ShowAmounts(SPRITE_CASH, CashText(stage._amountFree, FREE_SIDE), CashText(stage._amountVip, VIP_SIDE));
    } else if (stage._rewardType == INVENTORY_ITEM) {
        ShowPrizeItem(*_imgReward, _txtItemName, stage.Item());
    } else if (const Ref<CafeData> cafe = GameController::_pInstance()->GetCafeDataFromCafeName(stage.Cafe())) {
        ShowPrize(*_imgReward, cafe->_pCafeRender(), _txtItemName, AsPlainText(cafe->_pName()));
    }
    // This comes last because ShowAmounts has already filled the VIP side with the stage's usual
    // amount, which a VIP item replaces.
    if (stage._itemVipId != stage.NO_ITEM) ShowPrizeItem(*_imgRewardVIP, _txtAmountVip, stage.VipItem());
}

void HappinessReward::ShowAmounts(std::size_t sprite, const std::string& free, const std::string& vip) {
    ShowPrize(*_imgReward, _spritesReward[sprite], _txtAmount, free);
    ShowPrize(*_imgRewardVIP, _spritesRewardVip[sprite], _txtAmountVip, vip);
}

// What was paid is not known any more: the income has grown since.
std::string HappinessReward::CashText(int minutes, bool isVip) const {
    if (HappinessController::_pInstance()->HasClaimedReward(_indexLevel, isVip))
        return LocalisedNodeText("SHARED_CLAIMED");
    return MoneyText(GetCashRewardAmount(minutes));
}

// IsClaimable does not ask about the pass, so the VIP button also appears for a player without
// one. That is what lets OnBtnClaimVip lead to the offer.
void HappinessReward::ShowClaimState(bool isVip) {
    const bool isClaimed = HappinessController::_pInstance()->HasClaimedReward(_indexLevel, isVip);
    CanvasGroup& frame = *(isVip ? _cgRewardFrameVip : _cgRewardFrame);
    frame.SetAlpha(isClaimed ? ALPHA_INACTIVE : ALPHA_ACTIVE);
    (isVip ? _goTickVip : _goTick)->SetActive(isClaimed);
    (isVip ? _btnVip : _btn)->Object().SetActive(IsClaimable(isVip));
    // The card is optional; a frame without one keeps its layout.
    if (const auto card = frame.Object().Get<HappinessRewardCard>()) card->MakeRoomForButton(IsClaimable(isVip));
}

// ---- claiming

bool HappinessReward::IsClaimable(bool isVip) const {
    // The controller may be absent, and then nothing is claimable. The claim handlers rely on this
    // check before they use the instance.
    const Ref<HappinessController> happiness = HappinessController::_pInstance();
    return happiness && !happiness->HasClaimedReward(_indexLevel, isVip) &&
           happiness->IsRewardAvailableToClaim(_indexLevel, isVip);
}

void HappinessReward::OnBtnClaim() {
    using enum GameDefines::EHappinessReward;
    // The claim is recorded before anything is paid, so a refused claim pays nothing. _datalevel
    // is a copy, so it still describes the claimed stage after the controller has moved to the
    // next one.
    if (!IsClaimable(FREE_SIDE) || !HappinessController::_pInstance()->AttemptRewardClaim(_indexLevel, FREE_SIDE))
        return;
    _levelMarker->UpdateVisuals();
    // Listeners get the stage number, not the index. The controller has already changed by now, so
    // trackers that redraw read the new stage.
    _OnRewardClaimedNormal->Raise(_indexLevel + 1);
    ShowClaimState(FREE_SIDE);

    const Paid paid = PayAmount(_datalevel._amountFree, _pPosBtn());
    if (_datalevel._rewardType == INVENTORY_ITEM) {
        GiveItem(ItemOfCurrentCafe(_datalevel.Item()), _pPosBtn());
    } else if (_datalevel._rewardType == CAFE) {
        // The café is not unlocked here but left with the controller as waiting. If the player
        // quits before that is dealt with, UnlockWonCafes can still find the recorded claim.
        if (!GameController::IsCafeUnlocked(_datalevel.Cafe()))
            HappinessController::_pCafeAwaitingUnlock(_datalevel.Cafe());
        Celebrate(_pPosBtn());
    }
    Report(paid, _datalevel.Item(), FREE_SIDE);
    if (const auto interstitials = InterstitialAdController::_pInstance()) interstitials->TryShowInterstitial();
}

void HappinessReward::OnBtnClaimVip() {
    if (!IsClaimable(VIP_SIDE)) return;
    // _vipActive is what SetUp last saw, so SetUp must run again after a purchase. Without the
    // pass the method leaves before the claim is recorded, and the reward stays available.
    if (!_vipActive) {
        if (const auto road = ScreenOverlayHappinessRewardRoad::_pInstance()) road->HighlichtVipPurchase();
        return;
    }
    if (!HappinessController::_pInstance()->AttemptRewardClaim(_indexLevel, VIP_SIDE)) return;
    ShowClaimState(VIP_SIDE);

    const Vec3 position = _btnVip->Object().Position();
    Paid paid;
    // A VIP item takes the place of the amount, so a stage gives its VIP player one or the other.
    // The item is looked up across all cafés, not just the current one.
    if (_datalevel._itemVipId == _datalevel.NO_ITEM) {
        paid = PayAmount(_datalevel._amountVip, position);
    } else {
        GiveItem(InventoryController::GetInventoryItemDataFromAnyCafe(_datalevel.VipItem()), position);
    }
    Report(paid, _datalevel.VipItem(), VIP_SIDE);
}

// Nothing on a stage that gives an item or a café.
HappinessReward::Paid HappinessReward::PayAmount(int amount, Vec3 position) const {
    using enum GameDefines::EHappinessReward;
    constexpr auto REASON = GameDefines::EAddCurrencyReason::HAPPINESS;
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    Paid paid;
    if (currency && _datalevel._rewardType == GOLD_COIN) {
        paid.gold = amount;
        currency->AddGoldFromUiPositionWithExplosionPfx(paid.gold, position, REASON);
        PlayCafeSound("REWARD");
    } else if (currency && _datalevel._rewardType == MINS_CASH) {
        // The minutes become money at the moment of the claim, using the income of that time. The
        // sum is kept in paid so that the report carries exactly what was added.
        paid.money = GetCashRewardAmount(amount);
        currency->AddMoneyFromUiPositionWithExplosionPfx(paid.money, position, REASON);
        PlayCafeSound("REWARD");
    }
    return paid;
}

void HappinessReward::GiveItem(Ref<InventoryItemBase> item, Vec3 position) {
    if (item) InventoryController::AddToAllCafesInventory(item);
    Celebrate(position);
}

void HappinessReward::Celebrate(Vec3 position) {
    DoExplosionFx(position);
    PlayCafeSound("REVEAL");
}

void HappinessReward::DoExplosionFx(Vec3 position) {
    const Ref<ScreenCafeRoot> cafeScreen = ScreenCafeRoot::_pInstance();
    const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance();
    if (!cafeScreen || !topBar) return;
    // The spread follows the canvas scale: at a scale of 0.5, 250 becomes 125, and each face flies
    // up to 125 away on either axis.
    const float spread = EXPLOSION_FX_SPREAD * cafeScreen->Object().Scale().x;
    for (int face = 0; face < EXPLOSION_FX_NUM; ++face) {
        const Vec3 offset{Random::Range(-spread, spread), Random::Range(-spread, spread), 0};
        topBar->DoExplosionFx(position, position + offset, ePooledObjects::HAPPY_FACE, {}, 1);
    }
}

void HappinessReward::Report(const Paid& paid, GameDefines::EInventoryItem item, bool isVip) const {
    ProjectAnalyticsFacade::OnTrophyRoadRewardClaimed(_datalevel._rewardType, paid.money, paid.gold, item,
                                                      _datalevel.Cafe(), isVip);
}
