#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

namespace Match3Engine {

// An event that content wires up. Its messages name described operations of the targets' components, which get the
// event's name if they take a text. A target without such an operation is no error.
class GameObjectEvent {
public:
    using TargetList = std::vector<Engine::Ref<Engine::SceneObject>>;

    GameObjectEvent() = default;
    GameObjectEvent(Engine::SceneObject* _target, std::string _message, std::string _eventName);
    GameObjectEvent(std::string _eventName, TargetList _targets, std::vector<std::string> _messages);

    Engine::Event<const std::string&> OnEventRaised;
    std::string EventName;  // without one it is never raised
    TargetList Targets;
    std::vector<std::string> Messages;

    // Every target gets every message.
    void RaiseEvent();
    // Each target gets the message at its own place.
    static void SendEventMessages(const TargetList& _targets, const std::vector<std::string>& _messages,
                                  const std::string& _eventName);

    BOOST_DESCRIBE_CLASS(GameObjectEvent, (), (EventName, Targets, Messages), (), ())
};

namespace GameObjectExtensions {
void RegisterToEvent(Engine::SceneObject* gameObject, GameObjectEvent* gameObjEvent, const std::string& gameObjMessage,
                     bool allowDuplicates);
}

}  // namespace Match3Engine
