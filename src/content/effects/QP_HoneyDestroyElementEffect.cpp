/*
 * Spreads honey from a pot over the cells around it, in diamond-shaped rings, and adds a layer to
 * each cell that can take one. GetAffectedElements builds the rings from the pot's honey level,
 * and the destroy pass walks them outward with a pause after each. The second class covers just
 * the origin cell and, once that is notified, spawns a special tile there after a delay.
 */
#include "content/effects/QP_HoneyDestroyElementEffect.h"

#include <cstdlib>

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "content/tiles/QP_HoneyTiles.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_HoneyDestroyElementEffect)
REGISTER_CLASS(QP_SpawnerSpecialTileDestroyElementEffect)

void QP_HoneyDestroyElementEffect::GetAffectedElements() {
    affectedElementsByLevel.clear();
    const auto* pot = BoardElement ? Engine::As<QP_HoneyTile>(BoardElement) : nullptr;
    const BoardData* board = BoardData::Current();
    if (!pot || !pot->BoardPiece() || !board) return;
    const BoardCoord centre = pot->BoardPiece()->BoardPosition();
    for (int distance = 0; distance <= pot->HoneyLevel(); distance++) {
        BoardPieceList& ring = affectedElementsByLevel[distance];
        for (int i = -distance; i <= distance; i++) {
            const int side = distance - std::abs(i);
            // Visits only the two ends of the row, -side and +side. Distance 2 gives 1, 2, 2, 2
            // and 1 cells, 8 in all. At the tips side is 0, and the minimum step of 1 keeps the
            // loop from running forever.
            for (int j = -side; j <= side; j += std::max(2 * side, 1)) {
                auto* cell = board->At(centre.row + i, centre.col + j);
                // This filter is what makes the static_cast in DestroyAffectedElement valid.
                if (!cell || !Engine::As<QP_HoneyBoardPiece>(cell)) continue;
                AffectedElements.push_back(cell);
                ring.push_back(cell);
            }
        }
    }
}

Engine::Routine QP_HoneyDestroyElementEffect::DestroyAffectedElementsDelayed() {
    for (int distance = 0; distance <= affectedRatio; distance++) {
        const auto ring = affectedElementsByLevel.find(distance);
        // A ring without honey cells costs no pause.
        if (ring == affectedElementsByLevel.end() || ring->second.empty()) continue;
        for (const auto& cell : ring->second) DestroyAffectedElement(cell, false, true, {});
        co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
    EndDestroyPass();
}

void QP_HoneyDestroyElementEffect::DestroyAffectedElement(Match3BoardElement* element, bool /*forceDestroy*/,
                                                          bool /*useEffect*/, Engine::Action /*OnDestroyed*/) {
    // Nothing is destroyed and the callback is not called, so no caller may wait for it.
    if (element) static_cast<QP_HoneyBoardPiece*>(element)->AddLayer();
}

// The special tile

void QP_SpawnerSpecialTileDestroyElementEffect::GetAffectedElements() {
    if (Match3BoardPiece* cell = OriginCell()) AffectedElements.push_back(cell);
}

void QP_SpawnerSpecialTileDestroyElementEffect::NotifyAffectedElement(Match3BoardElement* element) {
    BaseDestroyElementEffect::NotifyAffectedElement(element);
    Engine::StartRoutine(this, SpawnTile(element));
}

Engine::Routine QP_SpawnerSpecialTileDestroyElementEffect::SpawnTile(Engine::Ref<Match3BoardElement> element) {
    co_await Engine::Seconds(delayToSpawn);
    const BoardData* board = BoardData::Current();
    // Either may have gone during the wait.
    if (!element || !board) co_return;
    board->BoardRenderer()->SpawnSafelySpecificTileAt(element->BoardPosition(), spawnType, TileColorType::None, {},
                                                      false);
}
