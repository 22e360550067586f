/*
 * Runs the stock of both rooms through the same code: a room carries the state, and its kind
 * supplies the names and balancing functions. A countdown that runs out starts a delivery, whose
 * routine drives the van in, lets crates hop to the floor and then starts the next countdown. An
 * item counts as stock only when its crate lands, and leaves again when a cook fetches it.
 * OnCreate has to set the kinds before the start-up job runs, because loading, filling and timing
 * all read them.
 */
#include "cafe/kitchen/StoreRoomController.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/LandingSquash.h"
#include "cafe/SavedValues.h"
#include "core/pools/ObjectPoolProject.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/GameData.h"
#include "persistence/SaveManager.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/base/Random.h"
#include "platform/frame/Sequence.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(StoreRoomController)

namespace {

constexpr std::string_view FOOD_EVENT_ID_PREFIX = "FOOD_STORE_EVENT";
constexpr std::string_view DRINK_EVENT_ID_PREFIX = "DRINK_STORE_EVENT";

constexpr std::string_view ANIMATION_FOOD_TRUCK_IN = "FoodDeliveryTruckIn";
constexpr std::string_view ANIMATION_FOOD_TRUCK_OUT = "FoodDeliveryTruckOut";
constexpr std::string_view ANIMATION_FOOD_TRUCK_IN_SMALL = "FoodDeliveryTruckInSmall";
constexpr std::string_view ANIMATION_FOOD_TRUCK_OUT_SMALL = "FoodDeliveryTruckOutSmall";
constexpr std::string_view ANIMATION_DRINK_TRUCK_IN = "DrinkDeliveryTruckIn";
constexpr std::string_view ANIMATION_DRINK_TRUCK_OUT = "DrinkDeliveryTruckOut";
constexpr std::string_view ANIMATION_DRINK_TRUCK_IN_SMALL = "DrinkDeliveryTruckInSmall";
constexpr std::string_view ANIMATION_DRINK_TRUCK_OUT_SMALL = "DrinkDeliveryTruckOutSmall";

constexpr float CRATE_JUMP_HEIGHT = 1.5f;
constexpr int CRATE_HOPS = 2;
constexpr float CRATE_JUMP_SECONDS = 0.5f;
/// Far more than any store room is meant to hold.
constexpr int MOST_SAVED_ITEMS = 100'000;

bool IsCafeDataLoaded() { return static_cast<bool>(GameController::_pCurrentCafeData()); }
const GameData& StoreBalance() { return *GameController::_pGameData(); }

}  // namespace

// The function pointers look the balance up at each call, so the two constants below can be built
// before any game data is loaded.
struct StoreRoomController::Kind {
    std::string_view eventIdPrefix, saveKeyPrefix;
    std::string_view truckIn, truckOut, truckInSmall, truckOutSmall;
    ePooledObjects cratePool;

    int (*cap)();
    int (*initAmount)();
    double (*deliveryInterval)(int level);
    double (*unloadSeconds)(int level);
    // Percent of the cap that one van brings: 25 with a cap of 40 makes a load of 10.
    double (*fillPercentage)(int level);
};

const StoreRoomController::Kind StoreRoomController::FOOD_ROOM{
    .eventIdPrefix = FOOD_EVENT_ID_PREFIX,
    .saveKeyPrefix = "STORE_FOOD_ITEMS_",
    .truckIn = ANIMATION_FOOD_TRUCK_IN,
    .truckOut = ANIMATION_FOOD_TRUCK_OUT,
    .truckInSmall = ANIMATION_FOOD_TRUCK_IN_SMALL,
    .truckOutSmall = ANIMATION_FOOD_TRUCK_OUT_SMALL,
    .cratePool = ePooledObjects::FOODBOX,
    .cap = [] { return StoreBalance().GetFoodStoreCap(); },
    .initAmount = [] { return StoreBalance()._pFoodStoreInitAmount(); },
    .deliveryInterval = [](int level) { return StoreBalance().GetFoodStoreDeliveySpeed(level); },
    .unloadSeconds = [](int level) { return StoreBalance().GetFoodStoreUnloadSpeed(level); },
    .fillPercentage = [](int level) { return StoreBalance().GetFoodStoreFillPercentage(level); },
};

