/*
 * Turns JSON text into values and back, guided by the register's descriptions of types. ParseJson
 * makes a tree and puts line numbers in its errors. Populate goes through the entries of an object
 * and has ReadMember and ReadValue fill the matching members; ReadValue comes back to Populate for
 * records, so nested data is read by recursion. ValueToJson and ToJson are the same pair for
 * writing. A value that doesn't fit throws, and Populate catches that, puts the member's name in
 * front, and either throws again or reports it and goes on with the next member.
 */
#include "engine/register/JsonText.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/system/Log.h"

namespace Engine {

namespace {

// Reading and writing recurse once or more per level, so this also bounds the stack that a parsed
// tree can use.
constexpr int deepest = 100;

// Lets the parser run over text and remembers in which line it is.
struct LineCounter {
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    const char* at = nullptr;
    // Shared by all copies, because the parser takes its iterators by value; a count inside the
    // iterator would be lost to ParseJson.
    int* line = nullptr;

    const char& operator*() const { return *at; }
    LineCounter& operator++() {
        // A line break counts once it is stepped past, so the number is the line of the next
        // character to be read.
        if (*at == '\n') ++*line;
        ++at;
        return *this;
    }
    LineCounter operator++(int) {
        LineCounter before = *this;
        ++*this;
        return before;
    }
    bool operator==(const LineCounter& other) const { return at == other.at; }
};

// Without a callback the first problem ends the reading. With one this returns, and the caller
// must leave out what it complained about.
void Complain(const ReadOptions& options, const std::string& text) {
    if (!options.complain) throw ContentError(text);
    options.complain(text);
}

// For messages: 60 bytes stay whole, 61 become 57 and three dots. Broken UTF-8 is replaced, since
// dump would otherwise throw while an error is being described.
std::string Shown(const Json& json) {
    std::string text = json.dump(-1, ' ', false, Json::error_handler_t::replace);
    if (text.size() > 60) text = text.substr(0, 57) + "...";
    return text;
}

float Part(const Json& json, std::size_t index) {
    // The size is checked first because indexing a constant array past its end is undefined in
    // this library, not an exception.
    if (!json.is_array() || index >= json.size() || !json[index].is_number()) {
        throw ContentError("a list of numbers was expected, not " + Shown(json));
    }
    return json[index].get<float>();
}

// A number that no 64 bits with a sign can hold would turn into another one.
bool IsWhole(const Json& json) {
    // The parser keeps numbers without a minus as unsigned, so 9223372036854775807 passes and
    // 9223372036854775808 does not. 1.0 is no whole number here either, as it is kept as floating
    // point.
    return json.is_number_integer() && !(json.is_number_unsigned() && json.get<std::uint64_t>() > INT64_MAX);
}

bool Has(const EnumInfo& info, std::int64_t number) {
    return std::any_of(info.values.begin(), info.values.end(), [&](const auto& one) { return one.second == number; });
}

void ReadEnum(void* value, const TypeInfo& type, const Json& json, const ReadOptions& options) {
    const EnumInfo& info = *type.enumeration();
    // A number without a name is let through unless knownEnums is set. One that is refused is no
    // string either, and so ends at the throw below.
    if (IsWhole(json) && (!options.knownEnums || Has(info, json.get<std::int64_t>()))) {
        info.Write(value, json.get<std::int64_t>());
        return;
    }
    if (json.is_string()) {
        if (const auto parsed = info.Parse(json.get_ref<const std::string&>(), true)) {
            info.Write(value, *parsed);
            return;
        }
    }
    throw ContentError(Shown(json) + " is no " + info.shortName);
}

void ReadKey(void* key, const TypeInfo& type, const std::string& text) {
    if (type.kind == Kind::Text) {
        *static_cast<std::string*>(key) = text;
        return;
    }
    // Keys in JSON are always text. "7" parses to the number 7 and is read as such; a name like
    // "Left" doesn't parse, which without exceptions gives a discarded value, and goes on as text.
    const Json number = Json::parse(text, nullptr, false);
    ReadValue(key, type, number.is_number_integer() ? number : Json(text));
}

void ReadPointer(void* value, const TypeInfo& type, const Json& json, const ReadOptions& options) {
    const ClassInfo* declared = type.record();
    const ClassInfo* actual = declared;
    // The type counts only as the first entry. Further back it is ignored here, and Populate skips
    // it too, so the declared class is made.
    if (const auto named = json.find("$type"); named != json.end() && named == json.begin() && named->is_string()) {
        // "Namespace.Class, Assembly": only classes of the register, and only below the declared one.
        std::string name = named->get<std::string>();
        name = name.substr(0, name.find(','));
        actual = Register::Find(name);
        if (!actual || !actual->IsA(*declared))
            throw ContentError("\"" + name + "\" is no kind of " + declared->shortName);
    }
    // A class that can't be created itself, such as an abstract base, has to be narrowed down by
    // the JSON.
    if (!actual->create) throw ContentError(declared->shortName + " needs a \"$type\"");
    void* record = actual->create();
    // Handed over before it is filled, so the value already holds the record if Populate throws.
    type.setPointer(value, record);
    Populate(record, *actual, json, options);
}

}  // namespace

// --- Types with a form of their own ----------------------------------------------------------------------------------

namespace Detail {

template <>
void ReadCustom<Vector2>(void* value, const Json& json) {
    if (json.is_object()) {
        *static_cast<Vector2*>(value) = {json.value("x", 0.0f), json.value("y", 0.0f)};
    } else {
        *static_cast<Vector2*>(value) = {Part(json, 0), Part(json, 1)};
    }
}
template <>
void WriteCustom<Vector2>(const void* value, Json& json) {
    const auto& v = *static_cast<const Vector2*>(value);
    json = Json::array({v.x, v.y});
}
// Besides an object, in which missing parts are 0, it takes one number for all three parts and a
// list of two or more: 2 gives (2, 2, 2), and [1, 2] gives (1, 2, 0).
template <>
void ReadCustom<Vector3>(void* value, const Json& json) {
    if (json.is_object()) {
        *static_cast<Vector3*>(value) = {json.value("x", 0.0f), json.value("y", 0.0f), json.value("z", 0.0f)};
    } else if (json.is_number()) {
        *static_cast<Vector3*>(value) = Vector3(json.get<float>());
    } else {
        *static_cast<Vector3*>(value) = {Part(json, 0), Part(json, 1), json.size() > 2 ? Part(json, 2) : 0};
    }
}
template <>
void WriteCustom<Vector3>(const void* value, Json& json) {
    const auto& v = *static_cast<const Vector3*>(value);
    json = Json::array({v.x, v.y, v.z});
}
// Rotations stand in the text as Euler angles in degrees, in the same forms as a Vector3.
template <>
void ReadCustom<Quaternion>(void* value, const Json& json) {
    Vector3 degrees;
    ReadCustom<Vector3>(&degrees, json);
    *static_cast<Quaternion*>(value) = FromEuler(degrees);
}
template <>
void WriteCustom<Quaternion>(const void* value, Json& json) {
    const Vector3 degrees = ToEuler(*static_cast<const Quaternion*>(value));
    WriteCustom<Vector3>(&degrees, json);
}
template <>
void ReadCustom<Colour>(void* value, const Json& json) {
    if (json.is_string()) {
        const auto& text = json.get_ref<const std::string&>();
        // One leading sign and six or eight hex digits; the search starts at 1 to pass over the
        // sign. As a list, a colour has three parts or four, the fourth being 1 when left out.
        if ((text.size() != 7 && text.size() != 9) ||
            text.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos) {
            throw ContentError("\"" + text + "\" is no colour");
        }
        *static_cast<Colour*>(value) = Colour::FromHex(text);
    } else {
        *static_cast<Colour*>(value) = {Part(json, 0), Part(json, 1), Part(json, 2),
                                        json.size() > 3 ? Part(json, 3) : 1};
    }
}
template <>
void WriteCustom<Colour>(const void* value, Json& json) {
    json = static_cast<const Colour*>(value)->ToHex();
}
template <>
void ReadCustom<Area>(void* value, const Json& json) {
    *static_cast<Area*>(value) = {{Part(json, 0), Part(json, 1)}, {Part(json, 2), Part(json, 3)}};
}
template <>
void WriteCustom<Area>(const void* value, Json& json) {
    const auto& area = *static_cast<const Area*>(value);
    json = Json::array({area.min.x, area.min.y, area.size.x, area.size.y});
}
template <>
void ReadCustom<Json>(void* value, const Json& json) {
    *static_cast<Json*>(value) = json;
}
template <>
void WriteCustom<Json>(const void* value, Json& json) {
    json = *static_cast<const Json*>(value);
}

}  // namespace Detail

// --- Text ------------------------------------------------------------------------------------------------------------

Json ParseJson(std::string_view text) {
    return ParseJson(text, nullptr);
}

Json ParseJson(std::string_view text, std::vector<int>* objectLines) {
    int line = 1;
    // Returning true keeps the element in the tree; false would drop it.
    const auto watch = [&](int depth, Json::parse_event_t event, Json&) {
        if (depth > deepest) throw ContentError("line " + std::to_string(line) + ": nested too deeply");
        if (event == Json::parse_event_t::object_start && objectLines) objectLines->push_back(line);
        return true;
    };
    try {
        const LineCounter begin{text.data(), &line}, end{text.data() + text.size(), &line};
        return Json::parse(begin, end, watch);
    } catch (const Json::exception& error) {
        std::string what = error.what();
        if (const std::size_t at = what.find(": "); at != std::string::npos) what = what.substr(at + 2);
        throw ContentError("line " + std::to_string(line) + ": " + what);
    }
}

std::string WriteJson(const Json& json, int indent) {
    return json.dump(indent, ' ', false, Json::error_handler_t::replace);
}

// --- Values ----------------------------------------------------------------------------------------------------------

namespace {

// Goes down into lists and objects, as the readers of custom types take their numbers unchecked.
// The limit itself is still allowed, the sign doesn't matter, and an infinite limit lets
// everything pass.
void RefuseLargeNumbers(const Json& json, double largest) {
    if (json.is_structured()) {
        for (const Json& one : json) RefuseLargeNumbers(one, largest);
    } else if (json.is_number() && std::abs(json.get<double>()) > largest) {
        throw ContentError(Shown(json) + " is too large a number");
    }
}

}  // namespace

void ReadValue(void* value, const TypeInfo& type, const Json& json, const ReadOptions& options) {
    // It throws each time, so the lines after a check can rely on the kind of JSON.
    const auto wrong = [&](const char* wanted) { throw ContentError(Shown(json) + " is no " + wanted); };
    // Lists, maps and records need no check here: their numbers come through this function again
    // one by one.
    if (json.is_number() || type.kind == Kind::Custom) RefuseLargeNumbers(json, options.largestNumber);
    switch (type.kind) {
        case Kind::Bool:
            if (!json.is_boolean()) wrong("true or false");
            *static_cast<bool*>(value) = json.get<bool>();
            break;
        case Kind::Int32: {
            if (!IsWhole(json)) wrong("whole number");
            const auto number = json.get<std::int64_t>();
            // 3000000000 is whole and fits in 64 bits, but would be cut to another number in an
            // int.
            if (number < INT32_MIN || number > INT32_MAX) wrong("number in range");
            *static_cast<int*>(value) = int(number);
            break;
        }
        case Kind::Int64:
            if (!IsWhole(json)) wrong("whole number");
            *static_cast<std::int64_t*>(value) = json.get<std::int64_t>();
            break;
        case Kind::Float:
            if (!json.is_number()) wrong("number");
            *static_cast<float*>(value) = json.get<float>();
            break;
        case Kind::Double:
            if (!json.is_number()) wrong("number");
            *static_cast<double*>(value) = json.get<double>();
            break;
        case Kind::Text:
            if (!json.is_string()) wrong("text");
            *static_cast<std::string*>(value) = json.get_ref<const std::string&>();
            break;
        case Kind::Enum:
            ReadEnum(value, type, json, options);
            break;
        case Kind::Custom:
            type.read(value, json);
            break;
        case Kind::Record:
            if (!json.is_object()) wrong("record");
            Populate(value, *type.record(), json, options);
            break;
        case Kind::List:
            if (!json.is_array()) wrong("list");
            // The JSON replaces the list and is not added to it. A null still appends an element
            // and leaves it as it was made, so [1, null, 3] has three elements and the 3 keeps its
            // place.
            type.clear(value);
            for (const Json& one : json) {
                void* element = type.append(value, nullptr);
                if (!one.is_null()) ReadValue(element, type.element(), one, options);
            }
            break;
        case Kind::Map: {
            if (!json.is_object()) wrong("map");
            type.clear(value);
            const TypeInfo& keyType = type.key();
            // One key serves for all entries in turn. The pointer frees it through the type's own
            // function, also when an entry throws.
            const std::unique_ptr<void, void (*)(void*)> key(keyType.create(), keyType.destroy);
            for (const auto& [name, one] : json.items()) {
                if (name == "$type") continue;
                try {
                    ReadKey(key.get(), keyType, name);
                } catch (const ContentError& error) {
                    // Only content is complained about. A save game may know more than this version of the game.
                    if (options.complain || keyType.kind != Kind::Enum) throw;
                    Log::Warning(std::string(error.what()) + " and is passed over");
                    continue;
                }
                void* element = type.append(value, key.get());
                if (!one.is_null()) ReadValue(element, type.element(), one, options);
            }
            break;
        }
        case Kind::Optional:
            // Populate, lists and maps pass over null before they call this, so an optional is
            // emptied here only when ReadValue itself is given null.
            if (json.is_null()) {
                type.clear(value);
            } else {
                ReadValue(type.append(value, nullptr), type.element(), json, options);
            }
            break;
        case Kind::Reference: {
            // Without a resolver the reference stays as it is, whatever the JSON holds. With one,
            // empty text sets it to null without asking the resolver.
            if (!options.reference) break;
            if (!json.is_string()) wrong("reference");
            const auto& text = json.get_ref<const std::string&>();
            type.setReference(value, text.empty() ? nullptr : options.reference(text, *type.record()));
            break;
        }
        case Kind::Pointer:
            if (!json.is_object()) wrong("record");
            ReadPointer(value, type, json, options);
            break;
    }
}

namespace {

void ReadMember(void* self, const Member& member, const Json& json, const ReadOptions& options) {
    // The limit is lifted for all that lies below this member too, since the options are passed
    // down. The test for a finite limit is what ends the recursion: the second call finds
    // infinity.
    if (member.takesAnyNumber && std::isfinite(options.largestNumber)) {
        ReadOptions unbounded = options;
        unbounded.largestNumber = std::numeric_limits<double>::infinity();
        return ReadMember(self, member, json, unbounded);
    }
    const TypeInfo& type = member.type();
    if (member.field) return ReadValue(member.field(self), type, json, options);
    // A member without a field is read into a temporary and then set, so if reading throws, Set is
    // not called and the old value stays. A field is filled in place and may be left half read,
    // such as a list whose second element is wrong.
    const std::unique_ptr<void, void (*)(void*)> fresh(type.create(), type.destroy);
    // A record starts from its present value, so that members which the JSON doesn't name survive
    // the Set below.
    if (type.kind == Kind::Record) member.Get(self, fresh.get());
    ReadValue(fresh.get(), type, json, options);
    member.Set(self, fresh.get());
}

}  // namespace

void Populate(void* self, const ClassInfo& type, const Json& json, const ReadOptions& options) {
    if (!json.is_object()) {
        Complain(options, Shown(json) + " is no " + type.shortName);
        return;
    }
    for (const auto& [name, value] : json.items()) {
        // Null means the same as leaving the member out: it keeps its value.
        if (value.is_null() || name == "$type") continue;
        const Member* member = type.FindMember(name);
        if (!member) {
            // No member can be called "class"; notes for other authors are welcome everywhere.
            if (options.strict && name != "class" && name != "comment")
                Complain(options, type.shortName + " has no member \"" + name + "\"");
            continue;
        }
        if (options.filter && !options.filter(*member)) continue;
        try {
            // The names pile up on the way out. Without a callback, a bad count in a nested record
            // gives "Outer.inner: Inner.count: ... is no whole number". With one, the inner
            // Populate reports it and the outer never sees it. All standard exceptions are caught,
            // because the JSON library throws its own for a wrong type.
            ReadMember(self, *member, value, options);
        } catch (const std::exception& error) {
            Complain(options, type.shortName + "." + name + ": " + error.what());
        }
    }
}

Json ValueToJson(const void* value, const TypeInfo& type) {
    // The accessors for elements want a pointer that isn't const; nothing is changed through it
    // here.
    void* readable = const_cast<void*>(value);
    switch (type.kind) {
        case Kind::Bool:
            return *static_cast<const bool*>(value);
        case Kind::Int32:
            return *static_cast<const int*>(value);
        case Kind::Int64:
            return *static_cast<const std::int64_t*>(value);
        case Kind::Float: {
            // The shortest text that gives the same float again, not the digits of a double.
            char text[32];
            // 0.1f widened to a double would be written as 0.10000000149011612; by way of the text
            // "0.1" it becomes the double 0.1. Infinity and NaN give text that is no JSON, and are
            // stored as 0.
            const auto end = std::to_chars(text, text + sizeof text, *static_cast<const float*>(value));
            const Json number = Json::parse(text, end.ptr, nullptr, false);
            return number.is_number() ? Json(number.get<double>()) : Json(0.0);
        }
        case Kind::Double:
            return *static_cast<const double*>(value);
        case Kind::Text:
            return *static_cast<const std::string*>(value);
        case Kind::Enum:
            return type.enumeration()->Read(value);
        case Kind::Custom: {
            Json json;
            type.write(value, json);
            return json;
        }
        case Kind::Record:
            return ToJson(value, *type.record());
        case Kind::List: {
            Json list = Json::array();
            for (std::size_t i = 0; i < type.count(value); i++)
                list.push_back(ValueToJson(type.at(readable, i), type.element()));
            return list;
        }
        case Kind::Map: {
            Json map = Json::object();
            for (std::size_t i = 0; i < type.count(value); i++) {
                const void* key = type.keyAt(value, i);
                const TypeInfo& keyType = type.key();
                // The counterpart of ReadKey: text as it is, an enum by its name, and the rest as
                // JSON text, so that 7 becomes "7". Enums that are values, not keys, are written
                // as numbers.
                const std::string name = keyType.kind == Kind::Text ? *static_cast<const std::string*>(key)
                                         : keyType.kind == Kind::Enum
                                             ? keyType.enumeration()->NameOf(keyType.enumeration()->Read(key))
                                             : WriteJson(ValueToJson(key, keyType));
                map[name] = ValueToJson(type.at(readable, i), type.element());
            }
            return map;
        }
        case Kind::Optional:
            return type.count(value) ? ValueToJson(type.at(readable, 0), type.element()) : Json();
        case Kind::Reference: {
            // Just the name is written, not the target's content; on reading, options.reference
            // has to find the object by it.
            const Object* target = type.getReference(value);
            return target ? Json(target->Name()) : Json();
        }
        case Kind::Pointer: {
            const auto* record = static_cast<const Record*>(type.getPointer(value));
            if (!record) return {};
            const ClassInfo* actual = Register::Find(typeid(*record));
            Json json = Json::object();
            // Written only where the class differs from the declared one, which is what
            // ReadPointer assumes without it. It goes in before the members, as it has to be the
            // first entry, and the comma is where ReadPointer cuts the name off.
            if (actual != type.record()) json["$type"] = actual->name + ", " + AssemblyName;
            const Json members = ToJson(record, *actual);
            for (const auto& [name, one] : members.items()) json[name] = one;
            return json;
        }
    }
    return {};
}

// The filter holds for the members of this object alone: records inside are written without it,
// whereas Populate passes its own filter down.
Json ToJson(const void* self, const ClassInfo& type, const std::function<bool(const Member&)>& filter) {
    Json json = Json::object();
    for (const Member* member : type.AllMembers()) {
        if (filter && !filter(*member)) continue;
        const TypeInfo& memberType = member->type();
        if (member->field) {
            json[std::string(member->name)] = ValueToJson(member->field(const_cast<void*>(self)), memberType);
        } else {
            // A member without a field can only be had through Get, which needs a value of the
            // right type to write into.
            const std::unique_ptr<void, void (*)(void*)> value(memberType.create(), memberType.destroy);
            member->Get(self, value.get());
            json[std::string(member->name)] = ValueToJson(value.get(), memberType);
        }
    }
    return json;
}

}  // namespace Engine
