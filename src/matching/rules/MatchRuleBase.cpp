/*
 * Provides the default course of a match: a test for pairs, a test of length, then sound,
 * destruction and an event. If the tiles are to be destroyed, the event waits until each of them
 * has reported its end; otherwise it is raised at once. Derived rules replace single steps and
 * share the helpers that make a tile and put it on the board.
 */
#include "matching/rules/MatchRuleBase.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/ConfigLevel.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/ReplaceChildren.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/ElementHold.h"
#include "elements/Match3BoardPiece.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/sound/SoundEventDispatcher.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRuleBase)

void MatchRuleBase::OnStart() {
    Init(false);
}

// Its passes end with its own activity, and not only with that of its object.
void MatchRuleBase::OnDisable() {
    Engine::StopAllRoutines(this);
}

void MatchRuleBase::Init(bool forceInit) {
    if (!initialized || forceInit) initialized = true;
}

bool MatchRuleBase::IsMatchWith(DefaultTile* TileA, DefaultTile* TileB) {
    // Both tiles are asked, since one may accept a partner that refuses it. Neither may be null.
    return TileA->activeForMatch && TileB->activeForMatch && CheckRuleEnabled() && TileA->CanMatchWith(TileB) &&
           TileB->CanMatchWith(TileA);
}

bool MatchRuleBase::RuleCompleted(TileList& tilesList) {
    return CheckRuleEnabled() && int(tilesList.size()) >= MinTiles;
}

void MatchRuleBase::RaiseMatchActions(const TileList& tileList, bool /*avoidSpecials*/, bool destroyTileList) {
    PlayMatchSound(tileList);
    if (!destroyTileList) {
        RaiseMatchRuleEvent(tileList);
        return;
    }
    // The list is copied into the callback, because the routine runs on over later frames, when
    // the caller's list may be gone.
    Engine::StartRoutine(this, AsyncTileDestroy(tileList, [this, tileList] { RaiseMatchRuleEvent(tileList); }));
}

void MatchRuleBase::RaiseMatchRuleEvent(const TileList& tileList) {
    OnMatchRuleRaised(this, tileList);
}

void MatchRuleBase::PlayMatchSound(const TileList& /*tileList*/) {
    if (auto* sounds = Sounds::SoundEventDispatcher::Instance()) sounds->PostEvent("Match");
}

Engine::Routine MatchRuleBase::AsyncTileDestroy(TileList tileList, Engine::Action OnFinish) {
    std::vector<ElementHold> piecesInMatch;
    // Each callback shares the counter, so it stays valid even if OnDisable stops this routine
    // while tiles are still being destroyed.
    const auto inProgress = std::make_shared<int>(0);
    for (const auto& tile : tileList) {
        if (!tile) continue;
        // The cell is held before its tile starts to go, so there is no gap in which it stands
        // free.
        piecesInMatch.emplace_back(tile->BoardPiece(), this);
        // Counted before the call, in case the tile reports back at once. Three tiles take the
        // counter to 3, and the wait ends when it is back at 0.
        ++*inProgress;
        tile->Destroy(this, true, true, [inProgress] { --*inProgress; });
    }
    while (*inProgress > 0) co_await Engine::NextFrame();
    // Freed before OnFinish, so whoever hears of the match finds these cells no longer held by it.
    piecesInMatch.clear();
    OnFinish();
}

bool MatchRuleBase::AreNormalTiles(const TileList& tilesList) {
    // Null entries do not count as special, and an empty list passes.
    return std::none_of(tilesList.begin(), tilesList.end(),
                        [](DefaultTile* tile) { return tile && Engine::As<ComboTileBase>(tile); });
}

bool MatchRuleBase::AreCombosEnabled() {
    const BoardData* board = BoardData::Current();
    const Data::ConfigLevel* config = board ? board->ConfigLevel() : nullptr;
    return config && config->CombosEnabled;
}

DefaultTile* MatchRuleBase::MakeTile(TileType type) {
    BoardData* board = BoardData::Current();
    return board && board->Provider() ? board->Provider()->GetTile(type, TileColorType::None) : nullptr;
}

void MatchRuleBase::PutNewTileOn(Match3BoardPiece* piece, DefaultTile* tile, bool playSpawnAnimation,
                                 std::optional<TileColorType> color) {
    Match3BoardRenderer* renderer = BoardData::Current()->BoardRenderer();
    tile->Host()->SetParent(renderer->Host());
    tile->InitComponent(false);
    // The colour must be set before the counter is raised, or the tile is counted under the wrong
    // one.
    if (color) tile->SetTileColor(*color);
    renderer->IncrementTileCounter(tile->TileType(), tile->TileColor());
    const BoardCoord place = piece->BoardPosition();
    tile->Host()->SetName("[" + std::to_string(place.row) + "," + std::to_string(place.col) + "] " + tile->Name());
    renderer->AttachTileToBoardAt(place.row, place.col, tile, false, false, true, playSpawnAnimation);
}

Data::MatchRuleSet* MatchRuleBase::MatchRulesSet() const {
    return matchRulesSet;
}
void MatchRuleBase::SetMatchRulesSet(Data::MatchRuleSet* value) {
    matchRulesSet = value;
}

void MatchRuleBase::InitWith(MatchRuleBase* other) {
    // Without a source nothing changes. Otherwise the rule set, the minimum and the children are
    // taken over, while active keeps its own value.
    if (!other) return;
    matchRulesSet = other->matchRulesSet;
    MinTiles = other->MinTiles;
    ReplaceChildren(Host(), other->Host());
}

}  // namespace Gemvale::Core::Finder
