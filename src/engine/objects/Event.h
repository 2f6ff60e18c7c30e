#pragma once

#include <array>
#include <cstring>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/objects/Object.h"

namespace Engine {

void LogCurrentException(const Object* owner);

// What others can subscribe to, on an object or on a class. Handlers run in the order in which they subscribed, over a
// snapshot: one that is added during a raise waits for the next. A subscription ends with its owner.
template <class... Args>
class Event {
public:
    struct Handler {
        Ref<Object> owner;
        void* target = nullptr;
        std::array<std::byte, 16> method{};
        void (*invoke)(const Handler&, Args...) = nullptr;
        std::shared_ptr<void> function;
    };

    // Add(this, &Owner::Method)
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    void Add(T* owner, M method) {
        Add(static_cast<Object*>(owner), owner, method);
    }
    // For a target that is part of the owner and no Object itself.
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    void Add(Object* owner, T* target, M method) {
        Handler handler = Describe(target, method);
        handler.owner = owner;
        Append(std::move(handler));
    }
    // A function, which ends only with its owner.
    template <class F>
        requires std::is_invocable_v<F&, Args...>
    void Add(Object* owner, F function) {
        Handler handler;
        handler.owner = owner;
        handler.function = std::make_shared<F>(std::move(function));
        handler.invoke = [](const Handler& self, Args... args) { (*static_cast<F*>(self.function.get()))(args...); };
        Append(std::move(handler));
    }

    // Takes away one subscription of this method; an unknown one is harmless.
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    void Remove(T* target, M method) {
        if (!handlers) return;
        const Handler wanted = Describe(target, method);
        for (std::size_t i = 0; i < handlers->size(); i++) {
            const Handler& handler = (*handlers)[i];
            if (handler.target == wanted.target && handler.invoke == wanted.invoke && handler.method == wanted.method) {
                auto& list = Writable();
                list.erase(list.begin() + i);
                return;
            }
        }
    }
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    void Remove(Object*, T* target, M method) {
        Remove(target, method);
    }
    void RemoveAll(Object* owner) {
        if (!handlers) return;
        std::erase_if(Writable(), [&](const Handler& handler) { return handler.owner == owner; });
    }
    void Clear() { handlers.reset(); }

    void Raise(Args... args) const {
        if (!handlers || handlers->empty()) return;
        const auto snapshot = handlers;
        bool anyGone = false;
        for (const Handler& handler : *snapshot) {
            if (!handler.owner) {
                anyGone = true;
                continue;
            }
            try {
                handler.invoke(handler, args...);
            } catch (...) {
                LogCurrentException(handler.owner);
            }
        }
        if (anyGone && handlers && handlers.use_count() <= 2) {
            std::erase_if(Writable(), [](const Handler& handler) { return !handler.owner; });
        }
    }
    void operator()(Args... args) const { Raise(args...); }

    bool Empty() const {
        if (!handlers) return true;
        for (const Handler& handler : *handlers) {
            if (handler.owner) return false;
        }
        return true;
    }
    // In order of subscription, with owners that may be gone.
    std::vector<Handler> Handlers() const { return handlers ? *handlers : std::vector<Handler>{}; }

private:
    template <class T, class M>
    static Handler Describe(T* target, M method) {
        static_assert(sizeof(M) <= sizeof(Handler::method));
        Handler handler;
        handler.target = target;
        std::memcpy(handler.method.data(), &method, sizeof(M));
        handler.invoke = [](const Handler& self, Args... args) {
            M call;
            std::memcpy(&call, self.method.data(), sizeof(M));
            (static_cast<T*>(self.target)->*call)(args...);
        };
        return handler;
    }
    // An event that is never raised would otherwise collect all who ever listened.
    void Append(Handler handler) {
        auto& list = Writable();
        if (list.size() == list.capacity()) std::erase_if(list, [](const Handler& one) { return !one.owner; });
        list.push_back(std::move(handler));
    }
    std::vector<Handler>& Writable() const {
        if (!handlers) {
            handlers = std::make_shared<std::vector<Handler>>();
        } else if (handlers.use_count() > 1) {
            handlers = std::make_shared<std::vector<Handler>>(*handlers);
        }
        return *handlers;
    }

    mutable std::shared_ptr<std::vector<Handler>> handlers;
};

}  // namespace Engine
