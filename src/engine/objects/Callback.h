#pragma once

#include <functional>
#include <type_traits>

#include "engine/objects/Object.h"

namespace Engine {

// Holds one function; calling an empty one does nothing. With an owner it is skipped once that is gone; without one it
// always runs, for what must be given back even when nobody waits for it any more.
template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class F>
        requires(std::is_invocable_v<F&, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Callback>)
    Callback(F function) : function(std::move(function)) {}
    template <class F>
        requires(std::is_invocable_v<F&, Args...>)
    Callback(Object* owner, F function) : function(std::move(function)), owner(owner), owned(true) {}
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    Callback(T* owner, M method)
        : function([owner, method](Args... args) { (owner->*method)(args...); }), owner(owner), owned(true) {}

    // The function may assign or clear the callback that it was called from.
    void operator()(Args... args) const {
        if (!*this) return;
        const auto running = function;
        running(args...);
    }
    explicit operator bool() const { return function && (!owned || owner); }

private:
    std::function<void(Args...)> function;
    Ref<Object> owner;
    bool owned = false;
};

using Action = Callback<>;

}  // namespace Engine
