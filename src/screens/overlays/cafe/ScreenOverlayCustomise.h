#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/pools/ePooledObjects.h"
#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/frame/Routine.h"
#include "screens/ScreenBaseProject.h"
#include "ui/widgets/ScrollingPooledListBase.h"

class ClipPlayer;
class CustomiseSlot;
class InventoryItemBase;
class NestedScrollRect;
class ScrollView;
class TextField;

/// Lets the player dress the café and give it a name: a row of slots each for tables, wallpapers, floors and carpets.
class ScreenOverlayCustomise final : public WithInstance<ScreenOverlayCustomise, ScreenBaseProject>,
                                     public TovixEngine::ScrollingPooledListBase::IOwner {
    using EInventoryType = GameDefines::EInventoryType;
    using Items = std::vector<Ref<InventoryItemBase>>;

public:
    void BtnOnClose();
    /// To where the right to rename is sold.
    void BtnOnRedirectToShop();

    /// Builds all rows anew.
    void InitialiseSlots();
    void InitialiseSlots(EInventoryType type);
    /// The slots come one after the other, the owned ones first.
    void PopulateSlots(const Items& owned, const Items& locked, Ref<UiRect> root);
    /// None when the pool has none.
    Ref<CustomiseSlot> AddSlotToRoot(UiRect& root);
    /// None for dishes and drinks.
    Ref<UiRect> GetRoot(EInventoryType type) const;
    void SnapToSlot(const CustomiseSlot& slot, EInventoryType type);

    /// The rows are no pooled lists: there are no elements, and the other two throw.
    int _pElementCount() const override { return 0; }
    void InitialiseElementUI(SceneObject& element, int index) override;
    void UninitialiseElementUI(SceneObject& element, int index) override;

    void OnCreate() override;

private:
    static constexpr std::string_view ANIM_IN = "ScreenInBottom";
    static constexpr std::string_view ANIM_OUT = "ScreenOutBottom";

    struct Row {
        Ref<UiRect> root;
        Ref<NestedScrollRect> view;
    };

    void OnShowScreen() override;
    Row RowOf(EInventoryType type) const;
    void ScrollToStart();
    void ShowName();
    void OnNameEdited(const std::string& name);
    Routine BuildRows();
    Routine FillRow(Items owned, Items locked, Ref<UiRect> root);
    Routine SlideOut();

    ePooledObjects _slotPoolObject = ePooledObjects::CUSTOMISE_SLOT;
    Ref<UiRect> _tableRoot, _wallPaperRoot, _floorRoot, _carpetRoot;
    Ref<TextField> _inputField;
    Ref<ClipPlayer> _animation;
    Ref<ScrollView> _mainScrollRect;
    Ref<NestedScrollRect> _tableScrollRect, _wallScrollRect, _floorScrollRect, _carpetScrollRect;
    Ref<SceneObject> _btnRedirectToShop;

    std::vector<Ref<SceneObject>> _slotObjs;
    bool _isAnimPlaying = false;

    FIELDS(ScreenBaseProject, _slotPoolObject, _tableRoot, _wallPaperRoot, _floorRoot, _carpetRoot, _inputField,
           _animation, _mainScrollRect, _tableScrollRect, _wallScrollRect, _floorScrollRect, _carpetScrollRect,
           _btnRedirectToShop)
    HANDLERS(BtnOnClose, BtnOnRedirectToShop)
};
