/*
 * Delivers a named event to scene objects by looking up the message text as an operation on their
 * components, so the wiring can be plain data. Raising an event tells the code listeners first,
 * then sends the messages to the targets, and both that path and the static one end in Send.
 * Registration appends to the same two lists that raising reads, so both paths are written to bear
 * changes while an event is under way.
 */
#include "core/GameObjectEvent.h"

#include <algorithm>

#include "engine/objects/Component.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"

namespace Match3Engine {

REGISTER_CLASS(GameObjectEvent)

namespace {

void Send(Engine::SceneObject* target, const std::string& message, const std::string& eventName) {
    if (!target) return;
    // An operation may add components or remove them.
    std::vector<Engine::Ref<Engine::Component>> components;
    for (Engine::Component* component : target->Components()) components.push_back(component);
    for (Engine::Component* component : components) {
        const Engine::Operation* operation = component ? component->Class().FindOperation(message) : nullptr;
        // An operation is called if it takes no argument or exactly a std::string; one with
        // another argument type is passed over without a log entry.
        if (!operation || (operation->argument && &operation->argument() != &Engine::TypeOf<std::string>())) continue;
        operation->call(Engine::SelfOf(component), &eventName, nullptr);
    }
}

}  // namespace

GameObjectEvent::GameObjectEvent(Engine::SceneObject* _target, std::string _message, std::string _eventName)
    : EventName(std::move(_eventName)), Targets{_target}, Messages{std::move(_message)} {}

GameObjectEvent::GameObjectEvent(std::string _eventName, TargetList _targets, std::vector<std::string> _messages)
    : EventName(std::move(_eventName)), Targets(std::move(_targets)), Messages(std::move(_messages)) {}

void GameObjectEvent::RaiseEvent() {
    if (EventName.empty()) return;
    // Listeners run before the target list is copied, so a target that a listener registers here
    // still hears this very raise.
    OnEventRaised(EventName);
    // Copies: who hears of it may register somebody else.
    for (const auto& target : TargetList(Targets)) {
        // The messages are copied anew for each target, while the targets were copied once: a
        // message added by the first target's operation reaches the second target, but a newly
        // added target waits for the next raise.
        for (const std::string& message : std::vector(Messages)) Send(target, message, EventName);
    }
}

void GameObjectEvent::SendEventMessages(const TargetList& _targets, const std::vector<std::string>& _messages,
                                        const std::string& _eventName) {
    const int targets = int(_targets.size()), messages = int(_messages.size());
    if (targets == 0 || messages == 0) return;
    if (targets != messages) {
        Engine::Log::Error(
            Engine::Format("[GameObjectEvent] Error while calling static SendEvent because _targets.Length != "
                           "_messages.Length: {0} != {1}",
                           targets, messages));
    }
    // Pairs go only as far as the shorter list: with 3 targets and 2 messages the error is logged,
    // the first two targets get theirs and the third gets nothing.
    for (int i = 0; i < std::min(targets, messages); i++) Send(_targets[i], _messages[i], _eventName);
}

void GameObjectExtensions::RegisterToEvent(Engine::SceneObject* gameObject, GameObjectEvent* gameObjEvent,
                                           const std::string& gameObjMessage, bool allowDuplicates) {
    if (!gameObjEvent) return;
    auto& targets = gameObjEvent->Targets;
    auto& messages = gameObjEvent->Messages;
    // Target and message are looked for separately, not as a pair. After A with "x" and B with
    // "y", registering A with "y" counts as known, which fits RaiseEvent: A gets "y" there
    // already.
    const bool isKnown = std::find(targets.begin(), targets.end(), Engine::Ref(gameObject)) != targets.end() &&
                         std::find(messages.begin(), messages.end(), gameObjMessage) != messages.end();
    if (isKnown && !allowDuplicates) return;
    targets.push_back(gameObject);
    messages.push_back(gameObjMessage);
}

}  // namespace Match3Engine
