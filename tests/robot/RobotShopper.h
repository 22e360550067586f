#pragma once

#include <vector>

#include "platform/object/Ref.h"
#include "tests/robot/ShoppingList.h"

class CafeAreaBase;
class RobotHand;
class SceneObject;
class TableZone;
class Tile;

/// Knows the way to everything that a café sells. Each call makes the next touch on that way, if one can be made yet.
class RobotShopper {
public:
    explicit RobotShopper(RobotHand& hand) : _hand(hand) {}

    /// Of a list that is not empty: a new café, else what is in the open panel or a few tables on, else the best.
    static const Purchase& ChooseFrom(const std::vector<Purchase>& list);

    /// In the open café.
    void Buy(const Purchase& purchase);
    void BuyInteriorDesign(bool isForAdvert);
    /// Closes an area's panel or a zone's offer. False when neither is open.
    bool ClearView();
    /// Taps an object of the café, or drags it into view.
    void Reach(SceneObject& object);

private:
    void BuyZone(TableZone& zone);
    void BuyLevels(CafeAreaBase& area, int level);
    void BuyStep(CafeAreaBase& area, Purchase::Track track);
    void OpenPanel(CafeAreaBase& area);

    RobotHand& _hand;
};
