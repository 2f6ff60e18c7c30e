#pragma once

#include <limits>
#include <string>
#include <vector>

#include "engine/register/Register.h"

namespace Gemvale::Serialization {

// Decides which members of an object take part when it is turned into a map of values or changed by one. What belongs
// to the engine (its members, its value types, assets) never does; for scene objects see JsonConverters.h.
class EngineJsonContractResolver {
public:
    std::vector<const Engine::ClassInfo*> DeclaringTypesToIgnore;
    std::vector<const Engine::ClassInfo*> TypesToIgnore;
    std::vector<std::string> NamespacesToIgnore;
    bool EnumsWithType = false;  // written as {"$enumType": its full name, "value": its number}
    double LargestNumber = std::numeric_limits<double>::infinity();  // that is read

    static bool IsEngineClass(const Engine::ClassInfo& type);
    static const Engine::TypeInfo& GetMemberType(const Engine::Member& member) { return member.type(); }
    bool IsAllowedMember(const Engine::Member& member) const;
    bool IsIgnoredNamespaceInHierarchy(const Engine::ClassInfo* type) const;

    Engine::Json Write(const void* self, const Engine::ClassInfo& type) const;
    // Throws an Engine::ContentError for a value of the wrong kind; the members before it are then already set.
    void Populate(void* self, const Engine::ClassInfo& type, const Engine::Json& json) const;

private:
    Engine::Json WriteValue(void* value, const Engine::TypeInfo& type) const;
    void PopulateObjects(void* self, const Engine::Member& member, const Engine::Json& json) const;

    mutable std::vector<const Engine::Object*> beingWritten;  // what leads back to one of them is left out
};

}  // namespace Gemvale::Serialization
