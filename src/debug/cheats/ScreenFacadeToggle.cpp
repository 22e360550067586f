/*
 * Adds a page with one button to the debug menu, which switches the scene object of the
 * ScreenFacade on and off; without a ScreenFacade no page is added.
 */
#include "debug/cheats/ScreenFacadeToggle.h"

#include <memory>

#include "core/singletons/Facades.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/object/Registration.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(ScreenFacadeToggle)

void ScreenFacadeToggle::AddDebugMenu() {
    _screenFacade = Facades<ScreenFacade>::Instance();
    if (!_screenFacade) return;
    const Ref<SceneObject> root = _screenFacade->Object();
    const auto page = std::make_shared<TovixDebugMenu>("UI");
    // The caption is a function, so it can follow the present state; a root that is gone reads
    // SHOW.
    page->AddButton([root] { return root && root->IsActive() ? "HIDE" : "SHOW"; },
                    [root] {
                        if (root) root->SetActive(!root->IsActive());
                    });
    TovixDebugMenuManager::RegisterRootDebugMenu(page);
}
