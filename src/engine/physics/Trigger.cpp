/*
 * Compares the pairs of colliders that touch now with those kept from the step before, and turns
 * the difference into calls on both sides' handlers. Pairs that have parted get their exit first;
 * then the current ones get an enter if they are new, else a stay. The kept list is the state
 * shared between steps, and a game reset empties it, so nothing from before the reset gets an
 * exit.
 */
#include "engine/physics/Trigger.h"

#include "engine/Game.h"
#include "engine/objects/Event.h"
#include "engine/physics/Collider.h"

namespace Engine {

namespace {

// Two colliders that touch, at least one of which is a trigger.
struct Meeting {
    Ref<Collider> a, b;
    bool operator==(const Meeting&) const = default;
};
std::vector<Meeting> meetings;

void Tell(const Ref<Collider>& one, const Ref<Collider>& other, void (TriggerHandler::*call)(Collider*)) {
    if (!one || !one->Host()) return;
    for (TriggerHandler* handler : one->GetAll<TriggerHandler>()) {
        const auto* component = dynamic_cast<Component*>(handler);
        if (!component->Enabled() || !component->IsAlive()) continue;
        try {
            (handler->*call)(other);
        } catch (...) {
            LogCurrentException(component);
        }
    }
}

void TellBoth(const Meeting& meeting, void (TriggerHandler::*call)(Collider*)) {
    Tell(meeting.a, meeting.b, call);
    Tell(meeting.b, meeting.a, call);
}

bool Meet(Collider* a, Collider* b) {
    return a && b && a->ActiveAndEnabled() && b->ActiveAndEnabled() && (a->IsTrigger() || b->IsTrigger()) &&
           a->Host() != b->Host() && a->Overlaps(*b);
}

}  // namespace

void Triggers::Step() {
    const std::vector<Collider*>& colliders = Collider::AllEnabled();
    std::vector<Meeting> now;
    for (std::size_t i = 0; i < colliders.size(); i++) {
        if (!colliders[i]->IsTrigger()) continue;
        // With triggers at 0 and 2 and a plain collider at 1, the pairs tried are 0-1, 0-2 and
        // 2-1.
        for (std::size_t k = 0; k < colliders.size(); k++) {
            // Two triggers are looked at once.
            if (k == i || (k < i && colliders[k]->IsTrigger())) continue;
            if (Meet(colliders[i], colliders[k])) now.push_back({colliders[i], colliders[k]});
        }
    }
    if (now.empty() && meetings.empty()) return;

    // Swapped before the first call, and both loops below run over local lists, so they stay valid
    // even if a handler brings about a change to the kept one.
    const std::vector<Meeting> before = std::exchange(meetings, now);
    // Either order counts as the same pair, since two triggers may have changed places among the
    // enabled colliders.
    const auto has = [](const std::vector<Meeting>& list, const Meeting& one) {
        return std::find(list.begin(), list.end(), one) != list.end() ||
               std::find(list.begin(), list.end(), Meeting{one.b, one.a}) != list.end();
    };
    for (const Meeting& meeting : before) {
        if (!has(now, meeting)) TellBoth(meeting, &TriggerHandler::OnTriggerExit);
    }
    for (const Meeting& meeting : now) {
        // A call before this one may have switched one of them off.
        if (!Meet(meeting.a, meeting.b)) continue;
        TellBoth(meeting, has(before, meeting) ? &TriggerHandler::OnTriggerStay : &TriggerHandler::OnTriggerEnter);
    }
}

namespace {
const Game::Reset forgetsMeetings([] { meetings.clear(); });
}  // namespace

}  // namespace Engine
