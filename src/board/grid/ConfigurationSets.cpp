/*
 * Finds templates in sets of prefabs: tiles by type and colour, cells by name, power-ups by number
 * or name, and destroyer rules by the type they are for. Searches that look for a single template
 * take the first match, so the order within a set matters. Without a match they give nullptr,
 * except that the id of a cell is then sought in another way.
 */
#include "board/grid/ConfigurationSets.h"

#include "board/grid/DataController.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/ObjectiveDestroyerRules.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(TileSet)
REGISTER_CLASS(BoardPieceSet)
REGISTER_CLASS(BorderSet)
REGISTER_CLASS(WinConditionSet)
REGISTER_CLASS(LoseConditionSet)
REGISTER_CLASS(MatchRuleSet)
REGISTER_CLASS(PowerUpsSet)
REGISTER_CLASS(ObjectiveDestroyerRuleSet)
REGISTER_CLASS(EmptySet)

DefaultTile* TileSet::GetPrefabByTypeAndColor(Types::TileType tileType, TileColorType color,
                                              bool ignoreNoneColor) const {
    // With None as the colour and ignoreNoneColor false, only a tile that has no colour itself
    // will do.
    const bool anyColor = color == TileColorType::None && ignoreNoneColor;
    for (DefaultTile* tile : GetAllPrefabs<DefaultTile>()) {
        if (tile->TileType() == tileType && (anyColor || tile->TileColor() == color)) return tile;
    }
    return nullptr;
}

TileList TileSet::GetPrefabsByType(Types::TileType tileType) const {
    TileList found;
    for (DefaultTile* tile : GetAllPrefabs<DefaultTile>()) {
        if (tile->TileType() == tileType) found.push_back(tile);
    }
    return found;
}

std::string BoardPieceSet::GetPrefabId(const Engine::SceneObject* gameObject) const {
    const auto* piece = gameObject->Get<Match3BoardPiece>();
    // An object that isn't a cell gets an empty id and doesn't reach the fallback at the end.
    if (!piece) return {};
    const std::string name = piece->UnformattedName();
    for (const auto& prefab : prefabs) {
        if (prefab && name.find(prefab->NameText()) != std::string::npos) return prefab->NameText();
    }
    return IdByFirstComponent(gameObject);
}

PowerUpsSet* PowerUpsSet::Instance() {
    return DataController::GetConfigSet<PowerUpsSet>("QP_PowerUpsSet");
}

AbstractPowerUp* PowerUpsSet::GetPrefabByPowerUpType(PowerupType powerUpType) const {
    const auto index = std::size_t(powerUpType);
    // The cast makes a negative value huge, so one comparison covers both ends. An index past the
    // last prefab gives nullptr.
    return index < prefabs.size() ? ComponentOf<AbstractPowerUp>(prefabs[index]) : nullptr;
}

AbstractPowerUp* PowerUpsSet::GetPrefabByPowerUpName(const std::string& name) const {
    const auto type = Engine::ParseEnum<PowerupType>(name);
    // A name that is no PowerupType ends here with nullptr instead of reaching the lookup by
    // index.
    return type ? GetPrefabByPowerUpType(*type) : nullptr;
}

TileObjectiveDestroyerRule* ObjectiveDestroyerRuleSet::GetTileRule(Types::TileType tileType) const {
    for (auto* rule : GetAllPrefabs<TileObjectiveDestroyerRule>()) {
        if (rule->tileType == tileType) return rule;
    }
    return nullptr;
}

BoardPieceObjectiveDestroyerRule* ObjectiveDestroyerRuleSet::GetBoardPieceRule(BoardPieceType boardPieceType) const {
    for (auto* rule : GetAllPrefabs<BoardPieceObjectiveDestroyerRule>()) {
        if (rule->boardPieceType == boardPieceType) return rule;
    }
    return nullptr;
}

}  // namespace Gemvale::Core::Data
