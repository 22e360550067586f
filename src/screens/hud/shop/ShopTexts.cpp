/*
 * Puts together texts for the shop and its offers, mostly by replacing {X} and {Y} in localised
 * sentences with amounts and times. It keeps no state: bundles and prices are asked for anew on
 * each call, and a missing one leads to an empty title or an unchanged label.
 */
#include "screens/hud/shop/ShopTexts.h"

#include <fmt/format.h>

#include "core/helpers/ReplaceAll.h"
#include "economy/offers/IAPBundleController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "platform/io/DateTime.h"
#include "screens/Elements.h"
#include "screens/hud/shop/BundleUIModifier.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "ui/AmountTexts.h"

namespace ShopTexts {

namespace {
/// "+3h offline earnings" or "1,300 gold coins": enough for a bundle of one thing.
std::string ContentsOf(PurchaseFacadeBridge::EPurchaseItemId item) {
    const Ref<IAPBundleController> bundles = IAPBundleController::_pInstance();
    const Ref<IAPBundle> bundle = bundles ? bundles->GetBundleByPurchaseId(item) : nullptr;
    if (!bundle) return {};
    const std::vector<GameDefines::EBuffModifierType>& modifiers = bundle->GetModifiers();
    // A bundle with both gold and modifiers is described by its first modifier alone.
    return modifiers.empty() ? GoldCoins(bundle->_pGold()) : BundleUIModifier::GetLongDescription(modifiers.front());
}
}  // namespace

std::string GoldCoins(double gold) {
    return ReplaceAll(Elements::Localised(LOCALISATION_NODE_GOLD_AMOUNT), "{X}", AmountText(gold));
}

std::string OfferEnds(float secondsLeft) {
    // 187,200 seconds are 2 days (172,800) and 4 hours (14,400). Hours() is what remains beside
    // the days, so it gives 4 and not 52. Minutes are dropped, which makes the last hour read as 0
    // days and 0 hours.
    const TimeSpan left = TimeSpan::FromSeconds(secondsLeft);
    const std::string days = fmt::format("{0}{1}", left.Days(), Elements::Localised(GlobalDefines::LOCALISED_NODE_DAY));
    const std::string hours =
        fmt::format("{0}{1}", left.Hours(), Elements::Localised(GlobalDefines::LOCALISED_NODE_HR));
    return ReplaceAll(ReplaceAll(Elements::Localised(LOCALISATION_NODE_OFFER_ENDS), "{X}", days), "{Y}", hours);
}

PageTexts::Product TextsOf(const PurchaseFacadeBridge::PurchaseItem& item) {
    // A product without a title of its own is named after what it contains.
    return {.title = item._titleNode.empty() ? ContentsOf(item._purchaseItemID) : Elements::Localised(item._titleNode),
            .description = Elements::Localised(item._descriptionNode)};
}

void ShowPrice(const Ref<RichText>& label, PurchaseFacadeBridge::EPurchaseItemId item) {
    if (std::string price; ProjectPurchaseFacade::TryGetCostString(item, price)) Elements::SetText(label, price);
}

}  // namespace ShopTexts
