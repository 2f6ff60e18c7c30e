#pragma once

#include "core/Framework.h"
#include "engine/debug/DebugUI.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Utils {

// Shows how many objects of a tree are active.
class GameObjectCounter : public Engine::Component, public Engine::DebugDrawer {
public:
    Engine::Ref<Engine::SceneObject> parent;

    void OnUpdate() override;
    void OnDebugDraw() override;

private:
    int children = 0;

    BOOST_DESCRIBE_CLASS(GameObjectCounter, (Engine::Component), (parent), (), ())
};

// Says that the level is won or lost, in a scene without the game's own interface.
class HUD : public Engine::Component, public Engine::DebugDrawer {
public:
    void OnStart() override;
    void OnDebugDraw() override;

private:
    void SubscribeEvents();
    void SubscribeEvents(AbstractLoseCondition* limit, AbstractWinCondition* goal);
    void DesubscribeEvents(AbstractLoseCondition* limit, AbstractWinCondition* goal);
    void HandleChangeBoard(BoardData* previous, BoardData* current);
    void HandleOnLoseChecked() { loseChecked = true; }
    void HandleOnWinChecked();

    Engine::Ref<AbstractLoseCondition> loseConditions;
    Engine::Ref<AbstractWinCondition> winConditions;
    bool loseChecked = false;
    bool winChecked = false;

    BOOST_DESCRIBE_CLASS(HUD, (Engine::Component), (), (), ())
};

}  // namespace Gemvale::Core::Utils
