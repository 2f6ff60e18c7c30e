/*
 * Compiles the text of a level, with the help of a JSON legend, into the JSON that the game reads.
 * CompileLevel hands each line to a Board, which only collects settings, goals and picture rows;
 * Board::Finish then fills the legend's pieces with values by Filled and joins them by Merge.
 * Settings made before the first board are gathered in a common Board that is copied for each new
 * one. The finished JSON is read into records, checked, given its honey counts, reviewed by
 * ReviewBoard and written out again. Faults in the source are thrown as ContentError, with the
 * line where it is known.
 */
#include "levels/LevelSource.h"

#include <nlohmann/json.hpp>
#include <regex>
#include <set>
#include <sstream>

#include "engine/register/JsonText.h"
#include "levelio/FileController.h"
#include "levelio/LevelRecords.h"
#include "levels/BoardReview.h"

using Engine::ContentError;
using Engine::Json;

namespace {

// What "#1", "#row" and the like stand for in a piece of the legend.
using Values = std::map<std::string, Json>;

// Only numbers are recognized: "3" becomes 3, while "Pink" and even "true" stay text.
Json ValueOf(const std::string& word) {
    const Json number = Json::parse(word, nullptr, false);
    return number.is_number() ? number : Json(word);
}

// "#1" in a piece of the legend is the first value, "#1=3" is 3 without one, "#1+1" is one more, "$1" is it as text.
Json Filled(const Json& piece, const Values& values) {
    // The groups are the sign, the name, the addition and the default. The whole string must
    // match, so a "#1" inside a longer text stays as it is.
    static const std::regex form(R"(([#$])(\w+)(\+\d+)?(=.*)?)");
    if (piece.is_string()) {
        std::smatch parts;
        if (!std::regex_match(piece.get_ref<const std::string&>(), parts, form)) return piece;
        const auto found = values.find(parts[2]);
        if (found == values.end() && !parts[4].matched) throw ContentError("a value is missing for " + parts.str());
        // substr(1) drops the "=" of the default.
        Json value = found != values.end() ? found->second : ValueOf(parts[4].str().substr(1));
        // The addition goes only to a given value, not to a default: "#1+1=3" is 5 for a given 4,
        // and 3 without one.
        if (parts[3].matched && found != values.end()) value = value.get<int>() + std::stoi(parts[3]);
        return parts[1] == "$" ? Json(value.dump()) : value;
    }
    Json filled = piece;
    if (piece.is_structured()) {
        // Goes through the values of an object; its keys are not filled in.
        for (Json& one : filled) one = Filled(one, values);
    }
    return filled;
}

// Items without an "i" are never the same, so Merge appends them.
bool SameItem(const Json& a, const Json& b) {
    return a.is_object() && b.is_object() && a.contains("i") && b.contains("i") && a["i"] == b["i"];
}

// Objects are joined. Lists grow, but what has the same "i" is one item. A key that begins with "=" replaces what was
// there.
void Merge(Json& into, const Json& piece) {
    // The order of calls matters: for plain values the later piece wins.
    if (into.is_object() && piece.is_object()) {
        for (const auto& [key, value] : piece.items()) {
            if (key == "comment") continue;
            if (key[0] == '=') {
                // Needed where joining can't take something away: "re": [] leaves a list as it
                // was, but "=re": [] empties it. The value is taken over as it stands, without a
                // merge inside it.
                into[key.substr(1)] = value;
            } else {
                // A missing key is created as null here, and the merge then fills it.
                Merge(into[key], value);
            }
        }
    } else if (into.is_array() && piece.is_array()) {
        for (const Json& one : piece) {
            // Items added a moment ago are searched too, so two with the same "i" within one piece
            // also become one.
            const auto same =
                std::find_if(into.begin(), into.end(), [&](const Json& old) { return SameItem(old, one); });
            if (same == into.end()) {
                into.push_back(one);
            } else {
                Merge(*same, one);
            }
        }
    } else if (piece.is_object()) {
        // Starting from an empty object instead of copying makes the rules for "comment" and "="
        // hold inside the new object as well.
        into = Json::object();
        Merge(into, piece);
    } else {
        into = piece;
    }
}

// A tag counts only as the first key.
Json WithTagsFirst(const Json& json) {
    if (!json.is_structured()) return json;
    Json sorted = json.is_object() ? Json::object() : Json::array();
    if (json.is_array()) {
        for (const Json& one : json) sorted.push_back(WithTagsFirst(one));
        return sorted;
    }
    // Goes in before the loop, which then leaves it out so that it isn't handled twice.
    if (json.contains("$type")) sorted["$type"] = json["$type"];
    for (const auto& [key, value] : json.items()) {
        if (key != "$type") sorted[key] = WithTagsFirst(value);
    }
    return sorted;
}

// Splits at white space, so a carriage return at the end of the line disappears too. A blank line
// gives no words; callers that use the first word must rule that out, as CompileLevel does.
std::vector<std::string> Words(const std::string& line) {
    std::istringstream stream(line);
    return {std::istream_iterator<std::string>(stream), {}};
}

// The result refers into the legend and is valid only as long as that stays unchanged.
const Json& Find(const Json& legend, const char* chapter, const std::string& name) {
    const auto found = legend.find(chapter);
    if (found == legend.end() || !found->contains(name))
        throw ContentError("the legend has no \"" + name + "\" among its " + chapter);
    return (*found)[name];
}

std::string InLine(int line, const std::string& fault) {
    return "line " + std::to_string(line) + ": " + fault;
}

// Takes Setting and Row calls in the order of the source and builds nothing until Finish. It has
// its own copy of the legend, because a "letter" line changes it; copies made from the common
// board inherit such changes, but other boards don't.
class Board {
public:
    explicit Board(Json legend) : legend(std::move(legend)) {}

