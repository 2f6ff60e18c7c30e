#pragma once

#include "board/spawning/PropertiesData.h"
#include "core/ReflectionUtils.h"

namespace Gemvale::Core::Data {

// Ties a class of properties to the class of tiles that it serves.
struct CustomRuleEntryPropertiesAttribute {};

// Whatever can list the values that a spawn entry may set.
class IRuleEntryProperties {
public:
    virtual ~IRuleEntryProperties() = default;
    virtual std::vector<PropertyData> GetProperties() const = 0;
};

// What a level's author can set on the tiles that a spawn entry makes, for tiles of one class.
class RuleEntryProperties : public Engine::Record,
                            public IRuleEntryProperties,
                            public Serialization::ConstructibleWith<DefaultTile*> {
public:
    Engine::Ref<DefaultTile> sourceTile;

    void Construct(DefaultTile* tile) override;
    // The tile's own members, as they are now.
    std::vector<PropertyData> GetProperties() const override;
    // Classes whose members level files write themselves.
    virtual std::vector<const Engine::ClassInfo*> GetDeclaringTypesToIgnore() const;

    BOOST_DESCRIBE_CLASS(RuleEntryProperties, (Engine::Record), (), (), ())
};

// Carries properties to tiles and back. On the way they are maps from a member's name to its value.
class RuleEntryPropertiesProvider {
public:
    // Only members of classes below DefaultTile are touched, and only those that differ from the template's.
    static void SetProperties(DefaultTile* tile, const std::vector<PropertyData>& properties);
    static std::vector<PropertyData> GetProperties(DefaultTile* tile);

    static std::optional<PropertyData> GetPropertyFromObject(const std::string& name, const Engine::Json& value);
    static Engine::Json GetObjectFromProperty(const PropertyData& propertyData);
    // The members of a nested map join the others; its own name is lost.
    static std::vector<PropertyData> GetPropertiesFromDictionaryOfParams(const Engine::Json& dictionary);
    static Engine::Json GetDictionaryOfParamsFromProperties(const std::vector<PropertyData>& properties);
    static Engine::Json GetDictionaryOfParamsFromPropertiesData(const PropertiesData& propertiesData);
    // The class of tiles that a class of properties serves, itself or through a base; else none.
    static const Engine::ClassInfo* GetTileTypeFromCustomRuleEntryProperties(const Engine::ClassInfo* type);
};

}  // namespace Gemvale::Core::Data
