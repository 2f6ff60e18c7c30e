/*
 * Keeps one table of classes and one of enumerations, keyed by C++ type, and answers questions
 * about them by name, type and inheritance. Registrations in other .cpp files come in through Add
 * and AddEnum, which hand out an entry to be filled and then adjusted by chained calls such as As
 * or Order. Sorted lists, name indexes, base chains and member lists are worked out at first use
 * and then kept. So registering and renaming must be finished before the first lookup.
 */
#include "engine/register/Register.h"

#include <cxxabi.h>

#include <typeindex>

#include "engine/objects/Component.h"
#include "engine/system/Log.h"

namespace Engine {

namespace {

// Filled before main, and used until the very end.
struct Tables {
    // Entries sit behind pointers because slots and chains keep their addresses while the table
    // grows.
    std::unordered_map<std::type_index, std::unique_ptr<ClassInfo>> classes;
    std::unordered_map<std::type_index, std::unique_ptr<EnumInfo>> enums;
    std::vector<const ClassInfo*> classList;
    std::vector<const EnumInfo*> enumList;
    // The keys are views into each entry's own name strings, so a name must not change once it is
    // indexed.
    std::unordered_map<std::string_view, const ClassInfo*> classNames;
    std::unordered_map<std::string_view, const EnumInfo*> enumNames;
};

Tables& All() {
    // Built at the first call, so static registrations work in whatever order the .cpp files are
    // initialised. Never deleted, so destructors that run at exit can still use it.
    static auto* tables = new Tables();
    return *tables;
}

// "Gemvale::Core::Types::TileType" becomes "Gemvale.Core.Types.TileType".
std::string FullName(const char* mangled) {
    int status = 0;
    char* text = abi::__cxa_demangle(mangled, nullptr, nullptr, &status);
    // When demangling fails the mangled name is kept; text is null then, which free accepts.
    std::string name = status == 0 ? text : mangled;
    std::free(text);
    for (const std::string_view noise : {"(anonymous namespace)::"}) {
        for (std::size_t at; (at = name.find(noise)) != std::string::npos;) name.erase(at, noise.size());
    }
    std::string result;
    for (std::size_t i = 0; i < name.size(); i++) {
        if (name[i] == ':' && i + 1 < name.size() && name[i + 1] == ':') {
            result += '.';
            i++;
        } else {
            result += name[i];
        }
    }
    return result;
}

// Dots inside template arguments don't count, as the search runs backwards from the first '<':
// "Game.List<Game.Item>" gives "List<Game.Item>", and "Game.Outer+Inner" gives "Inner".
std::string ShortName(const std::string& fullName) {
    const std::size_t generic = fullName.find('<');
    const std::size_t at = fullName.find_last_of(".+", generic);
    return at == std::string::npos ? fullName : fullName.substr(at + 1);
}

bool SameIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

// Names that two share are left out; the full name still finds each.
template <class T>
void Index(const std::vector<const T*>& list, std::unordered_map<std::string_view, const T*>& names) {
    // With A.Piece and B.Piece, "Piece" is counted twice and gets no entry, so a lookup of it
    // finds nothing instead of an arbitrary one of the two.
    std::unordered_map<std::string_view, int> uses;
    for (const T* one : list) uses[one->shortName]++;
    for (const T* one : list) {
        names[one->name] = one;
        if (uses[one->shortName] == 1) names.emplace(one->shortName, one);
    }
}

template <class T>
void Collect(const std::unordered_map<std::type_index, std::unique_ptr<T>>& table, std::vector<const T*>& list) {
    // Entries are never removed, so an equal size means that nothing was added since. A rename
    // doesn't show here.
    if (list.size() == table.size()) return;
    list.clear();
    for (const auto& [type, info] : table) list.push_back(info.get());
    // The hash table has no dependable order; sorting by full name gives one.
    std::sort(list.begin(), list.end(), [](const T* a, const T* b) { return a->name < b->name; });
}

}  // namespace

// Must not return: ClassOf dereferences the slot right after calling it.
void ComplainUnregistered(const char* name) {
    Log::Error("The class or enumeration " + FullName(name) + " is used but not registered");
    std::abort();
}

ClassInfo& Register::Add(const std::type_info& type, const ClassInfo*& slot) {
    // An entry that Find made earlier for this type is filled in place, so pointers already handed
    // out stay good.
    auto& info = All().classes[type];
    if (!info) info = std::make_unique<ClassInfo>();
    info->name = FullName(type.name());
    info->shortName = ShortName(info->name);
    slot = info.get();
    return *info;
}

EnumInfo& Register::AddEnum(const std::type_info& type, const EnumInfo*& slot) {
    auto& info = All().enums[type];
    if (!info) info = std::make_unique<EnumInfo>();
    info->name = FullName(type.name());
    info->shortName = ShortName(info->name);
    slot = info.get();
    return *info;
}

// Never gives null: an unknown type gets an entry with names but no members, bases or way to
// create it. Its ClassSlot stays empty, so ClassOf still treats the type as unregistered.
const ClassInfo* Register::Find(const std::type_info& type) {
    auto& info = All().classes[type];
    if (!info) {
        // Parts of game code that only subscribe to events need no registration.
        info = std::make_unique<ClassInfo>();
        info->name = FullName(type.name());
        info->shortName = ShortName(info->name);
        info->isObject = true;
    }
    return info.get();
}

const std::vector<const ClassInfo*>& Register::Classes() {
    Collect(All().classes, All().classList);
    return All().classList;
}

const std::vector<const EnumInfo*>& Register::Enums() {
    Collect(All().enums, All().enumList);
    return All().enumList;
}

const ClassInfo* Register::Find(std::string_view name) {
    auto& names = All().classNames;
    // Indexed once, at the first lookup; a class added later is not found by name.
    if (names.empty()) Index(Classes(), names);
    const auto found = names.find(name);
    return found == names.end() ? nullptr : found->second;
}

const EnumInfo* Register::FindEnum(std::string_view name) {
    auto& names = All().enumNames;
    if (names.empty()) Index(Enums(), names);
    const auto found = names.find(name);
    return found == names.end() ? nullptr : found->second;
}

// A field is copied through its type, destination first. A property has no address, so its getter
// writes the result into value.
void Member::Get(const void* self, void* value) const {
    if (field) {
        type().copy(value, field(const_cast<void*>(self)));
    } else {
        getter(const_cast<void*>(self), nullptr, value);
    }
}

void Member::Set(void* self, const void* value) const {
    if (field) {
        type().copy(field(self), value);
    } else {
        setter(self, value, nullptr);
    }
}

const ClassInfo* ClassInfo::Base() const {
    // Bases are asked for now, not at registration, since theirs may run later. Null ones are
    // passed over, and so are those of the other kind, such as a plain interface beside an
    // object's real base.
    for (const auto getter : baseGetters) {
        const ClassInfo* base = getter();
        if (base && base->isObject == isObject) return base;
    }
    return nullptr;
}

void ClassInfo::FillChain() const {
    for (const ClassInfo* info = this; info; info = info->Base()) chain.push_back(info);
}

// Exact names and older names are tried along the whole chain before case is ignored. Asked for
// "speed", a class with its own "Speed" and an inherited "speed" gives the inherited one.
const Member* ClassInfo::FindMember(std::string_view wanted) const {
    for (const ClassInfo* info : Chain()) {
        for (const Member& member : info->members) {
            if (member.name == wanted) return &member;
        }
        for (const auto& [name, alias] : info->aliases) {
            // The search restarts at the class that declared the older name, so a derived class's
            // member of the same name can't take its place.
            if (alias == wanted) return info->FindMember(name);
        }
    }
    for (const ClassInfo* info : Chain()) {
        for (const Member& member : info->members) {
            if (SameIgnoringCase(member.name, wanted)) return &member;
        }
    }
    return nullptr;
}

const Operation* ClassInfo::FindOperation(std::string_view wanted) const {
    for (const ClassInfo* info : Chain()) {
        for (const Operation& operation : info->operations) {
            if (operation.name == wanted) return &operation;
        }
    }
    return nullptr;
}

// Keeps pointers into each class's members, so those vectors must not grow after the first call.
const std::vector<const Member*>& ClassInfo::AllMembers() const {
    if (all.empty()) {
        const auto& classes = Chain();
        for (auto info = classes.rbegin(); info != classes.rend(); ++info) {
            for (const Member& member : (*info)->members) all.push_back(&member);
        }
    }
    return all;
}

Object* ClassInfo::CreateObject() const {
    // For a record, create returns a Record pointer as void*, which must not be cast to Object.
    if (!create || !isObject) return nullptr;
    return static_cast<Object*>(create());
}

int ClassInfo::OrderNumber() const {
    for (const ClassInfo* info : Chain()) {
        // The nearest class that set a number wins; being optional, an explicit 0 still overrides
        // a base's -50.
        if (info->order) return *info->order;
    }
    return 0;
}

ClassInfo& ClassInfo::As(std::string_view fullName) {
    name = fullName;
    shortName = ShortName(name);
    return *this;
}
ClassInfo& ClassInfo::Order(int number) {
    order = number;
    return *this;
}
ClassInfo& ClassInfo::Single() {
    single = true;
    return *this;
}
// Only a view of the new name is kept, so it has to outlive the register, as a literal does.
ClassInfo& ClassInfo::Named(std::string_view member, std::string_view nameInFiles) {
    for (Member& one : members) {
        if (one.name == member) one.name = nameInFiles;
    }
    return *this;
}
// The member is looked up by its name in files, so one changed by Named is given here under its
// new name.
ClassInfo& ClassInfo::OlderName(std::string_view member, std::string_view older) {
    aliases.emplace_back(member, older);
    return *this;
}
ClassInfo& ClassInfo::TakesAnyNumber(std::string_view member) {
    for (Member& one : members) one.takesAnyNumber |= one.name == member;
    return *this;
}

EnumInfo& EnumInfo::As(std::string_view fullName) {
    name = fullName;
    shortName = ShortName(name);
    return *this;
}

std::optional<std::int64_t> EnumInfo::Parse(std::string_view text, bool ignoreCase) const {
    for (const auto& [valueName, value] : values) {
        if (ignoreCase ? SameIgnoringCase(valueName, text) : valueName == text) return value;
    }
    return std::nullopt;
}

// Where two names share a number, the one declared first is given. A number without a name comes
// back as digits, which Parse doesn't turn back into a value.
std::string EnumInfo::NameOf(std::int64_t wanted) const {
    for (const auto& [valueName, value] : values) {
        if (value == wanted) return valueName;
    }
    return std::to_string(wanted);
}

std::int64_t EnumInfo::FirstValue() const {
    // As unsigned, negative values rank last: of -1, 0 and 3 the first is 0. Without values it is
    // 0.
    std::uint64_t first = values.empty() ? 0 : ~std::uint64_t(0);
    for (const auto& [valueName, value] : values) first = std::min(first, std::uint64_t(value));
    return std::int64_t(first);
}

std::int64_t EnumInfo::Read(const void* value) const {
    switch (size) {
        case 1:
            return *static_cast<const std::int8_t*>(value);
        case 2:
            return *static_cast<const std::int16_t*>(value);
        case 8:
            return *static_cast<const std::int64_t*>(value);
        default:
            return *static_cast<const std::int32_t*>(value);
    }
}

void EnumInfo::Write(void* value, std::int64_t number) const {
    switch (size) {
        case 1:
            *static_cast<std::int8_t*>(value) = std::int8_t(number);
            break;
        case 2:
            *static_cast<std::int16_t*>(value) = std::int16_t(number);
            break;
        case 8:
            *static_cast<std::int64_t*>(value) = number;
            break;
        default:
            *static_cast<std::int32_t*>(value) = std::int32_t(number);
    }
}

// Turns a getter Health and a setter SetHealth into a member "Health" that has no field. Its type
// is the getter's result, so the setter must take the same stored type.
void Detail::PairProperties(ClassInfo& info) {
    for (const Operation& getter : info.operations) {
        if (!getter.result || getter.argument) continue;
        for (const Operation& setter : info.operations) {
            // The prefix test comes first because substr(3) throws on a name shorter than three
            // characters.
            if (!setter.argument || setter.name.substr(0, 3) != "Set" || setter.name.substr(3) != getter.name) continue;
            info.members.push_back({getter.name, getter.result, nullptr, getter.call, setter.call});
        }
    }
    // Done last, so that the properties just added get their class too.
    for (Member& member : info.members) member.declaring = &info;
    for (Operation& operation : info.operations) operation.declaring = &info;
}

}  // namespace Engine
