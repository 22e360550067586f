#pragma once

#include "core/startup/InstantJob.h"
#include "platform/object/Component.h"

class ScreenFacade;

/// A start-up job that adds a page to the debug menu, on which all screens can be hidden for a clean picture.
class ScreenFacadeToggle final : public Component, public InstantJob {
public:
    void AddDebugMenu();

protected:
    void RunStartUpJob() override { AddDebugMenu(); }

private:
    Ref<ScreenFacade> _screenFacade;

    FIELDS(Component)
};
