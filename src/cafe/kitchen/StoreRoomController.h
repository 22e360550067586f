#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cafe/people/KitchenWorker.h"
#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/frame/Routine.h"
#include "platform/frame/Tween.h"

class ClipPlayer;
class Image;
class RichText;

/// The café's two store rooms, food and drink, and the vans that refill them. Every guest's order takes one item.
class StoreRoomController final : public WithInstance<StoreRoomController>, public InstantJob {
public:
    /// Tops both rooms up to a new café's stock, so that a lesson's order can be cooked.
    static void PrepareForFtue();

    bool _pIsInitialised() const { return _isInitialised; }
    int _pNumFoodItems() const { return _food.numItems; }
    int _pNumDrinkItems() const { return _drink.numItems; }
    /// The part of the stock that is promised to orders, but not fetched yet.
    int _pNumAllocatedFoodItems() const { return _food.numAllocatedItems; }
    int _pNumAllocatedDrinkItems() const { return _drink.numAllocatedItems; }
    int _pFoodStoreLevel() const { return _food.level; }
    void _pFoodStoreLevel(int level) { _food.level = level; }
    int _pDrinkStoreLevel() const { return _drink.level; }
    void _pDrinkStoreLevel(int level) { _drink.level = level; }
    Vec3 _pFoodcollectionPosition() const;
    Vec3 _pDrinkcollectionPosition() const;

    void AllocateFoodItem(int amount) { _food.numAllocatedItems += amount; }
    void AllocateDrinkItem(int amount) { _drink.numAllocatedItems += amount; }
    void RemoveFoodItem(int amount) { _food.numItems -= amount; }
    void RemoveDrinkItem(int amount) { _drink.numItems -= amount; }
    /// A cook takes allocated items off the floor.
    void GetStoreRoomItem(KitchenWorker::EWorkArea workArea, int amount);

    /// Sends the van now, unless it is already on its way.
    void MakeDelivery(GameDefines::EStoreRoomType type);
    void SetDeliverySchedule(bool isFoodDelivery);
    void UpdateFoodText() { UpdateText(_food); }
    void UpdateDrinksText() { UpdateText(_drink); }

    /// Starts the countdowns that do not run. A delivery that came due while the café was closed is not made.
    void Initialise();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    void RunStartUpJob() override;

private:
    /// The names and balancing values that tell the two rooms apart.
    struct Kind;

    /// A box or barrel on the floor, or on its way there.
    struct Crate {
        Ref<SceneObject> object;
        Tween flight;
    };

    struct Room {
        Ref<ClipPlayer> truckAnimation;
        Ref<SceneObject> collectionPoint, truckDeliveryPoint;
        Ref<RichText> itemsText;
        Ref<Image> deliveryProgress;
        /// Width and depth of the floor, and its middle as seen from the controller.
        Vec2 storeArea{0};
        Vec3 storeAreaOffset{0};

        const Kind* kind = nullptr;
        int numItems = 0;
        /// Unloaded, but not landed yet.
        int numItemsInFlight = 0;
        int numAllocatedItems = 0;
        int level = 0;
        bool isDelivering = false;
        std::string eventId;
        /// Empty before the count is loaded and after the saved game was deleted: nothing is written then.
        std::string saveKey;
        std::vector<Crate> crates;

        RECORD(truckAnimation, collectionPoint, truckDeliveryPoint, itemsText, deliveryProgress, storeArea,
               storeAreaOffset)
    };

    static const Kind FOOD_ROOM, DRINK_ROOM;

    static std::string ForOpenCafe(std::string_view prefix);
    static void Load(Room& room);
    void Save();
    void OnDeleteSave();
    void OnExitCafe(GameDefines::ECafe cafe);

    void FillWithCrates(Room& room);
    static void RemoveCrates(Room& room, int amount);
    static void RemoveAllCrates(Room& room) { RemoveCrates(room, static_cast<int>(room.crates.size())); }
    void TopUp(Room& room);
    Vec3 GetRandomStorePosition(const Room& room) const;
    static void UpdateText(const Room& room);

    void UpdateCountdown(Room& room);
    static float DeliveryInterval(const Room& room);
    static void StartCountdown(const Room& room);
    void StartDelivery(Room& room);
    Routine Deliver(Room* room);
    void UnloadDelivery(Room& room, int count, float step);
    static void OnCrateLanded(Room& room);

    bool _isSmallCafe = false;
    Room _food, _drink;
    bool _isInitialised = false;

    FIELDS(Component, _isSmallCafe, _food, _drink)
};
