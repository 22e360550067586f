/*
 * Runs the life of a screen: shown, at rest, leaving, switched off. ShowScreen and ExitScreen
 * start the tweeners found below the screen and set _tweenType; OnUpdate ends the movement when
 * its time is over, or a tweener without a fixed length calls EndTweenIn or EndTweenOut. Both ways
 * meet in OnScreenShowComplete and OnScreenExitComplete, which run the waiting callbacks. Leaving
 * has two ends: the soft one lets the next screen come, the hard one switches this one off. Layers
 * are further screens shown in the flow of this one, and navigation is passed on to a flow.
 */
#include "ui/screens/ScreenBase.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "core/jobs/JobCounter.h"
#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/localisation/LocalisationFacade.h"
#include "ui/localisation/TovixNGUILocalize.h"
#include "ui/screens/IScreenTweener.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/screens/ScreenFlow.h"

REGISTER(ScreenBase)

using TovixEngine::JobCounter;

void ScreenBase::OnCreate() {
    Component::OnCreate();
    if (!_canvas) {
        _canvas = Get<Canvas>();
        if (_canvas) _canvas->SetSortingOrder(_uiScreenDepth);
    }
    _panel = Get<CanvasGroup>();
}

void ScreenBase::OnDisable() {
    // Switched off by somebody else, in the middle of a movement: nobody would end it.
    if (_tweenType == ScreenTweenType::TweenIn) EndTweenIn();
    if (_tweenType == ScreenTweenType::TweenOut) EndTweenOut();
    Component::OnDisable();
}

void ScreenBase::OnDestroy() {
    // Whoever waits for this screen must not wait for ever: its flow ends with it.
    if (const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance()) facade->DropScreen(*this);
    if (_isVisible) {
        // A show that is still under way counts as complete, so that its callbacks run before
        // those of the exit.
        _onNextShowComplete.CallAll();
        ExitScreen(false, true);
    }
    Component::OnDestroy();
}

void ScreenBase::Initialise() {
    // Gathered here and not at each showing: a tweener added below the screen later takes no part
    // in its movements.
    _tweeners = Object().GetAllBelow<IScreenTweener>(SceneObject::Which::ALL);
    _initialised = true;
    for (const Ref<TovixNGUILocalize>& text : Object().GetAllBelow<TovixNGUILocalize>(SceneObject::Which::ALL)) {
        text->AssignTextFromKey();
    }
    OnInitialise();
}

// ---- showing

bool ScreenBase::CanShowIn(const std::shared_ptr<ScreenFlow>& screenFlow) const {
    if (IsMarkedForDestruction()) return false;
    // A screen belongs to one flow at a time. One that is leaving may be claimed by another flow,
    // as ShowScreen ends the leaving first, which clears _screenFlow.
    return !_screenFlow || _screenFlow == screenFlow || IsLeaving();
}

void ScreenBase::ShowScreen(const std::shared_ptr<ScreenFlow>& screenFlow, bool /*isScreenTransition*/,
                            Callback<> onComplete) {
    if (!_initialised) Initialise();
    // Still on its way out: that ends now, or it would hide the screen again.
    if (IsLeaving()) OnScreenExitComplete();
    if (!CanShowIn(screenFlow)) {
        Log::Error("ShowScreen: '" + Name() +
                   "' already has a different screen flow set, ie already shown in a different flow!");
        return;
    }
    _screenFlow = _screenFlowForNavigateEndFlow = screenFlow;
    Object().SetActive(true);

    const bool wasShowing = _isShowing;
    _isVisible = true;
    OnShowScreen();
    if (!_isVisible || IsLeaving()) return;  // it has closed itself at once, and was never shown
    _isShowing = true;
    // Added after the check above, so a screen that closed itself in OnShowScreen does not report
    // as shown.
    _onNextShowComplete.Add(std::move(onComplete));
    if (wasShowing) {
        OnScreenShowComplete();
        return;
    }

    // -1 stands for no known end. Tweeners of 0.3 and 0.5 seconds started at time 10 give 0.5
    // here, then 10.5 as the moment to end; if all of them give -1, the end has to come from a
    // call to EndTweenIn.
    _screenStartTime = -1;
    bool isTweening = false;
    for (const Ref<IScreenTweener>& tweener : _tweeners) {
        if (!tweener || !tweener->_pIsAutoTweenIn()) continue;
        const double duration = tweener->_pAutoTweenInDuration();
        tweener->BeginAutoTweenIn();
        if (duration >= 0) _screenStartTime = std::max(_screenStartTime, duration);
        isTweening = true;
    }
    if (_screenStartTime >= 0) _screenStartTime += Clock::UnscaledTime();
    // A screen that is not active gets no updates to end the movement, so it counts as shown at
    // once.
    if (isTweening && IsActiveAndEnabled()) {
        _tweenType = ScreenTweenType::TweenIn;
    } else {
        OnScreenShowComplete();
    }
}

