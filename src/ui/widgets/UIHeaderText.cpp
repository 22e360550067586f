#include "ui/widgets/UIHeaderText.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"

REGISTER(UIHeaderText)

void UIHeaderText::SetHeaderText(const std::string& text) {
    if (_headerText) _headerText->SetText(text);
}
