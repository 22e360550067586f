/*
 * Finds, sets, adds and removes child elements of a pugixml node, and escapes angle brackets. The
 * overloads that take a name turn it into a Match, a CreateFunc or both and go on to the general
 * ones. SetXmlChild hands over to AddXmlChild when nothing matches. Namespaces are worked out from
 * the xmlns attributes of an element and its parents.
 */
#include "toolbox/xml/XmlUtils.h"

#include <algorithm>
#include <stdexcept>

#include "platform/io/Text.h"

namespace TovixEngine::XmlUtils {

namespace {
Match IsNamed(const std::string& name) {
    // Compares letter case too, unlike FindXmlElement. The name is copied, so the match can
    // outlive the caller's string.
    return [name](pugi::xml_node element) { return element.name() == name; };
}

/// The attribute that declares the namespace of such a name: "xmlns", or "xmlns:a" for "a:b".
std::string DeclarationOf(std::string_view name) {
    const std::size_t colon = name.find(':');
    return colon == name.npos ? "xmlns" : "xmlns:" + std::string(name.substr(0, colon));
}

std::string DeclaredAt(pugi::xml_node node, const std::string& declaration) {
    // The nearest declaration wins, so the walk starts at the node itself and goes up. Undeclared
    // gives the same empty text as declared empty.
    for (; node; node = node.parent()) {
        if (const pugi::xml_attribute uri = node.attribute(declaration.c_str())) return uri.value();
    }
    return {};
}

/// The library knows namespaces only as attributes: the child declares its own unless it would inherit it. A prefix
/// cannot be declared to mean none.
CreateFunc ElementIn(pugi::xml_node parent, const std::string& name, const std::string& uri) {
    return [=](pugi::xml_document& spare) {
        // An empty name gives an empty node, which makes AddXmlChild throw.
        if (name.empty()) return pugi::xml_node();
        pugi::xml_node element = spare.append_child(name.c_str());
        const std::string declaration = DeclarationOf(name);
        // Under a parent with a default namespace, a plain child that should have none gets an
        // empty xmlns to undo it; a child "a:b" that should have none gets nothing.
        if (DeclaredAt(parent, declaration) != uri && (declaration == "xmlns" || !uri.empty()))
            element.append_attribute(declaration.c_str()) = uri.c_str();
        return element;
    };
}
}  // namespace

std::string NamespaceUri(pugi::xml_node element) { return DeclaredAt(element, DeclarationOf(element.name())); }

pugi::xml_node FindXmlChild(pugi::xml_node parentElem, const Match& match) {
    return parentElem.find_child(
        [&](pugi::xml_node child) { return child.type() == pugi::node_element && (!match || match(child)); });
}

pugi::xml_node FindXmlElement(pugi::xml_node parentElem, std::string_view elementPath) {
    std::string path(elementPath);
    std::ranges::replace(path, '\\', '/');
    pugi::xml_node element = parentElem;
    // Each part is searched below the last hit. After a miss the element is empty, and searching
    // in it stays empty to the end.
    for (const std::string_view part : Text::Split(path, '/'))
        element = FindXmlChild(element, [&](pugi::xml_node child) { return Text::IsSameWord(child.name(), part); });
    return element;
}

void SetXmlChild(pugi::xml_node parentElem, const std::string& childName, const SetAction& setAction) {
    SetXmlChild(parentElem, IsNamed(childName), ElementIn(parentElem, childName, ""), setAction);
}

void SetXmlChild(pugi::xml_node parentElem, const Match& findPred, const CreateFunc& createFunc,
                 const SetAction& setAction) {
    const pugi::xml_node found = FindXmlChild(parentElem, findPred);
    if (!found) return AddXmlChild(parentElem, createFunc, setAction);
    if (setAction) setAction(found);
}

void AddXmlChild(pugi::xml_node parentElem, const std::string& childName, const SetAction& setAction) {
    AddXmlChild(parentElem, ElementIn(parentElem, childName, NamespaceUri(parentElem)), setAction);
}

void AddXmlChild(pugi::xml_node parentElem, const CreateFunc& createFunc, const SetAction& setAction) {
    pugi::xml_document spare;
    // The copy belongs to the parent's document, so the spare one may end with this function. The
    // action must get the copy, since changes to the first element would be lost.
    const pugi::xml_node added = parentElem.append_copy(createFunc(spare));
    if (!added) throw std::runtime_error("Failed to create child element");
    if (setAction) setAction(added);
}

void RemoveXmlChild(pugi::xml_node parentElem, const std::string& childName) {
    RemoveXmlChild(parentElem, IsNamed(childName));
}

void RemoveXmlChild(pugi::xml_node parentElem, const Match& findPred) {
    // Without a match the node is empty, and pugixml then removes nothing.
    parentElem.remove_child(FindXmlChild(parentElem, findPred));
}

}  // namespace TovixEngine::XmlUtils

std::string Extensions::PrintFormatXML(std::string_view xml) {
    std::string escaped;
    // An ampersand passes unchanged.
    for (const char c : xml) escaped += c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
    return escaped;
}