    void Setting(const std::string& line) {
        const std::vector<std::string> words = Words(line);
        if (words[0] == "tiles") {
            // Replaces an earlier list, so a board's own "tiles" line takes the place of the
            // common one. Goals, by contrast, add up.
            tiles.assign(words.begin() + 1, words.end());
        } else if (words[0] == "json") {
            // Cuts off the word "json", which stands at the very start because indented lines go
            // to Row.
            Merge(extra, Engine::ParseJson(line.substr(4)));
        } else if (words[0] == "letter" && words.size() > 1) {
            // A meaning for this level alone.
            legend["letters"][words[1]] = Engine::ParseJson(line.substr(line.find(words[1], 6) + words[1].size()));
        } else if (words[0] == "goal" && words.size() > 1) {
            // Numbering starts behind the goal's name, so the first word after it is "#1".
            goals.push_back(Filled(Find(legend, "goals", words[1]), Numbered(words, 2)));
        } else {
            // The first word is the name of a setting in the legend; Find throws if there is none.
            Merge(extra, Filled(Find(legend, "settings", words[0]), Numbered(words, 1)));
        }
    }

    void Row(const std::string& line, int number) { picture.push_back({number, Words(line)}); }

    // Later boards wait to the right of the first, beyond the edge of the widest screen.
    Json Finish(int index) {
        // The first board stands at 0, the second at 18, the third at 36.
        constexpr double boardDistance = 18;
        if (picture.empty()) throw ContentError("the board has no picture");
        const int rows = int(picture.size()), columns = int(picture[0].cells.size());
        // "left" and "top" put the middle of the board at 0: with 7 columns the first is at -3,
        // with 8 at -3.5.
        values = {{"rows", rows},
                  {"columns", columns},
                  {"left", -(columns - 1) / 2.0},
                  {"top", (rows - 1) / 2.0},
                  {"place", index * boardDistance},
                  {"anyKind", ListsOtherKinds()}};
        Json board = Filled(legend.value("board", Json::object()), values);
        board["td"] = TileTable();
        // Comes after the legend's board and the tile table, so that the level's own settings win
        // over both.
        Merge(board, extra);
        // A single goal is joined with what the settings put in "wc". Several goals replace "wc"
        // with the legend's frame and become its parts.
        if (goals.size() == 1) Merge(board["wc"], goals[0]);
        if (goals.size() > 1) {
            board["wc"] = legend.value("severalGoals", Json::object());
            for (Json& goal : goals) {
                // Marks a part of a combined goal; ReviewBoard refuses this mark on the board's
                // top goal.
                goal["comb"] = true;
                board["wc"]["conds"].push_back(goal);
            }
        }
        for (int row = 0; row < rows; row++) {
            // The first row sets the width, and each later one must have as many cells.
            if (int(picture[row].cells.size()) != columns)
                throw ContentError(InLine(picture[row].line, "this row has another width than the first one"));
            for (int column = 0; column < columns; column++) {
                try {
                    board["bp"].push_back(Cell(board, row, column));
                } catch (const ContentError& error) {
                    throw ContentError(InLine(picture[row].line, error.what()));
                }
            }
        }
        // Must wait until the cells are done, since one drawn spawner is enough to leave the
        // automatic ones out.
        AddSpawners(board, columns);
        return board;
    }

private:
    // Names the words from "first" on "1", "2" and so on, for "#1" and "#2" in the legend. With
    // first = 2, "goal NAME 20" gives "1" the value 20. Numbers below 1 are refused.
    static Values Numbered(const std::vector<std::string>& words, std::size_t first) {
        Values numbered;
        for (std::size_t i = first; i < words.size(); i++) {
            const Json value = ValueOf(words[i]);
            if (value.is_number() && value < 1) throw ContentError(words[0] + " asks for " + words[i]);
            numbered[std::to_string(i - first + 1)] = value;
        }
        return numbered;
    }

