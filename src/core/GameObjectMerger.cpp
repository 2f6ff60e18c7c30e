/*
 * Turns objects into JSON maps, compares two such maps and writes a difference back into an
 * object. The resolver does the reading and writing of members, and the maps it yields are
 * sanitized before they are compared, so that tags and nulls don't show up as changes. A
 * difference is itself a map of the same shape, holding just the changed keys, which is what lets
 * it be merged through the resolver's Populate. A null result means that no comparison was
 * possible, while an empty map means that nothing differs.
 */
#include "core/GameObjectMerger.h"

#include <nlohmann/json.hpp>

#include "core/JsonConverters.h"
#include "core/ReflectionUtils.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace Gemvale::Serialization {

using Engine::Json;

namespace {

// Whole numbers are of one kind, with or without a sign; reals are of another.
Json::value_t KindOf(const Json& json) {
    // The JSON library parses 5 as unsigned and -5 as signed. Without this step a change from 5 to
    // -5 would look like a change of kind, and GetDiffOfDictionaries would give up with null.
    return json.is_number_unsigned() ? Json::value_t::number_integer : json.type();
}

// Compares place by place, so the same items in another order count as a difference. Only a yes or
// no comes out, because the caller stores the new list whole.
bool ListsDiffer(const Json& before, const Json& after) {
    if (before.size() != after.size()) return true;
    for (std::size_t i = 0; i < before.size(); i++) {
        if (before[i].is_object() && after[i].is_object()) {
            const Json diff = GameObjectMerger::GetDiffOfDictionaries(before[i], after[i], true);
            if (diff.is_object() && !diff.empty()) return true;
        } else if (!GameObjectMerger::AreEqualObjects(before[i], after[i])) {
            return true;
        }
    }
    return false;
}

// A list comes either plain or as {"$type": ..., "$values": [...]}.
const Json& Untagged(const Json& json) {
    // The result refers into the argument and is valid only as long as that lives.
    if (!json.is_object()) return json;
    const auto values = json.find("$values");
    return values == json.end() ? json : *values;
}

}  // namespace

EngineJsonContractResolver GameObjectMerger::GetSerializerSettings(
    std::vector<const Engine::ClassInfo*> declaringTypesToIgnore, std::vector<const Engine::ClassInfo*> typesToIgnore,
    std::vector<std::string> namespacesToIgnore, bool enumsWithType) {
    EngineJsonContractResolver resolver;
    resolver.DeclaringTypesToIgnore = std::move(declaringTypesToIgnore);
    resolver.TypesToIgnore = std::move(typesToIgnore);
    resolver.NamespacesToIgnore = std::move(namespacesToIgnore);
    resolver.EnumsWithType = enumsWithType;
    return resolver;
}

Json GameObjectMerger::GetDictionaryOfParams(const Engine::Object* obj, const EngineJsonContractResolver& resolver) {
    if (!obj) {
        Engine::Log::Error("[GameObjectMerger] Empty object");
        return {};
    }
    // With false, enumerations directly on the object keep their type tag; those inside nested
    // maps become numbers all the same, since SanitizeJsonNetDict passes true further down.
    return SanitizeDictionary(resolver.Write(obj, obj->Class()), false);
}

std::string GameObjectMerger::GetDictionaryOfParamsString(const Engine::Object* obj,
                                                          EngineJsonContractResolver resolver) {
    // The resolver came by value, so the caller's own setting stays as it was.
    resolver.EnumsWithType = false;
    const Json dict = GetDictionaryOfParams(obj, resolver);
    return dict.is_null() ? std::string() : GetDictionaryOfParamsStringFromDictionary(dict);
}

std::string GameObjectMerger::GetDictionaryOfParamsStringFromDictionary(const Json& dict) {
    return Engine::WriteJson(dict, GetFormatting());
}

void GameObjectMerger::LogDictionary(const Json& dictionary) {
    for (const auto& [key, value] : dictionary.items()) {
        Engine::Log::Info(key + "=" + Engine::WriteJson(value) + ". type = " + value.type_name());
        // A list is walked too, with its indices as keys, so a container is logged once as a whole
        // and then again part by part.
        if (value.is_structured()) LogDictionary(value);
    }
}

bool GameObjectMerger::AreEqualObjects(const Json& valueInComponentOrig, const Json& valueInComponentCompared) {
    // The kinds must be compared as well, because the JSON library's own == takes 1 and 1.0 for
    // equal.
    return KindOf(valueInComponentOrig) == KindOf(valueInComponentCompared) &&
           valueInComponentOrig == valueInComponentCompared;
}

Json GameObjectMerger::GetDiff(const Engine::Object* objectOrig, const Engine::Object* objectCompared,
                               const EngineJsonContractResolver& resolver) {
    if (!objectOrig || !objectCompared) return {};
    return GetDiffOfDictionaries(GetDictionaryOfParams(objectOrig, resolver),
                                 GetDictionaryOfParams(objectCompared, resolver), true);
}

