#pragma once

#include <string>

#include "platform/object/Component.h"

class RichText;

namespace L10n {

/// Puts a text of the TextBible into the label on its object whenever it is switched on.
class AutoTranslator final : public Component {
protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    std::string textKey;
    Ref<RichText> textField;

    FIELDS(Component, textKey)
};

}  // namespace L10n
