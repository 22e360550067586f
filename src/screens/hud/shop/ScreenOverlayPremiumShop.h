#pragma once

#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/frame/Routine.h"
#include "screens/ScreenBaseProject.h"

class ClipPlayer;
class ScrollView;
class ShopItemBase;

/// The list of all that is sold for real money. Its entries price, buy and mark themselves. While it is open, the top
/// bar lies above it, and the map button is its way back.
class ScreenOverlayPremiumShop final : public WithInstance<ScreenOverlayPremiumShop, ScreenBaseProject> {
public:
    void SnapToGoldBundles() { SnapTo(_goldBundlesRect); }
    void SnapToMasterBundle() { SnapTo(_masterPackRect); }
    void SnapToRenameCafeBundle() { SnapTo(_renameCafeRect); }
    void SnapToCustomiseBundle() { SnapTo(_customiseRect); }
    void SnapToBlackFridayBundle() { SnapTo(_blackFridayRect); }
    /// Into the middle of the list, at the end of the frame, when all is laid out.
    void SnapTo(Ref<UiRect> target);
    void SnapToTop();
    /// After a purchase, which may change what other entries offer.
    void SnapToItemAndRefreshShop(Ref<UiRect> item);
    void RefreshLayout();

    void BtnOnClose();
    void BtnOnRestorePurchases();

    void OnCreate() override;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;
    void OnDeviceBackButtonPressed(bool& isHandled) override;

private:
    void SetupItems(bool isInitialSetup);
    Routine SnapAtEndOfFrame(Ref<UiRect> target);
    void OnMapBackButtonPressed();
    void OnSlidOut();
    void OnExitCafe(GameDefines::ECafe cafe);

    Ref<UiRect> _transContent;
    Ref<ScrollView> _scrollRect;
    Ref<ClipPlayer> _animBtnRestorePurchases;
    Ref<UiRect> _goldBundlesRect, _masterPackRect, _blackFridayRect, _renameCafeRect, _customiseRect;

    std::vector<Ref<ShopItemBase>> _shopItems;
    bool _isSlidingOut = false;

    FIELDS(ScreenBaseProject, _transContent, _scrollRect, _animBtnRestorePurchases, _goldBundlesRect, _masterPackRect,
           _blackFridayRect, _renameCafeRect, _customiseRect)
    HANDLERS(BtnOnClose, BtnOnRestorePurchases, SnapToTop, SnapToBlackFridayBundle, RefreshLayout)
};
