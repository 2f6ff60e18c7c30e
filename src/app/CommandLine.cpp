/*
 * Turns the words after the program's name into a CommandLine, and keeps the help text that goes
 * with them. Parse walks the words once from left to right, and an option that needs a value also
 * takes the word behind it. Numbers pass through one strict reader, then through the limits of
 * their option. Whatever can't be understood becomes a std::invalid_argument, which main prints
 * before it ends with 2. Rules between options wait until the loop is done, so the order of the
 * words doesn't matter to them.
 */
#include "app/CommandLine.h"

#include <charconv>
#include <stdexcept>

#include "engine/system/Files.h"

// The developers' part is added under the same flag by which Parse accepts those options, so the
// two must change together.
std::string CommandLine::Help(bool isDebugBuild) {
    const std::string common = R"(vardenne: a match-3 game with a country hotel to restore

  --size 720x1280       size of the window, or of the screen that stands in for it
  --data DIR            where the player's files go
  --content DIR         a content folder that is searched before the game's own

For test runs:
  --headless            no window, as fast as possible, each frame exactly 1/60 s
  --fps N               without a window: each frame is 1/N s
  --seed N              the same seed and the same input give the same game
  --seconds N           end after so much game time
  --screenshot FILE     write the last frame as a PNG picture; works without a window too
  --level N             start directly in level N, with a new player unless --data names one
  --autoplay            an automatic player plays the level
  --moves "4,2 Right; 3,3 Tap"   makes each move when the board is at rest: row, column, and one of Left, Right, Top,
                        Bottom and Tap; the second tap on a special tile sets it off.
                        With --headless the program ends with the level, or when the board rests after the last move,
                        and prints one line of JSON about it.
  --help                this text
)";
    if (!isDebugBuild) return common;
    return common + R"(
For developers:
  --automation          open the screen from which the bots are started
  --automation PRESET   the bots play, with a new player unless --data names one: Story (any choices), StoryA, StoryB,
                        StoryC (always that variant), Endings (each level is left, continued, lost, won), LevelsOnly.
                        With --headless the program ends with the story, and prints one line of JSON about it;
                        it fails when the bots are stuck or an error was logged.
  --screenshots DIR     keep a numbered picture every two seconds, named like 00041-Story-Monday-Yard_Sign.png
  --every SECONDS       or so often
  --matching TEXT       only those whose name contains this: Story for all cut-scenes, Story-Monday, Game-7
)";
}

namespace {

// Reads the whole text as a number that isn't negative; the option's name is only for the message.
template <class T>
T Number(const std::string& option, const std::string& text) {
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // std::from_chars stops at the first character that doesn't fit, so "12x" leaves end before
    // the x and is refused, as is empty text. The negated comparison also refuses a NaN, which
    // value < 0 would let through.
    if (error != std::errc() || end != text.data() + text.size() || !(value >= T(0))) {
        throw std::invalid_argument(option + " takes a number, not \"" + text + "\"");
    }
    return value;
}

}  // namespace

CommandLine CommandLine::Parse(const std::vector<std::string>& words, bool isDebugBuild) {
    CommandLine line;
    for (std::size_t i = 0; i < words.size(); i++) {
        const std::string& option = words[i];
        // Moves the loop's own index on, so the value isn't read as an option afterwards. The
        // reference named option still points to the option's word.
        const auto next = [&]() -> const std::string& {
            if (i + 1 >= words.size()) throw std::invalid_argument(option + " needs a value");
            return words[++i];
        };
        if (option == "--help") {
            line.help = true;
        } else if (option == "--headless") {
            line.headless = true;
        } else if (option == "--fps") {
            line.frameRate = Number<float>(option, next());
            // Number lets 0 through, but Play divides by the frame rate, so the lower limit
            // matters.
            if (line.frameRate < 1 || line.frameRate > 1000) throw std::invalid_argument("--fps goes from 1 to 1000");
        } else if (option == "--seed") {
            line.seed = Number<std::uint64_t>(option, next());
        } else if (option == "--seconds") {
            line.seconds = Number<float>(option, next());
        } else if (option == "--size") {
            const std::string& size = next();
            const std::size_t cross = size.find('x');
            if (cross == std::string::npos)
                throw std::invalid_argument("--size is written like 720x1280, not \"" + size + "\"");
            // For 720x1280 the cross is at 3: the width is read from "720", the height from
            // "1280". In "720x" the height is empty text, and Number refuses it.
            line.width = Number<int>(option, size.substr(0, cross));
            line.height = Number<int>(option, size.substr(cross + 1));
            if (line.width < 100 || line.height < 100 || line.width > 8192 || line.height > 8192) {
                throw std::invalid_argument("--size goes from 100x100 to 8192x8192");
            }
        } else if (option == "--screenshot") {
            line.screenshot = next();
        } else if (option == "--content") {
            line.content = next();
            if (!Engine::Files::FolderExists(line.content))
                throw std::invalid_argument("--content needs a folder that exists, not \"" + line.content + "\"");
        } else if (option == "--level") {
            line.level = Number<int>(option, next());
        } else if (option == "--autoplay") {
            line.autoplay = true;
        } else if (option == "--moves") {
            line.moves = next();
        } else if (option == "--data") {
            line.data = next();
        } else if (isDebugBuild && option == "--automation") {
            // The one option whose value may be left out. In "--automation --headless" the next
            // word begins with "--", so the preset becomes an empty string and the loop reads
            // --headless as usual. Empty is not the same as unset: it still asks for automation.
            line.automation = i + 1 < words.size() && !words[i + 1].starts_with("--") ? next() : "";
        } else if (isDebugBuild && option == "--screenshots") {
            line.screenshots = next();
        } else if (isDebugBuild && option == "--every") {
            line.every = Number<float>(option, next());
            if (line.every < 0.01f) throw std::invalid_argument("--every begins at 0.01");
        } else if (isDebugBuild && option == "--matching") {
            line.matching = next();
        } else {
            throw std::invalid_argument("\"" + option + "\" is no option of vardenne; --help lists them");
        }
    }
    // This asks whether a level was given, not whether it is above 0, so --level 0 counts as
    // given.
    if (!line.level && (line.autoplay || !line.moves.empty())) {
        throw std::invalid_argument("--autoplay and --moves need a --level");
    }
    if (line.level && line.automation) throw std::invalid_argument("--level and --automation exclude each other");
    return line;
}