void ScreenBase::OnScreenShowComplete() {
    for (const Ref<IScreenTweener>& tweener : _tweeners) {
        if (tweener && tweener->_pIsAutoTweenIn() && tweener->_pIsTweeningIn()) tweener->ForceEndTween();
    }
    _onNextShowComplete.CallAll();
    _pOnShowComplete.Raise();
}

// ---- leaving

float ScreenBase::ExitScreen(bool isScreenTransition, bool isForceExitImmediate) {
    if (!_isVisible) return -1;
    OnExitScreen();
    if (_screenFlow && isScreenTransition) {
        const std::shared_ptr<ScreenFlow> flow = _screenFlow;
        IScreenTransitionManager& manager = flow->_pTransitionManager();
        // Both jobs begin before any tweener starts, because a screen without a movement ends them
        // further down in this same call.
        manager.BeginExitScreenJob();
        manager.BeginBlockNextScreenJob();
        _onNextHardExitComplete.Add(Callback<>(*flow, [&manager] { manager.EndExitScreenJob(); }));
        _onNextSoftExitComplete.Add(Callback<>(*flow, [&manager] { manager.EndBlockNextScreenJob(); }));
    }

    // Hard is the longest of all timed tweeners, soft the longest of the blocking ones. With a
    // blocking one of 0.2 seconds and another of 0.5 started at time 10, this screen stops holding
    // up the next at 10.2 and is switched off at 10.5.
    _screenHardExitTime = _screenSoftExitTime = -1;
    bool isTweening = false;
    for (const Ref<IScreenTweener>& tweener : _tweeners) {
        if (isForceExitImmediate || !IsActiveAndEnabled()) break;  // switched off, it would never come to an end
        if (!tweener || !tweener->_pIsAutoTweenOut()) continue;
        const double duration = tweener->_pAutoTweenOutDuration();
        tweener->BeginAutoTweenOut();
        if (duration >= 0) {
            _screenHardExitTime = std::max(_screenHardExitTime, duration);
            if (tweener->_pIsAutoTweenOutBlocking()) _screenSoftExitTime = std::max(_screenSoftExitTime, duration);
        }
        isTweening = true;
    }
    // Taken while it is still a length in seconds, as the next lines turn the field into a moment
    // on the clock. It is -1 if no tweener gave a length.
    const auto longest = static_cast<float>(_screenHardExitTime);
    if (_screenHardExitTime >= 0) {
        _screenHardExitTime += Clock::UnscaledTime();
        if (_screenSoftExitTime >= 0) _screenSoftExitTime += Clock::UnscaledTime();
    }
    if (isTweening) {
        _tweenType = ScreenTweenType::TweenOut;
    } else {
        OnScreenExitComplete();
    }
    return longest;
}

void ScreenBase::OnScreenExitComplete() {
    for (const Ref<IScreenTweener>& tweener : _tweeners) {
        if (tweener && tweener->_pIsAutoTweenOut() && tweener->_pIsTweeningOut()) tweener->ForceEndTween();
    }
    _isShowing = _isVisible = _isManualShow = false;
    // _screenFlowForNavigateEndFlow stays set, so that a screen that has left can still navigate
    // or end its flow.
    _screenFlow.reset();
    // Must be Idle before SetActive: OnDisable takes a running TweenOut for an interruption and
    // would end it a second time.
    _tweenType = ScreenTweenType::Idle;
    Object().SetActive(false);
    _pOnExitComplete.Raise();
    _onNextHardExitComplete.CallAll();
    OnScreenSoftExitComplete();
}

void ScreenBase::CancelShowScreen() {
    if (!_isVisible) return;
    // Whoever waited for the show is not called, since it did not happen.
    _onNextShowComplete.Clear();
    ExitScreen(false, true);
}

// ---- time

