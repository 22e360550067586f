#pragma once

#include <string>

#include "platform/object/Component.h"

class RichText;

/// Lets an event that is bound in a file set a heading.
class UIHeaderText final : public Component {
public:
    void SetHeaderText(const std::string& text);

private:
    Ref<RichText> _headerText;

    FIELDS(Component, _headerText)
    HANDLERS(SetHeaderText)
};
