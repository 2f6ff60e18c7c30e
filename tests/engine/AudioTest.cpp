/*
 * Plays generated sounds through the audio system and checks the result in two ways: by the names
 * of the events that sound, and by the levels that SDL's disk driver writes to a file. The fixture
 * writes the sounds and an event list, and each test posts events by name. Time is real here and
 * sound moves on through Pump, so the helpers pump and sleep in turn until the expected state
 * comes or their patience ends.
 */
#include "engine/system/Audio.h"

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <thread>

#include <SDL_events.h>
#include <gtest/gtest.h>

#include "engine/TemporaryFolder.h"
#include "engine/content/Resources.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

using namespace Engine;

namespace {

using Names = std::vector<std::string>;

// As the build renders sounds: tenths of a second, each of one level.
std::string Wave(const std::vector<int>& levels) {
    // Bytes in a tenth of a second: 4410 frames at 44100 Hz, each of two channels with 2 bytes.
    constexpr std::uint32_t tenth = 4410 * 4;
    const auto size = static_cast<std::uint32_t>(levels.size()) * tenth;
    const auto number = [](std::uint32_t value, int bytes) {
        std::string text;
        // Lowest byte first, as WAVE files want it: 44100, which is 0xAC44, begins with 44 and
        // then AC.
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> 8 * i);
        return text;
    };
    std::string wave = "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(2, 2) +
                       number(44100, 4) + number(44100 * 4, 4) + number(4, 2) + number(16, 2) + "data" +
                       number(size, 4);
    for (const int level : levels) {
        // Level 12 becomes the sample 1200. Both channels get the same value, and Hear divides by
        // 100 again.
        const std::string sample = number(static_cast<std::uint32_t>(level) * 100, 2);
        for (std::uint32_t i = 0; i < tenth; i += 2) wave += sample;
    }
    return wave;
}

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        // Long is a second of silence and Short a tenth of one. Stairs climbs a level each half
        // second, in step with the five phrases of Walk, so a level tells the place in the music.
        Files::Write(folder / "Sounds/Long.wav", Wave(std::vector(10, 0)));
        Files::Write(folder / "Sounds/Short.wav", Wave({0}));
        Files::Write(folder / "Sounds/Stairs.wav",
                     Wave({1, 1, 1, 1, 1, 2, 2, 2, 2, 2, 3, 3, 3, 3, 3, 4, 4, 4, 4, 4, 5, 5, 5, 5, 5}));
        for (const int level : {12, 15, 18})
            Files::Write(folder / ("Sounds/Tune" + std::to_string(level) + ".wav"), Wave({level}));
        Files::Write(folder / "Sounds/Events.json", R"({
            "Main": {"MapMusic": {"sounds": ["Long"], "bus": "music", "loop": true, "fade": 0.05},
                     "HomeMusic": {"sounds": ["Long"], "bus": "music", "loop": true},
                     "GameMusic": {"sounds": ["Short"], "bus": "music", "loop": true, "fade": 0.05},
                     "MusicOff": {"mute": "music"}, "MusicOn": {"unmute": "music"},
                     "MusicFadeOut": {"stop": "music", "fade": 0.05},
                     "Walk": {"sounds": ["Stairs"], "bus": "music", "loop": true, "phrases": 5},
                     "Level": {"sounds": ["Tune12", "Tune15"], "moods": {"night": ["Tune18"]}, "order": "turns", "bus": "music",
                               "loop": true},
                     "Won": {"stop": "music", "next": "Level"}, "Day": {"mood": "day"}, "Night": {"mood": "night"},
                     "Fanfare": {"sounds": ["Long"], "duck": 0.4}},
            "Board": {"Fall": {"sounds": ["Short", "Long"], "pitch": 0.1, "gap": 0}, "Tile*": {"sounds": ["Short"], "gap": 9},
                      "Wrong": {"sounds": 5, "colour": "red"}}})");
        Resources::SetFolders({folder / ""});
    }
    ~AudioTest() override {
        // The sound ends before the folders it was read from are changed back.
        Audio::End();
        Resources::SetFolders(contentBefore);
    }

    // Lets time pass until these events sound.
    static void Await(const Names& events) {
        // Gives up after 1000 rounds, at least two seconds; the check below then reports what
        // sounds instead. Order counts in the comparison.
        for (int i = 0; i < 1000 && Audio::Playing() != events; ++i) {
            Audio::Pump();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        EXPECT_EQ(Audio::Playing(), events);
    }

    // Lets time pass until a level of at least "least" hundreds, and at most "most", has been heard for a moment.
    int Hear(int least, int most) {
        // Needs SDL_DISKAUDIOFILE to be set, and the device to be writing there. Reading starts
        // where the last call stopped, so older sound is not heard twice.
        std::ifstream recorded(std::getenv("SDL_DISKAUDIOFILE"), std::ios::binary);
        recorded.seekg(heard);
        int last = -1, lasting = 0;
        for (int i = 0; i < 5000; ++i) {
            Audio::Pump();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            recorded.clear();
            for (std::int16_t samples[2]; recorded.read(reinterpret_cast<char*>(samples), sizeof samples);) {
                heard += sizeof samples;
                // Rounds to the nearest hundred, so that 480 counts as 5.
                const int level = (samples[0] + 50) / 100;
                lasting = level == std::exchange(last, level) ? lasting + 1 : 0;
                // Asks for 401 equal frames in a row, about 9 ms, so levels passed briefly during
                // a fade do not count. After 5000 rounds the answer is -1.
                if (lasting == 400 && least <= level && level <= most) return level;
            }
            recorded.clear();
            // The end of the file may have cut a frame in two. Going back to the last whole one
            // lets it be read again once the rest is written.
            recorded.seekg(heard);
        }
        return -1;
    }

    TemporaryFolder folder;
    std::streamoff heard = 0;
    // Filled before the constructor's body runs, so it still holds the folders from before the
    // change.
    const std::vector<std::string> contentBefore = Resources::Folders();
};

}  // namespace

