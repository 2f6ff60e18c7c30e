#pragma once

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

namespace Engine {
class Text;
}
class Match3CoinsSystem;

// While the bonus after the last goal runs, the level's coins are counted where the goals were shown.
class GameFreeFallCoins : public Engine::Component {
public:
    // What every won level pays, whatever its bonus.
    static int CoinsPerLevel();

    void UpdateCoins(bool animated);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void HandleOnStartGame();
    void HandleOnCoinsUpdated(Match3CoinsSystem* system);
    void HandleOnFinalPartyStarted();

    Engine::Ref<Engine::SceneObject> objectiveTargets;
    Engine::Ref<Engine::SceneObject> objectiveCoins;
    Engine::Ref<Engine::Text> coinsText;
    Engine::Ref<Match3CoinsSystem> coinsSystem;
    Engine::Tween displayTween;

    BOOST_DESCRIBE_CLASS(GameFreeFallCoins, (Engine::Component), (), (), (objectiveTargets, objectiveCoins, coinsText))
};
