// levels SOURCES OUTPUT: makes OUTPUT/Level_1.json of SOURCES/Level_1.txt, and so on. Each level is called like its
// file.
#include <iostream>
#include <nlohmann/json.hpp>

#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "levels/LevelSource.h"

int main(int count, char** arguments) {
    namespace Files = Engine::Files;
    if (count != 3) {
        std::cerr << "usage: levels SOURCES OUTPUT\n";
        return 2;
    }
    const std::string sources = arguments[1], output = arguments[2];
    int faults = 0;
    // Stands outside the try so that both handlers can name the file in work: first the legend,
    // then the level's source.
    std::string name = "legend.json";
    try {
        Engine::Json legend = Engine::ParseJson(Files::ReadText(Files::Join(sources, name)).value_or(""));
        for (const std::string& file : Files::List(sources)) {
            if (!file.ends_with(".txt")) continue;
            name = file;
            // An inner try lets a faulty level be reported and counted while the levels after it
            // still get compiled.
            try {
                const std::string id = file.substr(0, file.size() - 4);
                // One legend serves all levels, so its id is overwritten before each compile;
                // "Level_1.txt" gives "Level_1".
                legend["level"]["id"] = id;
                const std::string level =
                    CompileLevel(Files::ReadText(Files::Join(sources, file)).value_or(""), legend);
                const std::string target = Files::Join(output, id + ".json");
                // An unchanged level isn't written again and keeps its file time; a target that
                // can't be read counts as different.
                if (Files::ReadText(target) != level && !Files::Write(target, level)) faults++;
            } catch (const std::exception& error) {
                std::cerr << Files::Join(sources, name) << ": " << error.what() << "\n";
                faults++;
            }
        }
        // Else the game would go on with a last level that has been taken away.
        for (const std::string& file : Files::List(output)) {
            if (!file.starts_with("Level_") || !file.ends_with(".json")) continue;
            // "Level_3.json" loses five characters and becomes "Level_3.txt". Files without the
            // prefix or the ending were skipped above and stay.
            const std::string source = file.substr(0, file.size() - 5) + ".txt";
            if (!Files::Exists(Files::Join(sources, source))) Files::Delete(Files::Join(output, file));
        }
    } catch (const std::exception& error) {
        std::cerr << Files::Join(sources, name) << ": " << error.what() << "\n";
        faults++;
    }
    return faults ? 1 : 0;
}
