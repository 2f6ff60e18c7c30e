/*
 * Checks on a real file system that files are written whole or not at all, that failures are
 * reported and logged, and that archives can't write outside their folder. The settings are tested
 * on top of this, through the file in which they are kept. Each test that touches the disk works
 * in a temporary folder of its own, which is also where the settings are stored while it stands.
 */
#include "engine/system/Files.h"

#include <csignal>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/TemporaryFolder.h"
#include "engine/Zip.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"

using namespace Engine;

// The program may end at any moment while it saves; the next start must find one whole save.
TEST(Files, AKilledWriterLeavesTheOldFileOrTheNewOne) {
    const TemporaryFolder folder;
    const std::string path = folder / "saves/game.save";
    // Gives the first round a whole file to find, even if its writer is killed before it finishes
    // one.
    ASSERT_TRUE(Files::Write(path, std::string(500'000, 'a')));
    for (int round = 0; round < 10; ++round) {
        const pid_t writer = fork();
        if (writer == 0) {
            // The child never leaves this loop, so it can't run on into the rest of the tests;
            // only the kill ends it.
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : letter + 1) {
                Files::Write(path, std::string(500'000, letter));
            }
        }
        // Waits from 3 ms in the first round to 9.3 ms in the last, so the kill hits the writer at
        // different points.
        usleep(3'000 + 700 * round);
        kill(writer, SIGKILL);
        // The writer must be gone before the file is read, or it could still change it.
        waitpid(writer, nullptr, 0);
        const std::string content = Files::ReadBytes(path).value_or("");
        ASSERT_EQ(content.size(), 500'000u);
        // Each write uses a single letter, so a second one would betray a mixture of two saves.
        // The size is checked first, so there is a first letter to compare with.
        ASSERT_EQ(content.find_first_not_of(content[0]), std::string::npos);
    }
}

TEST(Files, SayWhenTheyFailAndReadWhatWasWritten) {
    const TemporaryFolder folder;
    const std::string path = folder / "texts/one.txt";
    EXPECT_EQ(Files::ReadText(path), std::nullopt);
    EXPECT_TRUE(Files::Write(path, "\xEF\xBB\xBFgr\xC3\xBC\xC3\x9F"));
    EXPECT_TRUE(Files::Append(path, "e\n"));
    // The literal is split because an "e" straight after \x9F would be read as another hex digit.
    // The three bytes of the mark at the start are gone from the text but count among the 11 bytes
    // below.
    EXPECT_EQ(Files::ReadText(path),
              "gr\xC3\xBC\xC3\x9F"
              "e\n");
    EXPECT_EQ(Files::ReadBytes(path)->size(), 11u);

    Log::Capture log;
    // Here a file stands where a folder is needed, and in the next line a folder where the file
    // should go.
    EXPECT_FALSE(Files::Write(folder / "texts/one.txt/below", "x"));
    EXPECT_FALSE(Files::Write(folder / "texts", "x"));
    EXPECT_EQ(log.Errors(), 2);
    EXPECT_EQ(Files::List(folder / "texts"), std::vector<std::string>{"one.txt"});
    EXPECT_EQ(Files::List(folder / ""), std::vector<std::string>{"texts"}) << "a failed write leaves nothing behind";
}

TEST(Files, AreDatedByTheGamesClock) {
    const TemporaryFolder folder;
    const std::int64_t time = Clock::ToTicks({2031, 2, 28, 23, 59, 59, 500});
    Clock::Set(time);
    Files::Write(folder / "file", "x");
    EXPECT_EQ(Files::LastWriteTime(folder / "file"), time);
    // Half a second after 23:59:59.5 on the last day of February is midnight on 1 March.
    Clock::Advance(0.5);
    Files::Touch(folder / "file");
    // Sets the clock free again before the check; the file keeps the date it was given.
    Clock::FollowSystem();
    EXPECT_EQ(Clock::ToText(*Files::LastWriteTime(folder / "file")), "2031-03-01T00:00:00");
}

TEST(Files, NamesFromOutsideStayInTheirFolder) {
    // Dots within a longer name are harmless; only a part that is "." or ".." as a whole is
    // refused.
    for (const char* name : {"a", "a/b.json", "..a/b..", "remote/chapter 1"})
        EXPECT_TRUE(Files::StaysInside(name)) << name;
    for (const char* name : {"", "/", "/a", "a//b", "a/", ".", "..", "../a", "a/../../b", "a/.", "a\\..\\b", "c:/a"}) {
        EXPECT_FALSE(Files::StaysInside(name)) << name;
    }
}

TEST(Files, UnzipWritesNothingOfAnArchiveThatLeavesTheFolder) {
    const TemporaryFolder folder;
    const std::string big(200'000, 'x');
    Zip(folder / "good.zip", {{"empty/", ""}, {"a/b/big.txt", big}, {"c.txt", "c"}});
    ASSERT_TRUE(Files::Unzip(folder / "good.zip", folder / "out"));
    EXPECT_EQ(Files::ReadBytes(folder / "out/a/b/big.txt"), big);
    EXPECT_TRUE(Files::FolderExists(folder / "out/empty"));

    Log::Capture log;
    // The good entry comes first, so its absence afterwards shows that all names are checked
    // before anything is written. From x/y the other one would land in the temporary folder
    // itself.
    Zip(folder / "bad.zip", {{"fine.txt", "1"}, {"../../evil.txt", "2"}});
    EXPECT_FALSE(Files::Unzip(folder / "bad.zip", folder / "x/y"));
    EXPECT_FALSE(Files::Exists(folder / "evil.txt"));
    EXPECT_FALSE(Files::Exists(folder / "x/y/fine.txt"));

    std::string damaged = *Files::ReadBytes(folder / "good.zip");
    // Changes a byte 13 places after the end of the name where it first occurs, so the name stays
    // readable and what follows it is damaged.
    damaged[damaged.find("big.txt") + 20] ^= 0x55;
    Files::Write(folder / "damaged.zip", damaged);
    EXPECT_FALSE(Files::Unzip(folder / "damaged.zip", folder / "out2"));
    EXPECT_FALSE(Files::Unzip(folder / "missing.zip", folder / "out2"));
    EXPECT_EQ(log.Errors(), 3);
}

TEST(Settings, OutliveTheProgramAndKeepTheirKind) {
    const TemporaryFolder folder;
    Settings::SetInt("lives", 5);
    Settings::SetFloat("volume", 0.1f);
    Settings::SetText("name", "Odalie \"O.\" \xC3\x9C");
    Settings::SetInt("gone", 1);
    Settings::Delete("gone");
    Settings::Flush();
    // Set after the flush, so reloading from the file must lose it.
    Settings::SetInt("unflushed", 1);
    Settings::Reload();
    EXPECT_EQ(Settings::GetInt("lives"), 5);
    EXPECT_EQ(Settings::GetFloat("volume"), 0.1f);
    EXPECT_EQ(Settings::GetText("name"), "Odalie \"O.\" \xC3\x9C");
    EXPECT_FALSE(Settings::Has("gone") || Settings::Has("unflushed"));
    // A number asked for as text counts as missing and gives the default.
    EXPECT_EQ(Settings::GetText("lives", "none"), "none");
    EXPECT_EQ(Settings::GetInt("missing", -1), -1);
    // The float is written in its short form, not as 0.100000001, and still reads back as the same
    // value.
    EXPECT_NE(Files::ReadText(folder / "settings.json")->find("\"volume\": 0.1\n"), std::string::npos);
}

TEST(Settings, ADamagedFileIsKeptAside) {
    const TemporaryFolder folder;
    const std::string damaged = "{\"lives\": 5, \"na";
    Files::Write(folder / "settings.json", damaged);
    Log::Capture log;
    // The number 5 stands before the break, but nothing is taken from a file that is damaged
    // anywhere, so the default comes back.
    EXPECT_EQ(Settings::GetInt("lives", 3), 3);
    EXPECT_EQ(log.Errors(), 1);
    Settings::SetInt("lives", 4);
    Settings::Flush();
    Settings::Reload();
    EXPECT_EQ(Settings::GetInt("lives"), 4);
    // The broken text is kept under another name, so the flush above could not overwrite it.
    EXPECT_EQ(Files::ReadText(folder / "settings.json.damaged-1"), damaged);
}
