/*
 * Sorts the cells around an origin into rings by distance, then shakes and destroys them ring by
 * ring from the centre outward. GetAffectedElements fills two maps keyed by ring, one of cells and
 * one of tiles, and the two coroutines walk them in ascending order. The second class fills the
 * same maps from a full square and takes its holds while it collects.
 */
#include "content/effects/QP_BombDestoyEffect.h"

#include <algorithm>

#include "content/effects/QP_Utils.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_BombDestoyEffect)
REGISTER_CLASS(QP_ColorAccumulatorDestroyEffect)

namespace {

constexpr int WholeBoard = 99;

// What makes the blast round.
bool IsOutside(int ratio, int columns, int rows) {
    // Ratio 1 loses its four corners and keeps 5 of 9 cells; ratio 2 keeps 21 of 25. Ratio 3 also
    // loses the cells 3 and 2 away, which leaves 37 of 49.
    return (columns == ratio && rows == ratio) || (ratio == 3 && columns + rows == 5);
}

}  // namespace

void QP_BombDestoyEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    const char* sound = affectedRatio == 1            ? SoundEvents::TILE_ACTIVATION_BOMB
                        : affectedRatio >= WholeBoard ? SoundEvents::TILE_ACTIVATION_DOUBLE_COLOR_BOMB
                                                      : SoundEvents::TILE_ACTIVATION_DOUBLE_BOMB;
    Engine::After(this, soundDelay, [sound] { SoundManager::Play(sound); });
    SquareDestroyElementEffect::Execute(elementPosition, std::move(onFinish));
}

void QP_BombDestoyEffect::GetAffectedElements() {
    QP_Utils::ForEachCellAround(BoardElement, affectedRatio, [this](Match3BoardPiece* cell, int columns, int rows) {
        if (IsOutside(affectedRatio, columns, rows)) return;
        DefaultTile* tile = cell->Tile();
        Reach(std::max(columns, rows), cell, tile && tile->CanBeManaged() ? tile : nullptr);
    });
}

void QP_BombDestoyEffect::Reach(int ring, Match3BoardPiece* cell, DefaultTile* tile) {
    AffectedElements.push_back(cell);
    // Pushed even when null, so that an index means the same cell in AffectedTiles as in
    // AffectedElements.
    AffectedTiles.push_back(tile);
    affectedElementsByLevel[ring].push_back(cell);
    if (tile) affectedTilesByLevel[ring].push_back(tile);
}

Engine::Routine QP_BombDestoyEffect::DestroyAffectedElementsDelayed() {
    if (destroying) co_await Engine::NextFrame();
    destroying = true;
    NotifyAffectedElement(BoardElement);
    for (const auto& [ring, tiles] : affectedTilesByLevel) {
        for (const auto& cell : affectedElementsByLevel[ring]) NotifyAffectedElement(cell);
        for (const auto& tile : tiles) DestroyAffectedElement(tile, false, true, {});
        // No pause follows ring 0, so the centre and the ring next to it burst together; the waits
        // begin after ring 1.
        if (ring > 0) co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
    EndDestroyPass();
}

Engine::Routine QP_BombDestoyEffect::ShockwaveAffectedElementsDelayed() {
    for (const auto& [ring, cells] : affectedElementsByLevel) {
        for (const auto& cell : cells) ShockwaveAffectedElement(cell);
        co_await Engine::Seconds(delayBetweenShockwaveAffectedElements);
    }
    ShockwaveAffectedElementsInmediate();  // the neighbours
}

void QP_ColorAccumulatorDestroyEffect::GetAffectedElements() {
    QP_Utils::ForEachCellAround(BoardElement, affectedRatio, [this](Match3BoardPiece* cell, int columns, int rows) {
        const int ring = std::max(columns, rows);
        DefaultTile* tile = cell->Tile();
        // Asked before the Retain below. Such a cell joins its ring for the wave, but is neither
        // held nor listed for destruction.
        if (!tile || tile->IsRetained()) {
            affectedElementsByLevel[ring].push_back(cell);
            return;
        }
        elementHolds.emplace_back(cell, this);
        tile->Retain(this, false);
        Reach(ring, cell, tile);
    });
}