    // "Pink*2:3:10" gives "Pink"; without a star the whole word is the name.
    static std::string NameOf(const std::string& word) { return word.substr(0, word.find('*')); }

    // Whether something else than ordinary tiles comes by itself.
    bool ListsOtherKinds() const {
        // The result becomes the value "anyKind". Tiles marked as "drawn" in the legend are
        // refused on the way.
        return std::ranges::any_of(tiles, [this](const std::string& word) {
            const Json& tile = Find(legend, "tiles", NameOf(word));
            if (tile.value("drawn", false)) throw ContentError("a " + NameOf(word) + " can't come by itself");
            return tile.value("t", "NORMAL") != "NORMAL";
        });
    }

    // First the tiles that come by themselves, "Pink", "Pink*2" or "Pink*2:3:10" (weight, most on the board, most in
    // all); then all others, which are only made when something asks for them.
    Json TileTable() const {
        Json table = Json::array();
        const Json& known = legend.value("tiles", Json::object());
        std::set<std::string> chosen;
        for (const std::string& word : tiles) {
            const std::string name = NameOf(word);
            // A word without a star is read as weight 1.
            std::istringstream numbers(name.size() < word.size() ? word.substr(name.size() + 1) : "1");
            double weight = 1;
            int onBoard = -1, inAll = -1;
            char colon = 0;
            numbers >> weight >> colon >> onBoard >> colon >> inAll;
            // Running out of text only means that the later numbers were left out, and they keep
            // their -1: "2:3" is weight 2, at most 3 on the board, no limit in all. A failure
            // before the end, as in "2:x", is a real fault.
            if (numbers.fail() && !numbers.eof()) throw ContentError("\"" + word + "\" is no tile with a weight");
            if (colon == 0) onBoard = -1;
            table.push_back({{"n", Find(legend, "tiles", name)["n"]}, {"p", weight}, {"mib", onBoard}, {"mit", inAll}});
            chosen.insert(name);
        }
        for (const auto& [name, tile] : known.items()) {
            if (!chosen.contains(name)) table.push_back({{"n", tile["n"]}, {"p", 0.0}, {"mib", -1}, {"mit", -1}});
        }
        return table;
    }

