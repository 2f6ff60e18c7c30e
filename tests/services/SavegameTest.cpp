/*
 * Checks that the player's progress outlasts restarts, failed writes, damaged files and a killed
 * process. The tests change Savegame::Current(), call Save() and then look at the file itself, or
 * call Restart() and look at what was loaded from it. Damaged or old content is encrypted here
 * with the DataStore key and written straight into the file, so these tests depend on the same key
 * and form as DataStore. A new game has 1000 coins unless a table says otherwise, which is how
 * several tests recognize that nothing was loaded.
 */
#include "services/state/Savegame.h"

#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <random>

#include "engine/system/Crypto.h"
#include "engine/system/FolderLock.h"
#include "services/ServicesTest.h"
#include "services/state/DataStore.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/ServiceKeys.h"
#include "services/state/TweaksSystem.h"

using Engine::Files::Exists;
using Engine::Files::ReadText;
using GameContext = Savegame::GameContext;

namespace {

class SavegameTest : public ServicesTest {
protected:
    // Set when the fixture is constructed, before SetUp runs, so folder must have its value by
    // then.
    std::string file = folder / "savegame.tsg";
};

TEST_F(SavegameTest, ANewPlayerHasTheCoinsOfTheTable) {
    WriteContent("Data/tweaks_local.tsv", "Type\tName\tValue\nint\tInitialCoins\t777\n");
    Engine::Settings::SetFloat("starsVariant", 1);
    // The table is read before the coins are asked for, so that 777 takes the place of the usual
    // 1000.
    TweaksSystem::Load();
    Engine::Game::Frame(0.02f);
    EXPECT_EQ(Savegame::Current().coins, 777);
    EXPECT_TRUE(PellwynBlackboard::Instance()->IsFirstSession());
    // Looking at a new savegame doesn't write it; that takes a Save.
    EXPECT_FALSE(Exists(file));
}

TEST_F(SavegameTest, EverythingIsThereAfterARestart) {
    Savegame::Current().coins = 250;
    Savegame::Current().currentChapter = 2;
    Savegame::Current().customizedItems["Bench"] = {2, {true, false, true}};
    // Letters beyond ASCII and quotation marks have to pass through the JSON unharmed.
    Savegame::Current().GetCharacterSavedInfo("cook_1").customName = "Zoë \"Z\"";
    Savegame::Current().powerUps[Savegame::PowerupType::ExtraBombs].amount = 3;
    Savegame::Current().storyProgressMainCompanion.characterPersistentId = "cook_1";
    Savegame::Current().SetOpenNodesIDs({{"a", "b"}});
    Savegame::Current().SetNextLevel(7);
    auto& challenge =
        Savegame::Current().GetProgressionInfo<Savegame::EndLevelContentProgressionInfo>(GameContext::EndLevelContent);
    // The next level is counted from 1 within this list, so 2 means the second entry, level 17. In
    // the normal progression the number is the level itself, so 7 leads to Level_7.
    challenge.levelsIdxs = {42, 17};
    challenge.endTime = 638'000'000'000'000'000;
    challenge.nextLevel = 2;
    Savegame::Current().Save();
    // The first Save finds no file to replace, the second one does. Neither may leave the
    // temporary file behind.
    Savegame::Current().Save();
    EXPECT_FALSE(Exists(folder / "savegameTmp.tsg"));

    Restart();
    EXPECT_EQ(Savegame::Current().coins, 250);
    EXPECT_FALSE(PellwynBlackboard::Instance()->IsFirstSession());
    EXPECT_EQ(Savegame::Current().customizedItems["Bench"].selectedSkinIdx, 2);
    EXPECT_EQ(Savegame::Current().customizedItems["Bench"].purchasedSkins, (std::array{true, false, true}));
    EXPECT_EQ(Savegame::Current().GetCharacterSavedInfo("cook_1").customName, "Zoë \"Z\"");
    EXPECT_EQ(Savegame::Current().powerUps[Savegame::PowerupType::ExtraBombs].amount, 3);
    EXPECT_EQ(Savegame::Current().storyProgressMainCompanion.characterPersistentId, "cook_1");
    // A field that wasn't set has to come back as missing, not as an empty text.
    EXPECT_FALSE(Savegame::Current().storyProgressMainCompanion.expressionPersistentId);
    EXPECT_EQ(Savegame::Current().OpenNodesIDs(), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(PellwynBlackboard::Instance()->PathForNextLevel(), "Levels/Level_7");
    EXPECT_EQ(PellwynBlackboard::Instance()->PathForNextLevel(GameContext::EndLevelContent), "Levels/Level_17");
    // After a challenge's last level there is none.
    Savegame::Current().SetNextLevel(3, GameContext::EndLevelContent);
    EXPECT_EQ(PellwynBlackboard::Instance()->NextLevelRealIndex(GameContext::EndLevelContent), 0);
}

// Save games of earlier versions have this form.
TEST_F(SavegameTest, TheFileHoldsEncryptedRecordsWithShortNames) {
    Savegame::Current().coins = 5;
    Savegame::Current().powerUps[Savegame::PowerupType::Hammer].amount = 1;
    // The two calls are made for their effect: asking for the next level creates the progression
    // record, which then appears under "gp" with "nl" at 1.
    Savegame::Current().GetNextLevel();
    Savegame::Current().GetNextLevel(GameContext::EndLevelContent);
    Savegame::Current().Save();
    const std::string text = ReadText(file).value_or("");
    // The decoded data must consist of whole blocks of 16 bytes. Text that isn't Base64 is
    // replaced by a single character, whose size of 1 fails the check.
    EXPECT_EQ(Engine::Crypto::FromBase64(text).value_or("x").size() % 16, 0u);
    // Compared character for character, so the order of the fields counts as well as their names.
    // The "$type" stands with the record of the derived class, which carries more fields than the
    // normal one.
    EXPECT_EQ(CryptoTools::DecryptText(text, ServiceKeys::Get("DataStore")),
              R"({"s":0,"c":5,"cit":{},"cin":{},"ua":[],"sp_mc":{},"sp_sc":{},"pu":{"Hammer":{"a":1}},)"
              R"("currentChapter":0,"currentChapterPart":0,"gp":{"NormalProgression":{"nl":1,"w":false},)"
              R"("EndLevelContent":{"$type":"Savegame+EndLevelContentProgressionInfo, Game",)"
              R"("nl":1,"w":false,"a":1,"l":[],"e":0,"c":0,"id":""}},"IsFirstSession":true})");
}

TEST_F(SavegameTest, NothingIsSavedDuringACutScene) {
    Savegame::Current().coins = 1;
    Savegame::Current().Save();
    const auto before = ReadText(file);
    // Save looks at this lock itself, so callers needn't ask first. While it is held, the file
    // must stay the same to the last byte.
    Savegame::Current().saveLock.Lock();
    Savegame::Current().Save();
    EXPECT_EQ(ReadText(file), before);
    Savegame::Current().saveLock.Unlock();
    Savegame::Current().Save();
    EXPECT_NE(ReadText(file), before);
}

TEST_F(SavegameTest, TheCallerLearnsThatNothingWasWritten) {
    // A folder that isn't empty takes the name of the temporary file, so the save fails at its
    // first step.
    Engine::Files::MakeFolder(folder / "savegameTmp.tsg/in the way");
    EXPECT_FALSE(Savegame::Current().Save());
    EXPECT_TRUE(Savegame::Current().HasFailedToSave());
    // Asking for the trouble also clears it, so a message to the player comes once.
    // HasFailedToSave is separate and holds until a later attempt succeeds.
    EXPECT_EQ(Savegame::Current().TakeTrouble(), Savegame::Trouble::NotWritten);
    EXPECT_EQ(Savegame::Current().TakeTrouble(), Savegame::Trouble::None) << "it is told once";

    // It is tried again, as it was then, even while nothing new may be saved.
    Engine::Game::Frames(9);  // the tuning tables write the settings when they are read
    // The same obstacle for the settings, which are also written under another name first.
    Engine::Files::MakeFolder(folder / "settings.json.new/in the way");
    Engine::Settings::SetInt("Value", 1);
    Engine::Settings::Flush();
    // Changed after the failed save and under the lock, so these coins must not reach the file.
    Savegame::Current().coins = 77;
    Savegame::Current().saveLock.Lock();
    for (const char* name : {"savegameTmp.tsg", "settings.json.new"}) Engine::Files::Delete(folder / name);
    // With the obstacles gone, the repeated attempts have half a minute of game time to succeed.
    Engine::Game::RunFor(30);
    EXPECT_FALSE(Savegame::Current().HasFailedToSave());
    // Forgets what is in memory, so the value can be there only if it was written to the file.
    Engine::Settings::Reload();
    EXPECT_TRUE(Engine::Settings::Has("Value"));
    Restart();
    // The repeated save writes the state of the failed one, with 1000 coins, and not the 77 set
    // since. That something was written at all is shown by HasFailedToSave above.
    EXPECT_EQ(Savegame::Current().coins, 1000);
}

TEST_F(SavegameTest, OnlyOneGameHasTheFolderAtATime) {
    const std::string data = folder / "data";
    {
        const Engine::FolderLock first(data);
        EXPECT_FALSE(first.IsRefused());
        // A second lock is refused even within the same process. The first is given up at the end
        // of its block, after which the folder can be locked again.
        EXPECT_TRUE(Engine::FolderLock(data).IsRefused());
        EXPECT_TRUE(Engine::Files::List(data).empty());
    }
    EXPECT_FALSE(Engine::FolderLock(data).IsRefused());
}

TEST_F(SavegameTest, SmallFlawsCostNoProgress) {
    // Holds a power-up that doesn't exist and a challenge without its "$type". Neither may cost
    // the player the stars or the other power-up.
    const std::string untyped =
        R"({"s": 9, "pu": {"Broom": {"a": 1}, "Cross": {"a": 2}}, "gp": {"EndLevelContent": {"nl": 2}}})";
    // The line end after the Base64 must not spoil the reading.
    Engine::Files::Write(file, CryptoTools::EncryptText(untyped, ServiceKeys::Get("DataStore")) + "\n");
    Restart();
    EXPECT_EQ(Savegame::Current().starsCount, 9);
    EXPECT_EQ(Savegame::Current().powerUps[Savegame::PowerupType::Cross].amount, 2) << "beside one that isn't known";
    // Without its type the record has no list of levels, so its next level 2 leads nowhere, which
    // is 0.
    EXPECT_EQ(PellwynBlackboard::Instance()->NextLevelRealIndex(GameContext::EndLevelContent), 0);
}

TEST_F(SavegameTest, SettingsThatCantBeReadAreSetAside) {
    const std::string settings = folder / "settings.json";
    const auto isSetAside = [&](const char* ending) {
        Engine::Settings::Reload();
        return !Engine::Settings::Has("a") && Exists(settings + ending);
    };
    // Valid JSON, but a list within a list is no value that a setting can have.
    Engine::Files::Write(settings, R"({"a": [[]]})");
    EXPECT_TRUE(isSetAside(".damaged-1"));
    Engine::Files::MakeFolder(settings);
    // A folder in the place of the file is moved away too. The number goes up because the first
    // damaged file is still there.
    EXPECT_TRUE(isSetAside(".damaged-2"));
}

TEST_F(SavegameTest, ADamagedFileIsSetAsideAndTheGameStarts) {
    const std::string key = ServiceKeys::Get("DataStore");
    Savegame::Current().Save();
    const std::string whole = ReadText(file).value_or("");
    // Each text fails at a different step: nothing at all, no Base64, too few bytes for a block, a
    // file cut in half, a list instead of an object, a word instead of a number, and a wrong type.
    // The cut is rounded down to a multiple of 4 so that it remains valid Base64: of 604
    // characters, 302 / 4 * 4 = 300 are kept.
    const std::vector<std::string> damaged{
        "",
        "no Base64!",
        "QUJD",
        whole.substr(0, whole.size() / 2 / 4 * 4),
        CryptoTools::EncryptText("[1, 2]", key),
        CryptoTools::EncryptText(R"({"s": 9, "c": "many"})", key),
        CryptoTools::EncryptText(R"({"s": 9, "gp": {"EndLevelContent": {"$type": "Savegame"}}})", key)};
    int number = 0;
    for (const std::string& text : damaged) {
        SCOPED_TRACE(text);
        Engine::Files::Write(file, text);
        Restart();
        EXPECT_EQ(Savegame::Current().coins, 1000);
        // Two of the texts hold 9 stars before the flaw. What was read up to there must not remain
        // in the new game.
        EXPECT_EQ(Savegame::Current().starsCount, 0);
        EXPECT_EQ(Savegame::Current().TakeTrouble(), Savegame::Trouble::NotRead);
        EXPECT_FALSE(Exists(file));
        // The damaged text is kept unchanged, and the files set aside earlier aren't overwritten,
        // so the number grows with the rounds.
        EXPECT_EQ(ReadText(file + ".damaged-" + std::to_string(++number)), text);
        Savegame::Current().Save();
    }
    // Nothing could ever be saved in the place of a folder.
    Engine::Files::Delete(file);
    Engine::Files::MakeFolder(file);
    // This restart has to move the folder away. Otherwise the Save below would fail and the second
    // restart would find 1000 coins.
    Restart();
    Savegame::Current().coins = 77;
    Savegame::Current().Save();
    Restart();
    EXPECT_EQ(Savegame::Current().coins, 77);

    // The same for what is kept among the settings.
    Engine::Settings::SetText("Record", "garbage");
    Savegame::PowerUpInfo record{3};
    EXPECT_FALSE(DataStore::LoadFromPlayerPrefs("Record", record));
    // A failed load leaves the caller's record as it was.
    EXPECT_EQ(record.amount, 3);
    EXPECT_EQ(Engine::Settings::GetText("Record_damaged1"), "garbage");
    DataStore::SaveIntoPlayerPrefs(record, "Record");
    // Cleared so that the 3 below can come only from the settings.
    record.amount = 0;
    EXPECT_TRUE(DataStore::LoadFromPlayerPrefs("Record", record));
    EXPECT_EQ(record.amount, 3);
}

// A process saves as fast as it can and is killed. What it had saved by then, or the save that was under way, is there.
TEST_F(SavegameTest, NoSaveIsLostWhenTheProgramIsKilled) {
    Savegame::Current().Save();
    // A fixed seed, so the waits are the same in each run.
    std::mt19937 chance(7);
    for (int round = 0; round < 100; round++) {
        int saved[2];
        ASSERT_EQ(pipe(saved), 0);
        const pid_t child = fork();
        if (child == 0) {
            // The child leaves this loop only by being killed or through _exit, so it can't run on
            // into the rest of the tests.
            for (int coins = 1;; coins++) {
                Savegame::Current().coins = coins;
                Savegame::Current().Save();
                // Reported after Save has returned, so a number in the pipe stands for a finished
                // save.
                if (write(saved[1], &coins, sizeof coins) < 0) _exit(1);
            }
        }
        // The parent must give up its copy of the writing end. Otherwise the pipe would stay open
        // after the child's death and the reading loop below would wait forever.
        close(saved[1]);
        int last = 0;
        // Waits for the first finished save of this round; until then the file could still hold
        // coins from the round before.
        ASSERT_EQ(read(saved[0], &last, sizeof last), ssize_t(sizeof last));
        usleep(chance() % 5000);
        kill(child, SIGKILL);
        // Once the child is gone, nobody writes to the file or the pipe any more.
        waitpid(child, nullptr, 0);
        // Reads what is left in the pipe, so that last ends as the highest number reported. At the
        // end of the pipe read returns 0 and leaves it unchanged.
        while (read(saved[0], &last, sizeof last) > 0) {
        }
        close(saved[0]);

        Savegame found;
        ASSERT_TRUE(DataStore::LoadFromDisk(file, found)) << "round " << round;
        // If 41 was the last number reported, the file holds 41, or 42 when the child was killed
        // between finishing that save and reporting it. It can't hold 43, because 42 would have
        // been reported first.
        ASSERT_GE(found.coins, last);
        ASSERT_LE(found.coins, last + 1);
    }
}

}  // namespace
