#pragma once

#include <string>
#include <string_view>

#include "platform/object/Ref.h"
#include "platform/services/PageTexts.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class RichText;

/// The labels that the shop and the offers share.
namespace ShopTexts {

constexpr std::string_view LOCALISATION_NODE_OFFER_ENDS = "BUNDLE_OFFERS_ENDS";
constexpr std::string_view LOCALISATION_NODE_GOLD_AMOUNT = "BUNDLE_OFFERS_BLACK_FRIDAY_GOLD";

/// "1,300 gold coins"
std::string GoldCoins(double gold);
/// "Ends in 2d 4h"
std::string OfferEnds(float secondsLeft);

/// For the store's own page.
PageTexts::Product TextsOf(const PurchaseFacadeBridge::PurchaseItem& item);

/// The label keeps its text while the store knows no price.
void ShowPrice(const Ref<RichText>& label, PurchaseFacadeBridge::EPurchaseItemId item);

}  // namespace ShopTexts
