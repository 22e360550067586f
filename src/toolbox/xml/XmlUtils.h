#pragma once

#include <functional>
#include <pugixml.hpp>
#include <string>
#include <string_view>

/// The child elements of an XML element; texts and comments between them are passed over. An empty node is none.
namespace TovixEngine::XmlUtils {

using Match = std::function<bool(pugi::xml_node element)>;
using SetAction = std::function<void(pugi::xml_node element)>;
/// An element cannot exist outside a document, so it is made in this spare one, and copied from there.
using CreateFunc = std::function<pugi::xml_node(pugi::xml_document& spare)>;

/// The first that matches; without a match, the first.
pugi::xml_node FindXmlChild(pugi::xml_node parentElem, const Match& match = {});
/// "Settings/Audio", with either kind of slash and in any letter case. An empty path finds nothing.
pugi::xml_node FindXmlElement(pugi::xml_node parentElem, std::string_view elementPath);

/// Changes the child, and adds it first when it is missing. A new one is in no namespace.
void SetXmlChild(pugi::xml_node parentElem, const std::string& childName, const SetAction& setAction = {});
void SetXmlChild(pugi::xml_node parentElem, const Match& findPred, const CreateFunc& createFunc,
                 const SetAction& setAction = {});
/// Always adds, in the parent's namespace.
void AddXmlChild(pugi::xml_node parentElem, const std::string& childName, const SetAction& setAction = {});
/// Throws std::runtime_error when no element was made.
void AddXmlChild(pugi::xml_node parentElem, const CreateFunc& createFunc, const SetAction& setAction = {});
/// Only the first.
void RemoveXmlChild(pugi::xml_node parentElem, const std::string& childName);
void RemoveXmlChild(pugi::xml_node parentElem, const Match& findPred);

/// Empty for an element in no namespace.
std::string NamespaceUri(pugi::xml_node element);

}  // namespace TovixEngine::XmlUtils

namespace Extensions {

/// With its angle brackets escaped, for a log that would take them for tags.
std::string PrintFormatXML(std::string_view xml);

}  // namespace Extensions
