/*
 * Keeps the list of known screens and the flows that show them. The flows come from one pool: the
 * first is allocated at creation and stays as the main one, and an overlay takes another until it
 * ends. When a flow has changed, OnScreenChanged sorts the active flows by depth and then derives
 * the current screen and the location from that order, so the sorting has to come first.
 * Registration runs in batches counted by a job counter, and the sibling order is refreshed when a
 * batch closes.
 */
#include "ui/screens/ScreenFacade.h"

#include <algorithm>

#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "ui/screens/BackButtonHandler.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFlow.h"

REGISTER(ScreenFacade)

void ScreenFacade::OnCreate() {
    Component::OnCreate();
    Facades<ScreenFacade>::Register(*this);
    ScreenBase::_pOnScreenDepthChanged->Add<&ScreenFacade::OnScreenDepthChanged>(*this);
    BackButtonHandler::_pOnDeviceBackButtonPressed->Add<&ScreenFacade::OnDeviceBackButtonPressed>(*this);
    _screenFlowPool = std::make_unique<TovixEngine::ObjectPool<Flow>>(
        _screenFlowCountMax, [this] { return MakeFlow(); }, nullptr);
    // The main flow takes one place of the pool for good, so a limit of 4 leaves three for
    // overlays.
    _mainScreenFlow = _screenFlowPool->Allocate();
    _activeScreenFlows = {_mainScreenFlow};
    ObjectRegistry::KeepForever(Object());
}

void ScreenFacade::OnStart() {
    Component::OnStart();
    // The outer pair keeps the counter above zero while RegisterScreen opens and closes its own
    // jobs. Without it, each screen would close a batch of its own, and its hook would run before
    // its siblings are known.
    BeginRegisteringScreens();
    for (const Ref<ScreenBase>& screen : Object().GetAllBelow<ScreenBase>(SceneObject::Which::ALL)) {
        RegisterScreen(*screen);
    }
    EndRegisteringScreens();
}

void ScreenFacade::OnUpdate() {
    Component::OnUpdate();
    _lateFlowEnds.CallAll();
}

// ---- making

void ScreenFacade::RegisterScreen(ScreenBase& screen) {
    BeginRegisteringScreens();
    const Ref<ScreenBase> registered = screen;
    if (std::ranges::find(_screens, registered) == _screens.end()) _screens.push_back(registered);
    // The first screen of a class stays the one that GetScreenInstance finds. A second one is
    // still listed and registered, only with an error line.
    const auto [entry, isFirst] = _screenSingletons.try_emplace(typeid(screen), registered);
    if (!isFirst && entry->second != registered) {
        Log::Error("[ScreenFacade] Different " + ClassInfo::Of(screen)->shortName + " singleton already registered!");
    }
    screen.OnRegisterScreen();
    _pOnRegisterScreen->Raise(screen);
    EndRegisteringScreens();
}

void ScreenFacade::OnEndScreenRegistrationJobs() {
    CheckRefreshScreenOrder();
    // Runs over a copy, since a hook may load or drop screens and so change the list. Older
    // screens are told again too, not just the new ones.
    for (const Ref<ScreenBase>& screen : std::vector(_screens)) {
        if (screen) Guarded(screen->Description(), [&] { screen->OnNewScreensRegistered(); });
    }
}

Ref<ScreenBase> ScreenFacade::LoadScreenPrefab(const ScreenBase& prefab) {
    SceneObject& parent = _uiMainCanvas ? _uiMainCanvas->Object() : Object();
    SceneObject& copy = SceneObject::Copy(prefab.Object(), &parent);
    copy.SetName(prefab.Name());
    copy.SetLocalScale(Vec3(1));
    const Ref<ScreenBase> screen = copy.Get<ScreenBase>();
    RegisterScreen(*screen);
    copy.SetActive(false);
    return screen;
}

void ScreenFacade::DropScreen(ScreenBase& screen) {
    const Ref<ScreenBase> dropped = screen;
    std::erase(_screens, dropped);
    std::erase_if(_screenSingletons, [&](const auto& entry) { return entry.second == dropped; });
    // Restores the former value instead of false, so that a drop within a drop does not end the
    // deferral of the outer one.
    const bool wasDropping = std::exchange(_isDropping, true);
    // A copy, because an overlay that ends takes itself out of the active list.
    for (const Flow& flow : std::vector(_activeScreenFlows)) flow->Drop(screen);
    _isDropping = wasDropping;
    if (_currentScreen == dropped) RefreshCurrentScreen();
}

void ScreenFacade::CheckRefreshScreenOrder() {
    if (!_screenRegistrationJobs._pHasJobs()) RefreshScreenOrder(_screens);
}

void ScreenFacade::RefreshScreenOrder(const std::vector<Ref<ScreenBase>>& screens) {
    std::vector<Ref<ScreenBase>> sorted = screens;
    std::erase_if(sorted, [](const Ref<ScreenBase>& screen) { return !screen; });
    // Stable, so screens of equal depth keep the order of the given list: depths 5, 0, 5 get the
    // sibling indices 1, 0, 2. Empty references must be gone by now, because the depth is read
    // through them.
    std::ranges::stable_sort(sorted, {}, [](const Ref<ScreenBase>& screen) { return screen->_pDepth(); });
    int index = 0;
    for (const Ref<ScreenBase>& screen : sorted) screen->Object().SetSiblingIndex(index++);
}

