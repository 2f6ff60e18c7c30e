#include "elements/bonus/FinalPartySpawnComboTraveller.h"

#include "core/FlyToTarget.h"
#include "elements/Match3BoardPiece.h"
#include "engine/animation/StateMachine.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Trail.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(FinalPartySpawnComboTraveller)

void FinalPartySpawnComboTraveller::OnCreate() {
    animator = GetInChildren<Engine::StateMachine>();
    spriteRenderer = Get<Engine::SpriteRenderer>();
    if (auto* trail = GetInChildren<Engine::Trail>()) Engine::Destroy(trail);
}

void FinalPartySpawnComboTraveller::OnDestroy() {
    OnPrefabDestroyed();
}

// It is there with the next step of the tweens, and is seen for a moment after that.
void FinalPartySpawnComboTraveller::Init(Engine::Action onFinish) {
    Host()->SetPosition(fromPosition);
    const Engine::Action land(this, [this, onFinish] {
        OnBoardpieceReached(boardPieceToPosition, this);
        onFinish();
        Engine::Destroy(Host(), 0.6f);
    });
    GemvaleTools::MoveTweenActionWithPath(Host(), toPosition, 0, 0.5f, 0.5f, land).SetEase(Engine::Ease::InOutQuad);
}

}  // namespace Gemvale::Core::Controller
