#pragma once

#include <memory>
#include <string>

#include "platform/base/Enum.h"
#include "platform/base/Maths.h"
#include "platform/frame/Routine.h"

/// One lesson of the tutorial: when it can start, what it forbids while it runs, and its steps.
///
/// Always held by std::shared_ptr, so that it can listen to events and end itself from its last step.
class FtueModuleBase : public std::enable_shared_from_this<FtueModuleBase> {
public:
    /// Saved games and the remote configuration hold these names.
    MEMBER_ENUM(EModuleType, INVALID = -1, PURCHASE_TABLE, GAME_LOOP, UPGRADE_TABLE, MANAGER, CASH_BONUS, DONE_BASICS,
                MENU_PURCHASE, UPGRADE_STAFF, UPGRADE_FOOD_STORE, UPGRADE_MANAGER, UPGRADE_KITCHEN, UPGRADE_BAR, GOALS,
                RESEARCH, ASSIGN_FOOD, STAR_RATING, HAPPINESS_1, HAPPINESS_2, LAPLAND, LAPLAND_PURCHASE_TABLE,
                LAPLAND_EVENT_END, UPGRADE_SEATING)

    virtual ~FtueModuleBase() = default;

    virtual EModuleType _pModuleType() const { return EModuleType::INVALID; }
    virtual std::string _pManagerText() const { return {}; }

    /// Sets the flags. Called once, when the lesson is registered.
    virtual void Initialise() {}
    /// Asked every frame while no lesson runs.
    virtual bool CanStart() { return false; }
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    /// Closes the hand and the manager. A lesson then cleans up and calls FtueController::OnModuleFinish.
    virtual void OnFinish();
    /// Ends the lesson wherever it stands, and gives buttons and camera back to the player.
    virtual void ForceFinish();

    // ---- what the lesson forbids or hides while it runs

    bool _pBlockCloseTableUpgradePanel() const { return _blockCloseTableUpgradePanel; }
    bool _pBlockCameraMovement() const { return _blockCameraMovement; }
    bool _pBlockAttractTap() const { return _blockAttractTap; }
    bool _pBlockSeatingTap() const { return _blockSeatingTap; }
    bool _pBlockAutoAttract() const { return _blockAutoAttract; }
    bool _pBlockAutoSeating() const { return _blockAutoSeating; }
    bool _pBlockTileUpgradeCloseButton() const { return _blockTileUpgradeCloseButton; }
    bool _pBlockPopupTapsExceptFtue() const { return _blockPopupTapsExceptFtue; }
    bool _pBlockAllPopupTaps() const { return _blockAllPopupTaps; }
    bool _pBlockExpansionTap() const { return _blockExpansionTap; }
    bool _pBlockAllTileTaps() const { return _blockAllTileTaps; }
    bool _pBlockAdsAndBoosts() const { return _blockAdsAndBoosts; }
    bool _pBlockPopupFill() const { return _blockPopupFill; }
    bool _pBlockManager() const { return _blockManager; }
    bool _pBlockSpeedMeter() const { return _blockSpeedMeter; }
    bool _pBlockBarTap() const { return _blockBarTap; }
    bool _pBlockKitchenTap() const { return _blockKitchenTap; }
    bool _pBlockManagementTap() const { return _blockManagementTap; }
    bool _pBlockAreaCloseButton() const { return _blockAreaCloseButton; }
    bool _pBlockTileTapsExceptFtue() const { return _blockTileTapsExceptFtue; }
    bool _pHideBottomPanel() const { return _hideBottomPanel; }
    bool _pHideTilesExceptFtue() const { return _hideTilesExceptFtue; }
    bool _pCloseTablePanel() const { return _closeTablePanel; }
    bool _pCloseCafeAreaPanel() const { return _closeCafeAreaPanel; }
    bool _pIsManagerRequired() const { return _isManagerRequired; }
    bool _pOverrideCamera() const { return _overrideCamera; }

protected:
    /// Runs the lesson's steps on the scene's routine host, where ForceFinish can stop them.
    void BeginSteps(Routine steps);

    /// The position is in the world, or else on the canvas.
    void ShowFtueScreenAndSetHandPosition(Vec3 position, bool isWorldSpace, bool showHighlighter);
    void CloseFtueScreen();
    void ShowManager();
    /// This does not count as the player's dismissal.
    void CloseManagerScreen();

    bool _blockCloseTableUpgradePanel = false;
    bool _blockCameraMovement = false;
    bool _blockAttractTap = false;
    bool _blockSeatingTap = false;
    /// These two also keep a café that opens empty, for as long as the lesson is still to come.
    bool _blockAutoAttract = false;
    bool _blockAutoSeating = false;
    bool _blockTileUpgradeCloseButton = false;
    bool _blockPopupTapsExceptFtue = false;
    bool _blockAllPopupTaps = false;
    bool _blockExpansionTap = false;
    bool _blockAllTileTaps = false;
    bool _blockAdsAndBoosts = false;
    /// Timers do not run down by themselves; only taps fill them.
    bool _blockPopupFill = false;
    bool _blockManager = false;
    bool _blockSpeedMeter = false;
    bool _blockBarTap = false;
    bool _blockKitchenTap = false;
    bool _blockManagementTap = false;
    bool _blockAreaCloseButton = false;
    bool _blockTileTapsExceptFtue = false;
    bool _hideBottomPanel = false;
    bool _hideTilesExceptFtue = false;
    bool _hideTapSeatCustomerText = false;
    bool _hideTapAttractCustomerText = false;
    bool _closeTablePanel = false;
    bool _closeCafeAreaPanel = false;
    /// A lesson that waits for the manager to be dismissed must set this, or it waits for ever.
    bool _isManagerRequired = false;
    bool _overrideCamera = false;

private:
    Routine _steps;
};
