#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Engine {
class Text;
}

// A plain number of coins on its object's text.
class CoinsLabel : public Engine::Component {
public:
    void SetCoins(int coins);

    void OnCreate() override;

private:
    Engine::Ref<Engine::Text> tLabel;

    BOOST_DESCRIBE_CLASS(CoinsLabel, (Engine::Component), (), (), ())
};

// The counter of the player's coins, to which new ones fly.
class UICoins : public Engine::Component {
public:
    float animationDuration = 0.6f;  // paces the coins that fly to it
    bool autoUpdates = false;        // follows the save game

    void SetCoins(int coins);
    // One coin flies from the first object to the second, or to the counter's icon.
    void CoinsAnimation(Engine::SceneObject* origin, Engine::SceneObject* destination, Engine::Action onDone = {});

    void OnCreate() override;
    void OnEnable() override;

private:
    Engine::Routine Follow();

    Engine::Ref<Engine::Text> text;
    Engine::Ref<Engine::SceneObject> icon;
    Engine::Ref<Engine::SceneObject> effectCoin;

    BOOST_DESCRIBE_CLASS(UICoins, (Engine::Component), (animationDuration, autoUpdates), (), (text, icon, effectCoin))
};
