/*
 * Walks a tree of Json from the node it holds, one name of the path at a time, and picks the text
 * of one language from the entry it reaches. The player's language comes from the facade, which is
 * a node itself; the facade also says which language stands in and whether texts are marked for
 * looking at screens.
 */
#include "ui/localisation/LocalisationNode.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "ui/localisation/LocalisationFacade.h"

std::string LocalisationNode::GetString(std::string_view key) const {
    return GetString(key, LocalisationFacade::Instance()->language());
}

std::string LocalisationNode::GetString(std::string_view key, std::string_view language) const {
    const Json entry = key.empty() ? Json() : Find(key);
    if (!entry) return "";
    Json found = entry[language];
    if (!found) found = entry[LocalisationFacade::_pDefaultLanguage()];
    if (!found) return INVALID_STRING;

    std::string text = found.ToText();
    // "OK" becomes "OK OK", and with the colour switched on as well "[C90020]OK OK[-]".
    if (LocalisationFacade::DO_DOUBLE_TEXT) text += " " + text;
    if (!LocalisationFacade::DO_OVERRIDE_TEXT_COLOUR) return text;
    return fmt::format(LocalisationFacade::OVERRIDE_TEMPLATE, LocalisationFacade::OVERRIDE_COLOUR, text);
}

std::unique_ptr<LocalisationNode> LocalisationNode::GetNode(std::string_view path) const {
    if (!_localisation) {
        Log::Info(fmt::format("LocalisationFacade: The localisation node at [{}] has no localisation data", path));
        return nullptr;
    }
    const Json node = Find(path);
    return node ? std::make_unique<LocalisationNode>(node) : nullptr;
}

Json LocalisationNode::Find(std::string_view path) const {
    std::string slashed(path);
    std::ranges::replace(slashed, '.', '/');
    Json node = _localisation;
    for (const std::string_view name : Text::Split(slashed, '/')) node = node[name];
    return node;
}