// Walks the keys of dictOrig only, so a key that just dictCompared has doesn't appear in the
// result. For example {"a": 1, "b": [1, 2]} against {"a": 1, "b": [1, 3]} gives {"b": [1, 3]}: "a"
// is equal and left out, and the list is taken over whole.
Json GameObjectMerger::GetDiffOfDictionaries(const Json& dictOrig, const Json& dictCompared, bool requiredSameParams) {
    if (dictOrig.is_null()) return dictCompared;
    if (dictCompared.is_null()) return {};
    Json result = Json::object();
    for (const auto& [key, before] : dictOrig.items()) {
        const auto found = dictCompared.find(key);
        if (found == dictCompared.end()) {
            // One missing key voids the whole comparison, including the differences found so far;
            // without the flag the key is merely skipped.
            if (requiredSameParams) return {};
            continue;
        }
        const Json& after = *found;
        // Null has no kind to disagree with, so it is let through here and handled below.
        if (!before.is_null() && !after.is_null() && KindOf(before) != KindOf(after)) return {};
        if (before.is_null()) {
            if (!after.is_null()) result[key] = after;
        } else if (before.is_array()) {
            if (ListsDiffer(before, after)) result[key] = after;
        } else if (before.is_object()) {
            Json nested = GetDiffOfDictionaries(before, after, true);
            // An object without changes gives an empty map, and leaving it out keeps the outer
            // result empty too, which is how callers recognize that nothing differs.
            if (nested.is_object() && !nested.empty()) result[key] = std::move(nested);
        } else if (before != after) {
            result[key] = after;
        }
    }
    return result;
}

Json GameObjectMerger::SanitizeDictionary(const Json& dict, bool sanitizeEnumType) {
    return dict.is_object() ? SanitizeJsonNetDict(dict, sanitizeEnumType) : Json();
}

// Builds a new map without "$type" keys and null values. For example {"$type": "A", "list":
// {"$type": "L", "$values": [1, 2]}} becomes {"list": [1, 2]}, because Untagged has already
// swapped the tagged list for its plain items when the kind of the value is tested.
Json GameObjectMerger::SanitizeJsonNetDict(const Json& jsonNetDict, bool sanitizeEnumType) {
    Json result = Json::object();
    for (const auto& [key, tagged] : jsonNetDict.items()) {
        const Json& value = Untagged(tagged);
        if (key == "$type" || value.is_null()) continue;
        if (value.is_object()) {
            if (sanitizeEnumType && value.contains(EnumJsonConverter::ENUM_TYPE_TAG)) {
                // If the type is unknown, the key is left out altogether rather than kept with a
                // bare number.
                if (const auto converted = ConvertToEnum(value)) result[key] = converted->value;
            } else {
                // From here down the flag is true whatever the caller gave, so false spares only
                // the enumerations of the outermost map.
                result[key] = SanitizeDictionary(value, true);
            }
        } else if (value.is_array()) {
            Json list = Json::array();
            for (const Json& item : value)
                list.push_back(item.is_object() ? SanitizeDictionary(item, sanitizeEnumType) : item);
            result[key] = std::move(list);
        } else {
            result[key] = value;
        }
    }
    return result;
}

// The number is checked before the name, so a malformed value throws even if the type wouldn't be
// found. A missing or unknown type is no error and gives nothing.
std::optional<GameObjectMerger::EnumValue> GameObjectMerger::ConvertToEnum(const Json& enumDict) {
    const auto name = enumDict.find(EnumJsonConverter::ENUM_TYPE_TAG);
    const auto value = enumDict.find(EnumJsonConverter::ENUM_VALUE_TAG);
    if (value == enumDict.end() || !value->is_number_integer()) {
        throw Engine::ContentError("an enumeration has no whole number as its \"value\"");
    }
    if (name == enumDict.end() || !name->is_string()) return std::nullopt;
    const Engine::EnumInfo* type = ReflectionUtils::GetEnumType(name->get<std::string>());
    return type ? std::optional(EnumValue{type, value->get<std::int64_t>()}) : std::nullopt;
}

void GameObjectMerger::MergeDiff(Engine::Object* objectToMerge, const Json& diff,
                                 const EngineJsonContractResolver& resolver) {
    if (!objectToMerge) {
        Engine::Log::Error("[GameObjectMerger] objectToMerge is NULL");
        return;
    }
    resolver.Populate(objectToMerge, objectToMerge->Class(), diff);
}

void GameObjectMerger::MergeDiff(Engine::Object* objectToMerge, const std::string& diffText,
                                 const EngineJsonContractResolver& resolver) {
    if (objectToMerge && diffText.empty()) {
        Engine::Log::Error("[GameObjectMerger] serialized info to populate is EMPTY");
        return;
    }
    // Without an object the text isn't parsed at all; the other overload gets a null and logs the
    // missing object.
    MergeDiff(objectToMerge, objectToMerge ? Engine::ParseJson(diffText) : Json(), resolver);
}

}  // namespace Gemvale::Serialization
