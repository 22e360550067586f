#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "screens/overlays/adverts/BoostTab.h"

class BoostData;
class BoostTabUI;
class FtueModuleBase;

/// Decides when a tab with an offer comes up at the HUD's edge, which one, and when it goes. All its times are real
/// seconds since the start.
class BoostTabController final : public WithInstance<BoostTabController> {
public:
    static inline PerRun<Event<BoostTabUI&>> _OnTabPressed;

    /// Hides all tabs, and begins the wait for the first one afresh.
    void InitialiseTabs();
    void OnSessionStart() { InitialiseTabs(); }
    /// Those that are switched on, and whose boost does not run already.
    std::vector<std::shared_ptr<BoostTab>> GetListOfValidTabs() const;
    void TryShowBoostTab();
    void RemoveActiveTab();
    /// The pause between two tabs begins now.
    void SetCooldown();
    void OnTabPressed(BoostTabUI& tab);

    /// None, and 0, while no tab is up.
    std::optional<std::string> GetActiveTabExpiryTimeFormatted() const;
    float GetActiveTabExpiryTimeSeconds() const;

    void OnCreate() override;
    void OnUpdate() override;

private:
    void OnEnterCafe(GameDefines::ECafe cafe);
    void OnExitCafe(GameDefines::ECafe) { _displayAdTabs = false; }
    void OnFtueModuleFinish(FtueModuleBase&) { InitialiseTabs(); }
    bool IsSwitchedOn(GameDefines::EBoostType type) const;

    Ref<BoostData> _boostData;
    bool _showSpeedBoostTab = false, _showFreeMoneyTab = false, _showFreeGoldTab = false;
    bool _showFeedingFrenzyTab = false;
    float _delayBeforeFirstTabAppears = 0, _timeBetweenTabsAppearing = 0, _tabIdleTimeOnScreen = 0;

    /// A café is open.
    bool _displayAdTabs = false;
    GameDefines::ECafe _currentCafe = GameDefines::ECafe::NULL_;
    double _cafeEnterTime = 0;
    /// No tab comes before this time.
    double _tabShowCooldown = 0;
    std::vector<std::shared_ptr<BoostTab>> _boostTabs;
    std::shared_ptr<BoostTab> _activeBoostTabOnScreen;

    FIELDS(Component)
};
