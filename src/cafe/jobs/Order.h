#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "platform/base/Maths.h"
#include "platform/object/Ref.h"

class CafeMenuItem;
class Customer;
class KitchenBase;
class SceneObject;
class Tile;

/// What one table has ordered, on its way to the kitchen or the bar and back: the same item for each of its customers.
/// Always held by a shared pointer.
class Order final : public std::enable_shared_from_this<Order> {
public:
    Order(Ref<Tile> tile, std::vector<Ref<Customer>> customers, Ref<CafeMenuItem> item)
        : _item(item), _tile(tile), _customers(std::move(customers)) {}

    /// Hands the order back to its station, which lets the food fly from the origin to the pass.
    void OnOrderCooked(Vec3 origin);
    /// The kitchen for food, the bar for all else. None when the café lacks it.
    Ref<KitchenBase> Station() const;

    Ref<CafeMenuItem> _pItem() const { return _item; }
    Ref<Tile> _pTile() const { return _tile; }
    const std::vector<Ref<Customer>>& _pCustomers() const { return _customers; }

    // Set by the station once the order is cooked.
    int _pFoodOnPassIndex() const { return _foodOnPassIndex; }
    void _pFoodOnPassIndex(int index) { _foodOnPassIndex = index; }
    /// One for each customer; an entry may be empty.
    const std::vector<Ref<SceneObject>>& _pFoodStack() const { return _foodObjects; }
    void _pFoodStack(std::vector<Ref<SceneObject>> foodObjects) { _foodObjects = std::move(foodObjects); }
    Vec3 _pOrderPickupPosition() const { return _orderPickupPosition; }
    void _pOrderPickupPosition(Vec3 position) { _orderPickupPosition = position; }

private:
    int _foodOnPassIndex = 0;
    Ref<CafeMenuItem> _item;
    Ref<Tile> _tile;
    std::vector<Ref<Customer>> _customers;
    std::vector<Ref<SceneObject>> _foodObjects;
    Vec3 _orderPickupPosition{0};
};