// ---- the main flow

void ScreenFacade::ShowScreen(std::string_view screenName, bool doClearHistory, bool doAddCurrentScreenToHistory,
                              Callback<> onComplete) {
    if (screenName.empty()) return;
    if (const Ref<ScreenBase> screen = FindScreen(screenName)) {
        ShowScreen(screen, doClearHistory, doAddCurrentScreenToHistory, std::move(onComplete));
    } else {
        Log::Error("ScreenFacade: Failed to find screen: " + std::string(screenName));
    }
}

void ScreenFacade::ShowScreen(Ref<ScreenBase> screen, bool doClearHistory, bool doAddCurrentScreenToHistory,
                              Callback<> onComplete) {
    if (!_mainScreenFlow) {
        Log::Error("ScreenFacade: ShowScreen: Null _mainScreenFlow");
        return;
    }
    _mainScreenFlow->ShowScreen(screen, doClearHistory, doAddCurrentScreenToHistory, std::move(onComplete));
}

void ScreenFacade::ShowPreviousScreen(Callback<> onComplete) {
    if (!_mainScreenFlow) {
        Log::Error("ScreenFacade: ShowPreviousScreen: Null _mainScreenFlow");
        return;
    }
    _mainScreenFlow->ShowPreviousScreen(std::move(onComplete));
}

void ScreenFacade::ShowNoScreen(bool doClearHistory, bool doAddCurrentScreenToHistory, Callback<> onComplete) {
    if (!_mainScreenFlow) {
        Log::Error("ScreenFacade: ShowNoScreen: Null _mainScreenFlow");
        return;
    }
    _mainScreenFlow->ShowNoScreen(doClearHistory, doAddCurrentScreenToHistory, std::move(onComplete));
}

// ---- overlays

ScreenFacade::Flow ScreenFacade::MakeFlow() {
    const auto flow = std::make_shared<ScreenFlow>();
    // Bound once when the flow is made, not at each use: Reset leaves this event alone, so a flow
    // from the pool still reports here.
    flow->_pOnScreenChanged.Add<&ScreenFacade::OnScreenChanged>(*this);
    return flow;
}

ScreenFacade::Flow ScreenFacade::CreateScreenFlow(Callback<> onFlowEnd) {
    const Flow flow = _screenFlowPool->Allocate();
    if (!flow) return {};
    flow->Reset();
    // The flow ends once, whoever asks again: its callback comes once, and the next user of the flow is left alone.
    const auto end = std::make_shared<Callback<>>(std::move(onFlowEnd));
    // The handler is stored in the flow itself; a shared pointer here would make the flow keep
    // itself alive.
    flow->_pOnEnd.Add(*this, [this, weak = std::weak_ptr(flow), end] {
        const Flow ended = weak.lock();
        if (!ended) return;
        ended->_pOnEnd.Clear();
        // Hidden screens may still hold this flow for navigating, so all known ones are told, not
        // just the one that was shown.
        for (const Ref<ScreenBase>& screen : _screens) {
            if (screen) screen->ForgetFlow(*ended);
        }
        // While a screen is being destroyed, the callback waits for the next OnUpdate, so that it
        // does not run in the middle of the teardown.
        if (_isDropping) {
            _lateFlowEnds.Add(*end);
        } else {
            Guarded("the end of an overlay", [&] { end->CallOnce(); });
        }
        // Freed last, so an overlay opened by the callback cannot be given this flow while it is
        // still ending.
        DestroyScreenFlow(ended);
    });
    _activeScreenFlows.push_back(flow);
    return flow;
}

// Needs a pointer of the caller's own, not a reference into _activeScreenFlows: erasing would
// change that element before it is freed.
void ScreenFacade::DestroyScreenFlow(const Flow& screenFlow) {
    std::erase(_activeScreenFlows, screenFlow);
    _screenFlowPool->Free(screenFlow);
}

void ScreenFacade::ShowPopupOverlay(Ref<ScreenBase> screen, Callback<> onShowComplete, Callback<> onFlowEnd) {
    if (!screen) {
        Log::Error("ScreenFacade: ShowScreenInNewFlow: Null screen");
        return;
    }
    // A screen that waits for another to leave may not belong to a flow yet, so the transitions
    // are asked as well.
    const bool isAwaited = std::ranges::any_of(_activeScreenFlows, [&](const Flow& flow) {
        return flow->_pIsTransitioning() && flow->_pAwaitedScreen() == screen;
    });
    if (isAwaited || !screen->CanShowIn(nullptr)) {
        Log::Error("ShowScreen: '" + screen->Name() +
                   "' already has a different screen flow set, ie already shown in a different flow!");
        return;
    }
    const Flow flow = CreateScreenFlow(std::move(onFlowEnd));
    if (!flow) {
        Log::Error("ScreenFacade: ShowScreenInNewFlow: Failed to create new flow");
        return;
    }
    flow->ShowScreen(screen, false, true, std::move(onShowComplete));
}