TEST_F(AudioTest, OneMusicAtATimeAndManyEffects) {
    Log::Capture log;
    Audio::Start();
    EXPECT_EQ(log.Errors(), 2) << "both mistakes in the file";
    Audio::PostEvent("HomeMusic");
    Audio::PostEvent("MapMusic");
    EXPECT_EQ(Audio::Playing(), Names{"MapMusic"});
    Audio::PostEvent("MusicOff");
    // Muted music still counts as playing. With no gap, Fall sounds twice; both Tile events share
    // one pattern with a gap of 9, so the second is dropped.
    Audio::PostEvent("GameMusic");
    Audio::PostEvent("Fall");
    Audio::PostEvent("Fall");
    Audio::PostEvent("TileTouch");
    Audio::PostEvent("TileSwitch");
    EXPECT_EQ(Audio::Playing(), (Names{"GameMusic", "Fall", "Fall", "Tile*"}));
    Await({"GameMusic"});
    // Music that already sounds must survive the loss of its bank as well as a pause, and can
    // still be stopped afterwards.
    Audio::UnloadBank("Main");
    Audio::Suspend();
    Audio::Wake();
    Await({"GameMusic"});
    Audio::PostEvent("MusicFadeOut");
    Await({});
    EXPECT_EQ(log.Errors(), 2);
}

