#pragma once

#include "engine/content/Resources.h"

namespace Gemvale::Core::Utils {

// Base of a configuration of which there is one. Asking loads nothing: somebody must have done that.
template <class T>
class SingletonScriptableObject : public Engine::Asset {
public:
    // The oldest that is still there, or none.
    static T* Instance() {
        std::erase_if(loaded, [](const auto& asset) { return !asset; });
        return loaded.empty() ? nullptr : static_cast<T*>(loaded.front().Readable());
    }

    // Who overrides it calls it first.
    void OnEnable() override { loaded.push_back(this); }

private:
    static inline std::vector<Engine::Ref<Engine::Asset>> loaded;

    BOOST_DESCRIBE_CLASS(SingletonScriptableObject, (Engine::Asset), (), (), ())
};

}  // namespace Gemvale::Core::Utils