void ScreenBase::OnUpdate() {
    Component::OnUpdate();
    const double now = Clock::UnscaledTime();
    // A moment of -1 is never over, which leaves the end to the tweener.
    const auto isOver = [now](double moment) { return moment >= 0 && now >= moment; };
    if (_tweenType == ScreenTweenType::TweenIn) {
        if (isOver(_screenStartTime)) EndTweenIn();
    } else if (_tweenType == ScreenTweenType::TweenOut) {
        if (isOver(_screenHardExitTime)) {
            EndTweenOut();
        } else if (isOver(_screenSoftExitTime)) {
            OnScreenSoftExitComplete();
        }
    }
}

void ScreenBase::EndTweenIn() {
    if (_tweenType != ScreenTweenType::TweenIn) {
        Log::Error("[ScreenBase] EndTweenIn - Tween state = " + EnumText(_tweenType));
        return;
    }
    // Set before the callbacks run: one of them may start the exit, and its TweenOut must not be
    // overwritten.
    _tweenType = ScreenTweenType::Idle;
    OnScreenShowComplete();
}

void ScreenBase::EndTweenOut() {
    if (_tweenType != ScreenTweenType::TweenOut) {
        Log::Error("[ScreenBase] EndTweenOut - Tween state = " + EnumText(_tweenType));
        return;
    }
    _tweenType = ScreenTweenType::Idle;
    OnScreenExitComplete();
}

// ---- layers

void ScreenBase::AddLayer(Ref<ScreenBase> layer) {
    if (!layer) return;
    if (std::ranges::find(_layers, layer) == _layers.end()) _layers.push_back(layer);
    const bool isShown = _isShowing && !IsLeaving();
    if (isShown && (!layer->_isShowing || layer->IsLeaving())) layer->ShowScreen(_screenFlow, false, {});
}

void ScreenBase::RemoveLayer(Ref<ScreenBase> layer) {
    if (!layer || std::ranges::find(_layers, layer) == _layers.end()) return;
    if (_isShowing && layer->_isShowing) layer->ExitScreen(false, false);
    std::erase(_layers, layer);
}

void ScreenBase::RemoveAllLayers() {
    if (_isShowing) {
        ForEachLayer(
            false, [](ScreenBase& layer) { layer.ExitScreen(false, false); },
            [](ScreenBase& layer) { return layer._isShowing; });
    }
    _layers.clear();
}

void ScreenBase::SetLayers(const std::vector<Ref<ScreenBase>>& layers) {
    // On a shown screen, a layer in both the old and the new list leaves and is shown anew: if
    // AddLayer finds it still leaving, ShowScreen cuts that short.
    RemoveAllLayers();
    for (const Ref<ScreenBase>& layer : layers) AddLayer(layer);
}

void ScreenBase::ForEachLayer(bool includeSelf, const std::function<void(ScreenBase&)>& action, const Filter& filter) {
    if (!action) return;
    // The filter is not asked about the screen itself, unlike the predicate in FindLayer.
    if (includeSelf) action(*this);
    // The action may add and remove layers.
    for (const Ref<ScreenBase>& layer : std::vector(_layers)) {
        // Asked right before each action, so it sees what the earlier ones changed. Layers taken
        // off the list meanwhile still get their turn.
        if (layer && !layer->IsMarkedForDestruction() && (!filter || filter(*layer))) action(*layer);
    }
}

std::shared_ptr<JobCounter> ScreenBase::ForEachLayerAsync(bool includeSelf,
                                                          const std::function<void(ScreenBase&, Callback<>)>& action,
                                                          Callback<> onComplete, const Filter& filter) {
    if (!action) {
        onComplete();
        return {};
    }
    const auto jobs = std::make_shared<JobCounter>([onComplete] { onComplete(); });
    // Held open until every layer has begun. Without it, an action that finishes at once would
    // bring the count to 0 after the first layer; with it, two such layers go 1, 2, 1, 2, 1, 0,
    // and onComplete runs once.
    jobs->BeginJob();
    ForEachLayer(
        includeSelf,
        [&](ScreenBase& screen) {
            jobs->BeginJob();
            action(screen, Callback<>::Unowned([jobs] { jobs->EndJob(); }));
        },
        filter);
    jobs->EndJob();
    return jobs->_pHasJobs() ? jobs : nullptr;
}

