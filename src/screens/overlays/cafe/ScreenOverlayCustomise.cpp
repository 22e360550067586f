/*
 * Fills one row of slots per kind of decoration for the current café and handles the café's name.
 * Opening the screen returns the slots of the last opening to the pool and starts BuildRows, which
 * begins a row per frame; each row then adds its slots in a FillRow routine of its own, so the
 * rows grow side by side. _slotObjs holds the slots taken from the pool until the next rebuild
 * hands them back. The name can be edited only while the rename modifier is active, and otherwise
 * a button leads to the shop. Closing waits for the slide-out clip if there is one.
 */
#include "screens/overlays/cafe/ScreenOverlayCustomise.h"

#include <stdexcept>
#include <utility>

#include "cafe/CafeController.h"
#include "core/pools/ObjectPoolProject.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/TextField.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/cafe/CustomiseSlot.h"
#include "ui/UIExtensions.h"
#include "ui/haptics/HapticManager.h"
#include "ui/widgets/NestedScrollRect.h"

REGISTER(ScreenOverlayCustomise)

namespace {

constexpr float SECONDS_PER_SLOT = 0.1f;
// Sets the order in which the rows are begun, and which rows scroll back to their start. A further
// kind needs an entry here and a case in RowOf, or it gets no slots.
constexpr GameDefines::EInventoryType STYLE_ROWS[] = {
    GameDefines::EInventoryType::TABLE, GameDefines::EInventoryType::WALLPAPER, GameDefines::EInventoryType::FLOOR,
    GameDefines::EInventoryType::CARPET};

}  // namespace

void ScreenOverlayCustomise::OnCreate() {
    WithInstance::OnCreate();
    // The text field is used without a check here and in ShowName, so it has to be assigned in the
    // scene data.
    _inputField->_onEnded.Add<&ScreenOverlayCustomise::OnNameEdited>(*this);
}

void ScreenOverlayCustomise::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LiftTopBar();
    LockCamera();
    // Cleared in case the last opening ended in the middle of the slide-out, since BtnOnClose
    // ignores taps while it is set.
    _isAnimPlaying = false;
    ShowName();
    InitialiseSlots();
    if (_animation) _animation->Play(ANIM_IN);
    ScrollToStart();
}

void ScreenOverlayCustomise::ScrollToStart() {
    if (_mainScrollRect) _mainScrollRect->SetNormalisedPosition({0, 1});
    for (const EInventoryType type : STYLE_ROWS) {
        if (const Ref<NestedScrollRect> view = RowOf(type).view) view->SetNormalisedPosition({0, 0});
    }
}

// ---- the name

void ScreenOverlayCustomise::ShowName() {
    _inputField->SetText(GameController::_pCurrentCafeData()->_pName());
    const bool canRename =
        BuffModifierController::IsBuffModifierActive(GameDefines::EBuffModifierType::MOD_RENAME_CAFE);
    // The field and the shop button are opposites: exactly one of them can be used, depending on
    // the modifier.
    _inputField->SetInteractable(canRename);
    Elements::SetActive(_btnRedirectToShop, !canRename);
}

void ScreenOverlayCustomise::OnNameEdited(const std::string& name) {
    if (!CafeController::_pExists()) return;
    CafeController::_pInstance()->SaveCafeName(name);
    ShowName();  // after an empty one, the café has its own again
}

void ScreenOverlayCustomise::BtnOnRedirectToShop() {
    // This screen ends at once, without the slide-out, before the shop is asked for. The jump to
    // the bundle happens only if the shop did open, as its instance is needed for it.
    EndFlow();
    if (TryShowOverlay<ScreenOverlayPremiumShop>()) ScreenOverlayPremiumShop::_pInstance()->SnapToRenameCafeBundle();
}

// ---- rows

ScreenOverlayCustomise::Row ScreenOverlayCustomise::RowOf(EInventoryType type) const {
    switch (type) {
        case EInventoryType::TABLE:
            return {_tableRoot, _tableScrollRect};
        case EInventoryType::WALLPAPER:
            return {_wallPaperRoot, _wallScrollRect};
        case EInventoryType::FLOOR:
            return {_floorRoot, _floorScrollRect};
        case EInventoryType::CARPET:
            return {_carpetRoot, _carpetScrollRect};
        default:
            // An empty row makes the callers do nothing: PopulateSlots tests the root, SnapToSlot
            // and ScrollToStart test the view.
            return {};
    }
}

Ref<UiRect> ScreenOverlayCustomise::GetRoot(EInventoryType type) const { return RowOf(type).root; }

