/*
 * Takes the player through one guest's visit: attracting, seating, ordering, cooking and paying.
 * FtueStage runs these phases in order, while listeners from OnStart count taps, remember the
 * popup shown last and note when a guest has entered. Initialise blocks the café, and the phases
 * lift a block when its step is due. The table phases share TeachTablePopup, and all popup phases
 * end in TapPopup. Between them, loops move the camera frame by frame after the queue, the cook or
 * the waiter.
 */
#include "tutorial/modules/FtueModuleMainGameLoop.h"

#include "cafe/CafeController.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/areas/Management.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "cafe/people/KitchenWorker.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/frame/Clock.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

namespace {
// A camera that looks from the side needs the rig to stand off from what it shows.
constexpr Vec3 ANGLED_WAITER_OFFSET{6, 0, 8}, ANGLED_CHEF_OFFSET{4, 0, 3}, ANGLED_MANAGER_OFFSET{7, 0, 7};
constexpr Vec3 ANGLED_QUEUE_OFFSET{2, 0, -6}, ORTHOGRAPHIC_QUEUE_OFFSET{-5, 0, -5};

bool IsCameraAngled() { return GameController::_pGameData()->_pUseAngledPerspectiveLargeCafe(); }

// With the default, a camera that is not angled gets no offset, and the rig goes to the followed
// position itself.
Vec3 IfAngled(Vec3 offset, Vec3 otherwise = Vec3(0)) { return IsCameraAngled() ? offset : otherwise; }

// Money bags at the collection point show that a guest has already paid. Without a collection
// point the answer is no.
bool HasCafeEarnedAlready() {
    const Ref<MoneyCollectionPointController> spot = MoneyCollectionPointController::_pInstance();
    return spot && spot->_pMoneyBags() > 0;
}
}  // namespace

void FtueModuleMainGameLoop::Initialise() {
    BlockCafe();
    _blockCloseTableUpgradePanel = false;
    _blockAutoSeating = _blockAutoAttract = _blockPopupFill = _hideTilesExceptFtue = true;
}

bool FtueModuleMainGameLoop::CanStart() {
    // Exactly one table, still at level 0, is required. A second table or an upgrade keeps the
    // lesson from starting.
    if (!FtueConditions::IsFirstCafeReady() || CafeController::NumOfTablesPurchased() != 1) return false;
    const Ref<Tile> tile = FtueConditions::FindFtueTile();
    return tile && tile->_pLevel() == 0;
}

void FtueModuleMainGameLoop::OnStart() {
    StoreRoomController::PrepareForFtue();
    _attractCustomerCount = _popupTapCount = 0;
    // Ordering and paying report a tile and cooking reports a worker, but all three feed the same
    // counter. They differ only in where the number appears.
    const auto countTableTap = [this](Tile& tile, const Tile::Customers&) { CountPopupTap(tile._pTapPosition()); };
    Listen(*Tile::_OnUserInteractWhileOrdering, countTableTap);
    Listen(*Tile::_OnUserInteractWhilePaying, countTableTap);
    Listen(*KitchenWorker::_OnJobTimeBoosted, [this](KitchenWorker& cook) { CountPopupTap(cook._pPosition()); });
    // Each new popup replaces the one before, whatever its type, so the phases check the type
    // through IsLastPopup before they teach it.
    Listen(*Popup::_OnShown, [this](Popup& popup) { _popup = popup; });
    Listen(*AdGuy::_OnAttractCustomer, [this] { OnAttractCustomer(); });
    SetFlagOn(*AdGuy::_OnCustomerEnter, _hasCustomerEntered);
    FtueScriptedModule::OnStart();
}

void FtueModuleMainGameLoop::OnFinish() {
    FtueController::_pInstance()->AddDelayedToFtueModule(EModuleType::LAPLAND, GlobalDefines::LAPLAND_FTUE_DELAY);
    FtueScriptedModule::OnFinish();
}

// ---- the script

