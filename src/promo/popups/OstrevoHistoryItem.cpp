/*
 * Fills one row of the prize list and carries out its redeem and terms actions. Configure stores
 * the entry first, because the helpers read it from the member, and then sets logo, title and
 * details. A portrait row packs prize, expiry and code into one description, while a landscape row
 * has separate texts for them.
 */
#include "promo/popups/OstrevoHistoryItem.h"

#include <utility>

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/io/DateTime.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "promo/models/OstrevoCampaignHistory.h"
#include "promo/popups/OstrevoMediaPopup.h"
#include "promo/text/TextBible.h"
#include "ui/PlainText.h"

REGISTER(KorvaneOstrevoSDK::OstrevoHistoryItem)

namespace KorvaneOstrevoSDK {

void OstrevoHistoryItem::Configure(std::shared_ptr<OstrevoCampaignHistory> historicalReward, bool isPortrait) {
    // The entry must not be null, as it is read right below.
    _historicalReward = std::move(historicalReward);
    logoRoot->SetActive(_historicalReward->hasLogo());
    if (_historicalReward->hasLogo()) ShowLogo();
    title->SetText(AsPlainText(_historicalReward->campaignName));
    if (isPortrait) {
        FillPortrait();
    } else {
        FillLandscape();
    }
}

void OstrevoHistoryItem::ShowLogo() {
    // Hides the logo of the row's former prize. It stays hidden if no texture comes.
    smallLogo->SetEnabled(false);
    // Rows are used again, so this one may show another prize when the logo comes.
    const auto onGet = [this, entry = _historicalReward](const std::string&, Sprite texture) {
        // The closure shares ownership of its entry, so that address cannot pass to another prize
        // in the meantime and comparing the pointers is enough.
        if (entry != _historicalReward || !texture) return;
        smallLogo->SetSprite(texture);
        smallLogo->SetEnabled(true);
    };
    _historicalReward->GetLogoTexture(_historicalReward->id, {*this, onGet});
}

std::string OstrevoHistoryItem::ExpiryText() const {
    // The local day can differ from the universal one: 23:30 becomes 00:30 of the next day where
    // clocks are an hour ahead.
    const DateTime end = DateTime(_historicalReward->end).ToLocal();
    return fmt::format(EXPIRATION_TIME_FORMAT, end.ToTimeText(), end.ToDateText());
}

bool OstrevoHistoryItem::IsCodePrize() const {
    return _historicalReward->redemptionMethod == OstrevoConnect::OstrevoRedemptionMethod::CODE;
}

void OstrevoHistoryItem::FillPortrait() {
    const char* key = "HISTORY_ITEM_PORTRAIT_FORMAT_URL";
    if (IsCodePrize()) {
        key = _historicalReward->hasLogo() ? "HISTORY_ITEM_PORTRAIT_FORMAT_CODE"
                                           : "HISTORY_ITEM_PORTRAIT_FORMAT_CODE_NO_LOGO";
    }
    const std::string format = L10n::TextBible::GetTranslation(key);
    try {
        // A translation may use {0} for the prize, {1} for the expiry and {2} for the code, in its
        // own order, and may leave some out. One that asks for {3} or has a stray brace throws,
        // and the row then shows the prize name alone.
        description->SetText(fmt::format(fmt::runtime(format), AsPlainText(_historicalReward->prizeName), ExpiryText(),
                                         AsPlainText(_historicalReward->redemptionCode)));
    } catch (const fmt::format_error& mistake) {
        Log::Error(fmt::format("The text cannot be filled in: {}", mistake.what()), key);
        description->SetText(AsPlainText(_historicalReward->prizeName));
    }
}

void OstrevoHistoryItem::FillLandscape() {
    description->SetText(AsPlainText(_historicalReward->prizeName));
    expiration->SetText(ExpiryText());
    yourCodeLabel->SetActive(IsCodePrize());
    // Emptied for other prizes, since a row used again may still hold an earlier code.
    yourCode->SetText(IsCodePrize() ? AsPlainText(_historicalReward->redemptionCode) : "");
}

void OstrevoHistoryItem::OnRedeem() {
    if (_historicalReward) (*OstrevoConnect::instance)->RedeemPrizeCode(*_historicalReward);
}

void OstrevoHistoryItem::OnShowTerms() {
    if (_historicalReward) OstrevoMediaPopup::OnShowTerms(_historicalReward->termsAndConditions, nullptr);
}

}  // namespace KorvaneOstrevoSDK
