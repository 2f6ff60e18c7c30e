/*
 * Marks the cells of a match with hint effects, and keeps these in hintEffects until the hint is
 * stopped or hidden.
 */
#include "content/play/QP_HintsController.h"

#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_HintsController)

Engine::Routine QP_HintsController::ShowVisualHintLogic(std::shared_ptr<MatchData> match) {
    // The lock is read once, before the hint is shown; locking it later doesn't end one that is
    // under way. A blocked hint still takes a frame, so a caller that repeats this can't spin
    // within one frame.
    if (blockHintLock.IsUnlocked()) {
        co_await HintsController::ShowVisualHintLogic(match);
    } else {
        co_await Engine::NextFrame();
    }
}

void QP_HintsController::PlayVisualHint(const std::shared_ptr<MatchData>& match) {
    for (const auto& tile : match->tiles) {
        // A tile may have gone or lost its cell since the match was found.
        if (!tile || !tile->BoardPiece()) continue;
        SoundManager::Play(SoundEvents::TILE_HINT);
        InstanceHintEffect(tile->BoardPiece());
    }
}

void QP_HintsController::InstanceHintEffect(Match3BoardPiece* piece) {
    SoundManager::Play(SoundEvents::TILE_HINT);
    if (!hintEffectPrefab) return;
    Engine::SceneObject* effect = Engine::Instantiate(hintEffectPrefab, piece->Host());
    effect->SetLocalPosition({0, 0, -1});
    effect->SetLocalScale(1);
    hintEffects.push_back(effect);
}

void QP_HintsController::StopVisualHint(const std::shared_ptr<MatchData>&) {
    HideLastFoundHint();
}

void QP_HintsController::HideLastFoundHint() {
    // The list is emptied before the effects are destroyed, so a second call finds nothing left to
    // do.
    for (const auto& effect : std::exchange(hintEffects, {})) Engine::Destroy(effect);
}