Routine FtueModuleMainGameLoop::FtueStage() {
    DisableHudExcept();
    // In this order: with the flag set, not even the lesson can close the panel.
    ClosePanels();
    _blockAreaCloseButton = true;
    // A café that has earned already skips all the teaching, but still runs the steps below, so
    // the HUD comes back and the lesson is finished.
    if (!HasCafeEarnedAlready()) {
        co_await ReturnToCafe();
        co_await TeachAttracting();
        co_await SeatFirstGuest();
        co_await TeachOrdering();
        co_await TeachCooking();
        co_await TeachPaying();
        co_await Praise();
    }
    ResetCamera();
    co_await WaitSeconds(CAMERA_SECONDS);
    FtueController::_pForceFastMovement(false);
    EnableHud();
    OnFinish();
}

Routine FtueModuleMainGameLoop::TeachAttracting() {
    co_await WaitSeconds(PAUSE);
    co_await Say("FTUE_ATTRACT_CUSTOMERS");
    co_await FocusCamera(FtueController::_pFtueData()->GetAttractCameraData());
    // Attract taps count for the lesson only while the pointer is up, so the block is lifted here
    // and set again right after.
    _blockAttractTap = false;
    co_await PointUntil(
        [] {
            return Target{AdGuy::_pInstance()->_pTapPosition(), {}};
        },
        [this] { return HasAttractedEnough(); });
    _blockAttractTap = true;
}

/// A tap calls nobody while the street is empty, and a full queue takes no taps.
bool FtueModuleMainGameLoop::HasAttractedEnough() const {
    // Three taps with a guest inside are enough, while three taps with nobody entered yet are not.
    // A full queue ends the step even after one tap, since no further tap could be made.
    return (_attractCustomerCount >= ATTRACT_TAPS && _hasCustomerEntered) ||
           !AdGuy::_pInstance()->_pIsAnySpaceInQueue();
}

Routine FtueModuleMainGameLoop::SeatFirstGuest() {
    ResetZoom();
    ZoomTo(WIDE_FIELD_OF_VIEW);
    // The target is worked out anew each frame, as the queue position can move. Automatic seating
    // stays blocked until a guest has reached the end of the queue, so the arrival is seen before
    // the seating.
    while (!AdGuy::IsCustomerAtEndOfQueue()) {
        MoveCamera(GetQueueCameraPosition());
        co_await NextFrame();
    }
    _blockAutoSeating = false;
    co_await WaitSeconds(PAUSE);
}

Routine FtueModuleMainGameLoop::TeachOrdering() {
    return TeachTablePopup(Popup::EPopupType::ORDERING, "FTUE_ORDERING");
}

Routine FtueModuleMainGameLoop::TeachCooking() {
    // Done before the walk to the kitchen, so that a cooking popup that appears on the way cannot
    // be filled before it has been explained.
    ResetPopupPhase();
    // The angled camera does not look straight at whom it follows. The others stay close, or the cook would be a dot.
    if (IsCameraAngled()) ZoomTo(WIDE_FIELD_OF_VIEW);
    co_await FollowWaiter(SECONDS_TO_KITCHEN);
    // The ordering popup may still be the last one here, so the type decides and not the mere
    // presence of a popup. If the cooking popup came up during the walk, the loop is skipped.
    while (!IsLastPopup(Popup::EPopupType::COOKING)) {
        MoveCamera(GetChefCameraPosition());
        co_await NextFrame();
    }
    co_await TeachLastPopup("FTUE_COOKING");
    co_await WaitSeconds(PAUSE);
    co_await FollowWaiter(SECONDS_TO_TABLE);
}

Routine FtueModuleMainGameLoop::TeachPaying() { return TeachTablePopup(Popup::EPopupType::PAYING, "FTUE_PAYING"); }

Routine FtueModuleMainGameLoop::Praise() {
    ResetZoom();
    // Not awaited, unlike the lines spoken with Say, so the camera starts after the waiter without
    // waiting for the player.
    ShowLine("FTUE_EXCELLENT_WORK");
    co_await FollowWaiter(SECONDS_TO_MONEY_SPOT);
}

// ---- popups

void FtueModuleMainGameLoop::ResetPopupPhase() {
    // Taps stay blocked until TapPopup lifts this, and the shown count starts again from 1 of 4
    // with the next popup.
    _blockAllPopupTaps = true;
    _popupTapCount = 0;
}

