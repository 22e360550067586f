#include "promo/text/AutoTranslator.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"
#include "promo/text/TextBible.h"

REGISTER(L10n::AutoTranslator)

namespace L10n {

void AutoTranslator::OnCreate() {
    Component::OnCreate();
    textField = Get<RichText>();
}

void AutoTranslator::OnEnable() {
    Component::OnEnable();
    textField->SetText(TextBible::GetTranslation(textKey));
}

}  // namespace L10n
