#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/object/Ref.h"
#include "ui/screens/IScreenTransitionManager.h"

class ScreenBase;
class ScreenFlow;
namespace TovixEngine {
class JobCounter;
}

/// Replaces the screen of one flow: first the old one leaves with its layers, then the new one comes with its own.
/// Layers that both have stay.
class ScreenTransition final : public IScreenTransitionManager {
public:
    MEMBER_ENUM(EStage, NULL_ = 0, OUT = 1, IN = 2)
    /// With the screen that is shown now, if any.
    using Completion = std::function<void(const Ref<ScreenBase>& shown)>;

    EStage _pCurrentStage() const { return _currStage; }
    /// The one that leaves, then the one that comes.
    Ref<ScreenBase> _pCurrentScreen() const;
    const Ref<ScreenBase>& _pScreenOut() const { return _screenOut; }
    const Ref<ScreenBase>& _pScreenIn() const { return _screenIn; }

    /// Without an old screen, or a new one, there is nothing to wait for.
    void Init(const std::shared_ptr<ScreenFlow>& screenFlow, Ref<ScreenBase> screenOut, Ref<ScreenBase> screenIn,
              Completion onComplete);
    /// While the old screen leaves: another one comes than was planned.
    void Modify(Ref<ScreenBase> screenIn, Completion onComplete);
    void Modify(Ref<ScreenBase> screenIn) { Modify(screenIn, _onComplete); }
    /// In any stage.
    void ModifyOnComplete(Completion onComplete) { _onComplete = std::move(onComplete); }
    /// While the new screen comes: it goes at once, and nobody is told.
    void Cancel();
    void Reset();

    void BeginExitScreenJob() override {}
    void EndExitScreenJob() override {}
    void BeginBlockNextScreenJob() override;
    void EndBlockNextScreenJob() override;

private:
    static constexpr const char* LOG_TAG = "[ScreenTransition] ";

    /// Of the layers that are shown now, those that the new screen has, too.
    std::vector<Ref<ScreenBase>> FindKeepLayers(const std::vector<Ref<ScreenBase>>& shown) const;
    void ExitUnlessKept(const std::vector<Ref<ScreenBase>>& layers, bool isTransition) const;
    void BeginOutStage();
    void BeginInStage();
    void EndInStage();
    /// The screen itself, and its layers that do not stay.
    void ForEachMoving(const Ref<ScreenBase>& screen, const std::function<void(ScreenBase&)>& action) const;
    bool IsKept(const ScreenBase& layer) const;
    /// Not open in another flow.
    bool IsOurs(const Ref<ScreenBase>& screen) const;
    bool CheckIsOut() const;

    std::weak_ptr<ScreenFlow> _screenFlow;  // which owns this
    Ref<ScreenBase> _screenOut, _screenIn;
    std::vector<Ref<ScreenBase>> _keepLayers;
    Completion _onComplete;
    EStage _currStage = EStage::NULL_;
    /// Screens that keep the new one waiting.
    std::shared_ptr<TovixEngine::JobCounter> _currJobs;
};
