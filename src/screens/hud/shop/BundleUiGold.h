#pragma once

#include <string_view>

#include "platform/object/Component.h"

class RichText;

/// The gold in a bundle, as "x200" and as "200 gold coins".
class BundleUiGold final : public Component {
public:
    void Setup(double goldAmount);

private:
    static constexpr std::string_view LOCALISED_NODE_GOLD_COINS = "SHARED_GOLD_COINS";

    Ref<RichText> _textAmount, _text;

    FIELDS(Component, _textAmount, _text)
    HANDLERS(Setup)
};
