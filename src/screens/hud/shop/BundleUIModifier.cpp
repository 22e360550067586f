/*
 * Describes a modifier by its icon and a text. Setup turns on the icons whose type matches and
 * writes the short or the long description, as _useShortDescription says; the long one builds on
 * the short one for the hour caps and the added earnings. GetBonusString is a separate way in: it
 * fills a localised template with an amount and writes to the same text, so the later of the two
 * calls decides what is shown.
 */
#include "screens/hud/shop/BundleUIModifier.h"

#include <fmt/format.h>

#include "core/helpers/ReplaceAll.h"
#include "economy/buffs/BuffModifier.h"
#include "economy/buffs/BuffModifierController.h"
#include "platform/io/DateTime.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(BundleUIModifier)

void BundleUIModifier::Setup(EBuffModifierType type) {
    for (const IconVariant& variant : _iconVariants) {
        if (variant._pIcon()) variant._pIcon()->SetActive(variant._pType() == type);
    }
    const std::string text = _useShortDescription ? GetShortDescription(type) : GetLongDescription(type);
    // A modifier that is not found, or a type without a description, gives an empty string. The
    // old text then stays, although the icons have already changed.
    if (!text.empty()) Elements::SetText(_text, text);
}

std::string BundleUIModifier::GetShortDescription(EBuffModifierType type) {
    const Ref<BuffModifier> modifier = BuffModifierController::GetModifier(type);
    if (!modifier) return {};
    using enum GameDefines::EBuffModifierType;
    switch (type) {
        case MOD_PLUS_1_HOUR_OFFLINE_EARNINGS_CAP:
        case MOD_PLUS_3_HOUR_OFFLINE_EARNINGS_CAP:
        case MOD_PLUS_8_HOUR_OFFLINE_EARNINGS_CAP:
            // The addition is held in seconds for these types, so 10800 becomes +3, followed by
            // the localised hour text.
            return fmt::format("+{0}", TimeSpan::FromSeconds(modifier->_pAddition()).Hours()) +
                   Elements::Localised(LOCALISED_NODE_HR);
        case MOD_PLUS_50_EARNINGS:
        case MOD_PLUS_100_EARNINGS:
        case MOD_PLUS_200_EARNINGS:
            // Here the same field is a percentage rather than seconds, and the display locale
            // decides how it is written.
            return "+" + DisplayLocale::Current().Percent(NumberText::Of(modifier->_pAddition()));
        default:
            // The doubling types and the removal of ads have no short form, so a short Setup
            // leaves the text alone for them.
            return {};
    }
}

std::string BundleUIModifier::GetLongDescription(EBuffModifierType type) {
    const Ref<BuffModifier> modifier = BuffModifierController::GetModifier(type);
    if (!modifier) return {};
    // Used by the two doubling types only; a multiplier of 2 gives x2.
    const std::string factor = "x" + NumberText::Of(modifier->_pMultiplier());
    using enum GameDefines::EBuffModifierType;
    switch (type) {
        case MOD_DOUBLE_INGAME_EARNINGS_FOREVER:
            return factor + " " + Elements::Localised(LOCALISED_NODE_IN_GAME_EARNING);
        case MOD_DOUBLE_OFFLINE_EARNINGS_FOREVER:
            return factor + " " + Elements::Localised(LOCALISED_NODE_OFFLINE_EARNINGS);
        case MOD_PLUS_1_HOUR_OFFLINE_EARNINGS_CAP:
        case MOD_PLUS_3_HOUR_OFFLINE_EARNINGS_CAP:
        case MOD_PLUS_8_HOUR_OFFLINE_EARNINGS_CAP:
            // Building on the short form keeps the conversion from seconds in one place.
            return GetShortDescription(type) + " " + Elements::Localised(LOCALISED_NODE_OFFLINE_EARNINGS);
        case MOD_PLUS_50_EARNINGS:
        case MOD_PLUS_100_EARNINGS:
        case MOD_PLUS_200_EARNINGS:
            // These raise the bills, and nothing that is earned while away.
            return GetShortDescription(type) + " " + Elements::Localised(LOCALISED_NODE_IN_GAME_EARNING);
        case MOD_REMOVE_ADS:
            return Elements::Localised(LOCALISED_NODE_REMOVE_ADS);
        default:
            return {};
    }
}

std::string BundleUIModifier::GetBonusString(std::string_view localisationKey, double boostAmount, int buffType) {
    std::string amount = NumberText::Of(boostAmount);
    // A buffType that matches none of the three leaves the bare number. An amount of 5 becomes x5
    // for BUFF_MULTIPLIER, and 5 with the hour text for BUFF_HOURS.
    if (buffType == BUFF_MULTIPLIER) amount = "x" + amount;
    if (buffType == BUFF_HOURS) amount += Elements::Localised(LOCALISED_NODE_HR);
    if (buffType == BUFF_PERCENT) amount = "+" + DisplayLocale::Current().Percent(amount);
    // The amount takes the place of {X}, so a translation can put it anywhere in the sentence; one
    // without {X} shows no amount.
    const std::string text = ReplaceAll(Elements::Localised(localisationKey), "{X}", amount);
    Elements::SetText(_text, text);
    return text;
}
