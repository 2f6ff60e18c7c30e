/*
 * Plays one level by order and describes its course as JSON. Begin stores the order and makes a
 * LevelRun that outlives the change of scene; OnCreate and OnStart prepare the save game and start
 * Play, which listens to the level's events and hands the board to the automatic player, to
 * MakeMoves or to a person. However the level ends, the way leads through Finish, where only the
 * first call counts. Order, report and failure flag are kept outside the object, so the static
 * methods can answer without it.
 */
#include "devtools/LevelRun.h"

#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/Match3BoardGameLogic.h"
#include "devtools/players/Match3IAPlayer.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/Savegame.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(LevelRun)

namespace {

LevelRun::Order asked;
Engine::Ref<LevelRun> run;
std::string report;
bool failed = false;

// A level in which nothing changes for so long is stuck.
constexpr float Patience = 60;

void AddGoals(Engine::Json& goals, AbstractWinCondition* goal, AbstractLoseCondition* limit) {
    if (!goal) return;
    // A combined goal is taken apart, however deeply nested, so the list holds its parts and not
    // the combination.
    if (auto* combined = dynamic_cast<CombinedWinCondition*>(goal)) {
        for (const auto& part : combined->Conditions()) AddGoals(goals, part, limit);
        return;
    }
    goals.push_back({{"type", goal->GetLevelType(limit)}, {"left", goal->GetObjectivesLeft()}});
}

}  // namespace

std::vector<LevelRun::Move> LevelRun::ParseMoves(const std::string& text) {
    std::vector<Move> moves;
    for (std::size_t at = 0; at < text.size();) {
        // Behind the last semicolon find gives npos, which min turns into the end of the text; at
        // then lies beyond the size and the loop ends. A closing semicolon only leaves an empty
        // piece, which is skipped.
        const std::size_t end = std::min(text.find(';', at), text.size());
        const std::string one{Engine::Trim(std::string_view(text).substr(at, end - at))};
        at = end + 1;
        if (one.empty()) continue;
        int row = 0, column = 0, length = 0;
        // %n stores how many characters were read, blanks after the column included, and doesn't
        // add to the 2 that sscanf returns. For "4,2 Right" length becomes 4, so the word is
        // "Right".
        const bool placed = std::sscanf(one.c_str(), "%d , %d %n", &row, &column, &length) == 2 && length > 0;
        const std::string word = placed ? one.substr(length) : "";
        const auto direction = word == "Tap" ? TileMoveDirection::Count : Engine::ParseEnum<TileMoveDirection>(word);
        // Count stands for a tap inside the program only, so the word "Count" is refused although
        // the enumeration has it.
        if (!direction || (word != "Tap" && *direction == TileMoveDirection::Count)) {
            throw std::invalid_argument("\"" + one + "\" is no move; one is written like \"4,2 Right\"," +
                                        " with Left, Right, Top, Bottom or Tap");
        }
        moves.push_back({{row, column}, *direction});
    }
    return moves;
}

void LevelRun::Begin(const Order& order) {
    // Set before the component is made, since its methods read the order from here.
    asked = order;
    report.clear();
    failed = false;
    Engine::SceneObject* object = Engine::NewObject("LevelRun");
    // Must come before LoadScene, or the object would go away with the scene that is replaced.
    Engine::KeepAcrossScenes(object);
    run = object->AddComponent<LevelRun>();
    Engine::LoadScene("Game");
}

std::string LevelRun::Report() {
    // Until Finish has stored its text, each call describes the level as it stands.
    return report.empty() && run ? run->Describe("open") : report;
}
bool LevelRun::HasFailed() {
    return failed;
}

void LevelRun::OnCreate() {
    // A new player's coins stand in the tables, which would be read only when the first frame begins.
    if (auto* tweaks = TweaksSystem::Instance()) tweaks->LoadLocalTweaks();
    // Before the level's own objects are made: they ask which level comes next.
    Savegame::Current().SetNextLevel(asked.level);
    Match3BoardRenderer::OnBoardStartedSetup.Add(this, &LevelRun::Seed);
}

void LevelRun::OnStart() {
    coinsBefore = Savegame::Current().coins;
    Engine::StartRoutine(this, Play());
}

// Only now: for a new player, services have drawn numbers of their own before.
void LevelRun::Seed(Match3BoardRenderer*) {
    // Only the first board sets the seed. Boards that follow in the same level go on with the same
    // row of numbers instead of starting it again.
    Match3BoardRenderer::OnBoardStartedSetup.Remove(this, &LevelRun::Seed);
    Engine::Random::Seed(asked.seed);
}

Engine::Routine LevelRun::Play() {
    logic = Engine::FindFirst<Match3BoardGameLogic>();
    if (!logic) {
        Fail("can't be played");
        co_return;
    }
    // Hooked up before the wait for IsReady, so that nothing told during that wait is missed.
    logic->OnChangeBoard.Add(this, &LevelRun::FollowLimit);
    logic->OnGameOver.Add(this, &LevelRun::NoteWhatIsLeft);
    logic->OnWinFinished.Add(this, &LevelRun::OnWon);
    logic->OnLoseFinished.Add(this, &LevelRun::OnLost);
    // Also started before the wait, so a level that never gets ready is given up too.
    if (asked.endsWithLevel) Engine::StartRoutine(this, GiveUpWhenStuck());
    co_await Engine::Until{[this] { return logic && logic->IsReady(); }};
    if (asked.autoplay || !asked.moves.empty()) {
        // It would wait for a player's finger.
        if (auto* tutorial = PellwynTutorialManager::Instance()) Engine::DestroyNow(tutorial->Host());
    }
    // An order that only ends with the level goes to MakeMoves without moves and finishes as
    // "open" once the board rests. With none of the three, the level is left to a person.
    if (asked.autoplay) {
        Host()->AddComponent<Match3IAPlayer>();
    } else if (asked.endsWithLevel || !asked.moves.empty()) {
        co_await MakeMoves();
    }
}