Routine FtueModuleMainGameLoop::TeachTablePopup(Popup::EPopupType type, std::string_view node) {
    const FtueData::CameraData table = FtueController::_pFtueData()->GetTileCameraData();
    MoveCamera(table._cameraPosition);
    ZoomTo(table._cameraFov);
    ResetPopupPhase();
    // Goes straight on when the popup is already there, so one shown while the camera was on its
    // way is not missed.
    co_await WaitUntil([this, type] { return IsLastPopup(type); });
    co_await TeachLastPopup(node);
}

Routine FtueModuleMainGameLoop::TeachLastPopup(std::string_view node) {
    // Handed over before the line is said, because TapPopup reads it back from the controller. A
    // popup shown meanwhile replaces _popup, but not the one being taught.
    FtueController::_pFtuePopup(_popup);
    co_await Say(node);
    co_await WaitSeconds(PAUSE);
    co_await TapPopup();
}

Routine FtueModuleMainGameLoop::TapPopup() {
    // The general block has to go before the narrower one can matter: now only the lesson's own
    // popup takes taps.
    _blockAllPopupTaps = false;
    _blockPopupTapsExceptFtue = true;
    const Ref<Popup> popup = FtueController::_pFtuePopup();
    // Ends when the popup disappears, not when the counter reaches POPUP_TAPS.
    co_await PointUntil(
        [popup] {
            return Target{popup->_pTapPosition(), ScreenCafeRoot::_pInstance()};
        },
        [popup] { return !popup->_pIsShowing(); });
    // Popups come from a pool: the next one may be this one again, and must wait until it has been explained.
    _blockAllPopupTaps = true;
    _blockSpeedMeter = false;
}

// ---- the camera

Routine FtueModuleMainGameLoop::FollowWaiter(float seconds) {
    // Elapsed time ends this, not the waiter's arrival. At 60 frames a second, 4 seconds make
    // about 240 camera moves.
    for (float followed = 0; followed < seconds; followed += Clock::Delta()) {
        MoveCamera(GetWaiterCameraPosition());
        co_await NextFrame();
    }
}

Vec3 FtueModuleMainGameLoop::GetWaiterCameraPosition() {
    return CafeController::_pInstance()->_pWaiterPosition() + IfAngled(ANGLED_WAITER_OFFSET);
}

Vec3 FtueModuleMainGameLoop::GetChefCameraPosition() {
    return CafeController::_pInstance()->_pFtueChefPosition() + IfAngled(ANGLED_CHEF_OFFSET);
}

Vec3 FtueModuleMainGameLoop::GetManagerCameraPosition() {
    return Management::_pInstance()->_pManagerPosition() + IfAngled(ANGLED_MANAGER_OFFSET);
}

Vec3 FtueModuleMainGameLoop::GetQueueCameraPosition() {
    // Takes x from the queue and z from the camera's reset position. With x 12 and z -3, the
    // angled camera gets (14, 0, -9), the orthographic one (7, 0, -8) and any other (12, 0, -3).
    const Vec3 queue(AdGuy::_pCustomerInQueuePosition().x, 0,
                     CameraController::_pInstance()->_pCameraResetPosition().z);
    const bool isOrthographic = GameController::_pGameData()->_pUseOrthographicCamera();
    return queue + IfAngled(ANGLED_QUEUE_OFFSET, isOrthographic ? ORTHOGRAPHIC_QUEUE_OFFSET : Vec3(0));
}

// ---- counting taps

void FtueModuleMainGameLoop::OnAttractCustomer() {
    // Counted before it is shown, so the first tap reads 1 of 3. The count can pass 3 while no
    // guest has entered.
    ShowTapCount(++_attractCustomerCount, ATTRACT_TAPS, AdGuy::_pInstance()->_pTapPosition());
}

void FtueModuleMainGameLoop::CountPopupTap(Vec3 position) {
    ShowTapCount(++_popupTapCount, POPUP_TAPS, position + TAP_COUNT_LIFT);
}

void FtueModuleMainGameLoop::ShowTapCount(int count, int needed, Vec3 position) {
    // Taps made while the café screen is not showing are still counted, just not displayed.
    if (IsScreenShowing<ScreenCafeRoot>()) ScreenCafeRoot::_pInstance()->ShowFtueTapCount(count, needed, position);
}
