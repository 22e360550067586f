#pragma once

#include <string>

#include "platform/object/Component.h"
#include "platform/object/Event.h"

class RichText;

namespace TovixEngine {
/// Makes the links of a rich text pressable. The text must take presses.
class HyperlinkHandler : public Component {
public:
    /// With the link's id. While somebody listens, nothing is opened.
    Event<const std::string&> _OnHandleLink;

    /// The one beside it, unless another was set.
    Ref<RichText> _pLinkText();

    void HandleLink(const std::string& linkId);
    /// Opens it as a web address.
    static void DefaultHandleLink(const std::string& linkId);

    void OnPointerClick(const PointerEvent& event) override;

protected:
    virtual void OnHandleLink(const std::string& linkId) { DefaultHandleLink(linkId); }

private:
    Ref<RichText> _linkText;

    FIELDS(Component, _linkText)
};
}  // namespace TovixEngine
