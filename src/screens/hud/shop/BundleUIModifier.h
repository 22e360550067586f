#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"

class RichText;

/// One modifier in a bundle: its picture, and how strong it is.
class BundleUIModifier final : public Component {
    using EBuffModifierType = GameDefines::EBuffModifierType;

public:
    struct IconVariant {
        EBuffModifierType _pType() const { return _type; }
        const Ref<SceneObject>& _pIcon() const { return _icon; }

        EBuffModifierType _type = EBuffModifierType::NULL_;
        Ref<SceneObject> _icon;
        RECORD(_type, _icon)
    };
    /// How GetBonusString writes an amount: "x2", "2h", "+2%".
    static constexpr int BUFF_MULTIPLIER = 0, BUFF_HOURS = 1, BUFF_PERCENT = 2;

    /// A modifier without a description keeps the text that the line has.
    void Setup(EBuffModifierType type);
    /// The localised text with the amount in place of "{X}". The line shows it too.
    std::string GetBonusString(std::string_view localisationKey, double boostAmount, int buffType);

    /// "+3h offline earnings". Empty when the modifier has none.
    static std::string GetLongDescription(EBuffModifierType type);

private:
    static constexpr std::string_view LOCALISED_NODE_IN_GAME_EARNING = "SHARED_INGAME_EARNINGS";
    static constexpr std::string_view LOCALISED_NODE_OFFLINE_EARNINGS = "SHARED_OFFLINE_EARNINGS";
    static constexpr std::string_view LOCALISED_NODE_REMOVE_ADS = "BUNDLE_OFFERS_REMOVE_ADS";
    static constexpr std::string_view LOCALISED_NODE_HR = "SHARED_HOUR";

    /// "+3h" or "+50%". Empty for the other modifiers.
    static std::string GetShortDescription(EBuffModifierType type);

    bool _useShortDescription = false;
    std::vector<IconVariant> _iconVariants;
    Ref<RichText> _text;

    FIELDS(Component, _useShortDescription, _iconVariants, _text)
};
