/*
 * Keeps single typed values as JSON text and turns them into C++ values and back. Typed setters go
 * through SetObjectValue, which writes the text; typed getters go through ObjectValue, which
 * parses it afresh and gives null for a missing or unreadable one. Several getters then write a
 * default or converted value back into the text, although they are const. A property's kind and
 * enumeration name have to be set before its value, as changing either clears the text.
 */
#include "board/spawning/PropertiesData.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <nlohmann/json.hpp>

#include "board/spawning/RuleEntryProperties.h"
#include "core/ReflectionUtils.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(PropertyData)
REGISTER_CLASS(PropertiesData)

using Engine::Json;
using Serialization::ReflectionUtils::GetEnumType;

namespace {

// Takes the text only as a whole: for an int, 12 gives 12, while 12a, 3.5 and a number too large
// for the type give 0.
template <class T>
T ParseNumber(const std::string& text) {
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? value : T(0);
}

// The number, also when it was written as a text.
template <class T>
T NumberOf(const Json& json) {
    using Limits = std::numeric_limits<T>;
    // Clamping comes before the cast, since casting a double that the type can't hold is
    // undefined: 3e9 read as an int gives 2147483647. A fraction is cut off, so 2.9 gives 2.
    if (json.is_number()) return T(std::clamp<double>(json.get<double>(), Limits::lowest(), Limits::max()));
    return json.is_string() ? ParseNumber<T>(json.get<std::string>()) : T(0);
}

Json ToJson(const PropertiesData& data) {
    Json list = Json::array();
    for (const PropertyData& property : data.properties) {
        list.push_back({{"name", property.name},
                        {"context", int(property.context)},
                        {"propertyType", int(property.PropertyType())},
                        {"serializedValue", property.SerializedValue()},
                        {"enumTypeName", property.EnumTypeName()}});
    }
    return {{"properties", std::move(list)}};
}

PropertiesData FromJson(const Json& json) {
    PropertiesData data;
    const Json list = json.is_object() ? json.value("properties", Json::array()) : Json::array();
    for (const Json& one : list) {
        PropertyData& property = data.properties.emplace_back();
        property.name = one.value("name", "");
        property.context = PropertyContext(one.value("context", 0));
        // The value comes last: set earlier, it would be cleared as soon as the kind or the
        // enumeration's name changes from its default.
        property.SetPropertyType(PropertyType(one.value("propertyType", int(PropertyType::NONE))));
        property.SetEnumTypeName(one.value("enumTypeName", ""));
        property.SetSerializedValue(one.value("serializedValue", ""));
    }
    return data;
}

}  // namespace

void PropertyData::SetPropertyType(Data::PropertyType value) {
    if (value != propertyType) serializedValue.clear();
    propertyType = value;
}

void PropertyData::SetEnumTypeName(const std::string& value) {
    if (value != enumTypeName) serializedValue.clear();
    enumTypeName = value;
}

std::optional<PropertyData::AppliedType> PropertyData::GetAppliedType() const {
    if (propertyType != Data::PropertyType::ENUM) return AppliedType{propertyType, nullptr};
    const Engine::EnumInfo* enumeration = GetEnumType(enumTypeName);
    if (!enumeration) return {};
    return AppliedType{propertyType, enumeration};
}

std::string PropertyData::Serialize(const Json& value) {
    return value.is_null() ? std::string() : Engine::WriteJson(value);
}

Json PropertyData::Deserialize(const std::string& text) {
    return text.empty() ? Json() : Engine::ParseJson(text);
}

// A text that can't be parsed is logged and read as null, like a missing one. The text itself
// stays until a getter such as IntValue writes its default over it.
Json PropertyData::ObjectValue() const {
    try {
        return Deserialize(serializedValue);
    } catch (const std::exception& problem) {
        Engine::Log::Error("[PropertyData] " + name + " has no readable value: " + problem.what());
        return {};
    }
}

void PropertyData::SetObjectValue(const Json& value) {
    serializedValue = Serialize(value);
}

