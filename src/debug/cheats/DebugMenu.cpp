/*
 * Builds the game's root pages for the debug menu and registers them. AddDebugMenu describes each
 * page through AddRootPage, and the buttons run the small helpers above it or flip a static flag.
 * Nothing is given or reset until a button is pressed.
 */
#include "debug/cheats/DebugMenu.h"

#include <memory>

#include "core/singletons/Facades.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/GlobalDefines.h"
#include "online/DefaultSceneLoader.h"
#include "persistence/SaveManager.h"
#include "platform/object/Registration.h"
#include "promo/ProjectOstrevoFacade.h"
#include "screens/hud/loading/ScreenLoadingInitial.h"
#include "services/ads/ProjectAdFacade.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(DebugMenu)

namespace {
void GiveMoney(double amount) {
    // Without a currency controller, the button does nothing.
    if (CurrencyController::_pExists())
        CurrencyController::_pInstance()->AddMoney(amount, GameDefines::EAddCurrencyReason::INITIAL);
}

void GiveGold(double amount) {
    if (CurrencyController::_pExists())
        CurrencyController::_pInstance()->AddGold(amount, GameDefines::EAddCurrencyReason::INITIAL);
}

void StartAfresh() {
    // The game is reset before the loading screen is asked for, so the front end is loaded after
    // the old progress has been dealt with. The load itself is handed to ShowScreen as a callback.
    if (const Ref<GameController> game = GameController::_pInstance()) game->ResetGame();
    const auto loadFrontEnd = Callback<>::Unowned(
        [] { DefaultSceneLoader::LoadLevel("FrontEnd", /*isAsync=*/true, /*isAdditive=*/false, /*isReload=*/true); });
    Facades<ScreenFacade>::Instance()->ShowScreen(ScreenLoadingInitial::_pInstance(), /*doClearHistory=*/true,
                                                  /*doAddCurrentScreenToHistory=*/true, loadFrontEnd);
}

template <class F>
void AddRootPage(const char* title, F&& addButtons) {
    const auto page = std::make_shared<TovixDebugMenu>(title);
    // The page gets its buttons before it is registered.
    addButtons(*page);
    TovixDebugMenuManager::RegisterRootDebugMenu(page);
}
}  // namespace

void DebugMenu::AddDebugMenu() {
    AddRootPage("MONEY", [](TovixDebugMenu& page) {
        page.AddButton("ADD 100M", [] { GiveMoney(1e8); });
        page.AddButton("ADD 1T", [] { GiveMoney(1e12); });
        page.AddButton("ADD 1Q", [] { GiveMoney(1e15); });
        // Only ever sets the saved flag to true; pressing it again does not take it back.
        page.AddButton("MAX OFFLINE EARNING", [] { SaveManager::SaveField(GlobalDefines::SK_OFFLINE_EARN_MAX, true); });
    });
    AddRootPage("REWARD VIDEOS", [](TovixDebugMenu& page) {
        // The label is a function because it depends on the flag. It names what a press will do:
        // "VIEW ALL" appears while skipping is on.
        page.AddButton([] { return *ProjectAdFacade::_isSkipAll ? "VIEW ALL" : "SKIP ALL"; },
                       [] { ProjectAdFacade::_isSkipAll = !*ProjectAdFacade::_isSkipAll; });
    });
    AddRootPage("GAME", [](TovixDebugMenu& page) { page.AddButton("RESET", StartAfresh); });
    AddRootPage("OSTREVO", [](TovixDebugMenu& page) {
        page.AddButton(
            [] {
                // Unlike the label for the videos, this one shows the present state: [X] means
                // that the refresh is on.
                return ProjectOstrevoFacade::_enableScheduledRefresh() ? "SCHEDULED REFRESH [X]"
                                                                       : "SCHEDULED REFRESH [ ]";
            },
            [] { ProjectOstrevoFacade::_enableScheduledRefresh() = !ProjectOstrevoFacade::_enableScheduledRefresh(); });
    });
    AddRootPage("GOLD", [](TovixDebugMenu& page) { page.AddButton("ADD 100M", [] { GiveGold(1e8); }); });
}
