/*
 * Finds the next touch on the way to a purchase from what the game shows at that moment. Buy opens
 * the area's panel first, by its arrows or by a tap in the café, and presses the button for the
 * purchase once the right panel is open. The shopper remembers no progress of its own, so the same
 * call is repeated until the thing is bought, and a touch that missed is simply made again. Reach
 * closes whatever is open before it touches the café.
 */
#include "tests/robot/RobotShopper.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <map>
#include <string>

#include "cafe/CafeController.h"
#include "cafe/areas/WorldTaps.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "platform/input/HitBox.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/CafeUpgradePanel.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/UpgradeSlot.h"
#include "tests/robot/RobotHand.h"

namespace {
using Track = Purchase::Track;

/// For a table that is further away, closing the panel and tapping it is quicker than the arrows.
constexpr int MOST_ARROW_PRESSES = 4, OUT_OF_REACH = INT_MAX;

// TABLE_PAGE is built from PANEL and has to stay below it, since the globals of a file get their
// values in order.
const std::string PANEL = "ScreenOverlayAreas/Safe/Slide/Root/Column/";
const std::string TABLE_PAGE = PANEL + "Pages/Table/Bought/Middle/";
const std::map<Track, std::string> TABLE_TABS = {{Track::SEAT, "Seats"},
                                                 {Track::DECOR, "Decor"},
                                                 {Track::CONDIMENT, "Cutlery"},
                                                 {Track::PLANTS, "Plants"},
                                                 {Track::LIGHTING, "Lighting"}};

ScreenOverlayAreas& Panel() { return *ScreenOverlayAreas::_pInstance(); }

// Null while the panel is closed, even if the café still has a current area.
Ref<CafeAreaBase> OpenArea() {
    return IsScreenShowing<ScreenOverlayAreas>() ? CafeController::_pInstance()->_pCurrentCafeArea() : nullptr;
}

Ref<Tile> AsBoughtTable(Ref<CafeAreaBase> area) { return area && area->IsBought() ? area.As<Tile>() : nullptr; }

bool IsZoneOnOffer() { return CafeUpgradePanel::_pInstance()->Object().IsActive(); }

/// From the open panel to that of the area: above 0 to the right, below 0 to the left.
int ArrowPressesTo(Ref<CafeAreaBase> area) {
    // Without the first test, the missing area of a zone would equal that of a closed panel and
    // count as 0 presses away.
    if (area && area == OpenArea()) return 0;
    const Ref<Tile> from = AsBoughtTable(OpenArea()), to = AsBoughtTable(area);
    if (!from || !to) return OUT_OF_REACH;
    const int tables = CafeController::NumOfTablesPurchased();
    // The tables form a ring, and adding their number keeps the difference from going below 0. Of
    // 10 tables, from 2 to 9 is 7 to the right, more than half, and so becomes -3: three to the
    // left. From 9 to 2 is 3 to the right.
    const int right = (to->_pTableNumber() - from->_pTableNumber() + tables) % tables;
    const int presses = right <= tables / 2 ? right : right - tables;
    return std::abs(presses) <= MOST_ARROW_PRESSES ? presses : OUT_OF_REACH;
}
}  // namespace

const Purchase& RobotShopper::ChooseFrom(const std::vector<Purchase>& list) {
    // A new café counts as -1 and so beats even the open panel at 0. Among equals the first wins,
    // so if all are out of reach, the order of the list decides. The result refers into the list,
    // which has to outlive it.
    return *std::ranges::min_element(list, {}, [](const Purchase& purchase) {
        return purchase.cafe != GameDefines::ECafe::NULL_ ? -1 : std::abs(ArrowPressesTo(purchase.area));
    });
}

