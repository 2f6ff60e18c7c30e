#include "elements/bonus/FinalPartyController.h"

#include <algorithm>

#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigLevel.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "board/level/WinExtraAction.h"
#include "board/spawning/BoardDataProvider.h"
#include "core/Debug.h"
#include "elements/ElementHold.h"
#include "elements/Match3BoardPiece.h"
#include "elements/bonus/FinalPartySpawnComboTraveller.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "engine/tween/Tween.h"
#include "matching/finder/AbstractMatchesFinder.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(FinalPartyController)

namespace {

constexpr float TimeAfterLastLanding = 1;
constexpr float TimeToCountAsStable = 0.1f;

}  // namespace

void FinalPartyController::InitializeController() {
    SubscribeEvents();
}

void FinalPartyController::OnDestroy() {
    AbstractController::OnDestroy();
    UnsubscribeEvents();
}

void FinalPartyController::SubscribeEvents() {
    Match3BoardElement::OnAnyElementDestroyed.Add(this, &FinalPartyController::ComboTileDestroyed);
}

void FinalPartyController::UnsubscribeEvents() {
    Match3BoardElement::OnAnyElementDestroyed.Remove(this, &FinalPartyController::ComboTileDestroyed);
}

void FinalPartyController::Play(bool, const std::vector<Types::TileType>&) {
    availableCombos = GetAvailableComboTilesToSpawn();
    if (!IsAllowedToPlayFinalParty()) return;
    remainingMoves = GetRemainingMoves();
    isRunning = true;
    currentSpawners = 0;
    OnFinalPartyStarted();
    Engine::StartRoutine(this, PlayFinalParty());
}

Engine::Routine FinalPartyController::PlayFinalParty() {
    co_await BeforeFinalPartyActions();
    co_await Engine::Seconds(delayToStart);
    newCombosAdded = GetRemainingCombos();
    co_await DestroyRemainingCombos(timeBetweenTilesDestruction);
    co_await SpawnCombosPerMove();
    co_await Engine::Until([this] { return currentSpawners <= 0; });
    co_await Engine::Seconds(TimeAfterLastLanding);
    co_await DestroySpawnedCombos();
    if (timeDisableCombos > 0) Engine::StartRoutine(this, DisableCombos());
    co_await Engine::Seconds(timeAfterFinish);
    isRunning = false;
    OnFinalPartyFinished();
}

Engine::Routine FinalPartyController::DisableCombos() {
    const Engine::Ref<BoardData> board = BoardData::Current();  // another may follow it meanwhile
    co_await Engine::Seconds(timeDisableCombos);
    if (ConfigLevel* config = board ? board->ConfigLevel() : nullptr) config->CombosEnabled = false;
}

void FinalPartyController::Skip() {
    if (!isRunning || skipping.IsRunning()) return;
    Engine::StopAllRoutines(this);
    skipping = Engine::StartRoutine(this, SkipFinalParty());
}

Engine::Routine FinalPartyController::SkipFinalParty() {
    // What has left the board in this frame is told of, and paid, at its end.
    co_await Engine::EndOfFrame();
    ClearAll();
    OnFinalPartySkipped();
    co_await SkipAction();
    isRunning = false;
    OnFinalPartyFinished();
}

Engine::Routine FinalPartyController::BeforeFinalPartyActions() {
    co_await Engine::NextFrame();
}

Engine::Routine FinalPartyController::SkipAction() {
    co_await Engine::NextFrame();
}

void FinalPartyController::ClearAll() {
    availableCombos.clear();
    remainingMoves = 0;
    newCombosAdded.clear();
    currentSpawners = 0;
}

TileList FinalPartyController::GetAvailableComboTilesToSpawn() {
    const BoardData* board = BoardData::Current();
    if (!board || !board->Provider()) return {};
    TileList combos = board->Provider()->GetAvailableCombos();
    if (allowedTileTypesToSpawn.empty()) return combos;
    std::erase_if(combos, [&](const auto& tile) {
        return std::find(allowedTileTypesToSpawn.begin(), allowedTileTypesToSpawn.end(), tile->TileType()) ==
               allowedTileTypesToSpawn.end();
    });
    return combos;
}

