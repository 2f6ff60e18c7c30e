/*
 * Moves values between tiles and lists of typed properties, with JSON maps from member name to
 * value in between. Reading starts at GetProperties, which makes the properties class bound to the
 * tile's class; that turns the tile into a map and flattens the map into properties. SetProperties
 * goes the other way: the properties become a map, which is compared with a snapshot of the first
 * tile of the same name, and the difference is merged into the tile. The snapshots live in one
 * static map, emptied by the function given to Engine::Game::Reset.
 */
#include "board/spawning/RuleEntryProperties.h"

#include <nlohmann/json.hpp>

#include "core/GameObjectMerger.h"
#include "elements/DefaultTile.h"
#include "engine/Game.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace Gemvale::Core::Data {

// The binding makes DefaultTile the answer for RuleEntryProperties and, through the walk up the
// bases, also for derived classes that have no binding of their own.
REGISTER_CLASS(RuleEntryProperties)
BIND_TYPE(CustomRuleEntryPropertiesAttribute, RuleEntryProperties, BoardElement::DefaultTile)

using Engine::Json;
namespace Merger = Serialization::GameObjectMerger;
namespace Reflection = Serialization::ReflectionUtils;

namespace {

// What the first tile of each name was like before anything was set on it.
std::map<std::string, Json>& OriginalProperties() {
    static std::map<std::string, Json> originals;
    return originals;
}
// Once the map is empty, the next SetProperties for a name takes a new snapshot from the tile it
// gets.
const Engine::Game::Reset forgetsOriginals([] { OriginalProperties().clear(); });

Serialization::EngineJsonContractResolver GameTileMembers(bool enumsWithType) {
    Serialization::EngineJsonContractResolver resolver;
    resolver.DeclaringTypesToIgnore = Reflection::GetClassHierarchy(&Engine::ClassOf<DefaultTile>());
    resolver.EnumsWithType = enumsWithType;
    return resolver;
}

// An item that is no map becomes one property under the made-up name item, so 4 gives item with
// the value 4. A null item gives no properties.
PropertiesData AsData(const Json& item) {
    if (item.is_object()) return {RuleEntryPropertiesProvider::GetPropertiesFromDictionaryOfParams(item)};
    PropertiesData data;
    if (auto property = RuleEntryPropertiesProvider::GetPropertyFromObject("item", item)) {
        data.properties.push_back(std::move(*property));
    }
    return data;
}

}  // namespace

void RuleEntryProperties::Construct(DefaultTile* tile) {
    sourceTile = tile;
}

std::vector<PropertyData> RuleEntryProperties::GetProperties() const {
    if (!sourceTile) return {};
    Serialization::EngineJsonContractResolver resolver;
    resolver.DeclaringTypesToIgnore = GetDeclaringTypesToIgnore();
    resolver.EnumsWithType = true;
    return RuleEntryPropertiesProvider::GetPropertiesFromDictionaryOfParams(
        Merger::GetDictionaryOfParams(sourceTile, resolver));
}

std::vector<const Engine::ClassInfo*> RuleEntryProperties::GetDeclaringTypesToIgnore() const {
    const Engine::ClassInfo* tileType =
        RuleEntryPropertiesProvider::GetTileTypeFromCustomRuleEntryProperties(Engine::Register::Find(typeid(*this)));
    if (!tileType) tileType = &Engine::ClassOf<DefaultTile>();
    // The bound class itself is ignored in any case, its bases only when they carry
    // CustomSerializerAttribute.
    std::vector<const Engine::ClassInfo*> ignored{tileType};
    for (const Engine::ClassInfo* type : Reflection::GetClassHierarchy(tileType)) {
        if (Reflection::FindCustomAttributeWithType<Serialization::CustomSerializerAttribute>(type))
            ignored.push_back(type);
    }
    return ignored;
}

void RuleEntryPropertiesProvider::SetProperties(DefaultTile* tile, const std::vector<PropertyData>& properties) {
    if (!tile || properties.empty()) return;
    auto [original, isNew] = OriginalProperties().try_emplace(tile->Name());
    // The snapshot must be taken before MergeDiff, or values set by a spawn entry would pass for
    // the template's own. Later tiles of the same name reuse it. Enumerations are asked for
    // without their type, as GetObjectFromProperty gives them as bare numbers too.
    if (isNew) original->second = Merger::GetDictionaryOfParams(tile, GameTileMembers(false));
    try {
        const Json diff =
            Merger::GetDiffOfDictionaries(original->second, GetDictionaryOfParamsFromProperties(properties), false);
        if (diff.is_object() && !diff.empty()) Merger::MergeDiff(tile, diff, GameTileMembers(true));
    } catch (const std::exception& problem) {
        Engine::Log::Error("[RuleEntryPropertiesProvider] " + tile->Name() +
                           " can't take its properties: " + problem.what());
    }
}

std::vector<PropertyData> RuleEntryPropertiesProvider::GetProperties(DefaultTile* tile) {
    if (!tile) return {};
    const auto made =
        Reflection::CreateCustomAttributeWithType<CustomRuleEntryPropertiesAttribute, RuleEntryProperties>(
            &tile->Class(), tile);
    return made ? made->GetProperties() : std::vector<PropertyData>();
}

