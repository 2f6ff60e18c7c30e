#include "characters/Assured.h"

#include <memory>
#include <utility>

#include "engine/objects/Routine.h"

namespace {

// An action that is owed to somebody: what has not been paid when the debt is let go is made up for.
class Debt {
public:
    Debt(Engine::Object* waiter, Engine::Action action) : waiter(waiter), action(std::move(action)) {}
    Debt(const Debt&) = delete;
    Debt& operator=(const Debt&) = delete;
    // Not at once: whoever lets it go is in the middle of a change.
    ~Debt() {
        if (action && waiter) Engine::After(waiter, 0, std::move(action));
    }

    void Pay() { std::exchange(action, {})(); }

private:
    Engine::Ref<Engine::Object> waiter;
    Engine::Action action;
};

}  // namespace

Engine::Action Assured(Engine::Object* waiter, Engine::Action action) {
    if (!action) return {};
    return [debt = std::make_shared<Debt>(waiter, std::move(action))] { debt->Pay(); };
}
