#include "screens/hud/shop/ShopTexts.h"

#include <fmt/format.h>

#include "gamedata/GlobalDefines.h"
#include "online/ReplaceAll.h"
#include "platform/io/DateTime.h"
#include "platform/io/NumberText.h"
#include "platform/ui/RichText.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "ui/localisation/LocalisationFacade.h"

namespace ShopTexts {

namespace {
constexpr Colour WHITE_SUFFIX{1, 1, 1, 1};
}

std::string Localised(std::string_view key) { return LocalisationFacade::Instance()->GetString(key); }

std::string GoldCoins(double gold) {
    return ReplaceAll(Localised(LOCALISATION_NODE_GOLD_AMOUNT), "{X}", NumberText::Of(gold));
}

std::string OfferEnds(float secondsLeft, std::string_view dayWord, std::string_view hourWord) {
    const TimeSpan left = TimeSpan::FromSeconds(secondsLeft);
    const std::string withDays =
        ReplaceAll(Localised(LOCALISATION_NODE_OFFER_ENDS), "{X}", fmt::format("{0}{1}", left.Days(), dayWord));
    return ReplaceAll(withDays, "{Y}", fmt::format("{0}{1}", left.Hours(), hourWord));
}

std::string GoldAmount(double gold) { return GlobalDefines::DoubleToFormattedString(gold, WHITE_SUFFIX); }

std::string MoneyAmount(double money) { return GlobalDefines::DoubleToFormattedString(money, WHITE_SUFFIX, true); }

void Show(const Ref<RichText>& label, std::string_view text) {
    if (label) label->SetText(text);
}

void ShowPrice(const Ref<RichText>& label, PurchaseFacadeBridge::EPurchaseItemId item) {
    if (std::string price; ProjectPurchaseFacade::TryGetCostString(item, price)) Show(label, price);
}

}  // namespace ShopTexts
