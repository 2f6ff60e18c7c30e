// Feeds the level reader with damaged levels: bench_levelfiles [SECONDS] [SEED] [CONTENT]. Every text must give a
// level, or one line in the log and nothing else; a crash is a finding. Each level that is built is also started and
// played for some moves, after which its board must come to rest; one that doesn't is kept as levels-restless-N.json.
// The text at work is always in levels-last.json.
#include <chrono>
#include <fstream>
#include <iostream>
#include <nlohmann/json.hpp>
#include <random>
#include <set>

#include "board/level/Match3BoardGameLogic.h"
#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "levelio/LevelGameObjectSerializer.h"
#include "players/PlayedGame.h"
#include "services/sound/SoundManager.h"

using Engine::Json;
using Gemvale::Serialization::LevelGameObjectSerializer;

namespace {

std::mt19937_64 chance;

std::size_t Below(std::size_t end) {
    return chance() % std::max<std::size_t>(end, 1);
}

// Any value inside the text, the whole among them.
Json& AnyPart(Json& json) {
    Json* part = &json;
    while (part->is_structured() && !part->empty() && Below(8)) {
        auto child = part->begin();
        std::advance(child, Below(part->size()));
        part = &*child;
    }
    return *part;
}

Json AnyValue(Json& json) {
    static const Json odd =
        Json::parse(R"([null, true, 0, -1, 1, 2147483647, -2147483648, 4294967296, 1e300, 0.5, "", "x", [], {},
        "../../../etc/passwd", "/etc/passwd", "..", "Engine.SceneObject, Game", "EmptyBoardPieceSO, Game", 34, 9, 4, 63, 64, 65,
        "Gemvale.Serialization.CombinedWinConditionSO, Game", {"$enumType": "Gemvale.Core.Types.TileType", "value": 99},
        {"$type": "Gemvale.Serialization.LayeredBoardPieceSO, Game", "i": "EmptyBoardPiece"}, [[[[[[]]]]]]])");
    return Below(3) ? odd[Below(odd.size())] : Json(AnyPart(json));
}

// One member of one item goes to all of the list: a table of one colour, cells that all have the same fault.
void Spread(Json& list) {
    if (!list.is_array() || list.empty()) return;
    const Json item = list[Below(list.size())];
    if (!item.is_object() || item.empty()) return;
    const auto member = std::next(item.begin(), std::ptrdiff_t(Below(item.size())));
    for (Json& other : list) {
        if (other.is_object()) other[member.key()] = member.value();
    }
}

void Damage(Json& json) {
    Json& part = AnyPart(json);
    switch (Below(5)) {
        case 0:
            if (part.is_object() && !part.empty()) {
                auto one = part.begin();
                std::advance(one, Below(part.size()));
                part.erase(one);
            } else if (part.is_array() && !part.empty()) {
                part.erase(part.begin() + std::ptrdiff_t(Below(part.size())));
            }
            break;
        case 1:
            if (part.is_array()) part.push_back(AnyValue(json));
            break;
        case 2:
            if (part.is_number_integer()) part = part.get<std::int64_t>() + std::int64_t(Below(5)) - 2;
            break;
        case 3:
            if (const Json::json_pointer list(Below(2) ? "/bs/0/td" : "/bs/0/bp"); json.contains(list))
                Spread(json[list]);
            break;
        default: {
            const Json value = AnyValue(json);
            part = value;
        }
    }
}

std::string Damaged(const std::string& text) {
    Json json = Json::parse(text);
    for (std::size_t i = Below(4); i < 4; i++) Damage(json);
    std::string result = json.dump(-1, ' ', false, Json::error_handler_t::replace);
    if (Below(10) == 0 && !result.empty()) result[Below(result.size())] = char(chance());
    if (Below(20) == 0) result.resize(Below(result.size()));
    return result;
}

bool IsAtRest() {
    auto* logic = Engine::FindFirst<Gemvale::Core::Match3BoardGameLogic>();
    return !logic || !logic->IsReady() || logic->IsGameOver() || logic->CanFinishBoard();
}

