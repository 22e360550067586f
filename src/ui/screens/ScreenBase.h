#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Colour.h"
#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Canvas;
class CanvasGroup;
class IScreenTweener;
class ScreenFlow;
namespace TovixEngine {
class JobCounter;
}

/// The base of all screens, of the layers that are shown together with one, and of the overlays that open above them.
///
/// A hidden screen's object is switched off. A shown one belongs to one flow, until it has left completely. Without
/// movements, showing and leaving are over when the call returns.
class ScreenBase : public Component {
public:
    MEMBER_ENUM(ScreenTweenType, Idle = 0, TweenIn = 1, TweenOut = 2)
    using Filter = std::function<bool(ScreenBase&)>;

    Event<> _pOnShowScreen, _pOnShowComplete, _pOnExitScreen, _pOnExitComplete;
    Event<bool> _pOnLayoutChanged;
    static inline PerRun<Event<ScreenBase&>> _pOnScreenDepthChanged;

    bool _pIsShowing() const { return _isShowing; }
    bool _pIsManualShow() const { return _isManualShow; }
    ScreenTweenType _pCurrentTweenType() const { return _tweenType; }
    bool _pIsTweening() const { return _tweenType != ScreenTweenType::Idle; }
    bool IsReadyToExitTransition() const { return _isReadyToExitTransition; }
    const Ref<Canvas>& _pCanvas() const { return _canvas; }
    /// Higher ones lie above lower ones, screens and flows alike.
    int _pDepth() const { return _uiScreenDepth; }
    const std::string& _pScreenName() const { return Name(); }
    /// Only ever shown as a part of another screen.
    bool _pIsLayer() const { return _isLayer; }
    /// Empty while it is hidden.
    const std::shared_ptr<ScreenFlow>& _pScreenFlow() const { return _screenFlow; }
    const std::vector<Ref<ScreenBase>>& _pLayers() const { return _layers; }

    // ---- for flows and their transitions

    /// Refused, with an error line and without the callback, while it is shown in another flow.
    void ShowScreen(const std::shared_ptr<ScreenFlow>& screenFlow, bool isScreenTransition, Callback<> onComplete);
    bool CanShowIn(const std::shared_ptr<ScreenFlow>& screenFlow) const;
    /// Answers the seconds of the longest way out, or -1.
    float ExitScreen(bool isScreenTransition, bool isForceExitImmediate);
    /// Away at once, and nobody is told that it was shown.
    void CancelShowScreen();
    /// From whatever moves it, at the end of a movement without a fixed length.
    void EndTweenIn();
    void EndTweenOut();
    /// The flow has ended: a late call for its end must not reach whoever uses it next.
    void ForgetFlow(const ScreenFlow& screenFlow);

    // ---- layers

    /// Also shows it, when this screen is shown.
    void AddLayer(Ref<ScreenBase> layer);
    void RemoveLayer(Ref<ScreenBase> layer);
    void RemoveAllLayers();
    void SetLayers(const std::vector<Ref<ScreenBase>>& layers);
    void ForEachLayer(bool includeSelf, const std::function<void(ScreenBase&)>& action, const Filter& filter = {});
    /// The action reports its end through the callback that it gets. Empty when all have done so by the end of the
    /// call.
    std::shared_ptr<TovixEngine::JobCounter> ForEachLayerAsync(
        bool includeSelf, const std::function<void(ScreenBase&, Callback<>)>& action, Callback<> onComplete,
        const Filter& filter = {});
    Ref<ScreenBase> FindLayer(bool includeSelf, const Filter& predicate = {});

    // ---- for the game

    void Navigate(Ref<ScreenBase> nextScreen, bool doClearHistory, bool doAddCurrentScreenToHistory,
                  Callback<> onComplete = {});
    void NavigateBack(Callback<> onComplete = {});
    /// How a screen closes itself: its flow shows nothing any more, and that of an overlay is over.
    void EndFlow(Callback<> onComplete = {});
    void ShowPopupOverlay(Ref<ScreenBase> popupOverlay, Callback<> onShowComplete = {},
                          Callback<> onPopupOverlayEnd = {});
    /// First to this screen, then to its layers, until one has handled it.
    void NotifyDeviceBackButtonPressed(bool& isHandled);
    void RegisterScreen() { OnRegisterScreen(); }

    /// A colour between two neighbours of the list, which closes to a ring.
    static Colour getColourFromArray(const std::vector<Colour>& colours, float decimalProgress);
    /// "myScreenName" as "My Screen Name".
    static std::string formatCamelCaseForDebug(std::string_view camelCase);

    /// All screens that were made together are known now.
    virtual void OnNewScreensRegistered() {}
    virtual void OnRegisterScreen() {}
    /// Once, before the screen is first shown.
    virtual void OnInitialise() {}

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    virtual void OnShowScreen() { _pOnShowScreen.Raise(); }
    virtual void OnExitScreen() { _pOnExitScreen.Raise(); }
    virtual void OnScreenShowComplete();
    virtual void OnScreenExitComplete();
    /// The next screen may come, though this one may still be seen.
    virtual void OnScreenSoftExitComplete() { _onNextSoftExitComplete.CallAll(); }
    virtual void OnDeviceBackButtonPressed(bool& /*isHandled*/) {}

    float _pAlpha() const;
    void _pAlpha(float alpha);
    void _pDepth(int depth);
    void NotifyLayoutChanged(bool hasContentChanged) { _pOnLayoutChanged.Raise(hasContentChanged); }
    /// The key itself when there is no such text.
    static std::string Localise(const std::string& key);

    bool _isVisible = false;
    Ref<CanvasGroup> _panel;
    bool _isReadyToExitTransition = true;

private:
    void Initialise();
    bool IsLeaving() const { return _tweenType == ScreenTweenType::TweenOut; }
    std::shared_ptr<ScreenFlow> FlowFor(const char* operation) const;

    bool _isManualShow = false;
    CallbackList<> _onNextShowComplete, _onNextHardExitComplete, _onNextSoftExitComplete;
    std::vector<Ref<IScreenTweener>> _tweeners;
    bool _isShowing = false;
    bool _initialised = false;
    // Moments of unscaled time; -1 when there is none.
    double _screenHardExitTime = 0, _screenSoftExitTime = 0, _screenStartTime = 0;
    Ref<Canvas> _canvas;
    int _uiScreenDepth = 0;
    bool _isLayer = false;
    std::shared_ptr<ScreenFlow> _screenFlow;
    /// Kept when the screen is hidden, so that it can still navigate.
    std::shared_ptr<ScreenFlow> _screenFlowForNavigateEndFlow;
    std::vector<Ref<ScreenBase>> _layers;
    ScreenTweenType _tweenType = ScreenTweenType::Idle;

    FIELDS(Component, _canvas, _uiScreenDepth, _isLayer)
};
