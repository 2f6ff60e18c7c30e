// The text of level files: what is read from it, what is written back, and what is refused. And the drawn sources from
// which the files are made.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "levelio/FileController.h"
#include "levelio/LevelRecords.h"
#include "levels/LevelSource.h"

namespace Gemvale::Serialization {
namespace {

using Engine::Json;

// Gives null for a text that is refused, with the reason in the log.
std::shared_ptr<LevelDataSO> Read(const std::string& text) {
    return FileController::Deserialize<LevelDataSO>(text);
}

// The comparison is exact, so it also fixes the order of keys, 1.0 against 2 inside "ep", and the
// absence of members that weren't given. A "$type" is written first, and just where the record is
// of a more special class than its place asks for.
TEST(LevelFormat, WritesWhatItRead) {
    const std::string text =
        R"({"id":"Level","bs":[{"id":"Board","wc":{"$type":"Gemvale.Serialization.CombinedWinConditionSO, Game","n":"All","i":"Combined",)"
        R"("comb":false,"o":true,"comp":false,"conds":[{"$type":"Gemvale.Serialization.DestroyTileWinConditionSO, Game","n":"Pink",)"
        R"("comb":true,"o":false,"comp":false,"t":0,"c":1,"tg":-1,"min":30,"checkC":true,"checkT":false,"checkRem":false}]},)"
        R"("lc":{"i":"Moves","ep":{"MaxMoves":25,"Name":"","Inner":{"a":[1.0,2]}}},"p":{"x":0.0,"y":1.5,"z":0.0},)"
        R"("bp":[{"$type":"EmptyBoardPieceSO, Game","h":0,"t":1,"r":0,"c":0,"e":true,"td":false,"l":false,"tce":false,"gv":3,"gvi":0},)"
        R"({"h":0,"t":0,"r":0,"c":1,"e":false,"td":false,"l":false,"tce":false,"gv":0,"gvi":0,)"
        R"("tsr":{"rt":false,"cp":false,"sm":false,"pstt":[6]},)"
        R"("isr":{"iams":false,"ssap":false,"noe":-1,"cnsr":true,"re":[]}}]}]})";
    const auto level = Read(text);
    ASSERT_TRUE(level);
    EXPECT_EQ(FileController::Serialize(*level), text);
}

TEST(LevelFormat, WhatIsMissingHasItsDefault) {
    // An unknown key is skipped, and null is allowed as an item of the list of boards.
    const auto level =
        Read(R"({"unknown":{"a":[1]},"bs":[{"lc":{"maxTime":5,"$type":"Gemvale.Serialization.TimeLoseConditionSO, X"},)"
             R"("bs":{},"cl":{},"bp":[{"isr":{"re":[{}]}}]},null]})");
    ASSERT_TRUE(level);
    const BoardDataSO& board = *(*level->boardDatas)[0];
    EXPECT_EQ(std::dynamic_pointer_cast<TimeLoseConditionSO>(board.loseCond), nullptr)
        << "a tag counts only as the first key";
    // A missing list stays null and isn't turned into an empty one, so the two can be told apart.
    EXPECT_TRUE(board.boardSetup->useDefaultConfiguration && board.configLevel->enableCombos && !board.tilesData);
    const BoardPieceSO& piece = *(*board.boardPieces)[0];
    EXPECT_EQ(piece.gravityDirection, TileMoveDirection::Bottom);
    const RuleEntryInfo& entry = (*piece.initialTileSpawnRule->ruleEntries)[0];
    EXPECT_TRUE(entry.randomType && entry.randomColor && !entry.excluyentGroups);
    // Defaults aren't all zero: health starts at -1 and the delay at 0.
    EXPECT_EQ(entry.health, -1);
    EXPECT_EQ(entry.minDelayForceSpawnRules, 0);
}

TEST(LevelFormat, WrongTextsGiveNoneAndOneLine) {
    // From texts that aren't an object, through values of the wrong kind, to numbers that don't
    // fit: a fraction or too large a value for a whole number, a direction 17, a coordinate of
    // 1e300. The last ones carry tags that name no record, or a record of a kind that doesn't
    // belong in that place.
    const char* texts[] = {
        "",
        "{",
        "[]",
        "3",
        R"({"bs":{}})",
        R"({"bs":[3]})",
        R"({"id":7})",
        R"({"bs":[{"bp":{}}]})",
        R"({"bs":[{"bp":[{"r":"one"}]}]})",
        R"({"bs":[{"bp":[{"r":1.5}]}]})",
        R"({"bs":[{"bp":[{"r":99999999999}]}]})",
        R"({"bs":[{"bp":[{"h":-2147483648}]}]})",
        R"({"bs":[{"bp":[{"gv":17}]}]})",
        R"({"bs":[{"p":{"x":1e300}}]})",
        R"({"bs":[{"lc":{"$type":"Engine.SceneObject, Game"}}]})",
        R"({"bs":[{"lc":{"$type":"Nobody"}}]})",
        R"({"bs":[{"lc":{"$type":"Gemvale.Serialization.BoardPieceSO, Game"}}]})",
        R"({"bs":[{"lc":{"ep":[1]}}]})",
        R"({"$type":"Gemvale.Serialization.BoardDataSO, Game"})",
    };
    for (const char* text : texts) {
        Engine::Log::Capture log;
        EXPECT_EQ(Read(text), nullptr) << text;
        // One line for a text, however deep the fault lies, so a failure isn't reported again on
        // each level above it.
        EXPECT_EQ(log.Lines().size(), 1u) << text;
        EXPECT_TRUE(log.Contains("[FileController] Error in deserialization = "));
    }
}

// --- Drawn levels ----------------------------------------------------------------------------------------------------

Json Compile(const std::string& source, const char* more = "{}") {
    // In this legend "#rows" or "#column" stands for a place or size in the drawing and "#1" for
    // the first number after a word or letter. "=" gives the value to use if that number is
    // missing, and "$2" puts the second one in as a string.
    Json legend = Engine::ParseJson(R"({
        "board": {"bs": {"r": "#rows", "c": "#columns", "ho": "#left"}},
        "cell": {"i": "Floor", "gvi": "#row"},
        "spawner": {"tsr": {"cp": true}},
        "letters": {
            ".": {}, "-": {"instead": {"$type": "EmptyBoardPieceSO", "e": true}}, "x": {"tile": null},
            "p": {"tile": {"c": "Pink", "rc": false}},
            "L": {"tile": {"h": "#1=1", "pr": {"p": [{"n": "order", "v": "$2=0"}]}}},
            "H": {"cell": {"$type": "Gemvale.Serialization.LayeredBoardPieceSO", "h": "#1+1=2"}},
            "]": {"board": {"ctrs": [{"i": "Walls", "ep": {"WallsData": [{"row": "#row", "col": "#column"}]}}]}},
            "+": {"cell": {"tsr": {"sm": true}}}},
        "settings": {"moves": {"lc": {"i": "Moves", "ep": {"MaxMoves": "#1"}}}},
        "severalGoals": {"$type": "Gemvale.Serialization.CombinedWinConditionSO", "conds": []},
        "goals": {"Pink": {"$type": "Gemvale.Serialization.DestroyTileWinConditionSO", "n": "Pink", "min": "#1"}},
        "tiles": {"Pink": {"n": "TilePink", "c": "Pink"}, "Blue": {"n": "TileBlue", "c": "Blue"},
                  "Bomb": {"n": "TileBomb", "t": "SPECIAL_BOMB"}}})");
    // Replaces whole top-level entries: a test that brings its own "letters" loses the ones above.
    legend.update(Engine::ParseJson(more));
    return Engine::ParseJson(CompileLevel(source, legend));
}

TEST(DrawnLevels, LettersBecomeCells) {
    // Cells are parted by blanks and may hold several letters, as in "xL3:7", where 3 and 7 belong
    // to L. The cells come out row by row, so with two columns cell 3 is the second one of the
    // middle row.
    const Json board = Compile("moves 12\ngoal Pink 9\ntiles Blue*2:3:10 Pink\n  - p]\n  xL3:7 H2p]\n  . .\n")["bs"][0];
    EXPECT_EQ(board["bs"]["r"], 3);
    // The middle of the columns lies at zero, so two columns start at -0.5.
    EXPECT_EQ(board["bs"]["ho"], -0.5);
    EXPECT_EQ(board["lc"]["ep"]["MaxMoves"], 12);
    EXPECT_EQ(board["wc"]["min"], 9);
    // Blue*2:3:10 is a weight of 2, then "mib" and "mit". The bomb isn't in the drawing's list and
    // joins with weight 0.
    EXPECT_EQ(board["td"].dump(),
              R"([{"n":"TileBlue","p":2.0,"mib":3,"mit":10},{"n":"TilePink","p":1.0,"mib":-1,"mit":-1},)"
              R"({"n":"TileBomb","p":0.0,"mib":-1,"mit":-1}])");
    const Json& cells = board["bp"];
    EXPECT_EQ(cells[0]["e"], true);
    EXPECT_EQ(cells[1]["isr"]["re"][0]["c"], 1);
    // The x clears the tile and the L after it sets a new one, so letters in a cell work from left
    // to right.
    EXPECT_EQ(cells[2]["isr"]["re"][0]["h"], 3);
    EXPECT_EQ(cells[2]["isr"]["re"][0]["pr"]["p"][0]["v"], "7");
    EXPECT_EQ(cells[3].begin().key(), "$type");
    // H2 fills in "#1+1", which makes 3.
    EXPECT_EQ(cells[3]["h"], 3);
    EXPECT_EQ(cells[5]["gvi"], 2);
    // The topmost cell of a column that isn't a hole gets the spawner: cell 2 under the hole on
    // the left, cell 1 on the right.
    EXPECT_TRUE(!cells[0].contains("tsr") && cells[1].contains("tsr") && cells[2].contains("tsr") &&
                !cells[3].contains("tsr"));
    ASSERT_EQ(board["ctrs"].size(), 1u);
    // Both walls go into the list of one controller, where two cells with "]" could have made two
    // controllers.
    EXPECT_EQ(board["ctrs"][0]["ep"].dump(), R"({"WallsData":[{"row":0,"col":1},{"row":1,"col":1}]})");
}

TEST(DrawnLevels, SeveralBoardsShareWhatComesFirst) {
    // What stands before the first "board" holds for both boards, and the rest for its own board
    // alone.
    const Json level = Compile(
        "# two rooms\ntiles Pink\ngoal Pink 5\nlevel {\"id\": \"Cellar\"}\nboard\nmoves 3\n  . +\nboard\nmoves 4\n"
        "goal Pink 6\nletter q {\"tile\": {\"c\": \"Blue\"}}\njson {\"p\": {\"x\": 9}}\n  q\n");
    EXPECT_EQ(level["id"], "Cellar");
    const Json &first = level["bs"][0], &second = level["bs"][1];
    EXPECT_TRUE(!first["bp"][0].contains("tsr") && first["bp"][1].contains("tsr"))
        << "drawn spawners are the only ones";
    // A single goal is written as it is. The second board adds its own to the shared one, so there
    // the two are wrapped in the legend's "severalGoals".
    EXPECT_EQ(first["wc"]["min"], 5);
    EXPECT_EQ(second["wc"]["conds"].size(), 2u);
    EXPECT_EQ(second["wc"]["conds"][1]["comb"], true);
    EXPECT_EQ(second["p"]["x"], 9.0);
    EXPECT_EQ(second["bp"][0]["isr"]["re"][0]["c"], 3);
}

// Over the cells with honey that lie within its reach; what two pots reach counts twice.
TEST(DrawnLevels, AHoneyGoalAsksForWhatThePotsPour) {
    const char* words = R"({"letters": {".": {}, "h": {"cell": {"t": "HONEY"}},
        "Q": {"cell": {"t": "HONEY"}, "tile": {"t": "HONEY", "h": "#1"}}},
        "goals": {"Honey": {"$type": "QP_DestroyHoneyBoardPieceWinConditionSO", "md": "#1=0"}}})";
    const auto target = [&](const std::string& goal, const std::string& picture) {
        return Compile(goal + "\n" + picture, words)["bs"][0]["wc"]["md"];
    };
    // The middle pot reaches itself and four neighbours, which makes 5; with a reach of 0 just its
    // own cell counts.
    EXPECT_EQ(target("goal Honey", "  . h .\n  h Q1 h\n  . h .\n"), 5);
    EXPECT_EQ(target("goal Honey", "  . h .\n  h Q0 h\n  . h .\n"), 1);
    // Q1 reaches itself and the h, which is 2, and Q2 reaches the whole row, which is 3. Together
    // they ask for 5.
    EXPECT_EQ(target("goal Honey", "  Q1 h Q2\n"), 5);
    // A number given with the goal wins over the count.
    EXPECT_EQ(target("goal Honey 4", "  Q1 h Q2\n"), 4);
}

TEST(DrawnLevels, FaultsNameTheirLine) {
    // Lines are counted from 1 and the message is compared whole. A missing picture belongs to no
    // line, so its message has none.
    const struct {
        const char *source, *fault;
    } cases[] = {
        {"moves 3\nmove 3\n  .\n", "line 2: the legend has no \"move\" among its settings"},
        {"moves\n  .\n", "line 1: a value is missing for #1"},
        {"moves 3\n", "the level has no picture"},
        {"  . .\n  .\n", "line 2: this row has another width than the first one"},
        {"  . ?\n", "line 1: the legend has no \"?\" among its letters"},
        {"tiles Pink*many\n  .\n", "\"Pink*many\" is no tile with a weight"},
        {"goal Gold 3\n  .\n", "line 1: the legend has no \"Gold\" among its goals"},
    };
    for (const auto& [source, fault] : cases) {
        try {
            Compile(source);
            // Reached if nothing was thrown. FAIL leaves the test at once, so the cases after it
            // aren't tried.
            FAIL() << source;
        } catch (const Engine::ContentError& error) {
            EXPECT_STREQ(error.what(), fault);
        }
    }
}

}  // namespace
}  // namespace Gemvale::Serialization