// In the game's own scene, in place of a level that has no tutorial. False when the board doesn't come to rest.
bool PlaySome(const std::string& text, const std::string& dataFolder) {
    constexpr int level = 30, moves = 4, longestUnrest = 600;
    constexpr float seconds = 20;
    Engine::Game::ResetAll();
    Engine::Game::Start({.dataFolder = dataFolder});
    SoundManager::Instance()->Init();  // or it would keep all sounds for later
    Engine::Load<Engine::TextAsset>("Levels/Level_" + std::to_string(level))->text = text;
    PlayedGame game;
    game.between = [&game] { return game.moves <= moves && game.seconds < seconds; };
    game.Play(level, chance());
    for (int second = 0; second < longestUnrest && !IsAtRest(); second++) Engine::Game::RunFor(1);
    const bool rests = IsAtRest();
    if (!rests) std::cerr << Gemvale::Core::Match3BoardGameLogic::Instance()->DumpLocks();
    Engine::Game::ResetAll();
    return rests;
}

}  // namespace

int main(int count, char** arguments) {
    const double seconds = count > 1 ? std::stod(arguments[1]) : 60;
    chance.seed(count > 2 ? std::stoull(arguments[2]) : 1);
    std::vector<std::string> folders = Engine::Resources::ShippedFolders();
    if (count > 3) folders.insert(folders.begin(), arguments[3]);
    Engine::Resources::SetFolders(folders);
    std::vector<std::string> levels;
    for (const std::string& path : Engine::Resources::List("Levels")) {
        if (path.starts_with("Levels/Level_")) levels.push_back(Engine::Load<Engine::TextAsset>(path)->text);
    }
    if (levels.empty()) {
        std::cerr << "there are no levels to damage\n";
        return 1;
    }

    // Some controllers call for the framework's singletons, which stay.
    std::set<std::string> known;
    for (const std::string& text : levels) {
        Engine::SceneObject* level = LevelGameObjectSerializer::DeserializeLevelDataToGameObjectFromStringText(text);
        if (level) Engine::DestroyNow(level);
        for (const Engine::SceneObject* root : Engine::AllRoots()) known.insert(root->Name());
    }

    char dataFolder[] = "/tmp/bench-XXXXXX";
    if (!mkdtemp(dataFolder)) return 1;

    const auto start = std::chrono::steady_clock::now();
    const auto elapsed = [&] {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    int built = 0, refused = 0, faults = 0;
    while (elapsed() < seconds) {
        const std::string text = Damaged(levels[Below(levels.size())]);
        std::ofstream("levels-last.json") << text;
        Engine::Log::Capture log;
        const bool isWhole = Below(4);
        Engine::SceneObject* level =
            isWhole ? LevelGameObjectSerializer::DeserializeLevelDataToGameObjectFromStringText(text)
                    : LevelGameObjectSerializer::DeserializeLevelDataInfoToGameObjectFromStringText(text, nullptr);
        (level ? built : refused)++;
        const bool silent = !level && log.Errors() == 0;
        const bool isPlayable = level && isWhole;
        if (level) Engine::DestroyNow(level);
        if (silent) {
            std::cerr << "refused without a word: " << text << "\n";
            faults++;
        }
        for (Engine::SceneObject* root : std::vector(Engine::AllRoots())) {
            if (known.contains(root->Name())) continue;
            std::cerr << "left " << root->Name() << " behind: " << text << "\n";
            faults++;
            Engine::DestroyNow(root);
        }
        if (isPlayable && !PlaySome(text, dataFolder)) {
            const std::string kept = "levels-restless-" + std::to_string(++faults) + ".json";
            std::ofstream(kept) << text;
            std::cerr << "never comes to rest: " << kept << "\n";
        }
        // Gives the memory of what was destroyed back.
        if ((built + refused) % 100 == 0) Engine::Game::ResetAll();
    }
    Engine::Files::Delete(dataFolder);
    std::cout << built << " built, " << refused << " refused, " << faults << " faults\n";
    return faults ? 1 : 0;
}