void RobotShopper::Buy(const Purchase& purchase) {
    // A zone's purchase has no area, so this must come before the area is used.
    if (purchase.zone) return BuyZone(*purchase.zone);
    CafeAreaBase& area = *purchase.area;
    if (purchase.area != OpenArea()) {
        OpenPanel(area);
    } else if (!area.IsBought()) {
        _hand.Press(Panel()._pTablePurchaseButton());
    } else if (purchase.track == Track::NULL_) {
        BuyLevels(area, purchase.level);
    } else {
        BuyStep(area, purchase.track);
    }
}

void RobotShopper::BuyZone(TableZone& zone) {
    // One call taps the zone in the café, and a later one finds the offer open. "Close" is pressed
    // only if "Money" cannot be.
    if (!IsZoneOnOffer()) return Reach(*zone.Object().Find("Tap area"));
    _hand.PressAny(CafeUpgradePanel::_pInstance()->Object(), {"Money", "Close"});
}

// To reach level 5, the hold ends at level 4. The condition has its own Ref because the area may
// go away while the game runs, which ends the hold too.
void RobotShopper::BuyLevels(CafeAreaBase& area, int level) {
    // Lifting the finger buys one more.
    _hand.Hold(Panel()._pCurrentAreaContent()->_pUpgradeBtn(),
               [held = Ref<CafeAreaBase>(&area), level] { return !held || held->_pLevel() >= level - 1; });
}

void RobotShopper::BuyStep(CafeAreaBase& area, Track track) {
    if (area._pAreaType() == GameDefines::EAreaType::TABLE) {
        // A table shows one track at a time, so one call opens the tab and the next one buys.
        // Other areas are searched for the slot of the track.
        const bool isTabOpen = AreaPanelTable::_pSelectedUpgradeType() == track;
        _hand.Press(TABLE_PAGE + (isTabOpen ? "Card/Page/Track/Money" : TABLE_TABS.at(track)));
        return;
    }
    for (const Ref<UpgradeSlot>& slot : Panel().Object().GetAllBelow<UpgradeSlot>()) {
        if (slot->_pUpgradeType() == track && _hand.Press(slot->_pUpgradeButton())) return;
    }
}

void RobotShopper::BuyInteriorDesign(bool isForAdvert) {
    // The panel of any bought table will do, so an open one is used and otherwise the first is
    // opened. The premium tab is the one that has no track.
    if (!AsBoughtTable(OpenArea())) return OpenPanel(*CafeController::_pInstance()->SortedTileList().front());
    const bool isTabOpen = AreaPanelTable::_pSelectedUpgradeType() == Track::NULL_;
    const char* button = isForAdvert ? "Card/Page/Premium/Advert" : "Card/Page/Premium/Gold";
    _hand.Press(TABLE_PAGE + (isTabOpen ? button : "Premium"));
}

void RobotShopper::OpenPanel(CafeAreaBase& area) {
    const int presses = ArrowPressesTo(&area);
    if (presses == OUT_OF_REACH) return Reach(area.Object());
    // Presses one arrow a call, however many are needed. The next call counts again from the table
    // that is open by then.
    _hand.Press(PANEL + (presses > 0 ? "Arrows/Right" : "Arrows/Left"));
}

// Closes one thing a call. True means that something was open, not that it has gone, so the café
// should not be touched in the same call.
bool RobotShopper::ClearView() {
    if (IsScreenShowing<ScreenOverlayAreas>()) {
        _hand.Press(Panel()._pCloseButton());
        return true;
    }
    if (!IsZoneOnOffer()) return false;
    _hand.PressAny(CafeUpgradePanel::_pInstance()->Object(), {"Close"});
    return true;
}

void RobotShopper::Reach(SceneObject& object) {
    if (ClearView() || WorldTaps::IsCameraPanning() || !WorldTaps::DoesCameraAllow()) return;
    // No free spot means that the object is out of view or covered. Dragging needs its hit box to
    // aim at.
    if (!_hand.TapInWorld(object)) _hand.DragTowards(object.GetBelow<HitBox>()->Centre());
}
