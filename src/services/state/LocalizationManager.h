#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/content/Resources.h"
#include "engine/objects/Event.h"

// The languages that a table of texts can have a column for. Test has longer words than any other: it shows where a
// screen has too little room.
BOOST_DEFINE_ENUM_CLASS(SystemLanguage, English, Spanish, French, German, Italian, Chinese, Japanese, Korean,
                        Portuguese, Test)

// Every visible text of the game by its key, from the table "texts". See assets/README.md for its form.
class LocalizationManager : public Engine::Asset {
public:
    // Loads English on first use.
    static LocalizationManager* Instance();

    Engine::Event<> OnLanguageChanged;
    // Set by the characters: registers what lines may call people whom nobody has met yet.
    static inline void (*registerNames)() = nullptr;

    // The key itself when there is no such text. "[$NAME]" in a text stands for what was registered under NAME.
    std::string GetText(const std::string& key) const;
    bool HasKey(const std::string& key) const { return texts.contains(key); }
    void AddReplacementVar(const std::string& name, const std::string& value);

    // False when the language is loaded already, or can't be; force reads the table again.
    bool LoadLanguage(SystemLanguage language, bool force = false);
    bool LoadLanguage(std::string_view code, bool force = false) { return LoadLanguage(ToSystemLanguage(code), force); }
    std::string GetLanguageLoaded() const { return currentLanguage; }
    bool hasLanguageLoaded() const { return !texts.empty(); }
    // Its texts take the place of those that are there. Where it lacks the language, its first one has to do.
    void AddTable(const std::string& path);

    // "en" or "english"; English for what it doesn't know.
    static SystemLanguage ToSystemLanguage(std::string_view code);
    static std::string NormalizeLanguage(std::string_view code);

private:
    void ReadRow(std::string_view line, std::size_t column, const std::string& path);
    void ReadAddedTable(const std::string& path);

    std::string PathOnResources;
    std::string TextFileName = "texts";
    std::string TextFileSplitter = ",";
    std::map<std::string, std::string> replacementVars;  // by the whole placeholder
    std::string currentLanguage;
    std::unordered_map<std::string, std::string> texts;
    std::vector<std::string> addedTables;

    BOOST_DESCRIBE_CLASS(LocalizationManager, (Engine::Asset), (), (),
                         (PathOnResources, TextFileName, TextFileSplitter))
};
