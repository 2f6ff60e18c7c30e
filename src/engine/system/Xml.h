#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// One element of an XML record, such as an outside service's configuration.
struct XmlElement {
    std::string name;
    std::string text;  // without the white space around it
    std::map<std::string, std::string, std::less<>> attributes;
    std::vector<XmlElement> children;

    const XmlElement* Child(std::string_view childName) const;
    std::string_view ChildText(std::string_view childName, std::string_view byDefault = {}) const;
};

// The root element. A text that is no XML is logged, with the line, and gives nothing.
std::optional<XmlElement> ParseXml(const std::string& text, std::string_view source);

}  // namespace Engine