Ref<ScreenBase> ScreenBase::FindLayer(bool includeSelf, const Filter& predicate) {
    if (includeSelf && (!predicate || predicate(*this))) return *this;
    // Layers come in the order of adding; their own layers are not searched.
    for (const Ref<ScreenBase>& layer : _layers) {
        if (layer && (!predicate || predicate(*layer))) return layer;
    }
    return {};
}

// ---- flows

std::shared_ptr<ScreenFlow> ScreenBase::FlowFor(const char* operation) const {
    // Without a flow the callers do nothing more, and their onComplete is not called.
    if (!_screenFlowForNavigateEndFlow) {
        Log::Error(Name() + ": " + operation + ": Null _screenFlowForNavigateEndFlow");
    }
    return _screenFlowForNavigateEndFlow;
}

void ScreenBase::Navigate(Ref<ScreenBase> nextScreen, bool doClearHistory, bool doAddCurrentScreenToHistory,
                          Callback<> onComplete) {
    if (const auto flow = FlowFor("Navigate")) {
        flow->ShowScreen(nextScreen, doClearHistory, doAddCurrentScreenToHistory, std::move(onComplete));
    }
}

void ScreenBase::NavigateBack(Callback<> onComplete) {
    if (const auto flow = FlowFor("NavigateBack")) flow->ShowPreviousScreen(std::move(onComplete));
}

void ScreenBase::EndFlow(Callback<> onComplete) {
    if (const auto flow = FlowFor("EndFlow")) flow->End(std::move(onComplete));
}

void ScreenBase::ForgetFlow(const ScreenFlow& screenFlow) {
    // A screen that has since been shown in another flow keeps that one.
    if (_screenFlowForNavigateEndFlow.get() == &screenFlow) _screenFlowForNavigateEndFlow.reset();
}

void ScreenBase::ShowPopupOverlay(Ref<ScreenBase> popupOverlay, Callback<> onShowComplete,
                                  Callback<> onPopupOverlayEnd) {
    if (const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance()) {
        facade->ShowPopupOverlay(popupOverlay, std::move(onShowComplete), std::move(onPopupOverlayEnd));
    }
}

void ScreenBase::NotifyDeviceBackButtonPressed(bool& isHandled) {
    if (isHandled) return;
    OnDeviceBackButtonPressed(isHandled);
    for (const Ref<ScreenBase>& layer : std::vector(_layers)) {
        if (isHandled) return;
        if (layer && layer->_isShowing) layer->OnDeviceBackButtonPressed(isHandled);
    }
}

// ---- small things

float ScreenBase::_pAlpha() const { return _panel ? _panel->Alpha() : 1; }
void ScreenBase::_pAlpha(float alpha) {
    if (_panel) _panel->SetAlpha(alpha);
}

void ScreenBase::_pDepth(int depth) {
    if (_uiScreenDepth == depth) return;
    _uiScreenDepth = depth;
    if (_canvas) _canvas->SetSortingOrder(depth);
    _pOnScreenDepthChanged->Raise(*this);
}

std::string ScreenBase::Localise(const std::string& key) {
    const std::string text = LocalisationFacade::Instance()->GetString(key);
    return text.empty() ? key : text;
}

Colour ScreenBase::getColourFromArray(const std::vector<Colour>& colours, float decimalProgress) {
    constexpr Colour WHITE{1, 1, 1, 1};
    const std::size_t count = colours.size();
    if (count < 2) {
        Log::Info("ScreenBase: Must have at least 2 colours in order to use 'getColourFromArray'!");
        return WHITE;
    }
    // The colours form a ring over 0 to 1, the last blending back into the first. With 4 colours
    // and 0.375 the segment is 0.25, i = 0 is passed over, and i = 1 blends the second and third
    // by 0.125 / 0.25 = 0.5. From 1 on the answer is white.
    const float segment = 1 / static_cast<float>(count);
    for (std::size_t i = 0; i < count; ++i) {
        if (decimalProgress >= static_cast<float>(i + 1) / static_cast<float>(count)) continue;
        return Blend(colours[i], colours[(i + 1) % count], std::fmod(decimalProgress, segment) / segment);
    }
    return WHITE;
}

std::string ScreenBase::formatCamelCaseForDebug(std::string_view camelCase) {
    std::string words;
    for (const char c : camelCase) {
        const char upper = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
        // "mainMenu" gives "Main Menu". Digits equal their own upper case too, so "level12" gives
        // "Level 1 2".
        if (!words.empty() && c == upper) words += ' ';
        words += words.empty() ? upper : c;
    }
    return words;
}
