#include "engine/system/Audio.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "engine/TemporaryFolder.h"
#include "engine/content/Resources.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

using namespace Engine;

namespace {

using Names = std::vector<std::string>;

// Silence of this length, as the build renders sounds.
std::string Wave(double seconds) {
    const auto size = static_cast<std::uint32_t>(seconds * 44100) * 4;
    const auto number = [](std::uint32_t value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> 8 * i);
        return text;
    };
    return "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(2, 2) + number(44100, 4) +
           number(44100 * 4, 4) + number(4, 2) + number(16, 2) + "data" + number(size, 4) + std::string(size, '\0');
}

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        Files::Write(folder / "Sounds/Long.wav", Wave(1));
        Files::Write(folder / "Sounds/Short.wav", Wave(0.05));
        Files::Write(folder / "Sounds/Events.json", R"({
            "Main": {"MapMusic": {"sounds": ["Long"], "bus": "music", "loop": true, "fade": 0.05},
                     "HomeMusic": {"sounds": ["Long"], "bus": "music", "loop": true},
                     "GameMusic": {"sounds": ["Short"], "bus": "music", "loop": true, "fade": 0.05},
                     "MusicOff": {"mute": "music"}, "MusicOn": {"unmute": "music"},
                     "MusicFadeOut": {"stop": "music", "fade": 0.05}},
            "Board": {"Fall": {"sounds": ["Short", "Long"], "pitch": 0.1, "gap": 0}, "Tile*": {"sounds": ["Short"], "gap": 9},
                      "Wrong": {"sounds": 5, "colour": "red"}}})");
        Resources::SetFolders({folder / ""});
    }
    ~AudioTest() override {
        Audio::End();
        Resources::SetFolders(contentBefore);
    }

    // Lets time pass until these events sound.
    static void Await(const Names& events) {
        for (int i = 0; i < 1000 && Audio::Playing() != events; ++i) {
            Audio::Pump();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        EXPECT_EQ(Audio::Playing(), events);
    }

    TemporaryFolder folder;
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
    Audio::PostEvent("GameMusic");
    Audio::PostEvent("Fall");
    Audio::PostEvent("Fall");
    Audio::PostEvent("TileTouch");
    Audio::PostEvent("TileSwitch");
    EXPECT_EQ(Audio::Playing(), (Names{"GameMusic", "Fall", "Fall", "Tile*"}));
    Await({"GameMusic"});
    Audio::UnloadBank("Main");
    Audio::Suspend();
    Audio::Wake();
    Await({"GameMusic"});
    Audio::PostEvent("MusicFadeOut");
    Await({});
    EXPECT_EQ(log.Errors(), 2);
}

// The game holds back all sound until its first bank has come.
TEST_F(AudioTest, WithoutADeviceBanksStillArriveLater) {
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
    EXPECT_EQ(log.Errors(), 1);
    EXPECT_EQ(Audio::Playing(), Names{});
}
