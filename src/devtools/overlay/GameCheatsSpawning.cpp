// The overlay's sections that change the board: tiles and power-ups.
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/StabilityChecker.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "core/Debug.h"
#include "devtools/overlay/GameCheatsController.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/system/Random.h"
#include "matching/ControllerManager.h"

namespace Gemvale::Core::Utils {

namespace UI = Engine::DebugUI;

namespace {

template <class T>
void AddOnce(std::vector<T>& list, T value) {
    if (std::ranges::find(list, value) == list.end()) list.push_back(value);
}

}  // namespace

void GameCheatsController::ConfigureBoardElementsDatabase() {
    const TileSet* set = Board()->TileSet();
    if (!set || set->prefabs.empty()) return Debug::Log("[GameCheatsController] Empty tile set");
    tiles.clear();
    tileTypes.clear();
    tileColorsByTypes.clear();
    for (DefaultTile* tile : set->GetAllPrefabs<DefaultTile>()) {
        tiles.push_back(tile);
        AddOnce(tileTypes, tile->TileType());
        AddOnce(tileColorsByTypes[tile->TileType()], tile->TileColor());
    }
    SelectTileType(TileType::Count);
}

void GameCheatsController::ConfigureNewPowerUpsDatabase() {
    const PowerUpsController* powerUps = ControllerManager::Find<PowerUpsController>();
    if (!powerUps) return;
    newPowerUps.clear();
    if (!powerUps->PowerUpsSet) return;
    for (auto* powerUp : powerUps->PowerUpsSet->GetAllPrefabs<AbstractPowerUp>()) newPowerUps.push_back(powerUp);
}

const std::vector<TileColorType>* GameCheatsController::GetColorsByType(TileType type) const {
    const auto found = tileColorsByTypes.find(type);
    return found == tileColorsByTypes.end() ? nullptr : &found->second;
}

void GameCheatsController::SelectTileType(TileType type) {
    selectedType = type;
    selectedColor = TileColorType::None;
    const auto* colors = GetColorsByType(type);
    currentPossibleTileColors = colors ? *colors : std::vector<TileColorType>();
    std::erase(currentPossibleTileColors, TileColorType::None);
    currentTileColors = currentPossibleTileColors;
    if (!currentTileColors.empty()) currentTileColors.insert(currentTileColors.begin(), TileColorType::None);
}

std::string GameCheatsController::GetTileName(const DefaultTile* tile) {
    if (tile->TileColor() == TileColorType::None) return tile->Name();
    return tile->Name() + " (" + Engine::NameOf(tile->TileColor()) + ")";
}

std::string GameCheatsController::GetTileColorName(TileColorType color) {
    return color == TileColorType::None ? "Random" : Engine::NameOf(color);
}

Engine::Sprite* GameCheatsController::GetTileImage(DefaultTile* tile) {
    auto& picture = textureByTileDictionary[tile];
    if (picture) return picture;
    if (auto* renderer = tile->GetInChildren<Engine::SpriteRenderer>()) picture = renderer->Sprite();
    return picture;
}

bool GameCheatsController::DrawChoice(const std::string& text, bool chosen) const {
    bool clicked = false;
    UI::Space(padding);
    DrawWithColor(chosen, selectionColor, [&] { clicked = DrawButton(text); });
    return clicked;
}

void GameCheatsController::DrawTiles() {
    UI::Space(padding);
    UI::Box("TILES:");
    UI::Space(padding);
    UI::SelectionGrid(tileOptionsIndex, tileOptions, 2);
    if (tileOptionsIndex == INDEX_TILES_TYPE) {
        UI::Columns({[&] { DrawTileTypes(); }, [&] { DrawTileColors(); }});
    } else {
        UI::Label("Prefabs:");
        for (const auto& tile : tiles) {
            if (tile && DrawChoice(GetTileName(tile), tile == selectedTile)) selectedTile = tile;
        }
    }
    UI::Toggle("Set next tile to spawn", setNextTileToSpawn);
}

void GameCheatsController::DrawTileTypes() {
    UI::Label("Types:");
    for (const TileType type : tileTypes) {
        if (DrawChoice(Engine::NameOf(type), type == selectedType)) SelectTileType(type);
    }
}

void GameCheatsController::DrawTileColors() {
    UI::Label("Allowed colors:");
    for (const TileColorType color : currentTileColors) {
        if (DrawChoice(GetTileColorName(color), color == selectedColor)) selectedColor = color;
    }
    if (!currentTileColors.empty()) return;
    UI::Space(padding);
    UI::Box("None");
}

void GameCheatsController::DrawNewPowerUps() {
    UI::Box("------ Power Ups ------", {.bold = true, .italic = true});
    UI::Space(padding);
    UI::Box("PowerUps:");
    UI::Space(padding);
    UI::Label("Prefabs:");
    for (const auto& powerUp : newPowerUps) {
        if (!powerUp || !DrawChoice(powerUp->Host()->Name(), powerUp == newSelectedPowerUp)) continue;
        newSelectedPowerUp = powerUp;
        SpawnNewPowerUp();
    }
}

void GameCheatsController::SpawnNewPowerUp() {
    PowerUpsController* powerUps = ControllerManager::Find<PowerUpsController>();
    if (!newSelectedPowerUp || !powerUps || !powerUps->CanSelect(newSelectedPowerUp->id)) return;
    powerUps->SelectPowerUp(newSelectedPowerUp->id, true);
}

void GameCheatsController::SpawnerActivation(bool active) {
    if (active != std::exchange(currentSpawnerActivation, active)) GameInputActivation(!active);
}

void GameCheatsController::DrawSpawnSquare(Match3BoardPiece* boardPiece) {
    if (DrawCell(CornerOnScreen(GetBoardPieceBounds(boardPiece)), "")) SpawnTile(boardPiece->BoardCoord());
}

void GameCheatsController::SpawnTile(BoardCoord boardCoord) {
    TileType type = selectedType;
    TileColorType color = selectedColor;
    if (tileOptionsIndex == INDEX_TILES_PREFABS && selectedTile) {
        type = selectedTile->TileType();
        color = selectedTile->TileColor();
    } else if (color == TileColorType::None && !currentPossibleTileColors.empty()) {
        color = currentPossibleTileColors[Engine::Random::Int(0, int(currentPossibleTileColors.size()))];
    }
    if (type == TileType::Count || !Board()) return;
    if (!setNextTileToSpawn) return SpawnTile(boardCoord, type, color);
    if (auto* cell = Board()->At(boardCoord); cell && cell->IsTileSpawner()) SetNextSpawnTile(cell, type, color);
}

void GameCheatsController::SpawnTile(BoardCoord boardCoord, TileType type, TileColorType color) {
    const Match3BoardPiece* cell = Board() ? Board()->At(boardCoord) : nullptr;
    if (!cell || cell->IsEmpty()) return;
    Board()->BoardRenderer()->SpawnSpecificTileAt(boardCoord, type, color);
    StabilityChecker::Instance()->Check();
}

void GameCheatsController::SetNextSpawnTile(Match3BoardPiece* boardPiece, TileType type, TileColorType color) {
    TileSpawnerBehaviour* spawner = boardPiece->tileSpawner;
    if (!spawner) return;
    auto& rules = spawner->tileSpawnRules;
    auto rule = std::make_shared<TileSpawnRule>(&rules);
    rule->numberOfExecutions = 1;
    RuleEntry& entry = rule->ruleEntries.front();
    entry.randomType = entry.randomColor = false;
    entry.SetRuleTileType(type);
    entry.SetRuleTileColor(color);
    rules.insert(rules.begin() + std::clamp(spawner->currentSpawnRuleIdx, 0, int(rules.size())), std::move(rule));
}

std::pair<TileType, TileColorType> GameCheatsController::GetNextTileToSpawn(const Match3BoardPiece* boardPiece) {
    constexpr std::pair random{TileType::Count, TileColorType::None};
    const TileSpawnerBehaviour* spawner = boardPiece->tileSpawner;
    if (!spawner || spawner->tileSpawnRules.empty()) return random;
    const auto& rules = spawner->tileSpawnRules;
    const int cursor = spawner->currentSpawnRuleIdx;
    const auto& entries = rules[cursor < std::ssize(rules) ? cursor : 0]->ruleEntries;
    if (entries.size() != 1) return random;
    return {entries[0].randomType ? random.first : entries[0].RuleTileType(),
            entries[0].randomColor ? random.second : entries[0].RuleTileColor()};
}

}  // namespace Gemvale::Core::Utils
