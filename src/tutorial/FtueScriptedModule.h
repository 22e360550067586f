#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/Event.h"
#include "platform/object/Ref.h"
#include "tutorial/FtueData.h"
#include "tutorial/FtueModuleBase.h"

class Button;
class ScreenBase;
class UiRect;

/// A lesson that is written as a script, FtueStage, from the steps here:
///
///     co_await ReturnToCafe();
///     co_await Say("FTUE_RESEARCH1");
///     co_await PointAt(button, [this] { return _isPressed; });
///     OnFinish();
///
/// However it ends, the buttons that it has locked are free again and it listens to nothing any more.
class FtueScriptedModule : public FtueModuleBase {
public:
    EModuleType _pModuleType() const final { return _type; }
    std::string _pManagerText() const override;

    /// Starts the script. A lesson that listens to events calls this last.
    void OnStart() override;
    void OnUpdate() override;
    /// Also reports to the controller.
    void OnFinish() override;

protected:
    /// The seconds that the camera takes to glide or to zoom.
    static constexpr float CAMERA_SECONDS = 1;
    static constexpr float SHORT_PAUSE = 0.5f, PAUSE = 1;

    explicit FtueScriptedModule(EModuleType type) : _type(type) {}

    virtual Routine FtueStage() = 0;

    // ---- beginning and end

    /// For Initialise: nothing in the café takes a tap, the camera stands still, no advert is offered, and the manager
    /// may speak. A lesson then clears what it needs.
    void BlockCafe();
    /// For CanStart, when the player knows it already. Answers false.
    bool SkipAsNotNeeded();
    /// Saves the lesson as completed, though it goes on.
    void MarkCompleted();
    /// Gives back all that the lesson holds, without telling the controller.
    void CleanUp();

    /// Until the lesson ends.
    template <class... Args, class Listener>
    void Listen(Event<Args...>& event, Listener listener) {
        event.Add(*this, listener);
        _subscriptions.push_back([this, &event] { event.RemoveAll(*this); });
    }
    template <class... Args>
    void SetFlagOn(Event<Args...>& event, bool& flag) {
        Listen(event, [&flag](Args...) { flag = true; });
    }

    // ---- screens and camera

    static void ClosePanels();
    /// Closes the panels, and waits until the player has closed whatever else covers the café.
    Routine ReturnToCafe();
    static void MoveCamera(Vec3 position);
    static void ZoomTo(float fieldOfView);
    static void ResetZoom();
    /// Position and zoom.
    static void ResetCamera();
    /// Glides and zooms there, and waits for that.
    Routine FocusCamera(FtueData::CameraData focus);

    // ---- the manager; nodes are constants

    void ShowLine(std::string_view node);
    Routine WaitForDismissal();
    Routine Say(std::string_view node);

    // ---- the hand

    struct Target {
        Vec3 position{0};
        /// The screen that it is on. None for a place in the café.
        Ref<ScreenBase> screen;
    };
    static Target TargetOf(const UiRect& rect);
    static Target TargetOf(Button& button);

    /// Keeps the hand on the target, wherever that moves, until it is done.
    template <class Where, class Done>
    Routine PointUntil(Where target, Done isDone) {
        while (!isDone()) {
            ShowHand(target());
            co_await NextFrame();
        }
        CloseFtueScreen();
    }
    /// The same. It gives up when the button goes away, so that nobody waits for a press that cannot come.
    template <class Done>
    Routine PointAt(Ref<Button> button, Done isDone) {
        return PointUntil([button] { return TargetOf(*button); },
                          [button, isDone] { return isDone() || !IsThere(button); });
    }
    /// The same, and no other button works meanwhile.
    template <class Done>
    Routine PointOnlyAt(Ref<Button> button, Done isDone) {
        DisableAllButtonsExcept(button);
        co_await PointAt(button, isDone);
        EnableAllButtons();
    }
    /// Until the button, the only one that works, has been pressed.
    Routine AskForPress(Ref<Button> button);

    // ---- buttons

    /// All that are active now, in place of an earlier lock. The manager can always be dismissed, and a goal claimed.
    void DisableAllButtonsExcept(Ref<Button> focused);
    void DisableAllButtons() { DisableAllButtonsExcept({}); }
    void EnableAllButtons();
    static void DisableHudExcept(Ref<Button> exception = {});
    static void EnableHud();

    /// The list opens by itself after a claim, and its close button rests during lessons. So it is closed for the
    /// player, unless this is set.
    bool _usesGoalsList = false;
    std::string_view _managerNode;

private:
    static bool IsThere(Ref<Button> button);
    static bool IsUnderOtherOverlay(const Target& target);
    void ShowHand(Target target);

    EModuleType _type;
    Routine _stage;
    /// Each ends one.
    std::vector<std::function<void()>> _subscriptions;
    std::vector<Ref<Button>> _buttonsToDisable;
    bool _isManagerScreenClosed = false;
    bool _isButtonPressed = false;
};