// Picks the kind from the JSON value. In each branch the kind, and for an enumeration also its
// name, is set before the value, since those setters clear it. An empty name or a null value gives
// none.
std::optional<PropertyData> RuleEntryPropertiesProvider::GetPropertyFromObject(const std::string& name,
                                                                               const Json& value) {
    if (name.empty() || value.is_null()) return std::nullopt;
    PropertyData property;
    property.name = name;
    property.context = PropertyContext::AUTO_GENERADED;
    if (value.is_boolean()) {
        property.SetPropertyType(PropertyType::BOOL);
        property.SetBoolValue(value);
    } else if (value.is_number_integer()) {
        property.SetPropertyType(PropertyType::INTEGER);
        property.SetIntValue(value);
    } else if (value.is_number()) {
        property.SetPropertyType(PropertyType::FLOAT);
        property.SetFloatValue(value);
    } else if (value.is_string()) {
        property.SetPropertyType(PropertyType::STRING);
        property.SetStringValue(value);
    } else if (value.is_array()) {
        property.SetPropertyType(PropertyType::LIST);
        std::vector<PropertiesData> list;
        for (const Json& item : value) list.push_back(AsData(item));
        property.SetListValue(list);
    } else if (value.contains("$enumType")) {
        const auto constant = Merger::ConvertToEnum(value);
        if (!constant) return std::nullopt;
        property.SetPropertyType(PropertyType::ENUM);
        property.SetEnumTypeName(constant->type->name);
        property.SetEnumValue(constant->value);
    } else {
        property.SetPropertyType(PropertyType::PROPERTIES);
        property.SetPropertiesValue(AsData(value));
    }
    return property;
}

Json RuleEntryPropertiesProvider::GetObjectFromProperty(const PropertyData& propertyData) {
    switch (propertyData.PropertyType()) {
        case PropertyType::BOOL:
            return propertyData.BoolValue();
        case PropertyType::INTEGER:
            return propertyData.IntValue();
        case PropertyType::FLOAT:
            return propertyData.FloatValue();
        case PropertyType::ENUM: {
            const auto value = propertyData.EnumValue();
            return value ? Json(*value) : Json();
        }
        case PropertyType::LIST: {
            Json list = Json::array();
            for (const PropertiesData& item : propertyData.ListValue()) {
                list.push_back(GetDictionaryOfParamsFromPropertiesData(item));
            }
            return list;
        }
        case PropertyType::PROPERTIES:
            return GetDictionaryOfParamsFromPropertiesData(propertyData.PropertiesValue());
        // A missing text gives null, and GetDictionaryOfParamsFromProperties then skips the
        // member; missing BOOL, INTEGER and FLOAT values come out as false or 0 and are written.
        case PropertyType::STRING: {
            const Json value = propertyData.ObjectValue();
            return value.is_string() ? value : Json();
        }
        case PropertyType::NONE:
            break;
    }
    // Serves NONE, and also numbers that match no kind, which the cast in FromJson lets through:
    // the value goes on as stored.
    return propertyData.ObjectValue();
}

std::vector<PropertyData> RuleEntryPropertiesProvider::GetPropertiesFromDictionaryOfParams(const Json& dictionary) {
    std::vector<PropertyData> properties;
    if (!dictionary.is_object()) return properties;
    for (const auto& [name, value] : dictionary.items()) {
        // Nested maps are flattened, except enumeration constants: a map with a = 1 and b holding
        // c = 2 gives the properties a and c. Two nested maps that share a member name give two
        // properties with that name.
        if (value.is_object() && !value.contains("$enumType")) {
            for (PropertyData& inner : GetPropertiesFromDictionaryOfParams(value))
                properties.push_back(std::move(inner));
        } else if (auto property = GetPropertyFromObject(name, value)) {
            properties.push_back(std::move(*property));
        }
    }
    return properties;
}

Json RuleEntryPropertiesProvider::GetDictionaryOfParamsFromProperties(const std::vector<PropertyData>& properties) {
    Json dictionary = Json::object();
    for (const PropertyData& property : properties) {
        Json value = GetObjectFromProperty(property);
        // Null values are left out, and of two properties with the same name the later one wins,
        // unlike in GetPropertyData, where the first does.
        if (!value.is_null()) dictionary[property.name] = std::move(value);
    }
    return Merger::SanitizeDictionary(dictionary, true);
}

Json RuleEntryPropertiesProvider::GetDictionaryOfParamsFromPropertiesData(const PropertiesData& propertiesData) {
    return GetDictionaryOfParamsFromProperties(propertiesData.properties);
}

const Engine::ClassInfo* RuleEntryPropertiesProvider::GetTileTypeFromCustomRuleEntryProperties(
    const Engine::ClassInfo* type) {
    // Goes from the class itself up its bases, so the nearest binding wins; a null class gives
    // none at once.
    for (; type; type = type->Base()) {
        for (const Serialization::TypeBinding& binding : Reflection::Bindings<CustomRuleEntryPropertiesAttribute>()) {
            if (binding.carrier() == type) return binding.RelatedType();
        }
    }
    return nullptr;
}

}  // namespace Gemvale::Core::Data
