#pragma once

#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class IAPBundle;
class IAPGoldConversion;
class ScreenBase;

/// Knows what each product of the shop gives, gives it, and runs the timed offers. An offer runs as long as the
/// countdown that is named like its product.
class IAPBundleController final : public WithInstance<IAPBundleController> {
    using EPurchaseItemId = PurchaseFacadeBridge::EPurchaseItemId;

public:
    // ---- bundles

    /// Copies of the assets, made on first use. Only these are tuned by the remote configuration.
    const std::vector<Ref<IAPBundle>>& _pBundles();
    Ref<IAPBundle> GetBundleByPurchaseId(EPurchaseItemId id);
    /// Also when the product that is linked to it was bought.
    bool IsBundlePurchased(EPurchaseItemId id);
    bool IsShowDedoDuzizirOnly(EPurchaseItemId id);

    /// A restored bundle gives no gold or money.
    void ApplyBundle(EPurchaseItemId id, bool isRestore);
    /// For a purchase whose screen is no longer there to hear of it. Beside the bundle it gives what that screen would
    /// have added: gold for contents that were owned already.
    void ApplyRecoveredBundle(EPurchaseItemId id);

    // ---- gold in place of what is owned

    /// False, and no gold, unless the modifier is owned and worth some.
    bool TryConvertBundleModToGold(GameDefines::EBuffModifierType modType, double& gold) const;
    /// What a bundle gives for one of its items that is owned.
    static double GetGoldForOwnedItem();
    /// Adds it as bought gold.
    static void PayExtraGold(double gold);

    // ---- timed offers

    bool IsBundleOfferExpired(EPurchaseItemId id) const;
    /// For good: a later end date does not bring it back.
    void ExpireBundleOffer(EPurchaseItemId id);
    /// Opens its popup as soon as the café is free. False for an offer that is owned, expired or unknown.
    bool TryShowBundleOffer(EPurchaseItemId bundleId);
    static void ShowBundlePopupOverlay(Ref<ScreenBase> screen);
    /// Opens the next table zone and ends the offer.
    void OnExpansionPurchased();

    void OnCreate() override;
    void OnFixedUpdate() override;
    void OnDestroy() override;

private:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[IAPBundleController] ";
    static constexpr int NUM_TABLES_REQUIRED_EXPANSION_BUNDLE = 4;

    void Load();
    void Save() const;
    void OnDeleteSave() { _expiredBundleIds.clear(); }
    void ProcessRemoteSection(std::string_view section, EPurchaseItemId id);
    double GetGoldForOwnedContents(const IAPBundle& bundle) const;

    void Tile_OnPurchase();
    void OnEnterCafe(GameDefines::ECafe cafe);
    Routine ShowBundleOffer(EPurchaseItemId id);
    Routine ShowScreenConditions();
    void ShowExpansionOffer();

    Ref<IAPGoldConversion> _goldConversion;
    std::vector<Ref<IAPBundle>> _bundles;

    std::vector<EPurchaseItemId> _expiredBundleIds;
    std::vector<Ref<IAPBundle>> _runtimeBundles;

    FIELDS(Component, _goldConversion, _bundles)
};
