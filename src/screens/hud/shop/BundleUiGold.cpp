/*
 * Formats the amount once and writes it to two labels, so that both show the same digits; the
 * second adds the localised word for coins.
 */
#include "screens/hud/shop/BundleUiGold.h"

#include <fmt/format.h>

#include <string>

#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(BundleUiGold)

void BundleUiGold::Setup(double goldAmount) {
    const std::string amount = NumberText::Of(goldAmount);
    Elements::SetText(_textAmount, fmt::format("x{0}", amount));
    Elements::SetText(_text, amount + " " + Elements::Localised(LOCALISED_NODE_GOLD_COINS));
}
