/*
 * Reads XML with Boost's property tree and copies it into plain XmlElement values, so that callers
 * needn't know Boost. ParseXml checks that there is one outer element, Convert copies it with all
 * below it, and the lookups then search direct children only.
 */
#include "engine/system/Xml.h"

#include <algorithm>
#include <sstream>

#include <boost/property_tree/xml_parser.hpp>

#include "engine/system/Format.h"
#include "engine/system/Log.h"

namespace Engine {
namespace {

XmlElement Convert(const std::string& name, const boost::property_tree::ptree& node) {
    XmlElement element{name, std::string(Trim(node.data())), {}, {}};
    for (const auto& [key, value] : node) {
        // Boost keeps an element's attributes in a child of this special name; they go into the
        // map and not among the children.
        if (key != "<xmlattr>")
            element.children.push_back(Convert(key, value));
        else
            for (const auto& [attribute, setting] : value) element.attributes.emplace(attribute, setting.data());
    }
    return element;
}

}  // namespace

// Gives the first child of that name, as a pointer that holds only while this element's children
// stay unchanged.
const XmlElement* XmlElement::Child(std::string_view childName) const {
    const auto found = std::ranges::find(children, childName, &XmlElement::name);
    return found == children.end() ? nullptr : &*found;
}

std::string_view XmlElement::ChildText(std::string_view childName, std::string_view byDefault) const {
    const XmlElement* child = Child(childName);
    return child ? std::string_view(child->text) : byDefault;
}

std::optional<XmlElement> ParseXml(const std::string& text, std::string_view source) {
    namespace Tree = boost::property_tree;
    try {
        Tree::ptree document;
        std::istringstream stream(text);
        // Without no_comments, a comment beside the outer element would count as a second node and
        // fail the check below.
        Tree::read_xml(stream, document, Tree::xml_parser::no_comments);
        if (document.size() == 1) return Convert(document.front().first, document.front().second);
        Log::Error(Format("{0}: there must be one outer element", source));
    } catch (const Tree::xml_parser_error& error) {
        Log::Error(Format("{0}, line {1}: {2}", source, error.line(), error.message()));
    }
    return std::nullopt;
}

}  // namespace Engine
