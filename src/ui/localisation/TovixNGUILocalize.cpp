/*
 * Puts the text for the key into the RichText on the same object when the component is enabled,
 * and again at a text refresh while it stays enabled. Changes made while it is off are caught up
 * by the next enabling.
 */
#include "ui/localisation/TovixNGUILocalize.h"

#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(TovixNGUILocalize)

Ref<RichText> TovixNGUILocalize::_pRichText() {
    if (!_richText) _richText = Object().Get<RichText>();
    return _richText;
}
std::string TovixNGUILocalize::_pUIText() { return _pRichText() ? _pRichText()->Text() : ""; }
void TovixNGUILocalize::_pUIText(const std::string& text) {
    if (_pRichText()) {
        _pRichText()->SetText(text);
    } else {
        Log::Error("There is no RichText beside the TovixNGUILocalize", Object().Path());
    }
}

void TovixNGUILocalize::AssignTextFromKey() {
    if (key.empty()) return;
    const std::string text = LocalisationFacade::Instance()->GetString(key);
    // The set is shared by all components for the run, so a key missing on several objects is
    // logged for the first of them and not again at later refreshes.
    if (text.empty() && _missingKeys->insert(key).second)
        Log::Error("There is no text for this key: " + key, Object().Path());
    _pUIText(text.empty() ? key : text);
}

void TovixNGUILocalize::OnEnable() {
    Component::OnEnable();
    AssignTextFromKey();
    LocalisationFacade::_pOnTextRefresh().Add<&TovixNGUILocalize::OnTextRefresh>(*this);
}

void TovixNGUILocalize::OnDisable() {
    LocalisationFacade::_pOnTextRefresh().Remove<&TovixNGUILocalize::OnTextRefresh>(*this);
    Component::OnDisable();
}
