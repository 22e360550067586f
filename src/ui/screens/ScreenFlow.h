#pragma once

#include <memory>
#include <vector>

#include "platform/object/Callback.h"
#include "platform/object/Event.h"
#include "platform/object/Ref.h"
#include "ui/screens/ScreenTransition.h"

class ScreenBase;

/// One path through the interface: it shows one screen at a time and remembers the earlier ones.
class ScreenFlow final : public std::enable_shared_from_this<ScreenFlow> {
public:
    /// After each change of the screen.
    Event<> _pOnScreenChanged;
    /// When the flow has ended and shows nothing any more.
    Event<> _pOnEnd;

    /// During a change, the screen that leaves, then the one that comes.
    Ref<ScreenBase> _pCurrentScreen() const;
    bool _pIsTransitioning() const { return _screenTransition._pCurrentStage() != ScreenTransition::EStage::NULL_; }
    bool _pIsTransitioningIn() const { return _screenTransition._pCurrentStage() == ScreenTransition::EStage::IN; }
    bool _pIsTransitioningOut() const { return _screenTransition._pCurrentStage() == ScreenTransition::EStage::OUT; }
    IScreenTransitionManager& _pTransitionManager() { return _screenTransition; }
    /// Comes with the change that is under way.
    const Ref<ScreenBase>& _pAwaitedScreen() const { return _screenTransition._pScreenIn(); }

    /// A new wish replaces one that is still being fulfilled; the callback of the old one is dropped.
    void ShowScreen(Ref<ScreenBase> nextScreen, bool doClearHistory, bool doAddCurrentScreenToHistory,
                    Callback<> onComplete);
    /// With nothing to go back to, only the callback comes.
    void ShowPreviousScreen(Callback<> onComplete);
    void ShowNoScreen(bool doClearHistory, bool doAddCurrentScreenToHistory, Callback<> onComplete);
    void End(Callback<> onComplete);
    void Reset();
    /// What it shows and has shown, as a column of boxes; to be called from an OnGui.
    void DebugRender(int leftX, int topY, int columnWidth, int lineHeight) const;

    /// The screen is being destroyed. A flow that shows it, or is about to, ends.
    void Drop(ScreenBase& screen);

private:
    static constexpr const char* LOG_TAG = "[ScreenFlow] ";
    void Transition(bool doClearHistory, bool doAddCurrent, Ref<ScreenBase> nextScreen, Callback<> onComplete);

    Ref<ScreenBase> _currentScreen;
    std::vector<Ref<ScreenBase>> _screenHistory;
    ScreenTransition _screenTransition;
};
