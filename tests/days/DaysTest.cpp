#include <random>

#include "engine/drawing/Screen.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/dialogs/DialogManagerSelector.h"
#include "story/LevelOnTheWay.h"
#include "story/LookOfMap.h"
#include "story/MapTest.h"
#include "story/chapters/CurrentChapter.h"
#include "story/edit/MapCustomizableItemButton.h"
#include "story/tasks/TaskNode.h"

namespace {

// The game's own six days in the program that players get, with a pointer. Only the first level is on the way: the
// stars of the others are given.
class DaysTest : public MapTest {
protected:
    static constexpr int chapters = 5;

    void Begin() {
        Engine::Files::Delete(folder / "savegame.tsg");
        Relaunch();
        Savegame::Current().starsCount = 29;
        Savegame::Current().Save();
    }
    static std::pair<int, int> Day() {
        return {Savegame::Current().currentChapter, Savegame::Current().currentChapterPart};
    }
    static bool IsOver() { return CurrentChapter::Index() == chapters && IsIdle(); }

    // Whatever a player would do next, or nothing; some tenths of a second pass.
    void Act() {
        Settle(0.4f);
        if (Engine::FindFirst<SceneLoader>()) return;
        if (Scene() == "Game") {
            LevelOnTheWay::Win();
            WaitForScene("Map");
        } else if (!Talk()) {
            Press();
        }
    }

    // All that the save game keeps of the story.
    static Json Kept() {
        Json kept = Engine::ToJson(Savegame::Current());
        kept.erase("settings");  // encrypted anew each time
        return kept;
    }

    // Wherever the story waits for the player, the map is as it was when the story first waited there.
    void CompareLook() {
        if (!IsIdle() || (!IsOver() && Map().chapterSequencePlayer->GetOpenTasks().empty())) return;
        const LookOfMap look = LookOfMap::Now();
        const LookOfMap& first = looks.try_emplace(OpenSteps(), look).first->second;
        EXPECT_EQ(look.DifferencesFrom(first), std::vector<std::string>()) << "at " << OpenSteps();
    }

    bool skips = false;

private:
    bool Talk() const {
        const auto* screen = Engine::FindFirst<DialogManager>();
        if (!screen) return false;
        const auto* selector = screen->GetInChildren<DialogManagerSelector>();
        const Engine::SceneObject* skip = screen->Host()->Find("Skip/Button");
        if (selector && selector->Target()) {
            Tap(selector->Target());
        } else if (!skip->ActiveInHierarchy()) {
            return false;
        } else {
            Tap(skips ? PlaceOf(skip) : Engine::Screen::Size() * Engine::Vector2(0.5f, 0.15f));
        }
        return true;
    }

    static void Press() {
        if (IsEditing()) {
            Settle();
            if (auto* option = Engine::FindFirst<MapCustomizableItemButton>()) Tap(option->Host());
        }
        std::vector<std::string> wanted{"BtnDone", "leftAnswer", "SkipMiniGame", "ok", "close"};
        const std::vector<TaskNode*> tasks = Map().chapterSequencePlayer->GetOpenTasks();
        if (Front() == "TasksPopup" && !tasks.empty()) wanted = {"BtnTask" + tasks.back()->task.id};
        if (Front().empty() && IsIdle() && !tasks.empty()) wanted = {"BtnTasks"};
        for (const std::string& name : wanted) {
            if (const Engine::SceneObject* button = ButtonNamed(name)) return Tap(button);
        }
        if (!Front().empty()) Tap(Engine::Screen::Size() * 0.5f);
    }

    std::map<std::string, LookOfMap> looks;  // by the open steps
};

TEST_F(DaysTest, ReadSkippedOrKilledAgainAndAgainTheStoryLooksAndEndsAlike) {
    std::minstd_rand chance;
    const auto play = [&](int meanActsToKill) {
        Begin();
        for (int acts = 0; acts < 20'000 && !IsOver(); acts++) {
            const auto day = Day();
            Act();
            CompareLook();
            if (meanActsToKill && (Day() != day || chance() % meanActsToKill == 0)) Relaunch();
        }
        EXPECT_TRUE(IsOver()) << "stuck at " << OpenSteps() << ", in front: " << Front();
        Relaunch();
        return Kept();
    };

    const Json read = play(0);
    EXPECT_EQ(Savegame::Current().starsCount, 0);
    EXPECT_EQ(Savegame::Current().customizedItems.size(), 24u);
    EXPECT_EQ(Savegame::Current().unmaskedAreas.size(), 6u);

    skips = true;
    EXPECT_EQ(Json::diff(read, play(0)), Json::array());
    EXPECT_EQ(Json::diff(read, play(80)), Json::array());
    EXPECT_EQ(log.Errors(), 0);
}

}  // namespace
