#include "screens/hud/shop/ShopTexts.h"

#include <fmt/format.h>

#include "core/helpers/ReplaceAll.h"
#include "gamedata/GlobalDefines.h"
#include "platform/io/DateTime.h"
#include "platform/io/NumberText.h"
#include "screens/Elements.h"
#include "services/purchasing/ProjectPurchaseFacade.h"

namespace ShopTexts {

namespace {
constexpr Colour WHITE_SUFFIX{1, 1, 1, 1};
}

std::string GoldCoins(double gold) {
    return ReplaceAll(Elements::Localised(LOCALISATION_NODE_GOLD_AMOUNT), "{X}", NumberText::Of(gold));
}

std::string OfferEnds(float secondsLeft) {
    const TimeSpan left = TimeSpan::FromSeconds(secondsLeft);
    const std::string days = fmt::format("{0}{1}", left.Days(), Elements::Localised(GlobalDefines::LOCALISED_NODE_DAY));
    const std::string hours =
        fmt::format("{0}{1}", left.Hours(), Elements::Localised(GlobalDefines::LOCALISED_NODE_HR));
    return ReplaceAll(ReplaceAll(Elements::Localised(LOCALISATION_NODE_OFFER_ENDS), "{X}", days), "{Y}", hours);
}

std::string GoldAmount(double gold) { return GlobalDefines::DoubleToFormattedString(gold, WHITE_SUFFIX); }

std::string MoneyAmount(double money) { return GlobalDefines::DoubleToFormattedString(money, WHITE_SUFFIX, true); }

void ShowPrice(const Ref<RichText>& label, PurchaseFacadeBridge::EPurchaseItemId item) {
    if (std::string price; ProjectPurchaseFacade::TryGetCostString(item, price)) Elements::SetText(label, price);
}

}  // namespace ShopTexts