void ScreenOverlayCustomise::InitialiseSlots() {
    // The exchange empties _slotObjs before the first slot goes back, so the list holds only slots
    // of the new build afterwards and none is returned twice.
    for (const Ref<SceneObject>& slot : std::exchange(_slotObjs, {})) {
        ObjectPoolProject::ReturnObjectToPool(_slotPoolObject, slot);
    }
    StartRoutine(BuildRows());
}

Routine ScreenOverlayCustomise::BuildRows() {
    for (const EInventoryType type : STYLE_ROWS) {
        InitialiseSlots(type);
        // Spreads the inventory queries and the start of the rows over four frames instead of one.
        co_await EndOfFrame();
    }
}

void ScreenOverlayCustomise::InitialiseSlots(EInventoryType type) {
    const GameDefines::ECafe cafe = GameController::_pCurrentCafe();
    const Items owned = InventoryController::GetAllInventoryItemsOfType(type, cafe).value_or(Items());
    // A missing list counts as an empty one, so a café without items of this type just gets an
    // empty row.
    Items locked = InventoryController::GetAllLockedItemsOfType(type, cafe).value_or(Items());
    // Locked items that are promised elsewhere are not offered here. Owned ones are not filtered.
    std::erase_if(locked, InventoryController::IsPromisedElsewhere);
    PopulateSlots(owned, locked, GetRoot(type));
}

void ScreenOverlayCustomise::PopulateSlots(const Items& owned, const Items& locked, Ref<UiRect> root) {
    if (root) StartRoutine(FillRow(owned, locked, root));
}

// The lists are taken by value because the routine outlives its caller: InitialiseSlots has
// returned, and its local lists are gone, long before the last slot is added. References would
// dangle after the first wait.
Routine ScreenOverlayCustomise::FillRow(Items owned, Items locked, Ref<UiRect> root) {
    for (std::size_t i = 0; i < owned.size() + locked.size(); ++i) {
        // One index runs through both lists. With 3 owned and 2 locked items, index 3 is locked[0]
        // and index 4 is locked[1], and the row is complete after about half a second.
        const bool isOwned = i < owned.size();
        if (const Ref<CustomiseSlot> slot = AddSlotToRoot(*root)) {
            slot->Setup(isOwned ? owned[i] : locked[i - owned.size()], isOwned);
        }
        co_await WaitSeconds(SECONDS_PER_SLOT);
    }
}

Ref<CustomiseSlot> ScreenOverlayCustomise::AddSlotToRoot(UiRect& root) {
    const Ref<SceneObject> slot = ObjectPoolProject::GetObjectFromPool(ePooledObjects::CUSTOMISE_SLOT);
    if (!slot) return {};
    slot->SetParent(&root.Object());
    // A slot from the pool may come from another parent with another scale, so its size is set
    // anew.
    slot->SetLocalScale(Vec3(1));
    // Onto the canvas's plane. The row's layout gives it its place.
    slot->SetPosition((_carpetRoot ? *_carpetRoot : root).Object().Position());
    // Remembered here so that the next InitialiseSlots can return it. A slot left out would never
    // go back to the pool.
    _slotObjs.push_back(slot);
    return slot->Get<CustomiseSlot>();
}

void ScreenOverlayCustomise::SnapToSlot(const CustomiseSlot& slot, EInventoryType type) {
    if (const Ref<NestedScrollRect> view = RowOf(type).view) {
        UIExtensions::ScrollToCenterHorizontal(*view, UiRect::Of(slot.Object()));
    }
}

void ScreenOverlayCustomise::InitialiseElementUI(SceneObject& /*element*/, int /*index*/) {
    throw std::logic_error("ScreenOverlayCustomise: InitialiseElementUI is not implemented");
}

void ScreenOverlayCustomise::UninitialiseElementUI(SceneObject& /*element*/, int /*index*/) {
    throw std::logic_error("ScreenOverlayCustomise: UninitialiseElementUI is not implemented");
}

// ---- closing

void ScreenOverlayCustomise::BtnOnClose() {
    // Further taps during the slide-out would start a second one and end the flow twice.
    if (_isAnimPlaying) return;
    HapticManager::DoHaptic(eHapticType::SELECTION);
    CameraController::OnUIButtonPressed();
    PlaySound("INTERACT");
    if (_animation) {
        StartRoutine(SlideOut());
    } else {
        EndFlow();
    }
}

Routine ScreenOverlayCustomise::SlideOut() {
    _isAnimPlaying = true;
    _animation->Play(ANIM_OUT);
    // The flow ends only once the clip has stopped, or the panel would vanish before it has slid
    // away.
    co_await WaitWhile([this] { return _animation->IsPlaying(); });
    _isAnimPlaying = false;
    EndFlow();
}
