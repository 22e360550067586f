#pragma once

#include <set>
#include <string>

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/ui/RichText.h"

/// Writes a text of the table into the RichText beside it, in the player's language, also when that changes. A key that
/// the table lacks is shown itself, and is an error line.
class TovixNGUILocalize final : public Component {
public:
    /// The path of the text. Without one the RichText keeps what it has.
    std::string key;

    Ref<RichText> _pRichText();
    std::string _pUIText();
    void _pUIText(const std::string& text);

    /// Also for inactive objects: a screen has its texts before it is shown.
    void AssignTextFromKey();

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnTextRefresh() { AssignTextFromKey(); }

    static inline PerRun<std::set<std::string>> _missingKeys;

    Ref<RichText> _richText;

    FIELDS(Component, key)
};
