#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/io/Json.h"
#include "platform/object/Callback.h"
#include "platform/object/Ref.h"

class ScreenBase;

/// A page of the debug menu, as its maker describes it.
struct DebugPage {
    struct Button {
        /// Asked each time the button is shown.
        std::function<std::string()> text;
        std::function<void()> onPress;
    };
    std::string name;
    bool isSingleColumn = false;
    /// Shown with a button that asks again.
    std::function<std::string()> infoText;
    std::vector<Button> buttons;
};

/// What this folder needs from parts of the game that build on it. Each of them fills in its own line when the program
/// starts, and one that is missing is passed over:
///
///     static const bool isLinked = (OnlineLinks::isFirstLaunch = &FirstLaunchChecker::_pIsFirstLaunch, true);
struct OnlineLinks {
    static inline bool (*isFirstLaunch)() = nullptr;
    /// Changes texts of the game while it runs.
    static inline void (*applyTextPatch)(const Json& patch) = nullptr;
    static inline void (*showPopupOverlay)(const Ref<ScreenBase>& screen, Callback<> onFlowEnd) = nullptr;
    /// In place of a root page of the same name.
    static inline void (*showDebugPage)(const DebugPage& page) = nullptr;
};
