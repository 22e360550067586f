#pragma once

#include <memory>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "tutorial/FtueModuleBase.h"

class FtueData;
class Popup;

/// Runs the lessons of the tutorial, one at a time, and tells the rest of the game what the running one forbids.
/// Everything static has an answer in a scene without a controller: nothing is blocked, and every lesson is complete.
class FtueController final : public WithInstance<FtueController>, public InstantJob {
    using EModuleType = FtueModuleBase::EModuleType;

public:
    /// The real seconds for which Pause holds the lessons.
    static constexpr double PAUSE_TIME = 10;

    static inline PerRun<Event<FtueModuleBase&>> _OnModuleStart;
    /// The lesson counts as completed by then, and still as running.
    static inline PerRun<Event<FtueModuleBase&>> _OnModuleFinish;

    static Ref<FtueData> _pFtueData();

    // ---- the running lesson

    static bool _pIsFtueModuleActive() { return _pExists() && _pInstance()->_activeModule; }
    static std::shared_ptr<FtueModuleBase> _pActiveModule() {
        return _pExists() ? _pInstance()->_activeModule : nullptr;
    }
    static bool IsModuleRunning(EModuleType type);
    /// A lesson runs, and it is not this one.
    static bool IsOtherModuleRunning(EModuleType type) { return _pIsFtueModuleActive() && !IsModuleRunning(type); }
    /// Whether a lesson runs that has this flag set: IsSet(&FtueModuleBase::_pBlockBarTap).
    static bool IsSet(bool (FtueModuleBase::*flag)() const) {
        return _pIsFtueModuleActive() && (*_pInstance()->_activeModule.*flag)();
    }
    static bool _pBlockAutoSeatCustomers() { return IsSet(&FtueModuleBase::_pBlockAutoSeating); }
    static bool _pBlockAutoAttractCustomers() { return IsSet(&FtueModuleBase::_pBlockAutoAttract); }
    static bool _pBlockCameraMovement() { return IsSet(&FtueModuleBase::_pBlockCameraMovement); }
    static bool _pBlockTableUpgradeClose() { return IsSet(&FtueModuleBase::_pBlockCloseTableUpgradePanel); }
    static bool _pBlockAllTileTaps() { return IsSet(&FtueModuleBase::_pBlockAllTileTaps); }
    static bool _pBlockTileTapsExceptFtue() { return IsSet(&FtueModuleBase::_pBlockTileTapsExceptFtue); }
    static bool _pBlockAdsAndBoosts() { return IsSet(&FtueModuleBase::_pBlockAdsAndBoosts); }
    static bool _pBlockPopupFill() { return IsSet(&FtueModuleBase::_pBlockPopupFill); }
    static bool _pBlockManager() { return IsSet(&FtueModuleBase::_pBlockManager); }
    static bool _pBlockAllPopupTabs() { return IsSet(&FtueModuleBase::_pBlockAllPopupTaps); }
    /// The one popup that takes taps while a lesson blocks the others.
    static Ref<Popup> _pFtuePopup() { return _ftuePopup; }
    static void _pFtuePopup(Ref<Popup> popup) { _ftuePopup = popup; }
    static bool _pForceFastMovement() { return _forceFastMovement; }
    static void _pForceFastMovement(bool value) { _forceFastMovement = value; }
    static int _pNumCustomersSeatedFtueEnd() { return _numCustomersEnteredCafeFtueEnd; }
    static void _pNumCustomersSeatedFtueEnd(int value) { _numCustomersEnteredCafeFtueEnd = value; }

    // ---- progress

    static int _pCompletedModulesCount();
    /// Also true for a lesson that is not registered.
    static bool IsFtueModuleComplete(EModuleType type);
    static bool IsAnyRemainingModulesBlockAutoQueue();
    static bool IsAnyRemainingModulesBlockAutoSeating();
    static bool HasDoneBasicFtue();
    /// Ends the running lesson and marks all others as completed.
    static void QuitFtue();
    static void Pause();

    // ---- for the lessons

    /// Puts a lesson behind those that are registered, unless it is completed or switched off.
    void TryInitializeAndAddModule(std::shared_ptr<FtueModuleBase> module);
    void OnModuleFinish();
    /// The running lesson stops without being completed, and can start again.
    void OnModuleCancel();
    void ForceModuleCompleted(EModuleType type);
    /// Starts a countdown that the lesson of this type waits for, unless there is one already.
    void AddDelayedToFtueModule(EModuleType type, float delay);

    void OnCreate() override;
    void OnUpdate() override;

private:
    void RegisterModules();
    void TryStartFtueModule();
    bool IsCompleted(EModuleType type) const;
    void MarkCompleted(EModuleType type);
    static bool IsSetInAnyRemainingModule(bool (FtueModuleBase::*flag)() const);
    void LoadCompletedModules();
    void SaveCompletedModules();
    void OnDeleteSave() { _wasSaveDeleted = true; }

    static inline PerRun<Ref<Popup>> _ftuePopup;
    static inline PerRun<bool> _forceFastMovement;
    static inline PerRun<int> _numCustomersEnteredCafeFtueEnd;
    static inline PerRun<double> _timeOfPause;
    static inline PerRun<bool> _isPaused;

    Ref<FtueData> _ftueData;
    std::shared_ptr<FtueModuleBase> _activeModule;
    /// Those that have not finished through OnModuleFinish, in the order in which they are asked.
    std::vector<std::shared_ptr<FtueModuleBase>> _modules;
    std::vector<EModuleType> _completedModules;
    bool _wasSaveDeleted = false;

    FIELDS(Component, _ftueData)
};
