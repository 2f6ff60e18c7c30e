#pragma once

#include <map>

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

class QP_FinalPartyController;

// Pays coins for the special tiles that go off in the bonus after the last goal.
class Match3CoinsSystem : public Engine::Component {
public:
    Engine::Event<Match3CoinsSystem*> OnCoinsUpdated;  // a moment after each award

    int freeFallCoins = 0;  // what the bonus has brought in this level
    bool freeFallStarted = false;

    void OnStart() override;
    void OnDestroy() override;

    static int GetTileTypeCoins(TileType tileType);

private:
    void SubscribeToButtons(bool subscribe);
    QP_FinalPartyController* Bonus() const;
    void HandleOnAnyElementDestroyed(Match3BoardElement* element);
    void HandleOnFinalPartySkipped();
    // What a bonus that was skipped would have set off.
    void HandleOnSkipFreeFallCountCoins(const std::map<TileType, int>& counts);
    void ShowCoins(Engine::Vector3 position, int coins);

    Engine::Ref<Engine::SceneObject> coinEffect;
    Engine::Ref<FinalPartyController> finalPartyController;

    BOOST_DESCRIBE_CLASS(Match3CoinsSystem, (Engine::Component), (), (), (coinEffect))
};
