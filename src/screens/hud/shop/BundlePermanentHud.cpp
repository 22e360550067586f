/*
 * Hides a shop button once what it offers is owned, and opens the matching screen when it is
 * pressed. OnCreate ties Refresh to applied modifiers, to successful and restored purchases and to
 * the store's start; each of these asks IsOwned again and sets the object's visibility from the
 * answer. IsOwned and OpenOffer both switch on _type, so a new type needs a case in each.
 */
#include "screens/hud/shop/BundlePermanentHud.h"

#include <algorithm>
#include <initializer_list>

#include "cafe/CafeSound.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "platform/object/Registration.h"
#include "platform/ui/ScrollView.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayEarnings.h"
#include "screens/hud/shop/ScreenOverlayHireStaff.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/hud/shop/ScreenOverlayRemoveAds.h"
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"
#include "services/purchasing/PurchaseFacade.h"
#include "tutorial/FtueController.h"

REGISTER(BundlePermanentHud)

namespace {
bool AreAllModifiersOwned(std::initializer_list<GameDefines::EBuffModifierType> modifiers) {
    // A single inactive modifier makes this false. With the 50 and 100 earnings modifiers active
    // but not the 200 one, the EARNINGS button stays on screen.
    return std::ranges::all_of(modifiers, &BuffModifierController::IsBuffModifierActive);
}

/// The shop leaves out a pack once it would give gold in place of all its modifiers.
bool IsOnlyGoldLeftIn(IAPBundleController& bundles, PurchaseFacadeBridge::EPurchaseItemId pack) {
    const Ref<IAPBundle> bundle = bundles.GetBundleByPurchaseId(pack);
    // The call below needs a place to put the amount, but only its return value decides here.
    double gold = 0;
    // A missing bundle gives false, so it does not hide the button. The test stops at the first
    // modifier that cannot be turned into gold, and a bundle with no modifiers passes, since
    // all_of is true for an empty range.
    return bundle && std::ranges::all_of(bundle->GetModifiers(), [&](GameDefines::EBuffModifierType modifier) {
               return bundles.TryConvertBundleModToGold(modifier, gold);
           });
}
}  // namespace

void BundlePermanentHud::OnCreate() {
    using TovixEngine::Purchasing::PurchaseFacade;
    Component::OnCreate();
    // IsOwned tests modifiers for some types and purchase ids for others, so the button has to
    // listen to both kinds of event.
    BuffModifierController::_OnApplyBuffModifier->Add<&BundlePermanentHud::OnApplyBuffModifier>(*this);
    PurchaseFacade::_pOnPurchaseSuccess->Add<&BundlePermanentHud::OnPurchase>(*this);
    PurchaseFacade::_pOnPurchaseRestored->Add<&BundlePermanentHud::OnPurchase>(*this);
    // Until the store has connected, nothing counts as bought.
    PurchaseFacade::_pOnInitialised->Add<&BundlePermanentHud::Refresh>(*this);
}

void BundlePermanentHud::Refresh() {
    // Without the controller the button keeps its present state, even for the types that test only
    // modifiers.
    if (const auto bundles = IAPBundleController::_pInstance()) Object().SetActive(!IsOwned(*bundles));
}

bool BundlePermanentHud::IsOwned(IAPBundleController& bundles) const {
    using enum GameDefines::EBuffModifierType;
    using Item = PurchaseFacadeBridge::EPurchaseItemId;
    switch (_type) {
        case EBundlePermanentHudType::REMOVE_ADS:
            return AreAllModifiersOwned({MOD_REMOVE_ADS});
        case EBundlePermanentHudType::HIRE_STAFF:
            return AreAllModifiersOwned({MOD_PLUS_1_HOUR_OFFLINE_EARNINGS_CAP, MOD_PLUS_3_HOUR_OFFLINE_EARNINGS_CAP,
                                         MOD_PLUS_8_HOUR_OFFLINE_EARNINGS_CAP});
        case EBundlePermanentHudType::EARNINGS:
            return AreAllModifiersOwned({MOD_PLUS_50_EARNINGS, MOD_PLUS_100_EARNINGS, MOD_PLUS_200_EARNINGS});
        // Buying the pack counts as owning it, and so does reaching the point where each modifier
        // in it would be turned into gold.
        case EBundlePermanentHudType::MASTER_PACK:
            return bundles.IsBundlePurchased(Item::BUNDLE_MASTER_PACK) ||
                   IsOnlyGoldLeftIn(bundles, Item::BUNDLE_MASTER_PACK);
        case EBundlePermanentHudType::VIP:
            return bundles.IsBundlePurchased(Item::HAPPINESS_VIP);
        // One of these three bundles is enough, unlike the modifier lists above, which must be
        // active in full.
        case EBundlePermanentHudType::CUSTOMISE:
            return bundles.IsBundlePurchased(Item::BUNDLE_CUSTOMISATION) ||
                   bundles.IsBundlePurchased(Item::BUNDLE_BLACK_FRIDAY_OFFER) ||
                   bundles.IsBundlePurchased(Item::BUNDLE_XMAS);
    }
    // Reached by a value that has no case above; the button then stays visible.
    return false;
}

void BundlePermanentHud::BtnOnPressed() {
    // This comes before the sound and the camera call, so a blocked press gives none of the usual
    // response.
    if (FtueController::_pBlockAdsAndBoosts()) return;
    OpenOffer();
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
    CameraController::OnUIButtonPressed();
}

void BundlePermanentHud::OpenOffer() const {
    switch (_type) {
        case EBundlePermanentHudType::REMOVE_ADS:
            TryShowOverlay<ScreenOverlayRemoveAds>();
            break;
        case EBundlePermanentHudType::HIRE_STAFF:
            TryShowOverlay<ScreenOverlayHireStaff>();
            break;
        case EBundlePermanentHudType::EARNINGS:
            TryShowOverlay<ScreenOverlayEarnings>();
            break;
        case EBundlePermanentHudType::MASTER_PACK:
            // The snap depends on the overlay having been shown, because the screen's instance is
            // used without a null check.
            if (TryShowOverlay<ScreenOverlayPremiumShop>())
                ScreenOverlayPremiumShop::_pInstance()->SnapToMasterBundle();
            break;
        case EBundlePermanentHudType::VIP:
            if (TryShowOverlay<ScreenOverlayHappinessRewardRoad>())
                ScreenOverlayHappinessRewardRoad::_pInstance()->_pScrollRect()->SetNormalisedPosition({0, 1});
            break;
        case EBundlePermanentHudType::CUSTOMISE:
            if (TryShowOverlay<ScreenOverlayPremiumShop>())
                ScreenOverlayPremiumShop::_pInstance()->SnapToCustomiseBundle();
            break;
    }
}
