#include "ui/widgets/HyperlinkHandler.h"

#include "platform/object/PointerEvent.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/services/WebLink.h"
#include "platform/ui/RichText.h"

using TovixEngine::HyperlinkHandler;

REGISTER(HyperlinkHandler)

Ref<RichText> HyperlinkHandler::_pLinkText() {
    if (!_linkText) _linkText = Get<RichText>();
    return _linkText;
}

void HyperlinkHandler::OnPointerClick(const PointerEvent& event) {
    Component::OnPointerClick(event);
    const Ref<RichText> text = _pLinkText();
    const int link = text ? text->LinkAt(event.position) : -1;
    if (link != -1) HandleLink(text->LinkId(link));
}

void HyperlinkHandler::HandleLink(const std::string& linkId) {
    if (_OnHandleLink.HasListeners()) {
        _OnHandleLink.Raise(linkId);
    } else {
        OnHandleLink(linkId);
    }
}

void HyperlinkHandler::DefaultHandleLink(const std::string& linkId) { WebLink::Open(linkId); }
