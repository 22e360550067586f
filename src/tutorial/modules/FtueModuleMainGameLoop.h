#pragma once

#include <string_view>

#include "cafe/bubbles/Popup.h"
#include "tutorial/FtueScriptedModule.h"

/// Follows the first guest from the street to the bill. Nothing happens by itself: each turn waits for the player's
/// taps.
class FtueModuleMainGameLoop final : public FtueScriptedModule {
public:
    FtueModuleMainGameLoop() : FtueScriptedModule(EModuleType::GAME_LOOP) {}

    void Initialise() override;
    bool CanStart() override;
    void OnStart() override;
    void OnFinish() override;

    /// Where the rig would stand to follow the manager.
    static Vec3 GetManagerCameraPosition();

private:
    static constexpr int ATTRACT_TAPS = 3;
    /// Only shown. The balancing decides how many taps fill a ring.
    static constexpr int POPUP_TAPS = 4;
    /// Shows the street and the table at once.
    static constexpr float WIDE_FIELD_OF_VIEW = 40;
    static constexpr float SECONDS_TO_KITCHEN = 4, SECONDS_TO_TABLE = 10, SECONDS_TO_MONEY_SPOT = 5;
    static constexpr Vec3 TAP_COUNT_LIFT{0, 5, 0};

    Routine FtueStage() override;
    Routine TeachAttracting();
    Routine SeatFirstGuest();
    Routine TeachOrdering();
    Routine TeachCooking();
    Routine TeachPaying();
    Routine Praise();

    bool HasAttractedEnough() const;
    bool IsLastPopup(Popup::EPopupType type) const { return _popup && _popup->_pType() == type; }
    void ResetPopupPhase();
    /// Waits at the table for its popup, and teaches that.
    Routine TeachTablePopup(Popup::EPopupType type, std::string_view node);
    /// Explains it, and lets the player fill it.
    Routine TeachLastPopup(std::string_view node);
    Routine TapPopup();
    Routine FollowWaiter(float seconds);

    static Vec3 GetWaiterCameraPosition();
    static Vec3 GetChefCameraPosition();
    static Vec3 GetQueueCameraPosition();

    void OnAttractCustomer();
    void CountPopupTap(Vec3 position);
    static void ShowTapCount(int count, int needed, Vec3 position);

    /// The one that was shown last.
    Ref<Popup> _popup;
    int _attractCustomerCount = 0;
    int _popupTapCount = 0;
    bool _hasCustomerEntered = false;
};
