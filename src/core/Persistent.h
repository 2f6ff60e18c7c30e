#pragma once

#include "core/Singleton.h"

namespace Gemvale::Core::Utils {

// Keeps its object when scenes change.
class Persistent : public Engine::Component {
public:
    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(Persistent, (Engine::Component), (), (), ())
};

// A singleton that stays when scenes change.
template <class T>
class PersistentSingleton : public Singleton<T> {
public:
    void OnCreate() override { this->Host()->template GetOrAdd<Persistent>(); }

private:
    BOOST_DESCRIBE_CLASS(PersistentSingleton, (Singleton<T>), (), (), ())
};

}  // namespace Gemvale::Core::Utils
