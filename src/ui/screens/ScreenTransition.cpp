#include "ui/screens/ScreenTransition.h"

#include <algorithm>

#include "core/jobs/JobCounter.h"
#include "platform/base/Log.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFlow.h"

using TovixEngine::JobCounter;

Ref<ScreenBase> ScreenTransition::_pCurrentScreen() const {
    switch (_currStage) {
        case EStage::OUT:
            return _screenOut;
        case EStage::IN:
            return _screenIn;
        default:
            return {};
    }
}

void ScreenTransition::Reset() {
    _screenFlow.reset();
    _screenOut = _screenIn = {};
    _onComplete = {};
    _keepLayers.clear();
    _currStage = EStage::NULL_;
    _currJobs.reset();
}

void ScreenTransition::Init(const std::shared_ptr<ScreenFlow>& screenFlow, Ref<ScreenBase> screenOut,
                            Ref<ScreenBase> screenIn, Completion onComplete) {
    const std::vector<Ref<ScreenBase>> left = std::exchange(_keepLayers, {});  // by a change that was cancelled
    Reset();
    _screenFlow = screenFlow;
    _screenOut = screenOut;
    _screenIn = screenIn;
    _keepLayers = FindKeepLayers(_screenOut ? _screenOut->_pLayers() : left);
    ExitUnlessKept(left, false);
    _onComplete = std::move(onComplete);
    if (_screenOut) {
        BeginOutStage();
    } else {
        BeginInStage();
    }
}

std::vector<Ref<ScreenBase>> ScreenTransition::FindKeepLayers(const std::vector<Ref<ScreenBase>>& shown) const {
    std::vector<Ref<ScreenBase>> kept;
    if (!_screenIn) return kept;
    const std::vector<Ref<ScreenBase>>& wanted = _screenIn->_pLayers();
    for (const Ref<ScreenBase>& layer : shown) {
        if (IsOurs(layer) && std::ranges::find(wanted, layer) != wanted.end()) kept.push_back(layer);
    }
    return kept;
}

void ScreenTransition::ExitUnlessKept(const std::vector<Ref<ScreenBase>>& layers, bool isTransition) const {
    for (const Ref<ScreenBase>& layer : layers) {
        if (IsOurs(layer) && !IsKept(*layer)) layer->ExitScreen(isTransition, false);
    }
}

bool ScreenTransition::IsOurs(const Ref<ScreenBase>& screen) const {
    return screen && screen->_pScreenFlow() == _screenFlow.lock();
}

bool ScreenTransition::IsKept(const ScreenBase& layer) const {
    return std::ranges::any_of(_keepLayers, [&](const Ref<ScreenBase>& kept) { return kept.Get() == &layer; });
}

void ScreenTransition::ForEachMoving(const Ref<ScreenBase>& screen,
                                     const std::function<void(ScreenBase&)>& action) const {
    if (!screen) return;
    const auto moveOurs = [&](ScreenBase& moving) {
        if (IsOurs(moving)) action(moving);
    };
    screen->ForEachLayer(true, moveOurs, [this](ScreenBase& layer) { return !IsKept(layer); });
}

void ScreenTransition::BeginOutStage() {
    _currStage = EStage::OUT;
    const auto jobs = _currJobs = std::make_shared<JobCounter>([this] {
        _currStage = EStage::NULL_;
        _currJobs.reset();
        BeginInStage();
    });
    jobs->BeginJob();
    ForEachMoving(_screenOut, [](ScreenBase& screen) { screen.ExitScreen(true, false); });
    jobs->EndJob();
}

void ScreenTransition::BeginInStage() {
    _currStage = EStage::IN;
    const std::shared_ptr<ScreenFlow> flow = _screenFlow.lock();
    if (_screenIn && !_screenIn->CanShowIn(flow)) {
        // Opened elsewhere meanwhile, which it tells itself, or gone: this flow shows nothing then, and is free again.
        if (!_screenIn->IsMarkedForDestruction()) _screenIn->ShowScreen(flow, true, {});
        _screenIn = {};
        ExitUnlessKept(std::exchange(_keepLayers, {}), false);
    }
    if (!_screenIn) {
        EndInStage();
        return;
    }
    _screenIn->ForEachLayerAsync(
        true,
        [this, &flow, coming = _screenIn](ScreenBase& screen, Callback<> onDone) {
            // The screen may have closed itself as it was shown: its layers stay away then.
            if (_currStage != EStage::IN || _screenIn != coming) return;
            // A layer that is open elsewhere tells so itself, and keeps nobody waiting.
            const bool canShow = screen.CanShowIn(flow);
            screen.ShowScreen(flow, true, canShow ? onDone : nullptr);
            if (!canShow) onDone();
        },
        Callback<>(*flow, [this] { EndInStage(); }), [this](ScreenBase& layer) { return !IsKept(layer); });
}

void ScreenTransition::EndInStage() {
    _keepLayers.clear();
    const Completion onComplete = std::exchange(_onComplete, {});
    _currStage = EStage::NULL_;
    if (onComplete) onComplete(Ref<ScreenBase>(_screenIn));
}

bool ScreenTransition::CheckIsOut() const {
    if (_currStage == EStage::OUT) return true;
    Log::Error(LOG_TAG + ("Unexpected stage: " + EnumText(_currStage)));
    return false;
}

void ScreenTransition::BeginBlockNextScreenJob() {
    if (CheckIsOut()) _currJobs->BeginJob();
}

void ScreenTransition::EndBlockNextScreenJob() {
    if (!CheckIsOut()) return;
    const auto jobs = _currJobs;  // the last one drops the counter
    jobs->EndJob();
}

void ScreenTransition::Modify(Ref<ScreenBase> screenIn, Completion onComplete) {
    if (_currStage != EStage::OUT) {
        Log::Error(LOG_TAG + std::string("Can only modify transition in OUT stage!"));
        return;
    }
    _onComplete = std::move(onComplete);
    _screenIn = screenIn;
    const std::vector<Ref<ScreenBase>> before = std::exchange(_keepLayers, {});
    _keepLayers = FindKeepLayers(before);
    ExitUnlessKept(before, true);
}

void ScreenTransition::Cancel() {
    if (_currStage != EStage::IN) {
        Log::Error(LOG_TAG + std::string("Can only cancel transition in IN stage!"));
        return;
    }
    _onComplete = {};
    _currStage = EStage::NULL_;
    ForEachMoving(_screenIn, [](ScreenBase& screen) { screen.CancelShowScreen(); });
}
