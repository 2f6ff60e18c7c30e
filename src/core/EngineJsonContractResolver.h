#pragma once

#include <string>
#include <vector>

#include "engine/register/Register.h"

namespace Gemvale::Serialization {

// Decides which members of an object take part when it is turned into a map of values or changed by one. What belongs
// to the engine (its members, its value types, references to objects and assets) never does.
class EngineJsonContractResolver {
public:
    std::vector<const Engine::ClassInfo*> DeclaringTypesToIgnore;
    std::vector<const Engine::ClassInfo*> TypesToIgnore;
    std::vector<std::string> NamespacesToIgnore;
    bool EnumsWithType = false;  // written as {"$enumType": its full name, "value": its number}

    bool IsAllowedMember(const Engine::Member& member) const;
    bool IsIgnoredNamespaceInHierarchy(const Engine::ClassInfo* type) const;

    Engine::Json Write(const void* self, const Engine::ClassInfo& type) const;
    // Throws an Engine::ContentError for a value of the wrong kind; the members before it are then already set.
    void Populate(void* self, const Engine::ClassInfo& type, const Engine::Json& json) const;

private:
    Engine::Json WriteValue(void* value, const Engine::TypeInfo& type) const;
};

}  // namespace Gemvale::Serialization
