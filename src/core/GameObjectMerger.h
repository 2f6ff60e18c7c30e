#pragma once

#include <optional>
#include <string>

#include "core/EngineJsonContractResolver.h"
#include "engine/objects/Object.h"

// Objects made from a template need to store only what differs from it. Here an object becomes a map of its members'
// values, two such maps give their difference, and a map is merged into a living object. "None" is a JSON null.
namespace Gemvale::Serialization::GameObjectMerger {

// A member of an enumeration as a map of values keeps it.
struct EnumValue {
    const Engine::EnumInfo* type;
    std::int64_t value;
};

EngineJsonContractResolver GetSerializerSettings(std::vector<const Engine::ClassInfo*> declaringTypesToIgnore,
                                                 std::vector<const Engine::ClassInfo*> typesToIgnore,
                                                 std::vector<std::string> namespacesToIgnore, bool enumsWithType);
// The indentation of the texts here: none.
constexpr int GetFormatting() {
    return -1;
}

Engine::Json GetDictionaryOfParams(const Engine::Object* obj, const EngineJsonContractResolver& resolver);
// With enumerations as plain numbers. Empty without an object.
std::string GetDictionaryOfParamsString(const Engine::Object* obj, EngineJsonContractResolver resolver);
std::string GetDictionaryOfParamsStringFromDictionary(const Engine::Json& dict);
void LogDictionary(const Engine::Json& dictionary);

// A whole number never equals a real one.
bool AreEqualObjects(const Engine::Json& valueInComponentOrig, const Engine::Json& valueInComponentCompared);
// What the compared object has different. None when either is missing or their members don't agree in kind.
Engine::Json GetDiff(const Engine::Object* objectOrig, const Engine::Object* objectCompared,
                     const EngineJsonContractResolver& resolver);
Engine::Json GetDiffOfDictionaries(const Engine::Json& dictOrig, const Engine::Json& dictCompared,
                                   bool requiredSameParams);

// Brings any map into the one form that the others here expect: the tags that other writers put on maps and lists are
// taken off. Enumerations that carry their type become plain numbers, or vanish when there is no such type; on the top
// level only when asked for.
Engine::Json SanitizeDictionary(const Engine::Json& dict, bool sanitizeEnumType);
// The same for what is known to be a map.
Engine::Json SanitizeJsonNetDict(const Engine::Json& jsonNetDict, bool sanitizeEnumType);
std::optional<EnumValue> ConvertToEnum(const Engine::Json& enumDict);

// A value of the wrong kind throws an Engine::ContentError.
void MergeDiff(Engine::Object* objectToMerge, const Engine::Json& diff, const EngineJsonContractResolver& resolver);
void MergeDiff(Engine::Object* objectToMerge, const std::string& diffText, const EngineJsonContractResolver& resolver);

}  // namespace Gemvale::Serialization::GameObjectMerger