// A limit of time has no moves to give.
bool FinalPartyController::IsAllowedToPlayFinalParty() {
    return dynamic_cast<AbstractMoveLoseCondition*>(Match3BoardGameLogic::Instance()->CurrentLoseCondition());
}

int FinalPartyController::GetRemainingMoves() {
    const auto* limit = dynamic_cast<AbstractMoveLoseCondition*>(WinExtraAction::SpareLimit());
    return limit ? limit->MovesLeft() : 0;
}

void FinalPartyController::UseUpMove() {
    if (AbstractLoseCondition* limit = Match3BoardGameLogic::Instance()->CurrentLoseCondition()) limit->NewMove();
}

TileList FinalPartyController::GetRemainingCombos() const {
    TileList combos;
    if (const BoardData* board = BoardData::Current()) {
        board->ApplyActionToAll([&](Match3BoardPiece* cell) {
            if (auto* combo = cell ? dynamic_cast<ComboTileBase*>(cell->Tile()) : nullptr) combos.push_back(combo);
        });
    }
    return combos;
}

// Setting them off.

Engine::Routine FinalPartyController::DestroyRemainingCombos(float timeBetweenDestroy) {
    if (!destroyRemainingCombosBefore) co_await Engine::NextFrame();
    destroyingCombos = true;
    const TileList combos = GetRemainingCombos();
    for (const auto& combo : combos) {
        // Others may have set it off already.
        if (!combo || combo->IsDestroying()) continue;
        // What cascades have made doesn't count anew, or the bonus might never end.
        const bool isEarned = std::find(newCombosAdded.begin(), newCombosAdded.end(), combo) != newCombosAdded.end();
        const auto& finder = Match3BoardGameLogic::Instance()->MatchesFinder;
        if (isEarned && finder) finder->BeginCascade(true);
        if (combo->Destroy(this) && timeBetweenDestroy > 0) co_await Engine::Seconds(timeBetweenDestroy);
    }
    if (!combos.empty()) co_await WaitForBoard();
    destroyingCombos = false;
    co_await Engine::NextFrame();
}

Engine::Routine FinalPartyController::WaitForBoard() {
    float waited = 0;
    for (float stable = 0; stable < TimeToCountAsStable;) {
        const bool isStable =
            StabilityChecker::Instance()->IsStable() && !Match3BoardGameLogic::Instance()->CheckAnyTilePendingAction();
        stable = isStable ? stable + Engine::Time::Delta() : 0;
        co_await Engine::EndOfFrame();
        waited += Engine::Time::Delta();
        if (waited > maxPendingActionsTimeout) {
            Debug::LogError("TIMEOUT Pending Actions with board unestable");
            co_return;
        }
    }
}

Engine::Routine FinalPartyController::DestroySpawnedCombos() {
    // A special tile that refuses to go must not keep the player here for ever.
    TileList before, after = GetRemainingCombos();
    do {
        before = after;
        co_await DestroyRemainingCombos(timeBetweenSpawnedTilesDestruction);
        after = GetRemainingCombos();
    } while (!after.empty() && after != before);
}

// From moves to special tiles.

Engine::Routine FinalPartyController::SpawnCombosPerMove() {
    BoardPieceList candidates = GetBoardPieceCandidates();
    for (int move = 0; move < remainingMoves; move++) {
        if (Match3BoardPiece* target = GetRandomBoardPiece(candidates)) {
            LaunchTraveller(target);
            co_await Engine::Seconds(timeBetweenTilesSpawning);
        } else {
            UseUpMove();
        }
    }
    if (remainingMoves <= 0) co_await Engine::NextFrame();
}

