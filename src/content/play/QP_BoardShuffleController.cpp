/*
 * Shows a reshuffle in two halves. InCoroutine shrinks the tiles that may be moved to nothing,
 * with a puff where they stand; OutCoroutine sets the tiles on their final cells and lets them
 * grow back to full size. Just the views are scaled, while the position is set on the tile itself.
 * Each half gathers its tweens in one sequence, waits for it, and drops it if no tile has joined.
 */
#include "content/play/QP_BoardShuffleController.h"

#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/drawing/Layers.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "engine/tween/Tween.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_BoardShuffleController)

namespace {

constexpr float ScaleTime = 0.5f;
constexpr float TimeToShrink = 0.9f;

}  // namespace

Engine::Routine QP_BoardShuffleController::InCoroutine(ShuffleList shuffles) {
    SoundManager::Play(SoundEvents::BOARD_RESHUFFLE);
    if (prefabEffectReshuffle) {
        effectReshuffle = Engine::Instantiate(prefabEffectReshuffle, Host());
        GameObjectExtensions2::ChangeLayerRecursively(effectReshuffle, Engine::LayerIndex("TransparentFX"));
    }
    const Engine::Sequence shrinking = Engine::StartSequence(this);
    shrinking.Interval(TimeToShrink);
    bool any = false;
    for (const auto& info : shuffles) {
        const DefaultTile* tile = info->tile;
        if (!tile || !tile->view || !tile->CanBeMovedOnReshuffle()) continue;
        // The place is copied now, as the puff comes only when the tween starts to play, 0.9
        // seconds later.
        const Engine::Tween one =
            Engine::ScaleTo(tile->view->Host(), 0, ScaleTime).OnPlay({this, [this, place = tile->WorldPosition()] {
                                                                          EmitAt(place);
                                                                      }});
        // The first tween is appended and so starts after the interval; the others join it. All
        // shrink together, from 0.9 to 1.4 seconds.
        if (std::exchange(any, true)) {
            shrinking.Join(one);
        } else {
            shrinking.Append(one);
        }
    }
    if (!any) {
        // Nothing will shrink, so the caller isn't kept waiting for the interval.
        shrinking.Kill();
        co_return;
    }
    co_await shrinking;
    Engine::Destroy(effectReshuffle);
}

void QP_BoardShuffleController::EmitAt(Engine::Vector3 position) {
    auto* particles = effectReshuffle ? effectReshuffle->GetInChildren<Engine::Particles>() : nullptr;
    if (!particles) return;
    // One effect serves all the tiles: it is moved to the place first, then emits there.
    effectReshuffle->SetPosition(position);
    // The upper bound is left out: 5 and 10 give 5 to 9 particles.
    particles->Emit(Engine::Random::Cosmetic().Int(minNumParticles, maxNumParticles));
}

Engine::Routine QP_BoardShuffleController::OutCoroutine(ShuffleList shuffles) {
    const Engine::Sequence growing = Engine::StartSequence(this);
    bool any = false;
    for (const auto& info : shuffles) {
        DefaultTile* tile = info->tile;
        if (!tile) continue;
        // A tile that was given no final cell is set on the one it already has.
        const Match3BoardPiece* cell =
            info->finalBoardPiece ? static_cast<Match3BoardPiece*>(info->finalBoardPiece) : tile->BoardPiece();
        // Done before the growing starts, so a shrunken tile changes its place unseen. The cell's
        // local position is used for the tile, so the parents of both must share one frame.
        if (cell) tile->SetLocalPosition(cell->LocalPosition());
        if (!tile->view) continue;
        // Tiles that InCoroutine passed over are taken too. For a view that is still at full size
        // the tween changes nothing.
        growing.Join(Engine::ScaleTo(tile->view->Host(), 1, ScaleTime));
        any = true;
    }
    if (!any) {
        growing.Kill();
        co_return;
    }
    co_await growing;
}
