#pragma once

#include <vector>

#include "platform/object/Component.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class BundleOfferHud;

/// Shows the HUD's button of each timed offer for as long as that offer can be bought.
class BundleOfferManagerHud final : public Component {
public:
    void SetupBundles();
    static void OnPressedBundleOfferHud(PurchaseFacadeBridge::EPurchaseItemId id);

    void OnUpdate() override;

private:
    std::vector<Ref<BundleOfferHud>> _bundleOffersHud;

    FIELDS(Component, _bundleOffersHud)
};
