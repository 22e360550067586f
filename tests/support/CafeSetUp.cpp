/*
 * Builds up the open café by calling its areas directly, without going through screens. BuyTable
 * finds a free place and BuyTrack raises one upgrade track, and BuyEverything repeats these until
 * tables, tracks and areas have reached their ends. A café must be open, since the work is done on
 * the instances of its controllers. BringAdvertTab stands apart: it sets the usual pause aside and
 * draws until the wanted tab shows.
 */
#include "tests/support/CafeSetUp.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/Management.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/goals/GoalsController.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/GameController.h"
#include "gamedata/BoostData.h"
#include "platform/object/ClassRegistry.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/adverts/BoostTabController.h"
#include "tutorial/FtueController.h"

namespace {
using Track = GameDefines::EAreaUpgradeType;

constexpr int LAST_AREA_LEVEL = 99;

// Goes through the zones in order and unlocks one only when it gets there, which means that the
// places in earlier zones are taken. When none is left it throws, so callers never get an empty
// reference.
Ref<Tile> FreePlace() {
    for (const Ref<TableZone>& zone : CafeController::_pInstance()->_pTableZones()) {
        if (!zone->_pIsUnlocked()) zone->Unlock();
        for (const Ref<Tile>& place : zone->Tiles()) {
            if (!place->IsBought()) return place;
        }
    }
    throw std::logic_error("all tables are bought");
}

void BuyAllTracks(CafeAreaBase& area) {
    for (const auto& track : area._pUpgrades()) CafeSetUp::BuyTrack(area, track->_pUpgradeType());
}
}  // namespace

void CafeSetUp::SkipLessons() { FtueController::QuitFtue(); }

void CafeSetUp::SilenceGoals() { GoalsController::_pInstance()->SetEnabled(false); }

Ref<Tile> CafeSetUp::BuyTable(int seats) {
    IAPBundleController::_pInstance()->ExpireBundleOffer(PurchaseFacadeBridge::EPurchaseItemId::BUNDLE_CAFE_EXPANSION);
    SilenceGoals();
    const Ref<Tile> table = FreePlace();
    table->LevelUp();
    // Starts at 1 because the table's own level-up counts as the first seat: seats = 2 makes one
    // upgrade, and seats = 1 makes none.
    for (int seat = 1; seat < seats; ++seat) table->UpgradeAreaItem(Track::SEAT);
    return table;
}

void CafeSetUp::BuyTrack(CafeAreaBase& area, Track track) {
    // Both are filled by the call below: the level the track has now and the last one to buy. For
    // a table the last one is replaced by its own maximum less one, so a maximum of 4 gives 3.
    int level = 0, last = 0;
    area.GetAreaUpgradeLevels(track, level, last);
    // The tracks of tables have their caps in the café's own data.
    if (area._pAreaType() == GameDefines::EAreaType::TABLE) last = area.GetAreaUpgrade(track)->_pMaxLevel() - 1;
    // From level 1 with a last of 3 this buys twice. A track that is already there is left alone,
    // so calling again does no harm.
    for (; level < last; ++level) area.UpgradeAreaItem(track);
}

// The tables are bought first, since the loop over the tiles then raises the tracks of each. The
// other areas are brought to their last level before their tracks are bought.
void CafeSetUp::BuyEverything() {
    while (CafeController::NumOfTablesPurchased() < ALL_TABLES) BuyTable();
    for (const Ref<Tile>& table : CafeController::_pInstance()->_pTiles()) {
        for (const Track track : {Track::SEAT, Track::DECOR, Track::CONDIMENT, Track::PLANTS, Track::LIGHTING})
            BuyTrack(*table, track);
    }
    const Ref<CafeAreaBase> areas[] = {Kitchen::_pInstance(), Bar::_pInstance(), Management::_pInstance(),
                                       FrontOfHouse::_pInstance()};
    for (const Ref<CafeAreaBase>& area : areas) {
        while (area->_pLevel() < LAST_AREA_LEVEL) area->LevelUp();
        BuyAllTracks(*area);
    }
}

void CafeSetUp::BringAdvertTab(GameDefines::EBoostType type) {
    constexpr int MOST_DRAWS = 200;
    BoostData& data = *GameController::_pBoostData();
    // No tab comes within the first pause of a run.
    float& pause = *static_cast<float*>(ClassInfo::Of(data)->Field("_timeBetweenTabsAppearing")->address(&data));
    // The reference points into the game's live boost data, so writing 0 here changes the pause
    // that the controller reads. The usual value is kept to be put back at the end.
    const float usualPause = std::exchange(pause, 0.0f);
    const SceneObject& tab = *ScreenLayerMainHUD::_pInstance()->Object().Find("Safe/Advert tabs/" + EnumText(type));
    // Draws at least once, even if the tab is already up, and then until it is active. The draw is
    // random, so after 200 tries without the tab it throws instead of going on for ever.
    for (int draw = 0; draw == 0 || !tab.IsActive(); ++draw) {
        if (draw == MOST_DRAWS) throw std::logic_error("the tab is never drawn");
        BoostTabController::_pInstance()->InitialiseTabs();
        BoostTabController::_pInstance()->TryShowBoostTab();
    }
    pause = usualPause;
}