Engine::Routine LevelRun::MakeMoves() {
    // A board whose goal is reached takes no more moves: either the level ends or its next board is on its way.
    const Engine::Until atRest{[this] {
        // A level that is over or gone counts as resting, or the wait might never end. That is why
        // the game is checked again after each wait.
        if (!logic || logic->IsGameOver()) return true;
        const AbstractWinCondition* goal = logic->GetWinCondition();
        return !(goal && goal->isCompleted) && logic->CanFinishBoard();
    }};
    co_await Engine::Seconds{1};  // the tiles are still popping up
    for (const Move& move : asked.moves) {
        co_await atRest;
        if (!logic || logic->IsGameOver()) co_return;
        const Match3BoardPiece* cell = logic->CurrentBoardData()->At(move.cell);
        DefaultTile* tile = cell ? cell->Tile() : nullptr;
        if (tile && move.direction == TileMoveDirection::Count) {
            tile->RaiseEventTileTap();
        } else if (!tile || !logic->TryToMoveTile(tile, move.direction)) {
            // A refused move is only logged; the moves after it are still made.
            Engine::Log::Warning("The move at " + move.cell.ToString() + " was refused");
        }
        co_await Engine::Seconds{0.1f};
    }
    co_await atRest;
    co_await Engine::Seconds{0.6f};  // a move that ends the level does so within this time
    if (logic && !logic->IsGameOver()) Finish("open");
}

Engine::Routine LevelRun::GiveUpWhenStuck() {
    std::string before;
    for (float still = 0; still < Patience; still++) {
        co_await Engine::Seconds{1};
        std::string now = Describe("open");
        // The first look always differs from the empty text. A change sets still to 0 and the loop
        // raises it to 1, so the level is given up at the 59th unchanged look after it.
        if (now != before) still = 0;
        before = std::move(now);
    }
    const bool isPlayed = logic && logic->CurrentBoardData();
    Fail(isPlayed ? "is stuck\n" + logic->DumpLocks() : "can't be played");
}

// Each board may have a limit of its own.
void LevelRun::FollowLimit(BoardData*, BoardData*) {
    // Taken off the old limit first, so that a board which keeps the same limit doesn't count its
    // moves twice.
    if (limit) limit->OnNewMove.Remove(this, &LevelRun::CountMove);
    limit = logic->CurrentLoseCondition();
    if (limit) limit->OnNewMove.Add(this, &LevelRun::CountMove);
    NoteWhatIsLeft();
}

// A move beyond the last one is told too, and so is what the bonus phase takes.
void LevelRun::CountMove() {
    if (logic->IsGameOver()) return;
    // With a move limit, a call counts only if fewer moves are left than last noted: from 5 to 4
    // counts, from 0 to 0 doesn't. Under other limits each call counts.
    if (!Engine::As<MoveLoseCondition>(limit) || limit->GetLoseCondLeft() < movesLeft) movesMade++;
    NoteWhatIsLeft();
}

void LevelRun::NoteWhatIsLeft() {
    movesLeft = limit ? limit->GetLoseCondLeft() : 0;
}

// The player is paid in the same frame.
void LevelRun::OnWon() {
    MonoBehaviorExtensions::DoOnNextFrame(this, [this] { Finish("won"); });
}
void LevelRun::OnLost() {
    Finish("lost");
}

void LevelRun::Fail(const std::string& why) {
    Engine::Log::Error("Level " + std::to_string(asked.level) + " " + why);
    failed = true;
    // The result is "open" as for an unfinished level; only HasFailed tells the two apart.
    Finish("open");
}

void LevelRun::Finish(const std::string& result) {
    // The end of the moves, the watch for standstill and the level's own events can each get here,
    // and a later one must not overwrite the report.
    if (finished) return;
    finished = true;
    report = Describe(result);
    if (asked.endsWithLevel) Engine::Game::Quit();
}

std::string LevelRun::Describe(const std::string& result) const {
    Engine::Json json = {{"level", asked.level}, {"seed", asked.seed}, {"result", result}};
    const BoardData* board = logic ? logic->CurrentBoardData() : nullptr;
    if (!board) return Engine::WriteJson(json);
    // Once the game is over the noted number is used, because the bonus phase may go on lowering
    // the limit.
    json["movesLeft"] = limit && !logic->IsGameOver() ? limit->GetLoseCondLeft() : movesLeft;
    json["moves"] = movesMade;
    json["coins"] = Savegame::Current().coins - coinsBefore;
    json["goals"] = Engine::Json::array();
    AddGoals(json["goals"], logic->GetWinCondition(), limit);
    json["board"] = Engine::Json::array();
    std::istringstream picture(board->ToString());
    for (std::string row; std::getline(picture, row);) json["board"].push_back(row);
    json["tiles"] = Engine::Json::array();
    const auto addTile = [&](const Match3BoardPiece* cell) {
        const DefaultTile* tile = cell ? cell->Tile() : nullptr;
        // A cell without a tile adds an empty text, so the entries behind it keep their positions.
        json["tiles"].push_back(tile ? Engine::NameOf(tile->TileType()) + " " + Engine::NameOf(tile->TileColor()) : "");
    };
    board->ApplyActionToAll(addTile, false);
    return Engine::WriteJson(json);
}
