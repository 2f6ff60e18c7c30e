/*
 * Adapts several stock goals to this game: tuned numbers, a text that names the goal, and targets
 * drawn at random from a combined goal. The accumulator goal also keeps a list of the accumulators
 * in existence, fed by two static events that it joins when it is created.
 */
#include "content/objectives/QP_TileWinConditions.h"

#include <algorithm>
#include <numeric>

#include "content/tiles/QP_ColorAccumulatorTile.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"

REGISTER_CLASS(QP_DestroyTileWinCondition)
REGISTER_CLASS(QP_DestroyNormalBlockerTileWinCondition)
REGISTER_CLASS(QP_DestroyColorAccumulatorTileWinCondition)
REGISTER_CLASS(QP_CombinedWinCondition)
REGISTER_CLASS(QP_HitBoardPieceWinCondition)
REGISTER_CLASS(QP_HitTileWinCondition)

void QP_DestroyTileWinCondition::InitComponent() {
    DestroyTileWinCondition::InitComponent();
    ConfigureDestroyNumber();
}

void QP_DestroyTileWinCondition::ConfigureDestroyNumber() {
    MinTiles = GetTweaksDestroyNumber(MinTiles);
}

std::string QP_DestroyTileWinCondition::GetLevelType(AbstractLoseCondition* /*loseCondition*/) {
    std::string text = "Destroy";
    // The colour appears in the text just when one is set. Otherwise the tile type follows
    // "Destroy" directly.
    if (TileColor != TileColorType::None) text += ' ' + Engine::NameOf(TileColor);
    return text + ' ' + Engine::NameOf(TileType);
}

void QP_DestroyColorAccumulatorTileWinCondition::OnCreate() {
    QP_DestroyTileWinCondition::OnCreate();
    QP_ColorAccumulatorTile::OnInitColorAccumulator.Add(this, &QP_DestroyColorAccumulatorTileWinCondition::Track);
    QP_ColorAccumulatorTile::OnDestroyColorAccumulator.Add(this, &QP_DestroyColorAccumulatorTileWinCondition::Forget);
}

void QP_DestroyColorAccumulatorTileWinCondition::Track(QP_ColorAccumulatorTile* sack) {
    // Taking it out first keeps the list free of duplicates when the same tile announces itself
    // twice.
    Forget(sack);
    allColorAccumulatorTiles.push_back(sack);
}

void QP_DestroyColorAccumulatorTileWinCondition::Forget(QP_ColorAccumulatorTile* sack) {
    // A tile that is not in the list changes nothing, which Track relies on for new ones.
    std::erase(allColorAccumulatorTiles, Engine::Ref(sack));
}

Match3BoardElement* QP_DestroyColorAccumulatorTileWinCondition::GetConditionTile() {
    if (cachedTile) return cachedTile;
    cachedTile = MakeConditionTile(TileType::COLOR_ACCUMULATOR, TileColorType::None);
    // The cache stays empty after a failure, so a later call tries once more.
    if (!cachedTile) {
        Gemvale::Core::Debug::LogError("Error trying instantiate Condition Tile");
        return nullptr;
    }
    Host()->SetPosition(Engine::Zero);
    cachedTile->Host()->SetName("ColorAccumulatorTileWinCondition");
    cachedTile->SetLocalPosition({1000, 1000, 1000});
    return cachedTile;
}

std::string QP_CombinedWinCondition::GetLevelType(AbstractLoseCondition* loseCondition) {
    std::string text;
    for (const auto& part : Conditions()) {
        if (!part) continue;
        // The separator is added before a part and not after it, so two parts read "A;B" with no
        // semicolon at the end.
        if (!text.empty()) text += ';';
        text += part->GetLevelType(loseCondition);
    }
    return text;
}

Match3BoardElement* QP_CombinedWinCondition::GetRandomElementTarget() {
    const int count = int(Conditions().size());
    // Sorting by drawn numbers shuffles the parts. If parts 0, 1 and 2 draw 2, 0 and 2, the order
    // is 1, 0, 2, because equal draws fall back on the place.
    std::vector<std::pair<int, int>> order;  // a drawn number, and the part's place
    for (int i = 0; i < count; i++) order.emplace_back(Engine::Random::Int(0, count), i);
    std::sort(order.begin(), order.end());
    for (const auto& [drawn, place] : order) {
        AbstractWinCondition* part = Conditions()[place];
        // A part that is missing or has no target passes the turn to the next, so null comes back
        // just when none of them has one.
        if (Match3BoardElement* target = part ? part->GetRandomElementTarget() : nullptr) return target;
    }
    return nullptr;
}

void QP_HitBoardPieceWinCondition::ConfigureDestroyNumber() {
    // Filled in before the game starts, and just when no layers are set yet, so a count already
    // under way is not reset.
    if (!hasGameStarted && CurrentBoardPieceLayersLeft <= 0) CurrentBoardPieceLayersLeft = MinBoardPieceLayerToDestroy;
}
