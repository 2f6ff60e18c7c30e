/*
 * Turns a comma separated table into texts by key for one language and fills in placeholders when
 * a text is asked for. LoadLanguage() finds the column by the header, reads the main table row by
 * row, lays the added tables over it and then raises the event. Replacement values are kept apart
 * from the texts, so they outlast a change of language.
 */
#include "services/state/LocalizationManager.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/MadeAssets.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"

REGISTER_ENUM(SystemLanguage)
REGISTER_CLASS(LocalizationManager)

namespace {

// The holder is made by the first call and never freed, so it is usable from any static
// initialiser and until the very end of the run.
std::unique_ptr<LocalizationManager>& Slot() {
    static auto* const manager = new std::unique_ptr<LocalizationManager>();
    return *manager;
}
const Engine::Game::Reset forgetsTexts([] { Slot().reset(); });

void ReplaceAll(std::string& text, std::string_view what, std::string_view with) {
    // The search goes on behind what was put in, so a replacement is never replaced again. The
    // searched text must not be empty.
    for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) {
        text.replace(at, what.size(), with);
    }
}

// "@" in a cell is a comma that needs no quotes; quotes protect a separator and are never seen.
std::vector<std::string> CellsOf(std::string_view line, std::string_view splitter) {
    // There is one cell from the start, so even an empty line has a front().
    std::vector<std::string> cells(1);
    bool isQuoted = false;
    for (const char c : line) {
        if (c == '"') {
            isQuoted = !isQuoted;
        } else if (splitter.find(c) != std::string_view::npos && !(isQuoted && c == splitter.front())) {
            // Quotes protect the splitter's first character only. With "," the line a,"b,c"@d
            // gives two cells: a and b,c,d.
            cells.emplace_back();
        } else {
            cells.back() += c == '@' ? ',' : c;
        }
    }
    for (std::string& cell : cells) {
        ReplaceAll(cell, "<\\n>", "\n");
        ReplaceAll(cell, "<\\blank>", "");
    }
    return cells;
}

std::string_view TakeLine(std::string_view& rest) {
    const std::size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
    const std::string_view line = rest.substr(0, end);
    rest.remove_prefix(end);
    // Removing more than there is would be undefined, hence the 0 at the end of the text.
    // Otherwise a call takes at least one character, so loops until the rest is empty do end. A
    // line break ends the row even within quotes.
    rest.remove_prefix(rest.starts_with("\r\n") ? 2 : rest.empty() ? 0 : 1);
    return line;
}

}  // namespace

LocalizationManager* LocalizationManager::Instance() {
    if (!Slot()) {
        // The slot is filled before English is loaded, so a call of Instance() during the loading
        // finds this object.
        Slot() = Engine::MadeAssets::TakeOver(Engine::CreateAsset<LocalizationManager>());
        Slot()->AddReplacementVar("BLANK", "");
        Slot()->AddReplacementVar("NEW_LINE", "\n");
        Slot()->LoadLanguage("english");
    }
    return Slot().get();
}

void LocalizationManager::AddReplacementVar(const std::string& name, const std::string& value) {
    replacementVars["[$" + name + "]"] = value;
}

// Copies the text piece by piece. In "Hi [$ANNA]!" begin is 3 and end is 9; the value goes in for
// those 7 characters, and the search goes on at 10. Values are not searched for further
// placeholders.
std::string LocalizationManager::GetText(const std::string& key) const {
    const auto found = texts.find(key);
    if (found == texts.end()) return key;
    const std::string& text = found->second;
    std::string result;
    std::size_t at = 0;
    while (true) {
        const std::size_t begin = text.find("[$", at);
        const std::size_t end = begin == std::string::npos ? begin : text.find(']', begin + 2);
        // Without a further "[$", or without its "]", the rest is plain text.
        if (end == std::string::npos) return result + text.substr(at);
        const std::string placeholder = text.substr(begin, end + 1 - begin);
        // Has to come before the lookup, since it may add the very name that is missing. It must
        // not reload the texts, because the text being read still lies in their map. A name that
        // stays unknown is shown as its placeholder.
        if (!replacementVars.contains(placeholder) && registerNames) registerNames();
        const auto value = replacementVars.find(placeholder);
        result.append(text, at, begin - at).append(value == replacementVars.end() ? placeholder : value->second);
        at = end + 1;
    }
}

