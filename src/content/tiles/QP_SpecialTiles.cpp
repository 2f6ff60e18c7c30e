#include "content/tiles/QP_SpecialTiles.h"

#include "core/Debug.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "matching/TileSwitchInput.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_BombTile)
REGISTER_CLASS(QP_ColorBombTile)
REGISTER_CLASS(QP_DirectionalDestroyTile)
REGISTER_CLASS(QP_ObjectiveDestroyerTile)
REGISTER_CLASS(QP_ComboMatchRuleTilesCombined)

// Bomb

void QP_BombTile::InitComponent(bool forceInit) {
    BombTile::InitComponent(forceInit);
    SoundManager::Play(SoundEvents::TILE_CREATION_BOMB);
}

// Colour bomb

void QP_ColorBombTile::InitComponent(bool forceInit) {
    DestroyTilesByColor::InitComponent(forceInit);
    SoundManager::Play(SoundEvents::TILE_CREATION_COLOR_BOMB);
}

void QP_ColorBombTile::RaiseEventSwitchSuccess(DefaultTile* neighborTile) {
    combinedTile = neighborTile;
    DestroyTilesByColor::RaiseEventSwitchSuccess(neighborTile);  // takes the neighbour's colour
}

bool QP_ColorBombTile::CanBeMatchedWith(DefaultTile* tile) const {
    return !tile || tile->TileColor() != TileColorType::None;
}

// Line

void QP_DirectionalDestroyTile::TakeLine(bool row) {
    destroyEffectPrefab = row ? RowEffectPrefab : ColumnEffectPrefab;
}

void QP_DirectionalDestroyTile::InitComponent(bool forceInit) {
    DestroyLineTile::InitComponent(forceInit);
    SoundManager::Play(SoundEvents::TILE_CREATION_DIRECTIONAL);
    TakeLine(Engine::Random::Int(0, 2) == 0);
}

void QP_DirectionalDestroyTile::RaiseEventSwitchSuccess(DefaultTile* neighborTile) {
    const Match3BoardPiece* here = BoardPiece();
    const Match3BoardPiece* there = neighborTile ? neighborTile->BoardPiece() : nullptr;
    if (here && there) {
        TakeLine(here->BoardPosition().col != there->BoardPosition().col);
    } else {
        const auto* input = Engine::FindFirst<TileSwitchInput>();
        const TileMoveDirection swipe = input ? input->LastDragMoveDirection() : TileMoveDirection::Count;
        TakeLine(swipe != TileMoveDirection::Top && swipe != TileMoveDirection::Bottom);
    }
    DestroyLineTile::RaiseEventSwitchSuccess(neighborTile);
}

void QP_DirectionalDestroyTile::DestroyOnTap() {
    TakeLine(true);
    DestroyLineTile::DestroyOnTap();
}

// The effect is made right after this.
void QP_DirectionalDestroyTile::RaiseOnStartElementDestroy() {
    if (const auto* line = dynamic_cast<LineDestroyElementEffect*>(static_cast<Engine::Object*>(destroyer)))
        TakeLine(!line->destroyRow);
    DestroyLineTile::RaiseOnStartElementDestroy();
}

// Butterfly

void QP_ObjectiveDestroyerTile::InitComponent(bool forceInit) {
    SoundManager::Play(SoundEvents::TILE_CREATION_OBJECTIVE_DESTROYER);
    DestroyTargetTile::InitComponent(forceInit);
}

void QP_ObjectiveDestroyerTile::RaiseEventSwitchSuccess(DefaultTile* neighborTile) {
    const Types::TileType other = neighborTile ? neighborTile->TileType() : Types::TileType::Count;
    const char* carried = nullptr;
    if (other == Types::TileType::SPECIAL_BOMB) carried = "BombTile";
    if (other == Types::TileType::SPECIAL_ROW || other == Types::TileType::SPECIAL_COLUMN)
        carried = "DirectionalDestroyTile";
    if (Engine::SceneObject* shown = carried && goSpecialsPivot ? goSpecialsPivot->Find(carried) : nullptr)
        shown->SetActive(true);
    DestroyTargetTile::RaiseEventSwitchSuccess(neighborTile);
}

// Two that go off as one

void QP_ComboMatchRuleTilesCombined::DestroyComboTiles(const TileList& tileList) {
    effectUsed = false;
    const ComboTilesResult* result = GetResultForCombination(tileList[0]->TileType(), tileList[1]->TileType());
    if (!result) {
        Gemvale::Core::Debug::Log("QP_ComboMatchRuleTilesCombined - ComboTilesResult es NULO");
        ComboMatchRuleTilesCombined::DestroyComboTiles(tileList);
        return;
    }
    for (const auto& tile : tileList) {
        const bool leads = !effectUsed && tile->TileType() == result->master;
        effectUsed |= leads;
        tile->destroyEffectPrefab = nullptr;
        tile->Destroy(this, true, leads);
    }
}
