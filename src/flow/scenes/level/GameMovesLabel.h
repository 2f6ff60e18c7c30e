#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Text;
}
class LocalizedText;

// What is left of the level's limit.
class GameMovesLabel : public Engine::Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

    // Celebrates moves that were bought, one beat for each. The number itself grows when the caller gives them.
    void AddMoves(int extraMoves, Engine::Action onDone);

private:
    float addMovesInitialDelay = 0.3f;
    float addMovesScaleUpTime = 0.1f;
    float addMovesScaleDownTime = 0.06f;
    float addMovesScaleFactor = 0.08f;
    float addMovesLastMoveDelay = 0.2f;
    float addMovesDisableParticlesDelay = 0.3f;
    Engine::Ref<Engine::SceneObject> addMovesParticles;
    Engine::Ref<Engine::Text> myText;
    Engine::Ref<LocalizedText> title;  // what is counted: moves or seconds

    BOOST_DESCRIBE_CLASS(GameMovesLabel, (Engine::Component), (), (),
                         (addMovesInitialDelay, addMovesScaleUpTime, addMovesScaleDownTime, addMovesScaleFactor,
                          addMovesLastMoveDelay, addMovesDisableParticlesDelay, title))
};

// Which level is played.
class GameLevelLabel : public Engine::Component {
public:
    enum class TextFormat { Short, Long, OnlyLevelNumber };
    BOOST_DESCRIBE_NESTED_ENUM(TextFormat, Short, Long, OnlyLevelNumber)

    void OnCreate() override;

private:
    TextFormat textFormat = TextFormat::Short;
    bool uppercase = false;

    BOOST_DESCRIBE_CLASS(GameLevelLabel, (Engine::Component), (), (), (textFormat, uppercase))
};
