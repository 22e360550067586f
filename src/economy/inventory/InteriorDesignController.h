#pragma once

#include <string_view>
#include <vector>

#include "core/singletons/TovixMonoSingleton.h"
#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"

/// A sequence of premium table styles, bought one after the other. Each raises a level that adds to the bill of every
/// table. There is one progression for all cafés.
class InteriorDesignController final : public TovixMonoSingleton<InteriorDesignController>, public InstantJob {
    using EInventoryItem = GameDefines::EInventoryItem;

public:
    static constexpr std::string_view CONFIG_SECTION = "InteriorDesignItems";
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[InteriorDesignController] ";

    static inline PerRun<Event<>> _OnUnlockedItem;

    /// What the next purchase gives, never an item that was won elsewhere meanwhile; NULL_ when nothing is left. Ask
    /// again just before taking the price.
    static EInventoryItem _pNextItem();
    static EInventoryItem _pCurrentItem() { return _progress->_currentItem; }
    static int _pLevel() { return _progress->_level; }
    /// What the level adds to each bill in the current café.
    static double GetIncome();

    /// The caller has taken the price.
    static void UnlockNextItem();
    /// Whether the item is still to come in the sequence.
    static bool IsAllocatedItem(EInventoryItem item);
    static bool IsInventoryItemOrHappinessReward(EInventoryItem item);

private:
    struct Progress {
        std::vector<EInventoryItem> _items;
        EInventoryItem _nextItem = EInventoryItem::NULL_;
        EInventoryItem _currentItem = EInventoryItem::NULL_;
        int _level = 0;
        /// No level was saved: it is counted from the styles that are owned.
        bool _isFirstLoad = false;
    };

    void RunStartUpJob() override { Init(); }
    void Init();
    void ProcessRemoteConfigData();
    static void Load();
    static void Save();
    static void OnDeleteSave();

    static inline PerRun<Progress> _progress;

    FIELDS(TovixMonoSingleton<InteriorDesignController>)
};