BoardPieceList FinalPartyController::GetBoardPieceCandidates() {
    BoardPieceList candidates;
    BoardData::Current()->ApplyActionToAll([&](Match3BoardPiece* cell) {
        const DefaultTile* tile = cell && !cell->IsEmpty() ? cell->Tile() : nullptr;
        if (tile && tile->TileType() == Types::TileType::NORMAL && tile->Health() == 1 && !tile->IsDestroying())
            candidates.push_back(cell);
    });
    return candidates;
}

Match3BoardPiece* FinalPartyController::GetRandomBoardPiece(BoardPieceList& boardPieces) {
    if (boardPieces.empty()) return nullptr;
    const auto chosen = boardPieces.begin() + Engine::Random::Int(0, int(boardPieces.size()));
    Match3BoardPiece* cell = *chosen;
    boardPieces.erase(chosen);
    return cell;
}

// The catalogue's last special tile stays out of the draw.
Types::TileType FinalPartyController::GetRandomComboTile() const {
    if (availableCombos.empty()) return Types::TileType::Count;
    return availableCombos[Engine::Random::Int(0, std::max(1, int(availableCombos.size()) - 1))]->TileType();
}

void FinalPartyController::LaunchTraveller(Match3BoardPiece* target) {
    const Engine::Vector3 start = comboInitPos ? comboInitPos->Position() : Engine::Vector3(0);
    auto* flying = traveller ? Engine::Instantiate(traveller, start, Engine::Quaternion(1, 0, 0, 0))
                                   ->Get<FinalPartySpawnComboTraveller>()
                             : nullptr;
    if (!flying) {
        Debug::LogError("[FinalPartyController] There is no traveller to bring the special tiles.");
        UseUpMove();
        return;
    }
    flying->fromPosition = start;
    flying->toPosition = target->Host()->Position();
    flying->boardPieceToPosition = target;
    flying->OnBoardpieceReached.Add(this, &FinalPartyController::AttachToBoardNewComboTile);
    currentSpawners++;
    flying->Init({});
}

void FinalPartyController::AttachToBoardNewComboTile(Match3BoardPiece* boardPiece,
                                                     FinalPartySpawnComboTraveller* sender) {
    sender->OnBoardpieceReached.Remove(this, &FinalPartyController::AttachToBoardNewComboTile);
    // One that lands after the player has skipped the rest is no longer awaited.
    if (currentSpawners == 0) return;
    const Types::TileType type = GetRandomComboTile();
    DefaultTile* tile = boardPiece ? boardPiece->Tile() : nullptr;
    if (type == Types::TileType::Count || !tile || tile->IsDestroying()) {
        EndMoveUnderWay();
        return;
    }
    const BoardCoord place = boardPiece->BoardCoord();
    const ElementHold hold(boardPiece, this);
    tile->SetHealth(1);
    tile->Destroy(this, true, false, {this, [this, place, type] { SpawnCombo(place, type); }});
}

// A move is spent when its special tile stands on the board and not before: whoever skips the bonus in between is paid
// for the one or the other.
void FinalPartyController::EndMoveUnderWay() {
    currentSpawners--;
    UseUpMove();
}

void FinalPartyController::SpawnCombo(BoardCoord place, Types::TileType type) {
    // The old tile also goes when the program ends, and then the level's managers answer no more.
    if (Engine::Game::IsEnding() || currentSpawners == 0) return;
    DefaultTile* combo = BoardData::Current()->BoardRenderer()->SpawnSpecificTileAt(place, type, TileColorType::None);
    EndMoveUnderWay();
    if (!combo) return;
    newCombosAdded.push_back(combo);
    combo->Host()->SetLocalScale(Engine::Zero);
    Engine::StartSequence(combo)
        .Append(
            Engine::ScaleTo(combo->Host(), Engine::Vector3(1.2f, 1.1f, 1.1f), 0.25f).SetEase(Engine::Ease::InOutSine))
        .Append(Engine::ScaleTo(combo->Host(), 1, 0.125f).SetEase(Engine::Ease::InOutSine));
}

}  // namespace Gemvale::Core::Controller
