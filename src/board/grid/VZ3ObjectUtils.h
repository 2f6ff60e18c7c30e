#pragma once

#include <map>
#include <nlohmann/json.hpp>

#include "engine/content/Resources.h"
#include "engine/register/JsonText.h"

namespace Gemvale::Core::Utils::VZ3Utils {

using AssetsByName = std::map<std::string, Engine::Ref<Engine::Asset>>;

// A deep copy of a record as one of another class: the members that both have, by name.
template <class T, class Source>
T Cast(const Source& obj) {
    const Engine::Json all = Engine::ToJson(obj);
    Engine::Json shared = Engine::Json::object();
    for (const auto& [name, value] : all.items()) {
        if (Engine::ClassOf<T>().FindMember(name)) shared[name] = value;
    }
    T copy;
    Engine::Populate(copy, shared);
    return copy;
}

template <class T>
T* GetSelectedSet(int index, const AssetsByName& dict) {
    if (index < 0 || index >= int(dict.size())) return nullptr;
    Engine::Asset* asset = std::next(dict.begin(), index)->second;
    return dynamic_cast<T*>(asset);
}

// Only an asset of this very class, and only the first of a name.
template <class T>
void AddToDictionary(AssetsByName& dict, Engine::Asset* obj) {
    if (obj && typeid(*obj) == typeid(T)) dict.emplace(obj->Name(), obj);
}

}  // namespace Gemvale::Core::Utils::VZ3Utils