const StoreRoomController::Kind StoreRoomController::DRINK_ROOM{
    .eventIdPrefix = DRINK_EVENT_ID_PREFIX,
    .saveKeyPrefix = "STORE_DRINK_ITEMS_",
    .truckIn = ANIMATION_DRINK_TRUCK_IN,
    .truckOut = ANIMATION_DRINK_TRUCK_OUT,
    .truckInSmall = ANIMATION_DRINK_TRUCK_IN_SMALL,
    .truckOutSmall = ANIMATION_DRINK_TRUCK_OUT_SMALL,
    .cratePool = ePooledObjects::BARREL,
    .cap = [] { return StoreBalance().GetDrinkStoreCap(); },
    .initAmount = [] { return StoreBalance()._pDrinkStoreInitAmount(); },
    .deliveryInterval = [](int level) { return StoreBalance().GetDrinkStoreDeliveySpeed(level); },
    .unloadSeconds = [](int level) { return StoreBalance().GetDrinkStoreUnloadSpeed(level); },
    .fillPercentage = [](int level) { return StoreBalance().GetDrinkStoreFillPercentage(level); },
};

Vec3 StoreRoomController::_pFoodcollectionPosition() const { return _food.collectionPoint->Position(); }
Vec3 StoreRoomController::_pDrinkcollectionPosition() const { return _drink.collectionPoint->Position(); }

void StoreRoomController::OnCreate() {
    WithInstance::OnCreate();
    _food.kind = &FOOD_ROOM;
    _drink.kind = &DRINK_ROOM;
    OnApplicationPauseManager::RegisterOnPauseCallBack<&StoreRoomController::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&StoreRoomController::Save>(*this);
    CafeController::_OnExitCafe->Add<&StoreRoomController::OnExitCafe>(*this);
    SaveManager::_OnDeleteSave->Add<&StoreRoomController::OnDeleteSave>(*this);
}

void StoreRoomController::OnDestroy() {
    WithInstance::OnDestroy();
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&StoreRoomController::Save>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&StoreRoomController::Save>(*this);
}

// The order matters: Load sets the count that FillWithCrates turns into crates and UpdateText
// shows.
void StoreRoomController::RunStartUpJob() {
    Initialise();
    for (Room* room : {&_food, &_drink}) {
        Load(*room);
        FillWithCrates(*room);
        UpdateText(*room);
    }
    _isInitialised = true;
}

void StoreRoomController::Initialise() {
    if (!IsCafeDataLoaded()) return;
    for (Room* room : {&_food, &_drink}) {
        // The café's name is part of the id, so each café has a countdown of its own.
        room->eventId = ForOpenCafe(room->kind->eventIdPrefix);
        // A timer that is already running is left alone, so calling this again does not put the
        // delivery off.
        if (!TimedEventController::IsTimedEventActive(room->eventId)) StartCountdown(*room);
    }
}

std::string StoreRoomController::ForOpenCafe(std::string_view prefix) {
    return fmt::format("{0}{1}", prefix, EnumText(GameController::_pCurrentCafe()));
}

void StoreRoomController::Load(Room& room) {
    if (!IsCafeDataLoaded()) return;
    // From here on Save writes this room. Without café data the key stays as it was.
    room.saveKey = ForOpenCafe(room.kind->saveKeyPrefix);
    room.numItems = SavedValues::LoadNumber(room.saveKey, room.kind->initAmount(), 0, MOST_SAVED_ITEMS);
}

void StoreRoomController::Save() {
    if (!IsCafeDataLoaded()) return;
    for (const Room* room : {&_food, &_drink}) {
        // Crates in the air are paid into the save at once: 12 items on the floor and 3 still
        // flying are stored as 15, so closing the game in mid-delivery loses none.
        if (!room->saveKey.empty()) SaveManager::SaveField(room->saveKey, room->numItems + room->numItemsInFlight);
    }
}

// Without this, the next pause or café exit would write the old counts back into the deleted save.
// Loading a room sets its key again.
void StoreRoomController::OnDeleteSave() {
    _food.saveKey.clear();
    _drink.saveKey.clear();
}

void StoreRoomController::OnExitCafe(GameDefines::ECafe) {
    Save();
    // Clearing the floor gives the crates back to the pool but takes nothing off the item count.
    // Crates still in flight merely move from one counter to the other, so the sum just saved
    // stays right.
    RemoveAllCrates(_food);
    RemoveAllCrates(_drink);
}

