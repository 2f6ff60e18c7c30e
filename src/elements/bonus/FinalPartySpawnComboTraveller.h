#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/tween/Ease.h"

namespace Gemvale::Core::Controller {

// Carries one of the moves that were left to the board, where it becomes a special tile.
class FinalPartySpawnComboTraveller : public Engine::Component {
public:
    Engine::Event<> OnPrefabDestroyed;
    Engine::Event<Match3BoardPiece*, FinalPartySpawnComboTraveller*> OnBoardpieceReached;

    std::vector<std::string> triggersArray;
    float timeTravel = 1;
    Engine::Ease easeType = Engine::Ease::Linear;
    Engine::Vector3 fromPosition{0, 0, 0};
    Engine::Vector3 toPosition{0, 0, 0};
    Engine::Ref<Match3BoardPiece> boardPieceToPosition;
    Engine::Ref<Engine::StateMachine> animator;
    Engine::Ref<Engine::SpriteRenderer> spriteRenderer;

    void OnCreate() override;
    void OnDestroy() override;

    void Init(Engine::Action onFinish);

private:
    BOOST_DESCRIBE_CLASS(FinalPartySpawnComboTraveller, (Engine::Component), (triggersArray, timeTravel, easeType), (),
                         ())
};

}  // namespace Gemvale::Core::Controller
