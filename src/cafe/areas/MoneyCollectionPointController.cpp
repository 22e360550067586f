/*
 * Keeps the count and worth of the waiting money bags, and shows up to MAX_MONEY_BAGS of them as
 * pooled objects. AddMoneyBag counts a bag at once, though its object joins the pile only after
 * the hop. RemoveMoneyBags moves a share from the waiting totals to a deposit, which counts as on
 * its way until MarkDepositAsBanked. Saves add that deposit back in, so a trip cut short loses
 * nothing. Saving runs on pause, on save requests, on leaving the café and on destruction.
 */
#include "cafe/areas/MoneyCollectionPointController.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "cafe/CafeController.h"
#include "cafe/LandingSquash.h"
#include "cafe/SavedValues.h"
#include "core/pools/ObjectPoolProject.h"
#include "flow/GameController.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(MoneyCollectionPointController)

namespace {

constexpr float BAG_JUMP_HEIGHT = 1.5f;
constexpr float BAG_JUMP_SECONDS = 0.35f;
/// Far more than play can reach, and far from an overflow.
constexpr int MOST_SAVED_BAGS = 1'000'000'000;

std::string BagCountKey(GameDefines::ECafe cafe) { return "MONEY_BAGS_" + EnumText(cafe); }
std::string BagMoneyKey(GameDefines::ECafe cafe) { return "SK_CPM" + EnumText(cafe); }

bool ArePoolsReady() {
    return ObjectPoolProject::_pInstance() && ObjectPoolProject::_pInstance()->_pPoolsReadyForUse();
}

}  // namespace

void MoneyCollectionPointController::OnCreate() {
    using Self = MoneyCollectionPointController;
    WithInstance::OnCreate();
    // Kept for the object's life, so that late saves still go to this café's keys.
    _cafe = GameController::_pCurrentCafe();
    OnApplicationPauseManager::RegisterOnPauseCallBack<&Self::SaveMoneyBags>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&Self::SaveMoneyBags>(*this);
    CafeController::_OnExitCafe->Add<&Self::OnExitCafe>(*this);
    SaveManager::_OnDeleteSave->Add<&Self::OnDeleteSave>(*this);
    if (_moneyText) _moneyText->SetText("");
    Load();
    StartRoutine(ShowSavedBags());
}

void MoneyCollectionPointController::OnDestroy() {
    using Self = MoneyCollectionPointController;
    // The café runs on while the next scene loads: what was banked since the exit must not wait here again.
    SaveMoneyBags();
    WithInstance::OnDestroy();
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&Self::SaveMoneyBags>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&Self::SaveMoneyBags>(*this);
}

void MoneyCollectionPointController::Load() {
    _moneyBags = SavedValues::LoadNumber(BagCountKey(_cafe), 0, 0, MOST_SAVED_BAGS);
    _money = SaveManager::LoadField<double>(BagMoneyKey(_cafe));
    // NaN is not less than zero, so only isfinite catches it.
    if (!std::isfinite(_money) || _money < 0) {
        Log::Warning(fmt::format("[MoneyCollectionPointController] The bags cannot hold {}", _money));
        _money = 0;
    }
}

Routine MoneyCollectionPointController::ShowSavedBags() {
    while (!ArePoolsReady()) co_await NextFrame();
    // Fills up only what is lacking: with 20 bags counted and 3 lying, 17 are added.
    for (int i = NumShownBags(); i < MostShownBags(); ++i) AddMoneyBagAtRandomPosition({});
}

void MoneyCollectionPointController::SaveMoneyBags() {
    // Otherwise the next pause or the destruction would write the deleted values back.
    if (_isSaveDeleted) return;
    // What the manager carries lies here again at the next visit.
    SaveManager::SaveField(BagCountKey(_cafe), _moneyBags + _bagsOnTheirWay);
    SaveManager::SaveField(BagMoneyKey(_cafe), _money + (IsDepositOnItsWay() ? _depositMoney : 0));
}

void MoneyCollectionPointController::OnExitCafe(GameDefines::ECafe) {
    SaveMoneyBags();
    // Only the objects go back to the pool; the totals stay for the save in OnDestroy.
    RemoveFromPile(NumShownBags());
}

void MoneyCollectionPointController::AddMoneyBag(Ref<SceneObject> startPoint, double amount) {
    ++_moneyBags;
    _money += amount;
    AddMoneyBagAtRandomPosition(startPoint);
}

void MoneyCollectionPointController::AddMoneyBagAtRandomPosition(Ref<SceneObject> startPoint) {
    // A _bagArea of 4 by 2 gives offsets of -2 to 2 along x and -1 to 1 along z.
    const Vec2 half = _bagArea / 2.0f;
    const Vec3 target =
        Position() + _bagAreaOffset + Vec3{Random::Range(-half.x, half.x), 0, Random::Range(-half.y, half.y)};
    const Ref<SceneObject> bag = ObjectPoolProject::GetObjectFromPool(ePooledObjects::MONEYBAG);
    if (!bag) return;
    bag->SetParent(&Object());
    bag->SetPosition(startPoint ? startPoint->Position() : target);
    if (!startPoint) return AddToPile(bag);
    Tween::Jump(*bag, target, BAG_JUMP_HEIGHT, 1, BAG_JUMP_SECONDS).Eased(Ease::LINEAR).OnComplete(*this, [this, bag] {
        SquashOnLanding(*bag);
        AddToPile(bag);
    });
}

void MoneyCollectionPointController::AddToPile(Ref<SceneObject> bag) {
    // The pile may be full, or the manager took this bag's money while it was in the air.
    if (NumShownBags() >= MostShownBags()) return ObjectPoolProject::ReturnObjectToPool(ePooledObjects::MONEYBAG, bag);
    _moneyBagPrefabs.push_back(bag);
}

// Takes the oldest first; count must not exceed the pile, or the iterator runs past its end.
void MoneyCollectionPointController::RemoveFromPile(int count) {
    const auto end = _moneyBagPrefabs.begin() + count;
    for (auto bag = _moneyBagPrefabs.begin(); bag != end; ++bag) {
        ObjectPoolProject::ReturnObjectToPool(ePooledObjects::MONEYBAG, *bag);
    }
    _moneyBagPrefabs.erase(_moneyBagPrefabs.begin(), end);
}

void MoneyCollectionPointController::RemoveMoneyBags(int& numBags) {
    const int shown = NumShownBags();
    // The last trip also takes the bags that are counted but not shown.
    const bool takesAll = shown <= MAX_MONEY_BAGS_MANAGER_CAN_CARRY;
    _bagsOnTheirWay = takesAll ? _moneyBags : MAX_MONEY_BAGS_MANAGER_CAN_CARRY;
    _depositMoney = 0;
    // Of 60 bags worth 600 with 50 shown, 5 go for 600 / 60 * 5 = 50. The last trip takes the
    // exact total, so no rounding remainder stays behind.
    if (IsDepositOnItsWay()) _depositMoney = takesAll ? _money : _money / _moneyBags * _bagsOnTheirWay;
    _money -= _depositMoney;
    // Comes after the division above, which needs the count from before the trip.
    _moneyBags -= _bagsOnTheirWay;

    // Can be less than _bagsOnTheirWay: with 5 shown and 15 counted, all 15 are taken but numBags
    // is 5. With none shown, the number taken is used, up to the same limit.
    numBags = std::min(shown > 0 ? shown : _bagsOnTheirWay, MAX_MONEY_BAGS_MANAGER_CAN_CARRY);
    RemoveFromPile(std::min(shown, numBags));
}
