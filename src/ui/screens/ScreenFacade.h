#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "core/jobs/JobCounter.h"
#include "core/pools/ObjectPool.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Canvas;
class ScreenBase;
class ScreenFlow;

/// The front of all screens. Full screens replace one another in the main flow; overlays open above them, each in a
/// flow of its own. It outlives the scenes:
///
///     Facades<ScreenFacade>::Instance()->ShowPopupOverlay(settings, {},
///     Callback<>::To<&Hud::OnSettingsClosed>(*this));
class ScreenFacade final : public Component {
public:
    static inline PerRun<Event<ScreenBase&>> _pOnRegisterScreen;
    static inline PerRun<Event<>> _pOnCurrentScreenChanged, _pOnCurrentLocationChanged;

    const Ref<Canvas>& _pUIMainCanvas() const { return _uiMainCanvas; }
    /// The topmost screen that is no layer.
    const Ref<ScreenBase>& _pCurrentScreen() const { return _currentScreen; }
    /// The names of all that is shown, from the bottom up: "ScreenCafeRoot.ScreenSettings".
    const std::string& _pCurrentLocation() const { return _currentLocation; }
    const std::string& _pPreviousLocation() const { return _previousLocation; }
    const std::shared_ptr<ScreenFlow>& _pMainScreenFlow() const { return _mainScreenFlow; }
    /// An overlay is open.
    bool _pMoreThanOneFlowActive() const { return _activeScreenFlows.size() > 1; }
    bool _pIsAnyScreenTweening() const;

    // ---- the main flow

    void ShowScreen(std::string_view screenName, bool doClearHistory, bool doAddCurrentScreenToHistory,
                    Callback<> onComplete = {});
    void ShowScreen(Ref<ScreenBase> screen, bool doClearHistory, bool doAddCurrentScreenToHistory,
                    Callback<> onComplete = {});
    void ShowPreviousScreen(Callback<> onComplete);
    void ShowNoScreen(bool doClearHistory, bool doAddCurrentScreenToHistory, Callback<> onComplete);

    // ---- overlays

    /// Refused, with an error line and without the callbacks, when the screen is open already or too many are.
    void ShowPopupOverlay(Ref<ScreenBase> screen, Callback<> onShowComplete = {}, Callback<> onFlowEnd = {});
    bool IsScreenOnTop(const ScreenBase& screen) const;

    // ---- finding

    /// Each flow's screen and its layers. The action may open and close others; what has closed meanwhile is passed
    /// over.
    void ForEachActiveScreen(const std::function<void(ScreenBase&)>& action);
    Ref<ScreenBase> FindActiveScreen(const std::function<bool(ScreenBase&)>& predicate);
    template <class T>
    Ref<T> FindActiveScreenOfType() {
        return FindActiveScreen([](ScreenBase& screen) { return dynamic_cast<T*>(&screen) != nullptr; })
            .template As<T>();
    }
    Ref<ScreenBase> FindScreen(std::string_view screenName) const;
    /// The first one of exactly this class.
    template <class T>
    Ref<T> GetScreenInstance() const {
        const auto found = _screenSingletons.find(typeid(T));
        return found == _screenSingletons.end() ? Ref<T>() : found->second.template As<T>();
    }

    // ---- making

    /// A hidden copy on the main canvas.
    Ref<ScreenBase> LoadScreenPrefab(const ScreenBase& prefab);
    /// Between these two, all new screens count as made together.
    void BeginRegisteringScreens() { _screenRegistrationJobs.BeginJob(); }
    void EndRegisteringScreens() { _screenRegistrationJobs.EndJob(); }
    /// By a screen that is being destroyed.
    void DropScreen(ScreenBase& screen);

    /// The place on a canvas that lies under a point of the window, in pixels from its lower left corner. Without a
    /// canvas, that of the main one.
    bool ScreenToCanvasWorldPoint(Vec2 screenPoint, Vec3& worldPoint, Ref<Canvas> canvas = {}) const;
    /// The deeper ones are drawn first.
    static void RefreshScreenOrder(const std::vector<Ref<ScreenBase>>& screens);

    /// All active flows side by side; to be called from an OnGui.
    void DebugRender() const;

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    using Flow = std::shared_ptr<ScreenFlow>;

    void RegisterScreen(ScreenBase& screen);
    void OnEndScreenRegistrationJobs();
    void CheckRefreshScreenOrder();
    void OnScreenDepthChanged(ScreenBase&) { CheckRefreshScreenOrder(); }
    void OnScreenChanged();
    void RefreshActiveScreenOrder();
    void RefreshCurrentScreen();
    void RefreshCurrentLocation();
    void OnDeviceBackButtonPressed(bool& isHandled);
    Flow MakeFlow();
    Flow CreateScreenFlow(Callback<> onFlowEnd);
    void DestroyScreenFlow(const Flow& screenFlow);

    std::vector<Ref<ScreenBase>> _screens;
    std::unordered_map<std::type_index, Ref<ScreenBase>> _screenSingletons;
    Ref<Canvas> _uiMainCanvas;
    TovixEngine::JobCounter _screenRegistrationJobs{[this] { OnEndScreenRegistrationJobs(); }};
    int _screenFlowCountMax = 4;
    std::unique_ptr<TovixEngine::ObjectPool<Flow>> _screenFlowPool;
    Flow _mainScreenFlow;
    std::vector<Flow> _activeScreenFlows;
    Ref<ScreenBase> _currentScreen;
    std::string _currentLocation, _previousLocation;
    /// Ends of overlays that went with their scene: told when that scene is gone.
    CallbackList<> _lateFlowEnds;
    bool _isDropping = false;

    FIELDS(Component, _uiMainCanvas, _screenFlowCountMax)
};
