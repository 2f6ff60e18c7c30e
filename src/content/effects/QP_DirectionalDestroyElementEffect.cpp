/*
 * Destroys the tiles of one or more parallel lines step by step, moving away from the origin both
 * ways at once. A line is indexed by place on the board, so Reached can turn a step into places,
 * and both the destruction and the shockwave are driven by it. The destruction pass ends only when
 * each tile it started on has reported back. The cross version adds a delay, particles and a later
 * sound to its base effect.
 */
#include "content/effects/QP_DirectionalDestroyElementEffect.h"

#include <algorithm>

#include "content/effects/QP_Utils.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/EffectLines.h"
#include "engine/register/Register.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_DirectionalDestroyElementEffect)
REGISTER_CLASS(QP_CrossDestroyElementEffect)

// Line

void QP_DirectionalDestroyElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    if (executeDelay > 0) {
        // The routine holds a Ref to the origin over the wait. It calls the base Execute, because
        // this one would see the delay again and start another routine without end.
        Engine::StartRoutine(this, ExecuteLater(elementPosition, std::move(onFinish)));
        return;
    }
    LineDestroyElementEffect::Execute(elementPosition, std::move(onFinish));
    SoundManager::Play(SoundEvents::TILE_ACTIVATION_DIRECTIONAL);
}

Engine::Routine QP_DirectionalDestroyElementEffect::ExecuteLater(Engine::Ref<Match3BoardElement> origin,
                                                                 Finished onFinish) {
    co_await Engine::Seconds(executeDelay);
    LineDestroyElementEffect::Execute(origin.Readable(), std::move(onFinish));
    SoundManager::Play(SoundEvents::TILE_ACTIVATION_DIRECTIONAL);
}

// Lines beside the edge of the board are empty.
int QP_DirectionalDestroyElementEffect::Length() const {
    std::size_t length = 0;
    for (const ElementList& line : elements) length = std::max(length, line.size());
    return int(length);
}

std::vector<int> QP_DirectionalDestroyElementEffect::Reached(int step) const {
    const BoardCoord origin = OriginCell()->BoardPosition();
    const int place = destroyRow ? origin.col : origin.row;
    std::vector<int> reached;
    // In a line of 7 with the origin at place 2, step 0 gives 2, step 1 gives 1 and 3, step 3
    // gives only 5, and steps 5 and 6 give nothing. Step 0 is kept out of the second test, or the
    // origin would be listed twice.
    if (place - step >= 0) reached.push_back(place - step);
    if (step > 0 && place + step < Length()) reached.push_back(place + step);
    return reached;
}

Engine::Routine QP_DirectionalDestroyElementEffect::DestroyAffectedElementsDelayed() {
    for (int step = 0; step < Length(); step++) {
        for (std::size_t line = 0; line < elements.size(); line++) {
            for (const int place : Reached(step)) {
                DefaultTile* tile = Lines::At(tiles, line, place);
                if (!tile) continue;
                // Counted before the call, so that the count cannot dip below zero if the callback
                // runs within it.
                pendingDestructions++;
                DestroyAffectedElement(tile, false, true, {this, [this] { pendingDestructions--; }});
            }
            for (const int place : Reached(step)) NotifyAffectedElement(Lines::At(elements, line, place));
        }
        co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
    // Tiles may take longer to go than the steps last; the pass must not end before the last
    // callback.
    co_await Engine::Until([this] { return pendingDestructions == 0; });
    EndDestroyPass();
}

// In step with the destruction.
Engine::Routine QP_DirectionalDestroyElementEffect::ShockwaveAffectedElementsDelayed() {
    for (int step = 0; step < Length(); step++) {
        for (std::size_t line = 0; line < elements.size(); line++) {
            ElementList shaken;
            for (const int place : Reached(step)) {
                Match3BoardElement* cell = Lines::At(elements, line, place);
                GetNeighbourCandidates(cell, shaken);
                // The neighbour search may already have put the cell in, and it should not be
                // shaken twice in one go.
                if (std::find(shaken.begin(), shaken.end(), Engine::Ref(cell)) == shaken.end()) shaken.push_back(cell);
            }
            for (const auto& cell : shaken) ShockwaveAffectedElement(cell);
        }
        // The pause of the destruction, not that of the shockwave, is used here; another value
        // would let the two drift apart.
        co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
}

// Cross

void QP_CrossDestroyElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    if (delay > 0) {
        Engine::StartRoutine(this, ExecuteLater(elementPosition, std::move(onFinish)));
    } else {
        ExecuteNow(elementPosition, std::move(onFinish));
    }
}

Engine::Routine QP_CrossDestroyElementEffect::ExecuteLater(Engine::Ref<Match3BoardElement> origin, Finished onFinish) {
    co_await Engine::Seconds(delay);
    ExecuteNow(origin.Readable(), std::move(onFinish));
}

void QP_CrossDestroyElementEffect::ExecuteNow(Match3BoardElement* origin, Finished onFinish) {
    // Counted from the end of the delay: with delay 0.2 and soundDelay 0.3 the sound comes 0.5 s
    // after Execute.
    Engine::After(this, soundDelay, [] { SoundManager::Play(SoundEvents::TILE_ACTIVATION_DIRECTIONAL); });
    QP_Utils::PlayParticles(Host(), true);
    CrossDestroyElementEffect::Execute(origin, std::move(onFinish));
}
