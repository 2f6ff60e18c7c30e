#pragma once

#include <optional>

#include "core/Framework.h"
#include "engine/register/Types.h"

namespace Gemvale::Core::Data {

// One value that a spawn entry sets on the tiles it makes, kept as JSON text.
class PropertyData {
public:
    std::string name;
    PropertyContext context = PropertyContext::NONE;

    Data::PropertyType PropertyType() const { return propertyType; }
    void SetPropertyType(Data::PropertyType value);  // another kind clears the value
    const std::string& SerializedValue() const { return serializedValue; }
    void SetSerializedValue(std::string value) { serializedValue = std::move(value); }
    const std::string& EnumTypeName() const { return enumTypeName; }
    void SetEnumTypeName(const std::string& value);

    // Reading a value that is missing or of another kind converts it and keeps the result.
    bool BoolValue() const;
    void SetBoolValue(bool value);
    std::string StringValue() const;
    void SetStringValue(const std::string& value);
    int IntValue() const;
    void SetIntValue(int value);
    float FloatValue() const;
    void SetFloatValue(float value);
    std::optional<std::int64_t> EnumValue() const;  // none when there is no such enumeration
    void SetEnumValue(std::int64_t value);
    PropertiesData PropertiesValue() const;
    void SetPropertiesValue(const PropertiesData& value);
    std::vector<PropertiesData> ListValue() const;
    void SetListValue(const std::vector<PropertiesData>& value);
    Engine::Json ObjectValue() const;
    void SetObjectValue(const Engine::Json& value);

    // The default of T when the property is of another kind.
    template <class T>
    T GetValue() const {
        using Kind = Data::PropertyType;
        if constexpr (std::is_same_v<T, bool>) {
            return propertyType == Kind::BOOL && BoolValue();
        } else if constexpr (std::is_enum_v<T>) {
            return T(propertyType == Kind::ENUM ? EnumValue().value_or(0) : 0);
        } else if constexpr (std::is_integral_v<T>) {
            return propertyType == Kind::INTEGER ? T(IntValue()) : T();
        } else if constexpr (std::is_floating_point_v<T>) {
            return propertyType == Kind::FLOAT ? T(FloatValue()) : T();
        } else {
            return propertyType == Kind::STRING ? T(StringValue()) : T();
        }
    }

    // What the value is read as.
    struct AppliedType {
        Data::PropertyType kind;
        const Engine::EnumInfo* enumeration;
    };
    // None when there is no such enumeration.
    std::optional<AppliedType> GetAppliedType() const;
    // No value is an empty text. Reading throws on one that is no JSON.
    static std::string Serialize(const Engine::Json& value);
    static Engine::Json Deserialize(const std::string& text);

private:
    const std::string& Keep(std::string text) const { return serializedValue = std::move(text); }

    Data::PropertyType propertyType = Data::PropertyType::NONE;
    mutable std::string serializedValue;
    std::string enumTypeName;

    BOOST_DESCRIBE_CLASS(PropertyData, (), (name, context), (), (propertyType, serializedValue, enumTypeName))
};

// The values that a spawn entry sets.
class PropertiesData {
public:
    std::vector<PropertyData> properties;

    const PropertyData* GetPropertyData(const std::string& paramName) const;
    Engine::Json GetValue(const std::string& paramName) const;
    template <class T>
    T GetValue(const std::string& paramName) const {
        const PropertyData* property = GetPropertyData(paramName);
        return property ? property->GetValue<T>() : T();
    }
    std::vector<PropertyData> FilterByContext(PropertyContext context) const;

    BOOST_DESCRIBE_CLASS(PropertiesData, (), (properties), (), ())
};

}  // namespace Gemvale::Core::Data