    // A cell is a word of letters, one on top of the other: each adds something, and may have numbers (J1:3).
    Json Cell(Json& board, int row, int column) {
        values["row"] = row;
        values["column"] = column;
        // Each cell starts from the legend's plain one; the letters then change it from left to
        // right.
        Json cell = Filled(legend.value("cell", Json::object()), values);
        const std::string& word = picture[row].cells[column];
        for (std::size_t i = 0; i < word.size();) {
            const std::string letter(1, word[i++]);
            const Json& unfilled = Find(legend, "letters", letter);
            const Json most = unfilled.value("most", Json::array());  // of each number; null is no bound
            // A fresh copy for each letter, so that the numbers of one don't reach the next. In
            // "J1:3" the letter J gets "1" = 1 and "2" = 3.
            Values own = values;
            for (int number = 1; i < word.size() && std::isdigit(word[i]); number++) {
                // At the end of the word the search finds nothing, and min turns that into the
                // word's length.
                const std::size_t end = std::min(word.find_first_not_of("0123456789", i), word.size());
                const Json value = ValueOf(word.substr(i, end - i));
                if (number <= int(most.size()) && most[number - 1].is_number() && value > most[number - 1]) {
                    throw ContentError("\"" + word + "\" asks for more than there is of " + letter + ": its number " +
                                       std::to_string(number) + " is " + most[number - 1].dump() + " at most");
                }
                own[std::to_string(number)] = value;
                // A colon is skipped only behind a number. If a letter follows instead, the loop
                // ends and the letter is read next.
                i = end < word.size() && word[end] == ':' ? end + 1 : end;
            }
            const Json meaning = Filled(unfilled, own);
            // Drops what the letters before it gave the cell. The "cell" and "tile" of this same
            // letter still go on top.
            if (meaning.contains("instead")) cell = meaning["instead"];
            if (meaning.contains("cell")) Merge(cell, meaning["cell"]);
            // Done for each cell with the letter, but list items with the same "i" are joined, so
            // repeating the letter doesn't repeat them.
            if (meaning.contains("board")) Merge(board, meaning["board"]);
            if (!meaning.contains("tile")) continue;
            // Null is a cell that begins without a tile.
            Json& entries = cell["isr"]["re"];
            if (meaning["tile"].is_null()) {
                entries = Json::array();
            } else if (entries.empty()) {
                entries = Json::array({meaning["tile"]});
            } else {
                // Set before the merge, so that the tile's own "rt" can still overrule it.
                entries[0]["rt"] = false;  // where any kind may come, this one was asked for
                Merge(entries[0], meaning["tile"]);
            }
        }
        // Set last, so that no letter can move the cell.
        cell["r"] = row;
        cell["c"] = column;
        return cell;
    }

    // Where none are drawn, the topmost cell of each column makes new tiles.
    void AddSpawners(Json& board, int columns) const {
        // "s": false under "cl" turns the automatic spawners off.
        if (board.contains("cl") && !board["cl"].value("s", true)) return;
        for (const Json& cell : board["bp"]) {
            if (cell.contains("tsr")) return;
        }
        std::vector<bool> done(columns);
        // The picture's rows were added from the top down, so the first cell met in a column is
        // its topmost. Cells with "e" are passed over, and the next one below takes the role.
        for (Json& cell : board["bp"]) {
            const int column = cell["c"];
            if (done[column] || cell.value("e", false)) continue;
            done[column] = true;
            // "values" still holds the row and column of the last drawn cell here, not those of
            // this one.
            Merge(cell, Filled(legend.value("spawner", Json::object()), values));
        }
    }