bool LocalizationManager::LoadLanguage(SystemLanguage language, bool force) {
    const std::string name = Engine::NameOf(language);
    // An empty set of texts counts as not loaded, so a language whose column was missing can be
    // tried again without force.
    if (!force && name == currentLanguage && hasLanguageLoaded()) return false;
    currentLanguage = name;
    const std::string path = PathOnResources + TextFileName;
    const auto* table = Engine::Load<Engine::TextAsset>(path);
    if (!table) {
        Engine::Log::Error("LocalizationManager.LoadLanguage(" + name + "): " + path + " file not found");
        return false;
    }
    // ReadRow() takes a key that is there already for a duplicate and keeps its old text, so the
    // former language has to go first.
    texts.clear();

    std::string_view rest = table->text;
    const auto header = CellsOf(TakeLine(rest), TextFileSplitter);
    const auto column = std::find(header.begin(), header.end(), Engine::ToUpper(name));
    if (column == header.end()) return false;
    while (!rest.empty()) ReadRow(TakeLine(rest), column - header.begin(), path);
    // Read again at each change of language, in the order they were added, so the last one wins
    // where they share a key.
    for (const std::string& added : addedTables) ReadAddedTable(added);
    OnLanguageChanged();
    return true;
}

void LocalizationManager::AddTable(const std::string& path) {
    // Remembered even when the table isn't found now; the next language load tries it again.
    addedTables.push_back(path);
    ReadAddedTable(path);
}

void LocalizationManager::ReadAddedTable(const std::string& path) {
    const auto* table = Engine::Load<Engine::TextAsset>(path);
    if (!table) return;
    std::string_view rest = table->text;
    const auto header = CellsOf(TakeLine(rest), TextFileSplitter);
    const auto language = std::ranges::find(header, Engine::ToUpper(currentLanguage));
    // Column 0 holds the keys, so 1 is the first language: KEY,ENGLISH,SPANISH gives ENGLISH to a
    // French player.
    const std::size_t column = language == header.end() ? 1 : std::size_t(language - header.begin());
    while (!rest.empty()) {
        const auto cells = CellsOf(TakeLine(rest), TextFileSplitter);
        if (column < cells.size()) texts[cells.front()] = cells[column];
    }
}

// The first row of a key wins, and later ones are only logged. A row that ends before the column
// is logged too, but a cell that is there and empty is stored as an empty text.
void LocalizationManager::ReadRow(std::string_view line, std::size_t column, const std::string& path) {
    const auto cells = CellsOf(line, TextFileSplitter);
    const std::string& key = cells.front();
    if (key.empty()) return;
    if (HasKey(key)) {
        Engine::Log::Error("LocalizationManager.LoadLanguage(" + currentLanguage + "): Duplicated key '" + key +
                           "' on language: " + Engine::ToUpper(currentLanguage));
    } else if (column < cells.size()) {
        texts[key] = cells[column];
    } else {
        Engine::Log::Error(key + " key in " + path + " has empty value in the selected language" + currentLanguage);
    }
}

SystemLanguage LocalizationManager::ToSystemLanguage(std::string_view code) {
    static const std::map<std::string, SystemLanguage> languages{
        {"es", SystemLanguage::Spanish},    {"spanish", SystemLanguage::Spanish},
        {"en", SystemLanguage::English},    {"english", SystemLanguage::English},
        {"fr", SystemLanguage::French},     {"french", SystemLanguage::French},
        {"de", SystemLanguage::German},     {"german", SystemLanguage::German},
        {"it", SystemLanguage::Italian},    {"italian", SystemLanguage::Italian},
        {"ch", SystemLanguage::Chinese},    {"chinese", SystemLanguage::Chinese},
        {"jp", SystemLanguage::Japanese},   {"japanese", SystemLanguage::Japanese},
        {"ko", SystemLanguage::Korean},     {"korean", SystemLanguage::Korean},
        {"po", SystemLanguage::Portuguese}, {"portuguese", SystemLanguage::Portuguese}};
    // Capitals don't matter. Test has no code here, so "test" gives English; it can be loaded by
    // its enumerator only.
    const auto found = languages.find(Engine::ToLower(code));
    return found == languages.end() ? SystemLanguage::English : found->second;
}

std::string LocalizationManager::NormalizeLanguage(std::string_view code) {
    return Engine::NameOf(ToSystemLanguage(code));
}