void StoreRoomController::GetStoreRoomItem(KitchenWorker::EWorkArea workArea, int amount) {
    // Any work area other than the bar draws on the food room.
    Room& room = workArea == KitchenWorker::EWorkArea::BAR ? _drink : _food;
    // Both counts fall together, so the stock free for new orders does not change: 10 items with 4
    // allocated leave 6 free, and after fetching 3 there are 7 with 1 allocated, still 6. The
    // amount must have been allocated before, or the allocated count drops too low.
    room.numAllocatedItems -= amount;
    room.numItems -= amount;
    RemoveCrates(room, amount);
    // Comes last because removing a crate that is still in the air lands it and raises the count.
    UpdateText(room);
}

void StoreRoomController::PrepareForFtue() {
    const Ref<StoreRoomController> store = _pInstance();
    if (!store || !IsCafeDataLoaded()) return;
    for (Room* room : {&store->_drink, &store->_food}) {
        store->TopUp(*room);
        UpdateText(*room);
    }
}

void StoreRoomController::TopUp(Room& room) {
    const int missing = room.kind->initAmount() - room.numItems;
    // A room that already holds the starting amount or more keeps its stock and its crates.
    if (missing <= 0) return;
    // The floor is cleared first because FillWithCrates lays a crate for every item held, not just
    // for those added.
    RemoveAllCrates(room);
    room.numItems += missing;
    FillWithCrates(room);
}

void StoreRoomController::FillWithCrates(Room& room) {
    if (room.numItems <= 0) return;
    // A saved count may be far more than a room holds.
    const int count = std::min(room.numItems, std::max(room.kind->cap(), room.kind->initAmount()));
    // With a cap of 50 and a starting amount of 20, a saved count of 80 lays 50 crates, while
    // numItems stays at 80.
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> crate = ObjectPoolProject::GetObjectFromPool(room.kind->cratePool);
        // The item still counts when the pool has no crate for it, so a room can hold more items
        // than crates.
        if (!crate) continue;
        crate->SetPosition(GetRandomStorePosition(room));
        room.crates.push_back({crate, {}});
    }
}

void StoreRoomController::RemoveCrates(Room& room, int amount) {
    // The oldest crates go first. The clamp covers rooms with fewer crates than items: asking for
    // 5 where 3 lie removes 3, and a negative amount removes none.
    const auto end = room.crates.begin() + std::clamp(amount, 0, static_cast<int>(room.crates.size()));
    for (auto crate = room.crates.begin(); crate != end; ++crate) {
        // One that is still in the air lands first: it must count, and must not be moved once it is lent again.
        crate->flight.Finish();
        ObjectPoolProject::ReturnObjectToPool(room.kind->cratePool, crate->object);
    }
    // Erased in one go after the loop, so the iterators stay valid. Landing a crate changes only
    // the counts and the text, never this list.
    room.crates.erase(room.crates.begin(), end);
}

Vec3 StoreRoomController::GetRandomStorePosition(const Room& room) const {
    // The second measure of the area runs along z: 4 by 6 gives x from -2 to 2 and z from -3 to 3
    // around the middle. The offset is added as it is, not turned with the object.
    const Vec2 half = room.storeArea / 2.0f;
    return Position() + room.storeAreaOffset + Vec3{Random::Range(-half.x, half.x), 0, Random::Range(-half.y, half.y)};
}

void StoreRoomController::UpdateText(const Room& room) {
    if (room.itemsText) room.itemsText->SetText(std::to_string(room.numItems));
}

void StoreRoomController::OnUpdate() {
    // The id is empty until Initialise has run with café data, and there is no countdown to follow
    // before that.
    if (!_drink.eventId.empty()) UpdateCountdown(_drink);
    if (!_food.eventId.empty()) UpdateCountdown(_food);
}

void StoreRoomController::UpdateCountdown(Room& room) {
    float remaining = 0;
    // StartDelivery removes the timer, so a countdown that has run out sets off one delivery and
    // not one in each frame.
    if (TimedEventController::TryGetEventTime(room.eventId, remaining) && remaining <= 0) StartDelivery(room);
    if (!room.deliveryProgress) return;
    const float interval = remaining > 0 ? DeliveryInterval(room) : 0;
    // With an interval of 60 and 15 remaining the bar stands at 0.75. With no time left it is
    // full, which also avoids dividing by zero.
    room.deliveryProgress->SetFillAmount(interval > 0 ? 1 - remaining / interval : 1);
}

