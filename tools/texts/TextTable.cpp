/*
 * Joins comma-separated tables into one, with a row for each key and a column for each language.
 * Add splits the lines into cells and collects them by key and language, and ToText writes out
 * what has gathered so far. Tables may differ in their languages, so gaps are filled with English,
 * which each table must have.
 */
#include "TextTable.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace {

// A quote only switches whether commas separate, and is itself dropped: A,"Hi, you" gives A and
// Hi, you. So no cell holds a quote, and ToText can wrap texts without escaping.
std::vector<std::string> CellsOf(const std::string& line) {
    std::vector<std::string> cells(1);
    bool isQuoted = false;
    for (const char c : line) {
        if (c == '"') {
            isQuoted = !isQuoted;
        } else if (c == ',' && !isQuoted) {
            cells.emplace_back();
        } else {
            cells.back() += c;
        }
    }
    return cells;
}

// Placeholders, colours and line breaks are not seen.
std::size_t SeenLength(const std::string& text) {
    std::size_t length = 0;
    char awaited = 0;
    for (const char c : text) {
        if (awaited) {
            if (c == awaited) awaited = 0;
        } else if (const auto kind = std::string_view("<[{").find(c); kind != std::string_view::npos) {
            // Both strings list the brackets in the same order, so the index of the opening one
            // finds its partner. An opening bracket without a partner hides the rest of the text.
            awaited = ">]}"[kind];
        } else if ((c & 0xC0) != 0x80) {
            length++;
        }
    }
    return length;
}

std::string Longer(const std::string& text) {
    constexpr std::string_view filler = " oh ah eh ih uh";
    std::string longer = text;
    // A third, rounded up: 4 seen characters give 2. The loop runs once more than that for the
    // filler's leading space, so "Play" becomes "Play oh". Texts with nothing to see stay as they
    // are.
    const std::size_t extra = (SeenLength(text) + 2) / 3;
    for (std::size_t i = 0; extra > 0 && i <= extra; i++) longer += filler[i % filler.size()];
    // The size is compared so that only a space from the filler is cut, never one that ends the
    // text itself.
    if (longer.size() > text.size() && longer.back() == ' ') longer.pop_back();
    return longer;
}

}  // namespace

void TextTable::Add(const std::string& file, const std::string& table) {
    std::istringstream lines(table);
    std::string line;
    std::getline(lines, line);
    const std::vector<std::string> header = CellsOf(line);
    if (header.size() < 2 || header[0] != "KEY" || header[1] != "ENGLISH") {
        throw std::runtime_error(file + ":1: a table begins with KEY,ENGLISH");
    }
    for (std::size_t column = 2; column < header.size(); column++) {
        if (std::ranges::count(languages, header[column]) == 0) languages.push_back(header[column]);
    }
    // Blank lines are skipped but still counted, so the places in messages match the file.
    for (int number = 2; std::getline(lines, line); number++) {
        if (line.empty()) continue;
        const std::string place = file + ":" + std::to_string(number);
        const std::vector<std::string> cells = CellsOf(line);
        if (cells.size() != header.size()) throw std::runtime_error(place + ": not one text for each language");
        // Leaves an existing row untouched, so its place can still tell where the key came first.
        const auto [row, isNew] = rows.try_emplace(cells[0], Row{place});
        if (!isNew) throw std::runtime_error(place + ": " + cells[0] + " already stands in " + row->second.place);
        for (std::size_t column = 1; column < cells.size(); column++) row->second.texts[header[column]] = cells[column];
    }
}

std::string TextTable::ToText() const {
    std::string table = "KEY";
    for (const std::string& language : languages) table += "," + language;
    table += ",TEST\n";
    for (const auto& [key, row] : rows) {
        const std::string& english = row.texts.at("ENGLISH");
        table += key;
        for (const std::string& language : languages) {
            // English stands in only where the row's table lacks the language's column. An empty
            // cell counts as a text and stays empty.
            table += ",\"" + (row.texts.contains(language) ? row.texts.at(language) : english) + "\"";
        }
        table += ",\"" + Longer(english) + "\"\n";
    }
    return table;
}
