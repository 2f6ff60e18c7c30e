/*
 * Plays out the moves that are left when the level is won. Before the party more colours are added
 * to the board's mix, then a traveller is launched for a move wherever a cell can be found for it,
 * at shorter and shorter intervals. SkipAction counts the combos instead and hands the counts to
 * the listeners of OnSkipFreeFallCountCoins.
 */
#include "content/play/QP_FinalPartyController.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_FinalPartyController)

namespace {

constexpr float FirstInterval = 0.5f;
constexpr float IntervalStep = 0.03f;
constexpr float LastInterval = 0.03f;
constexpr Engine::Vector3 OutOfSight{1000, 0, 0};

}  // namespace

Engine::Routine QP_FinalPartyController::BeforeFinalPartyActions() {
    if (auto* mix = BoardData::Current()->Get<ProbabilisticBoardController>()) {
        for (const TileColorType color : tilesColorToAddWhenFinalParty) {
            mix->SetTileProbability(TileType::NORMAL, color, 1);
        }
    }
    co_await Engine::NextFrame();
}

Engine::Routine QP_FinalPartyController::SpawnCombosPerMove() {
    BoardPieceList candidates = GetBoardPieceCandidates();
    float interval = FirstInterval;
    for (int move = 0; move < remainingMoves; move++) {
        if (const Engine::Ref<Match3BoardPiece> target = GetRandomBoardPiece(candidates)) {
            co_await Engine::Seconds(interval);
            // The waits run 0.5, 0.47, 0.44 and so on; the 16th is 0.05, and from the 17th on they
            // stay at 0.03.
            interval = std::max(interval - IntervalStep, LastInterval);
            LaunchTraveller(target);
        } else {
            // No cell can take a combo, so the move is used up without a wait or a traveller.
            UseUpMove();
        }
    }
    co_await Engine::NextFrame();
}

Engine::Routine QP_FinalPartyController::SkipAction() {
    for (auto* effect : Engine::FindAll<AbstractDestroyElementEffect>()) {
        // The effects are moved away and not destroyed, so they can still run to their end.
        effect->Host()->SetPosition(effect->Host()->Position() + OutOfSight);
    }
    availableCombos = GetAvailableComboTilesToSpawn();
    std::map<TileType, int> counts;
    for (const auto& combo : GetRemainingCombos()) counts[combo->TileType()]++;
    for (int moves = GetRemainingMoves(); moves > 0; moves--) {
        UseUpMove();
        const TileType type = GetRandomComboTile();
        // Count stands for no combo; the move is used up all the same. With one row left over and
        // three moves that draw a row, a bomb and Count, the result is two rows and one bomb.
        if (type != TileType::Count) counts[type]++;
    }
    OnSkipFreeFallCountCoins(counts);
    co_await Engine::NextFrame();
}
