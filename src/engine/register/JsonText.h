#pragma once

#include <functional>
#include <limits>
#include <nlohmann/json_fwd.hpp>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/register/Register.h"

namespace Engine {

// Something in a file is not as it should be; the message names the place.
class ContentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Stands behind the class's name in a "$type": "Savegame+EndLevelContentProgressionInfo, Game".
inline constexpr const char* AssemblyName = "Game";

// Finds the object that a reference in a file means.
using ReferenceReader = std::function<Object*(const std::string& text, const ClassInfo& type)>;

struct ReadOptions {
    ReferenceReader reference;                         // without one, references are left alone
    std::function<bool(const Member&)> filter;         // members for which it is false are passed over
    std::function<void(const std::string&)> complain;  // wrong values; without it they throw a ContentError
    bool strict = false;                               // unknown members are a complaint too
    bool knownEnums = false;                           // and so are numbers that an enumeration doesn't have
    double largestNumber = std::numeric_limits<double>::infinity();  // with either sign
};

// Parses text with a limited depth; keeps the order of keys, and tells integers from reals. Throws a ContentError that
// names the line.
Json ParseJson(std::string_view text);
// Also tells in which line each object begins, in the order in which they begin.
Json ParseJson(std::string_view text, std::vector<int>* objectLines);
std::string WriteJson(const Json& json, int indent = -1);

// Sets the members that the JSON object names. Unknown keys and nulls are passed over, lists are replaced; an integer
// fits a real member, a fraction never an integer one.
void Populate(void* self, const ClassInfo& type, const Json& json, const ReadOptions& options = {});
void ReadValue(void* value, const TypeInfo& type, const Json& json, const ReadOptions& options = {});
Json ToJson(const void* self, const ClassInfo& type, const std::function<bool(const Member&)>& filter = {});
Json ValueToJson(const void* value, const TypeInfo& type);

// The pointer that Populate and ToJson want: an object's root, a record's root, or the plain record itself.
template <class T>
void* SelfOf(T* value) {
    if constexpr (std::is_base_of_v<Object, T>) {
        return static_cast<Object*>(value);
    } else if constexpr (std::is_base_of_v<Record, T>) {
        return static_cast<Record*>(value);
    } else {
        return value;
    }
}

template <class T>
void Populate(T& value, const Json& json, const ReadOptions& options = {}) {
    Populate(SelfOf(&value), ClassOf<T>(), json, options);
}
template <class T>
auto ToJson(const T& value) {
    return ToJson(SelfOf(const_cast<T*>(&value)), ClassOf<T>());
}

}  // namespace Engine