TEST_F(AudioTest, MusicGoesOnTakesTurnsAndMakesWay) {
    setenv("SDL_DISKAUDIOFILE", (folder / "Heard.raw").c_str(), 1);
    const char* set = std::getenv("SDL_AUDIODRIVER");
    // Copied into a string, because the pointer from getenv may not outlive the setenv below. The
    // driver is chosen only for Start and then put back.
    const std::optional<std::string> driver = set ? std::optional<std::string>(set) : std::nullopt;
    setenv("SDL_AUDIODRIVER", "disk", 1);
    Audio::Start();
    driver ? setenv("SDL_AUDIODRIVER", driver->c_str(), 1) : unsetenv("SDL_AUDIODRIVER");

    Audio::PostEvent("Walk");
    EXPECT_EQ(Hear(2, 2), 2);
    Audio::PostEvent("Won");
    EXPECT_EQ(Hear(0, 0), 0);
    Audio::PostEvent("Walk");
    // Hear takes the first steady level from 1 to 5, so at least 2 means that the first step of
    // Stairs was not played again.
    EXPECT_GE(Hear(1, 5), 2) << "it begins anew";
    Audio::PostEvent("MusicOff");
    EXPECT_EQ(Hear(0, 0), 0);
    Audio::PostEvent("MusicOn");
    EXPECT_GE(Hear(1, 5), 1);

    Audio::PostEvent("Level");
    const int first = Hear(12, 18);
    Audio::PostEvent("Won");
    EXPECT_EQ(Hear(0, 0), 0);
    Audio::PostEvent("Level");
    const int second = Hear(12, 18);
    // The first tune may be either one, but the next must be the other: 12 + 15 in both orders.
    EXPECT_EQ(first + second, 12 + 15) << "each level has the next tune";
    Audio::PostEvent("Night");
    EXPECT_EQ(Hear(18, 18), 18);
    Audio::PostEvent("Day");
    // Back by day, the same tune returns; a change of mood does not use up a turn.
    EXPECT_EQ(Hear(12, 15), second);
    Audio::PostEvent("Fanfare");
    // Ducking multiplies by 0.4: 12 becomes 4.8, heard as 5, and 15 becomes 6. Fanfare itself is
    // silent, so only the music is measured.
    const int ducked = second == 12 ? 5 : 6;
    EXPECT_EQ(Hear(ducked, ducked), ducked);

    // The device is unplugged, and there is another.
    setenv("SDL_DISKAUDIOFILE", (folder / "HeardThere.raw").c_str(), 1);
    // The new device writes to a new file, which has to be read from its start.
    heard = 0;
    SDL_Event loss{.type = SDL_AUDIODEVICEREMOVED};
    // SDL gives opened devices numbers from 2 upwards, so this names the first one.
    loss.adevice.which = 2;
    SDL_PushEvent(&loss);
    Audio::Pump();
    EXPECT_EQ(Hear(second, second), second);
}

TEST_F(AudioTest, AnEffectThatHasEndedHoldsNoMusicBack) {
    using namespace std::chrono_literals;
    Audio::Start();
    Audio::PostEvent("Level");
    Await({"Level"});
    std::this_thread::sleep_for(100ms);  // now its sound is there, and the next time it begins at once
    Audio::PostEvent("MusicFadeOut");
    // Pumps for at least 200 ms, well beyond the fade of 50 ms, so the music is gone before the
    // effect starts.
    for (int i = 0; i < 20; ++i, std::this_thread::sleep_for(10ms)) Audio::Pump();
    Audio::PostEvent("TileTouch");
    std::this_thread::sleep_for(100ms);
    Audio::Pump();
    std::this_thread::sleep_for(400ms);  // one long frame, in which the effect ends
    Audio::PostEvent("Level");
    Await({"Level"});
}

// The game holds back all sound until its first bank has come.
TEST_F(AudioTest, WithoutADeviceBanksStillArriveLater) {
    // Start is not called in this test. Answers must come from Pump and not from within
    // LoadBankAsync, and a bank that does not exist gets an answer too.
    Names answers;
    const auto note = [&](const std::string& bank, std::uint32_t, Audio::BankResult result) {
        answers.push_back(bank + " " + Audio::NameOf(result));
    };
    Audio::LoadBankAsync("Main", note);
    Audio::LoadBankAsync("Missing", note);
    EXPECT_EQ(answers, Names{});
    Audio::Pump();
    Audio::Pump();
    EXPECT_EQ(answers, (Names{"Main Success", "Missing UnknownBank"}));
    Log::Capture log;
    Audio::PostEvent("MapMusic");
    Audio::PostEvent("Unknown");
    Audio::PostEvent("Unknown");
    // Capturing began after the loading, so this counts the posts alone: an unknown name is
    // reported once, however often it is posted, and a known one without a device is no error.
    EXPECT_EQ(log.Errors(), 1);
    EXPECT_EQ(Audio::Playing(), Names{});
}