bool ScreenFacade::IsScreenOnTop(const ScreenBase& screen) const {
    return screen._pScreenFlow() && screen._pScreenFlow() == _activeScreenFlows.back();
}

bool ScreenFacade::_pIsAnyScreenTweening() const {
    return std::ranges::any_of(_activeScreenFlows, [](const Flow& flow) { return flow->_pIsTransitioning(); });
}

// ---- finding

void ScreenFacade::ForEachActiveScreen(const std::function<void(ScreenBase&)>& action) {
    if (!action) return;
    std::vector<std::pair<Flow, Ref<ScreenBase>>> shown;
    for (const Flow& flow : _activeScreenFlows) shown.emplace_back(flow, flow->_pCurrentScreen());
    for (const auto& [flow, screen] : shown) {
        // The shared pointers keep ended flows alive through the loop. A flow can also have moved
        // on to another screen by then, hence the second comparison.
        const bool isActive = std::ranges::find(_activeScreenFlows, flow) != _activeScreenFlows.end();
        if (isActive && screen && flow->_pCurrentScreen() == screen) screen->ForEachLayer(true, action);
    }
}

Ref<ScreenBase> ScreenFacade::FindActiveScreen(const std::function<bool(ScreenBase&)>& predicate) {
    if (!predicate) return {};
    for (const Flow& flow : _activeScreenFlows) {
        const Ref<ScreenBase> screen = flow->_pCurrentScreen();
        if (const Ref<ScreenBase> found = screen ? screen->FindLayer(true, predicate) : Ref<ScreenBase>()) return found;
    }
    return {};
}

Ref<ScreenBase> ScreenFacade::FindScreen(std::string_view screenName) const {
    const auto found = std::ranges::find_if(
        _screens, [&](const Ref<ScreenBase>& screen) { return screen && screen->_pScreenName() == screenName; });
    return found == _screens.end() ? Ref<ScreenBase>() : *found;
}

// ---- what is on top

void ScreenFacade::OnScreenChanged() {
    RefreshActiveScreenOrder();
    RefreshCurrentScreen();
    RefreshCurrentLocation();
}

void ScreenFacade::RefreshActiveScreenOrder() {
    std::ranges::stable_sort(_activeScreenFlows, [](const Flow& a, const Flow& b) {
        const Ref<ScreenBase> first = a->_pCurrentScreen(), second = b->_pCurrentScreen();
        // A flow without a screen sorts behind all that have one, and two such flows count as
        // equal: depths 10, none, 20 become 10, 20, none.
        if (!first || !second) return static_cast<bool>(first);
        return first->_pDepth() < second->_pDepth();
    });
}

void ScreenFacade::RefreshCurrentScreen() {
    Ref<ScreenBase> current;
    for (auto flow = _activeScreenFlows.rbegin(); flow != _activeScreenFlows.rend() && !current; ++flow) {
        const Ref<ScreenBase> screen = (*flow)->_pCurrentScreen();
        if (screen && !screen->_pIsLayer()) current = screen;
    }
    if (_currentScreen == current) return;
    _currentScreen = current;
    _pOnCurrentScreenChanged->Raise();
}

void ScreenFacade::RefreshCurrentLocation() {
    std::string location;
    for (std::size_t i = 0; i < _activeScreenFlows.size(); ++i) {
        const Ref<ScreenBase> screen = _activeScreenFlows[i]->_pCurrentScreen();
        // Testing i is enough for the dot, because flows with a screen come first: index 0 has one
        // if any flow has.
        if (screen) location += (i > 0 ? "." : "") + screen->Name();
    }
    if (location == _currentLocation) return;
    _previousLocation = std::exchange(_currentLocation, location);
    _pOnCurrentLocationChanged->Raise();
}

void ScreenFacade::OnDeviceBackButtonPressed(bool& isHandled) {
    if (!isHandled && _currentScreen) _currentScreen->NotifyDeviceBackButtonPressed(isHandled);
}

bool ScreenFacade::ScreenToCanvasWorldPoint(Vec2 screenPoint, Vec3& worldPoint, Ref<Canvas> canvas) const {
    if (!canvas) canvas = _uiMainCanvas;
    const auto place = canvas ? canvas->ToWorld(screenPoint) : std::nullopt;
    // On failure the point is zero, which can also be a real place, so callers have to go by the
    // result.
    worldPoint = place.value_or(Vec3(0));
    return place.has_value();
}

void ScreenFacade::DebugRender() const {
    constexpr int FIRST_X = 25, TOP_Y = 25, COLUMN_WIDTH = 180, LINE_HEIGHT = 25;
    int x = FIRST_X;
    for (const Flow& flow : _activeScreenFlows) {
        flow->DebugRender(x, TOP_Y, COLUMN_WIDTH, LINE_HEIGHT);
        // Three flows stand at x 25, 205 and 385.
        x += COLUMN_WIDTH;
    }
}