    Json legend;
    // Collected from "json" lines and settings, and joined to the board only in Finish.
    Json extra = Json::object();
    std::vector<Json> goals;
    std::vector<std::string> tiles;
    struct DrawnRow {
        int line;  // of the source
        std::vector<std::string> cells;
    };
    std::vector<DrawnRow> picture;
    // Filled by Finish; Cell then sets "row" and "column" anew for each cell.
    Values values;
};

}  // namespace

namespace {

// Keyed by "n", the same name that TileTable writes into its rows, so that the review can look a
// row up. A type or color that can't be parsed becomes NORMAL or None.
TileKinds KindsOf(const Json& legend) {
    TileKinds kinds;
    const Json tiles = legend.value("tiles", Json::object());
    for (const Json& tile : tiles) {
        TileKind& kind = kinds[tile["n"]];
        kind.type = Engine::ParseEnum<TileType>(tile.value("t", "NORMAL")).value_or(TileType::NORMAL);
        kind.color = Engine::ParseEnum<TileColorType>(tile.value("c", "None")).value_or(TileColorType::None);
    }
    return kinds;
}

// A honey goal without a number asks for all that the board's pots pour.
void CountHoney(Gemvale::Serialization::AbstractWinConditionSO* goal,
                const Gemvale::Serialization::BoardDataSO& board) {
    // The casts give null for a null goal, so a board without one and empty parts need no check of
    // their own.
    if (auto* several = dynamic_cast<Gemvale::Serialization::CombinedWinConditionSO*>(goal);
        several && several->conditions) {
        for (const auto& part : *several->conditions) CountHoney(part.get(), board);
    }
    auto* honey = dynamic_cast<QP_DestroyHoneyBoardPieceWinConditionSO*>(goal);
    // A number given in the source stays as it is; only 0 is counted.
    if (honey && honey->minHoneyDestroyed == 0) honey->CalculateObjectives(board);
}

}  // namespace

std::string CompileLevel(std::string_view source, const Json& legend) {
    Json level = legend.value("level", Json::object());
    // Collects what comes before the first board. Each board copies it when it begins, and later
    // settings go to the newest board alone.
    Board common(legend);
    std::vector<Board> boards;
    std::istringstream lines{std::string(source)};
    std::string line;
    for (int number = 1; std::getline(lines, line); number++) {
        // A "#" starts a comment only in the first column; behind an indent it would be part of a
        // picture row.
        if (line.find_first_not_of(" \t\r") == std::string::npos || line[0] == '#') continue;
        try {
            if (line[0] == ' ' || line[0] == '\t') {
                // The first picture row opens a board by itself, so a level with a single board
                // needs no "board" line.
                if (boards.empty()) boards.push_back(common);
                boards.back().Row(line, number);
            } else if (Words(line)[0] == "board") {
                boards.push_back(common);
            } else if (Words(line)[0] == "level") {
                Merge(level, Engine::ParseJson(line.substr(5)));
            } else {
                (boards.empty() ? common : boards.back()).Setting(line);
            }
        } catch (const ContentError& error) {
            throw ContentError(InLine(number, error.what()));
        }
    }
    if (boards.empty()) throw ContentError("the level has no picture");
    // The index is the number of boards already in the list, and it decides the place of the new
    // one.
    for (Board& board : boards) level["bs"].push_back(board.Finish(int(level["bs"].size())));

    // Through the records, so that the file is what the game writes itself and can surely read.
    using namespace Gemvale::Serialization;
    std::shared_ptr<LevelDataSO> record;
    FileController::ReadJson(WithTagsFirst(level), &record, Engine::TypeOf<std::shared_ptr<LevelDataSO>>());
    for (const auto& board : record->Boards()) board->Check();
    for (const auto& board : *record->boardDatas) {
        // Must come before the review, which refuses a honey goal that still asks for 0.
        CountHoney(board->winCond.get(), *board);
        ReviewBoard(*board, KindsOf(legend));
    }
    return FileController::Serialize(*record);
}
