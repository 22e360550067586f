#include "screens/hud/shop/BundleUiGold.h"

#include <fmt/format.h>

#include <string>

#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/hud/shop/ShopTexts.h"

REGISTER(BundleUiGold)

void BundleUiGold::Setup(double goldAmount) {
    const std::string amount = NumberText::Of(goldAmount);
    ShopTexts::Show(_textAmount, fmt::format("x{0}", amount));
    ShopTexts::Show(_text, amount + " " + ShopTexts::Localised(LOCALISED_NODE_GOLD_COINS));
}
