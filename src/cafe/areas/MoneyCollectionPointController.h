#pragma once

#include <algorithm>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"

class RichText;

/// The spot where waiters drop the money bags of paid tables, and from which the manager takes them to the vault.
class MoneyCollectionPointController final : public WithInstance<MoneyCollectionPointController> {
public:
    Ref<SceneObject> _pMoneyDropPoint() const { return _moneyDropPoint; }
    Ref<SceneObject> _pMoneyCollectionPoint() const { return _moneyCollectionPoint; }
    /// How many wait; more than are shown when the pile is full.
    int _pMoneyBags() const { return _moneyBags; }
    /// What the manager took last.
    double _pDepositMoney() const { return _depositMoney; }

    /// With a start point the bag hops from there onto the pile.
    void AddMoneyBag(Ref<SceneObject> startPoint, double amount);
    /// Hands the manager one trip's bags, and sets the deposit to their worth.
    void RemoveMoneyBags(int& numBags);
    /// From RemoveMoneyBags until the manager has banked what he took.
    bool IsDepositOnItsWay() const { return _bagsOnTheirWay > 0; }
    void MarkDepositAsBanked() { _bagsOnTheirWay = 0; }
    void SaveMoneyBags();

    void OnCreate() override;
    void OnDestroy() override;

private:
    static constexpr int MAX_MONEY_BAGS = 50;
    static constexpr int MAX_MONEY_BAGS_MANAGER_CAN_CARRY = 5;

    void Load();
    Routine ShowSavedBags();
    void OnDeleteSave() { _isSaveDeleted = true; }
    void OnExitCafe(GameDefines::ECafe cafe);

    int NumShownBags() const { return static_cast<int>(_moneyBagPrefabs.size()); }
    int MostShownBags() const { return std::min(_moneyBags, MAX_MONEY_BAGS); }
    void AddMoneyBagAtRandomPosition(Ref<SceneObject> startPoint);
    void AddToPile(Ref<SceneObject> bag);
    void RemoveFromPile(int count);

    Ref<SceneObject> _moneyDropPoint, _moneyCollectionPoint;
    Ref<RichText> _moneyText;
    /// Width and depth of the floor that the bags lie on, and its middle as seen from here.
    Vec2 _bagArea{0};
    Vec3 _bagAreaOffset{0};

    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
    bool _isSaveDeleted = false;
    int _moneyBags = 0;
    double _money = 0;
    double _depositMoney = 0;
    int _bagsOnTheirWay = 0;
    /// The bags on the floor, oldest first.
    std::vector<Ref<SceneObject>> _moneyBagPrefabs;

    FIELDS(Component, _moneyDropPoint, _moneyCollectionPoint, _moneyText, _bagArea, _bagAreaOffset)
};
