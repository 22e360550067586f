#include "gamedata/LocalisedNode.h"

#include "ui/localisation/LocalisationFacade.h"

std::string LocalisedNodeText(const std::string& node) {
    const Ref<LocalisationFacade> localisation = LocalisationFacade::Instance();
    const std::string text = localisation && !node.empty() ? localisation->GetString(node) : "";
    return text.empty() ? "NODE_NOT_SET - " + node : text;
}
