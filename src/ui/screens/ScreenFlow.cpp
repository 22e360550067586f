/*
 * Shows one screen at a time and remembers those to go back to. Each request ends up in
 * Transition, which moves the current screen into the transition and leaves _currentScreen empty
 * until the completion callback fills it again. An empty next screen means that nothing is to be
 * shown, which is also how a flow ends.
 */
#include "ui/screens/ScreenFlow.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/ui/Gui.h"
#include "ui/screens/ScreenBase.h"

Ref<ScreenBase> ScreenFlow::_pCurrentScreen() const {
    return _currentScreen ? _currentScreen : _screenTransition._pCurrentScreen();
}

void ScreenFlow::ShowScreen(Ref<ScreenBase> nextScreen, bool doClearHistory, bool doAddCurrentScreenToHistory,
                            Callback<> onComplete) {
    if (!nextScreen) {
        Log::Error(std::string(LOG_TAG) + "Null nextScreen");
        return;
    }
    // Clearing wins over adding. Otherwise the leaving screen would be pushed after the clearing,
    // and the history would still hold one entry.
    Transition(doClearHistory, doAddCurrentScreenToHistory && !doClearHistory, nextScreen, std::move(onComplete));
}

void ScreenFlow::ShowNoScreen(bool doClearHistory, bool doAddCurrentScreenToHistory, Callback<> onComplete) {
    Transition(doClearHistory, doAddCurrentScreenToHistory && !doClearHistory, {}, std::move(onComplete));
}

void ScreenFlow::ShowPreviousScreen(Callback<> onComplete) {
    // _currentScreen is also empty during a transition, so going back then changes nothing and
    // just reports completion.
    if (!_currentScreen || _screenHistory.empty()) {
        onComplete();
        return;
    }
    const Ref<ScreenBase> previous = _screenHistory.back();
    _screenHistory.pop_back();
    if (!previous) {
        Log::Error(std::string(LOG_TAG) + "Null prevScreen");
        return;
    }
    Transition(false, false, previous, std::move(onComplete));
}

void ScreenFlow::End(Callback<> onComplete) {
    Transition(false, true, {}, Callback<>::Unowned([this, onComplete] {
                   // Raised first: for an overlay, the handler has already given the flow back to
                   // the pool when onComplete runs.
                   _pOnEnd.Raise();
                   onComplete();
               }));
}

void ScreenFlow::Transition(bool doClearHistory, bool doAddCurrent, Ref<ScreenBase> nextScreen, Callback<> onComplete) {
    if (doClearHistory) _screenHistory.clear();
    const auto complete = [this, nextScreen, onComplete](const Ref<ScreenBase>& shown) {
        _currentScreen = shown;
        _pOnScreenChanged.Raise();
        // A screen was asked for but none came: the change is still announced, but onComplete is
        // withheld.
        const bool isRefused = nextScreen && !shown;
        if (!isRefused) onComplete();
    };
    if (_pIsTransitioningOut()) {
        _screenTransition.Modify(nextScreen, complete);
        return;
    }
    if (_pIsTransitioningIn()) _screenTransition.Cancel();
    // Emptied before Init, because a transition without movements may complete within that call
    // and set the new screen.
    const Ref<ScreenBase> leaving = std::exchange(_currentScreen, {});
    if (leaving && doAddCurrent) _screenHistory.push_back(leaving);
    _screenTransition.Init(shared_from_this(), leaving, nextScreen, complete);
}

void ScreenFlow::Reset() {
    _currentScreen = {};
    _pOnEnd.Clear();
    _screenHistory.clear();
    _screenTransition.Reset();
}

void ScreenFlow::Drop(ScreenBase& screen) {
    const Ref<ScreenBase> dropped = screen;
    const bool isAwaited = _pIsTransitioning() && _screenTransition._pScreenIn() == dropped;
    if (_currentScreen == dropped || isAwaited) End({});
    // Must follow End, which itself puts the leaving screen into the history; the other way round,
    // the dropped one would stay there.
    std::erase(_screenHistory, dropped);
}

void ScreenFlow::DebugRender(int leftX, int /*topY*/, int columnWidth, int lineHeight) const {
    const auto draw = [&](const Ref<ScreenBase>& screen, int y, const char* otherwise) {
        const Rect rect{static_cast<float>(leftX), static_cast<float>(y), static_cast<float>(columnWidth),
                        static_cast<float>(lineHeight)};
        Gui::Box(rect, screen ? screen->Name() : otherwise);
    };
    if (_pIsTransitioning()) {
        draw(_screenTransition._pScreenIn(), lineHeight / 2, "");
        draw(_screenTransition._pScreenOut(), lineHeight / 2 + lineHeight, "");
    } else {
        draw(_currentScreen, lineHeight, "");
    }
    // With a line height of 25, moving screens stand at 12 and 37, a resting one at 25, and the
    // history from 75 down, latest first.
    int y = 3 * lineHeight;
    for (auto screen = _screenHistory.rbegin(); screen != _screenHistory.rend(); ++screen, y += lineHeight) {
        draw(*screen, y, "null");
    }
}