float StoreRoomController::DeliveryInterval(const Room& room) {
    return static_cast<float>(room.kind->deliveryInterval(room.level));
}

void StoreRoomController::SetDeliverySchedule(bool isFoodDelivery) { StartCountdown(isFoodDelivery ? _food : _drink); }

void StoreRoomController::StartCountdown(const Room& room) {
    if (IsCafeDataLoaded()) TimedEventController::AddEventTimer(room.eventId, DeliveryInterval(room));
}

void StoreRoomController::MakeDelivery(GameDefines::EStoreRoomType type) {
    StartDelivery(type == GameDefines::EStoreRoomType::FOOD ? _food : _drink);
}

void StoreRoomController::StartDelivery(Room& room) {
    // Due countdowns and direct requests both come through here, and the flag lets only one van at
    // a time serve a room.
    if (!IsCafeDataLoaded() || room.isDelivering) return;
    room.isDelivering = true;
    // A van sent early must not leave the old countdown running. Deliver starts a new one when the
    // van leaves.
    TimedEventController::RemoveEventTimer(room.eventId);
    StartRoutine(Deliver(&room));
}

Routine StoreRoomController::Deliver(Room* room) {
    const Kind& kind = *room->kind;
    // Cap, unloading time and load are read once, so a level gained while the van is under way
    // counts from the next delivery.
    const int cap = kind.cap();
    const auto unloadSeconds = static_cast<float>(kind.unloadSeconds(room->level));
    // Halves round to the even number in the default rounding mode: 25 percent of 50 is 12.5 and
    // becomes 12.
    const int load = SaturatingCast<int>(std::nearbyint(kind.fillPercentage(room->level) * cap / 100));
    const Ref<ClipPlayer> truck = room->truckAnimation;
    if (!truck) co_return;

    while (room->numItems >= cap) co_await NextFrame();
    // The van waits outside until the room is below its cap. The delivering flag stays set
    // meanwhile, so no second van is sent.
    truck->Play(_isSmallCafe ? kind.truckInSmall : kind.truckIn);
    co_await WaitWhile([truck] { return truck->IsPlaying(); });

    // Space is measured again after the drive, since cooks may have fetched items: with a cap of
    // 50, 45 items and a load of 12, only 5 crates come off. Over 10 seconds that is one every 2
    // seconds.
    const int count = std::min(load, cap - room->numItems);
    // The check also keeps the division from meeting a zero count.
    if (count > 0) UnloadDelivery(*room, count, unloadSeconds / static_cast<float>(count));
    co_await WaitSeconds(unloadSeconds);

    truck->Play(_isSmallCafe ? kind.truckOutSmall : kind.truckOut);
    room->isDelivering = false;
    // The next interval starts only now, so driving in and unloading come on top of it.
    StartCountdown(*room);
}

void StoreRoomController::UnloadDelivery(Room& room, int count, float step) {
    // All crates are taken from the pool at once and stand at the van. The growing wait makes them
    // leave one by one: with a step of 2 the third starts after 4 seconds.
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> crate = ObjectPoolProject::GetObjectFromPool(room.kind->cratePool);
        // Unlike when the floor is filled, no crate here means no item, because only a landing
        // adds one.
        if (!crate) continue;
        crate->SetPosition(room.truckDeliveryPoint->Position());
        const Vec3 place = GetRandomStorePosition(room);
        const Tween flight =
            Sequence()
                .Wait(static_cast<float>(i) * step)
                .Append(
                    Tween::Jump(*crate, place, CRATE_JUMP_HEIGHT, CRATE_HOPS, CRATE_JUMP_SECONDS).Eased(Ease::LINEAR))
                .OnComplete(*this, [&room, crate] {
                    // The room may be captured by reference because both rooms are members of the
                    // controller, not locals of the routine.
                    OnCrateLanded(room);
                    SquashOnLanding(*crate);
                });
        // Counted before it lands so that Save includes it. OnCrateLanded takes it off again.
        ++room.numItemsInFlight;
        room.crates.push_back({crate, flight});
    }
}

// Moves one item from the air to the floor. The sum of the two counters, which is what gets saved,
// stays the same.
void StoreRoomController::OnCrateLanded(Room& room) {
    --room.numItemsInFlight;
    ++room.numItems;
    UpdateText(room);
}