// Only a missing or unreadable value is replaced by false; one of another kind, such as 1, reads
// as false but stays stored.
bool PropertyData::BoolValue() const {
    const Json value = ObjectValue();
    if (value.is_null()) Keep("false");
    return value.is_boolean() && value.get<bool>();
}
void PropertyData::SetBoolValue(bool value) {
    SetObjectValue(value);
}

// Nothing is kept here, so a missing text stays missing, and GetObjectFromProperty still gives
// null for it instead of an empty text.
std::string PropertyData::StringValue() const {
    const Json value = ObjectValue();
    return value.is_string() ? value.get<std::string>() : std::string();
}
void PropertyData::SetStringValue(const std::string& value) {
    SetObjectValue(value);
}

int PropertyData::IntValue() const {
    const Json value = ObjectValue();
    const int number = NumberOf<int>(value);
    // Only what was no number is rewritten: the text "12" becomes the number 12, while 2.9 is
    // returned as 2 and stays 2.9.
    if (!value.is_number()) Keep(Engine::WriteJson(number));
    return number;
}
void PropertyData::SetIntValue(int value) {
    SetObjectValue(value);
}

float PropertyData::FloatValue() const {
    const Json value = ObjectValue();
    const float number = NumberOf<float>(value);
    if (!value.is_number()) Keep(Engine::WriteJson(number));
    return number;
}
void PropertyData::SetFloatValue(float value) {
    SetObjectValue(value);
}

std::optional<std::int64_t> PropertyData::EnumValue() const {
    const Json value = ObjectValue();
    if (value.is_number_integer()) return value.get<std::int64_t>();
    // Something stored that is no whole number gives none and is left as it is; only a missing
    // value falls back to the enumeration's default.
    if (!value.is_null()) return std::nullopt;
    const auto first = Serialization::ReflectionUtils::GetDefaultEnumValue(enumTypeName);
    if (first) Keep(Engine::WriteJson(*first));
    return first;
}
void PropertyData::SetEnumValue(std::int64_t value) {
    SetObjectValue(value);
}

PropertiesData PropertyData::PropertiesValue() const {
    const Json value = ObjectValue();
    if (value.is_null()) Keep(Engine::WriteJson(ToJson(PropertiesData())));
    try {
        return FromJson(value);
    } catch (const Json::exception& problem) {
        Engine::Log::Error("[PropertyData] " + name + " holds no properties: " + problem.what());
        return {};
    }
}
void PropertyData::SetPropertiesValue(const PropertiesData& value) {
    SetObjectValue(ToJson(value));
}

std::vector<PropertiesData> PropertyData::ListValue() const {
    const Json value = ObjectValue();
    const Json& items = value.is_object() && value.contains("$values") ? value["$values"] : value;
    std::vector<PropertiesData> list;
    if (!items.is_array()) return list;
    for (const Json& item : items) {
        // One item that is no map voids the whole list, not just itself.
        if (!item.is_object()) return {};
        list.push_back({RuleEntryPropertiesProvider::GetPropertiesFromDictionaryOfParams(item)});
    }
    return list;
}

// Items are stored as maps from name to value, without their context; ListValue works out the
// kinds again from the JSON and marks the properties AUTO_GENERADED.
void PropertyData::SetListValue(const std::vector<PropertiesData>& value) {
    Json list = Json::array();
    for (const PropertiesData& item : value) {
        list.push_back(RuleEntryPropertiesProvider::GetDictionaryOfParamsFromPropertiesData(item));
    }
    SetObjectValue(list);
}

// The first of several with the same name wins. The pointer goes into the vector, so it holds only
// until properties changes.
const PropertyData* PropertiesData::GetPropertyData(const std::string& paramName) const {
    const auto found = std::find_if(properties.begin(), properties.end(),
                                    [&](const PropertyData& property) { return property.name == paramName; });
    return found == properties.end() ? nullptr : &*found;
}

Json PropertiesData::GetValue(const std::string& paramName) const {
    const PropertyData* property = GetPropertyData(paramName);
    return property ? property->ObjectValue() : Json();
}

std::vector<PropertyData> PropertiesData::FilterByContext(PropertyContext context) const {
    std::vector<PropertyData> found;
    for (const PropertyData& property : properties) {
        if (property.context == context) found.push_back(property);
    }
    return found;
}

}  // namespace Gemvale::Core::Data
