#pragma once

#include "engine/objects/Component.h"

namespace Engine {
class Text;
}

// The map's counter of lives, with the time until the next one comes.
class LivesCounter : public Engine::Component {
public:
    void OnEnable() override { Refresh(); }
    void OnUpdate() override { Refresh(); }

private:
    void Refresh();

    Engine::Ref<Engine::Text> lives;
    Engine::Ref<Engine::Text> time;
    Engine::Ref<Engine::SceneObject> infinite;  // over the heart, while lives don't count

    BOOST_DESCRIBE_CLASS(LivesCounter, (Engine::Component), (), (), (lives, time, infinite))
};
