#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
}

// Who presents the level's goals. In the first chapter the gardener stands on the right.
class GameObjectivePanelCharacters : public Engine::Component {
public:
    void OnCreate() override;

private:
    Engine::Ref<Engine::Image> leftCharacter;
    Engine::Ref<Engine::Image> rightCharacter;

    BOOST_DESCRIBE_CLASS(GameObjectivePanelCharacters, (Engine::Component), (), (), (leftCharacter, rightCharacter))
};

// Who comforts the player after a loss; in the first chapter the gardener too.
class GameLosePanelCharacters : public Engine::Component {
public:
    void OnCreate() override;

private:
    Engine::Ref<Engine::Image> character;

    BOOST_DESCRIBE_CLASS(GameLosePanelCharacters, (Engine::Component), (), (), (character))
};
