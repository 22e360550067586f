#include "tests/robot/Tour.h"

#include <fmt/format.h>

#include <filesystem>
#include <functional>
#include <vector>

#include "app/Options.h"
#include "app/Stage.h"
#include "cafe/areas/CafeAreaBase.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/IAPBundle.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/ScreenOverlayLockedArea.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "screens/overlays/progression/ScreenOverlayNewMenuItem.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {

using Way = std::function<void(GameRun&)>;

struct Stop {
    std::string screen;
    /// From the café with nothing open. Without one the screen is put up directly: those that come by themselves.
    Way way = {};
    /// Tells several pictures of one screen apart.
    std::string view = {};
};

const std::string HUD = "ScreenLayerMainHUD/Safe/", TOP_BAR = "ScreenLayerTopMain/Safe/Column/";
const std::string SETTINGS = HUD + "Column/Settings", SETTINGS_BOARD = "ScreenOverlaySettings/Window/Board/";

ScreenFacade& Screens() { return *Facades<ScreenFacade>::Instance(); }

Way Taps(std::vector<std::string> paths) {
    return [paths](GameRun& game) {
        for (const std::string& path : paths) game.Tap(path);
    };
}

Way TapArea(GameDefines::EAreaType type) {
    return [type](GameRun& game) {
        for (const Ref<CafeAreaBase>& area : ObjectRegistry::FindAll<CafeAreaBase>()) {
            if (area->_pAreaType() != type || (type == GameDefines::EAreaType::TABLE && !area->IsBought())) continue;
            CameraController::_pInstance()->AutoMoveCamera(area->_pTapPosition());
            game.app.RunFor(1.1);
            game.TapAt(Vec2(Camera::Main()->ToScreen(area->_pTapPosition())));
            game.app.RunFor(1);
            // A bubble may hang over the spot and take the tap.
            if (!game.Location().ends_with("OverlayAreas")) area->OnPressed();
            return;
        }
    };
}

using Offer = PurchaseFacadeBridge::EPurchaseItemId;

Way TapSeasonalOffer(Offer offer) {
    return [offer](GameRun& game) {
        IAPBundleController::_pInstance()->GetBundleByPurchaseId(offer)->SetExpiry("2030-03-06 23:59");
        game.app.RunFor(0.1);
        game.Tap(HUD + "Left edge/Offers/" + EnumText(offer));
    };
}

void OfferExpansion(GameRun&) { IAPBundleController::_pInstance()->TryShowBundleOffer(Offer::BUNDLE_CAFE_EXPANSION); }

