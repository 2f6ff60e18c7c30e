#include "content/tiles/QP_DefaultTile.h"

#include <algorithm>
#include <utility>

#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/DestroyTileWinCondition.h"
#include "board/grid/BoardData.h"
#include "content/tiles/QP_DefaulTileRuleEntryProperties.h"
#include "content/views/QP_TileView.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_DefaultTile)
REGISTER_CLASS(QP_DefaulTileRuleEntryProperties)
BIND_TYPE(CustomRuleEntryPropertiesAttribute, QP_DefaulTileRuleEntryProperties, QP_DefaultTile)

void QP_DefaultTile::SoundDestruction() {
    if (!std::exchange(hasSounded, true)) SoundManager::Play(SoundEvents::TILE_DESTROY_NORMAL);
}

void QP_DefaultTile::BoardElementDestroy(bool destroyGO) {
    SoundDestruction();
    DefaultTile::BoardElementDestroy(destroyGO);
}

// Here it counts, unless others that were destroyed with it have reached the goal. With its whole board it just goes.
void QP_DefaultTile::OnDestroy() {
    const auto* tileView = view ? Engine::As<QP_TileView>(view) : nullptr;
    const BoardData* board = BoardData::Current();
    const bool isBoardThere = board && !board->Host()->IsDoomed();
    if (isBoardThere && tileView && tileView->IsToFly() && ShouldUseDestructionEffect()) tileView->BurstAsCopy();
    DefaultTile::OnDestroy();
}

void QP_DefaultTile::Highlight(bool illuminate, bool temporal) {
    if (!view) return;
    if (auto* tileView = Engine::As<QP_TileView>(view)) tileView->IlluminateBackground(illuminate, temporal);
}

void QP_DefaultTile::RaiseEventTileTap() {
    DefaultTile::RaiseEventTileTap();
    if (view && IsUserMoveable()) view->PlayTapAnimation();
}

bool QP_DefaultTile::ShouldUseDestructionEffect() {
    const BoardData* board = BoardData::Current();
    AbstractWinCondition* goal = board ? board->WinCondition() : nullptr;
    if (!goal) return true;
    const auto wantsThis = [this](AbstractWinCondition* part) {
        const auto* tiles = part && !part->isCompleted ? Engine::As<DestroyTileWinCondition>(part) : nullptr;
        return tiles && IsTileOfCondition(tiles);
    };
    auto* combined = Engine::As<CombinedWinCondition>(goal);
    if (!combined) return !wantsThis(goal);
    const auto& parts = combined->Conditions();
    return std::none_of(parts.begin(), parts.end(), wantsThis);
}

bool QP_DefaultTile::IsTileOfCondition(const DestroyTileWinCondition* winCondition) const {
    if (!IsAlive() || !winCondition) return false;
    if (winCondition->CheckTileType && winCondition->TileType != TileType()) return false;
    return !winCondition->CheckTileColor || winCondition->TileColor == TileColor();
}
