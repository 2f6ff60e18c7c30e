#pragma once

#include <optional>
#include <vector>

#include "core/LockCounter.h"
#include "engine/register/Register.h"
#include "flow/fsm/FSM.h"

namespace Engine {
class NavigationLink;
}

// A cut-scene plays, and the player only watches.
class MapFSMStateSequence : public FSM::State {
public:
    void Enter() override;
    void Exit() override;

private:
    Match3Engine::LockHold cameraHold;
    std::optional<std::vector<Engine::Ref<Engine::NavigationLink>>> meshesLinks;  // looked for once
};

// The day is over: the curtain falls, and behind it the map is loaded anew for the next one.
class MapFSMStatePartFinished : public FSM::State {
public:
    float timeToExit = 3;

    void Enter() override;
    void Exit() override;

private:
    Match3Engine::LockHold cameraHold;

    BOOST_DESCRIBE_CLASS(MapFSMStatePartFinished, (), (timeToExit), (), ())
};

enum class MapFSMStateExitPoint { Home, Game, Map };

// The map is left.
class MapFSMStateExit : public FSM::State1Param<MapFSMStateExitPoint> {
public:
    static const char* SceneOf(MapFSMStateExitPoint exitPoint);

    void Enter(MapFSMStateExitPoint exitPoint) override;
};
