#include "devtools/LevelRun.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "board/BoardData.h"
#include "board/CombinedWinCondition.h"
#include "board/Match3BoardGameLogic.h"
#include "board/MoveLoseCondition.h"
#include "board/StabilityChecker.h"
#include "devtools/Match3IAPlayer.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Game.h"
#include "engine/JsonText.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(LevelRun)

namespace {

LevelRun::Order asked;
std::string report;
bool failed = false;

// A level that neither moves nor ends for so long is stuck.
constexpr float patience = 60;

std::string Trimmed(const std::string& text) {
    const std::size_t begin = text.find_first_not_of(' ');
    return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(' ') - begin + 1);
}

void AddGoals(Engine::Json& goals, AbstractWinCondition* goal, AbstractLoseCondition* limit) {
    if (!goal) return;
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
        const std::size_t end = std::min(text.find(';', at), text.size());
        const std::string one = Trimmed(text.substr(at, end - at));
        at = end + 1;
        if (one.empty()) continue;
        int row = 0, column = 0, length = 0;
        const bool placed = std::sscanf(one.c_str(), "%d , %d %n", &row, &column, &length) == 2 && length > 0;
        const std::string word = placed ? one.substr(length) : "";
        const auto direction = word == "Tap" ? TileMoveDirection::Count : Engine::ParseEnum<TileMoveDirection>(word);
        if (!direction || (word != "Tap" && *direction == TileMoveDirection::Count)) {
            throw std::invalid_argument("\"" + one + "\" is no move; one is written like \"4,2 Right\" or \"3,3 Tap\"");
        }
        moves.push_back({{row, column}, *direction});
    }
    return moves;
}

void LevelRun::Begin(const Order& what) {
    asked = what;
    report.clear();
    failed = false;
    Engine::SceneObject* object = Engine::NewObject("LevelRun");
    Engine::KeepAcrossScenes(object);
    object->AddComponent<LevelRun>();
    Engine::LoadScene("Game");
}

std::string LevelRun::Report() { return report; }
bool LevelRun::HasFailed() { return failed; }

void LevelRun::OnCreate() {
    // Before the level's own objects are made: they ask which level comes next.
    PellwynBlackboard::Instance()->savegame.SetNextLevel(asked.level);
}

void LevelRun::OnStart() {
    Engine::StartRoutine(this, Play());
}

void LevelRun::OnUpdate() {}

Engine::Routine LevelRun::Play() {
    co_await Engine::Until{[] { return Engine::FindFirst<Match3BoardGameLogic>() != nullptr; }};
    logic = Engine::FindFirst<Match3BoardGameLogic>();
    logic->OnWinFinished.Add(this, &LevelRun::OnWon);
    logic->OnLoseFinished.Add(this, &LevelRun::OnLost);
    const double begun = Engine::Time::NowExact();
    co_await Engine::Until{[this, begun] {
        return (logic && logic->IsReady() && !logic->IsGameOver() && StabilityChecker::Instance()->IsStable()) ||
               Engine::Time::NowExact() - begun > patience;
    }};
    if (!logic || !logic->CurrentBoardData()) {
        Engine::Log::Error("Level " + std::to_string(asked.level) + " can't be played");
        failed = true;
        Finish("open");
        co_return;
    }
    if (AbstractLoseCondition* limit = logic->CurrentLoseCondition()) limit->OnNewMove.Add(this, [this] { movesMade++; });
    if (asked.autoplay || !asked.moves.empty()) {
        // It would wait for a player's finger.
        if (auto* tutorial = PellwynTutorialManager::Instance()) Engine::DestroyNow(tutorial->Host());
    }
    if (asked.autoplay) Host()->AddComponent<Match3IAPlayer>();
    if (!asked.moves.empty()) co_await Engine::Seconds{1};  // the tiles are still popping up
    for (const Move& move : asked.moves) {
        co_await Engine::Until{[] { return StabilityChecker::Instance()->IsStable(); }};
        const Match3BoardPiece* cell = logic->CurrentBoardData()->At(move.cell.row, move.cell.col);
        DefaultTile* tile = cell ? cell->Tile() : nullptr;
        if (tile && move.direction == TileMoveDirection::Count) {
            tile->RaiseEventTileTap();
        } else if (!tile || !logic->TryToMoveTile(tile, move.direction)) {
            Engine::Log::Warning("The move at " + move.cell.ToString() + " was refused");
        }
        co_await Engine::Seconds{0.1f};
    }
    if (asked.moves.empty() || asked.autoplay) co_return;
    co_await Engine::Until{[] { return StabilityChecker::Instance()->IsStable(); }};
    co_await Engine::Seconds{0.5f};
    if (!logic->IsGameOver()) Finish("open");
}

// The player is paid in the same frame.
void LevelRun::OnWon() {
    MonoBehaviorExtensions::DoOnNextFrame(this, [this] { Finish("won"); });
}
void LevelRun::OnLost() { Finish("lost"); }

void LevelRun::Finish(const std::string& result) {
    if (finished) return;
    finished = true;
    report = Describe(result);
    if (asked.endsWithLevel) Engine::Game::Quit();
}

std::string LevelRun::Describe(const std::string& result) const {
    Engine::Json json = {{"level", asked.level}, {"seed", asked.seed}, {"result", result}};
    if (!logic || !logic->CurrentBoardData()) return Engine::WriteJson(json);
    AbstractLoseCondition* limit = logic->CurrentLoseCondition();
    json["movesLeft"] = limit ? limit->GetLoseCondLeft() : 0;
    json["moves"] = movesMade;
    json["coins"] = PellwynBlackboard::Instance()->savegame.coins;
    json["goals"] = Engine::Json::array();
    AddGoals(json["goals"], logic->GetWinCondition(), limit);
    json["board"] = Engine::Json::array();
    json["tiles"] = Engine::Json::array();
    const BoardData* board = logic->CurrentBoardData();
    const std::string picture = board->ToString();
    for (std::size_t at = 0; at <= picture.size();) {
        const std::size_t end = std::min(picture.find('\n', at), picture.size());
        json["board"].push_back(picture.substr(at, end - at));
        at = end + 1;
    }
    board->ApplyActionToAll([&](Match3BoardPiece* cell) {
        const DefaultTile* tile = cell ? cell->Tile() : nullptr;
        json["tiles"].push_back(tile ? Engine::NameOf(tile->TileType()) + " " + Engine::NameOf(tile->TileColor()) : "");
    });
    return Engine::WriteJson(json);
}