void BuildUpCafe(GameRun& game) {
    for (int table = 0; table < 3; ++table) CafeSetUp::BuyTable(2);
    CurrencyController::_pInstance()->AddMoney(18'400, GameDefines::EAddCurrencyReason::REWARD);
    game.app.RunFor(30);
}

void ClaimGoals(GameRun& game) {
    for (int goal = 0; goal < 10 && game.Location().ends_with("CompletedGoal"); ++goal) {
        game.Tap("ScreenOverlayCompletedGoal/Window/Board/Claim");
        game.app.RunFor(2);
    }
}

/// Goals that are reached already come up over the list first.
void OpenGoals(GameRun& game) {
    for (int attempt = 0; attempt < 10 && !game.Location().ends_with("OverlayGoals"); ++attempt) {
        game.Tap(HUD + "Places/Goals");
        game.app.RunFor(2);
        ClaimGoals(game);
    }
}

void OpenTableStyles(GameRun& game) {
    TapArea(GameDefines::EAreaType::TABLE)(game);
    game.app.RunFor(1);
    game.Tap("ScreenOverlayAreas/Safe/Slide/Root/Column/Pages/Table/Bought/Top/Card/Style");
}

void ShowLockedArea(GameRun&) {
    ScreenOverlayLockedArea::_pInstance()->SetArea(GameDefines::EAreaType::TAKE_AWAY);
    TryShowOverlay<ScreenOverlayLockedArea>();
}

void ShowManager(GameRun&) { ScreenOverlayManager::_pInstance()->SetManagerTextAndShowScreen("Welcome to your café!"); }

void ShowNewDish(GameRun&) {
    const auto dishes = InventoryController::GetAllResearchableItems(GameController::_pCurrentCafe());
    ScreenOverlayNewMenuItem::_pInstance()->InitialiseCard(dishes.at(0));
    TryShowOverlay<ScreenOverlayNewMenuItem>();
}

std::vector<Stop> Stops() {
    using Area = GameDefines::EAreaType;
    return {
        {"ScreenOverlayExpansionBundle", OfferExpansion},
        {"ScreenCafeRoot", BuildUpCafe},
        {"ScreenOverlaySettings", Taps({SETTINGS})},
        {"ScreenOverlaySettings", Taps({SETTINGS, SETTINGS_BOARD + "Settings/Language"}), "-languages"},
        {"ScreenOverlayCafeMenu", Taps({HUD + "Places/Menu"})},
        {"ScreenOverlayResearch", Taps({HUD + "Places/Research"})},
        {"ScreenOverlayCustomise", Taps({HUD + "Places/Customise"})},
        {"ScreenOverlayCompletedGoal", Taps({HUD + "Places/Goals"})},
        {"ScreenOverlayGoals", OpenGoals},
        {"ScreenOverlayPremiumShop", Taps({HUD + "Places/Shop"})},
        {"ScreenOverlayHappinessRewardRoad", Taps({TOP_BAR + "Happiness/Visuals"})},
        {"ScreenOverlayAreas", TapArea(Area::TABLE), "-table"},
        {"ScreenOverlayAssignTable", OpenTableStyles},
        {"ScreenOverlayAreas", TapArea(Area::KITCHEN), "-kitchen"},
        {"ScreenOverlayAreas", TapArea(Area::BAR), "-bar"},
        {"ScreenOverlayAreas", TapArea(Area::MANAGEMENT), "-management"},
        {"ScreenOverlayAreas", TapArea(Area::FRONT_OF_HOUSE), "-front-of-house"},
        {"ScreenOverlayLockedArea", ShowLockedArea},
        {"ScreenOverlayBoost", Taps({HUD + "Column/Boost"})},
        {"ScreenOverlayApologeticFreeGold"},
        {"ScreenOverlayEarnings"},
        {"ScreenOverlayHireStaff"},
        {"ScreenOverlayRemoveAds"},
        {"ScreenOverlayXmasBundle", TapSeasonalOffer(Offer::BUNDLE_XMAS)},
        {"ScreenOverlayBundleBlackFriday", TapSeasonalOffer(Offer::BUNDLE_BLACK_FRIDAY_OFFER)},
        {"ScreenOverlayOfflineEarnings", [](GameRun& game) { game.StayAway(3600); }},
        {"ScreenOverlayWelcomeBonus"},
        {"ScreenOverlayAnnouncement"},
        {"ScreenOverlayInventoryReward"},
        {"ScreenOverlayNewMenuItem", ShowNewDish},
        {"ScreenOverlayManager", ShowManager},
        {"ScreenOverlayLocalNotifications"},
        {"ScreenOverlayRateThisApp"},
        {"ScreenSettings"},
        {"ScreenForceUpdate"},
        {"ScreenMap", Taps({TOP_BAR + "Map"})},
    };
}

void ChooseLanguage(GameRun& game, const std::string& language) {
    if (language.empty()) return;
    Taps({SETTINGS, SETTINGS_BOARD + "Settings/Language", SETTINGS_BOARD + "Languages/Names/" + language})(game);
}

/// The back key first; a screen that waits for an answer is taken down.
void ReturnToCafe(GameRun& game) {
    const auto isCover = [](ScreenBase& screen) {
        const std::string& name = screen.Name();
        return name != "ScreenCafeRoot" && name != "ScreenOverlayFtue" && !name.starts_with("ScreenLayer");
    };
    ClaimGoals(game);
    for (int press = 0; press < 3 && Screens().FindActiveScreen(isCover); ++press) game.PressBack();
    if (const Ref<ScreenBase> cover = Screens().FindActiveScreen(isCover)) Screens().DropScreen(*cover);
    game.app.RunFor(1);
}

bool Reach(GameRun& game, const Stop& stop) {
    ReturnToCafe(game);
    if (stop.way) {
        stop.way(game);
    } else if (const Ref<ScreenBase> screen = Screens().FindScreen(stop.screen)) {
        Screens().ShowPopupOverlay(screen);
    }
    game.app.RunFor(3);
    return game.Location().ends_with(stop.screen);
}

}  // namespace

bool RunTour(const Files::Path& folder, const std::string& language, Vec2 size) {
    std::filesystem::create_directories(folder);
    TestDevice device;
    GameRun game(device, size);
    Options options;
    options.isOffscreen = true;
    options.width = static_cast<int>(size.x);
    options.height = static_cast<int>(size.y);
    Stage stage(game.app, options);
    stage.SetDrawing(false);
    const auto shoot = [&](const std::string& name) { return stage.Shoot((folder / (name + ".png")).string()); };

    game.app.RunFor(1);
    bool isWhole = shoot("ScreenLoadingInitial");
    game.GoToCafe();
    game.app.RunFor(3);
    ChooseLanguage(game, language);
    for (const Stop& stop : Stops()) {
        if (Reach(game, stop) && shoot(stop.screen + stop.view)) continue;
        fmt::print(stderr, "No picture of {}{}: the tour stands at {}\n", stop.screen, stop.view, game.Location());
        isWhole = false;
    }
    return isWhole;
}
