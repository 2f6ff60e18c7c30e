// What the debug panel offers from scene to scene.
#include "board/grid/BoardData.h"
#include "board/grid/MoveDefinition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "devtools/options/CheatsSystem.h"
#include "devtools/options/SceneCheatsContainers.h"
#include "engine/DebugControls.h"
#include "engine/debug/OptionPanel.h"
#include "flow/economy/LivesSystem.h"
#include "matching/ControllerManager.h"
#include "matching/MoveController.h"
#include "services/state/LocalizationManager.h"
#include "story/MapTest.h"
#include "story/items/CustomizableItem.h"
#include "story/items/CustomizableItemData.h"

namespace {

using DebugControls::Click;
using DebugControls::Find;
using DebugControls::Type;
using Engine::Game::Frames;

// Opens the debug panel in one scene after another and works its options through DebugControls,
// comparing what the panel shows with the state of the game.
class DebugPanel : public MapTest {
protected:
    void Enter(const std::string& scene) {
        // Both arms of the conditional need the same type, hence the cast of LoadScene's result to
        // void.
        scene == "Map" ? OpenMap() : void(Engine::LoadScene(scene));
        Frames(1);
        // The scene gets a frame before the panel opens, and the panel some frames before its
        // controls are sought.
        Engine::OptionPanel::SetOpen(true);
        Frames(4);
    }
    // Lists the categories in the fixed order of this array, not in the order of the panel, so the
    // tests say nothing about the latter.
    static std::string Categories() {
        std::string shown;
        for (const char* name : {"General", "Home cheats", "Map cheats", "Match-3"}) {
            if (Find(name)) shown += std::string(name) + ";";
        }
        return shown;
    }
    // The key "+" in an option's line.
    static void Raise(const std::string& option) {
        // The key has no name to click by, so its place is taken from the field: 20 left of the
        // field's left edge, at the height of the option. A field that starts at x 200 gives a
        // click at 180.
        const Engine::Area field = Find(option)->area;
        DebugControls::ClickAt({field.min.x - 20, DebugControls::PlaceOf(option).y});
    }

    DebugControls::DebugBuild debug{720, 1280};
};

TEST_F(DebugPanel, EachSceneBringsItsOptionsAndLivesAndCoinsFollowTheGame) {
    Enter("Home");
    EXPECT_EQ(Categories(), "General;Home cheats;");
    Enter("Empty");
    EXPECT_EQ(Categories(), "General;");
    Enter("Map");
    EXPECT_EQ(Categories(), "General;Map cheats;");
    Enter("Game");
    EXPECT_EQ(Categories(), "General;Match-3;");

    // A reference, so the check below reads what the panel has written: 76 set here, 77 after one
    // click.
    int& coins = Savegame::Current().coins;
    coins = 76;
    LivesSystem::Instance().SetLives(2);
    // The values were changed behind the open panel. After these frames a click must start from
    // the new ones, or the results would not be 77 and 3.
    Frames(2);
    Raise("Coins");
    Raise("Lives");
    EXPECT_EQ(coins, 77);
    EXPECT_EQ(LivesSystem::Instance().Lives(), 3);

    // The options below must work without this object.
    Engine::DestroyNow(Engine::FindFirst<CheatsSystem>());
    Type("MaxSpeed", "7.5");
    Click("Constant");
    const auto* gravity = ControllerManager::Instance()->GetController<MoveController>()->DefaultMoveDefinition();
    // The definition is the controller's default one, so a value typed into the panel has to
    // arrive there and not in a copy.
    EXPECT_EQ(gravity->maxSpeed, 7.5f);
    EXPECT_EQ(gravity->accelerationCurve.Evaluate(0), 1);
}

TEST_F(DebugPanel, EveryValueTakesWhatItShowsAndTheOperationsReachTheGame) {
    // Each option that can be set is given the value it shows and must then show the same again.
    // That catches a getter and setter that disagree, for example in rounding or by an offset.
    // Options without a setter are passed over.
    const auto writeAllBack = [] {
        for (Engine::OptionContainer* container : Engine::OptionPanel::Containers()) {
            for (const Engine::DebugOption& option : container->Options()) {
                if (!option.set) continue;
                const Engine::DebugOption::Value shown = option.get();
                option.set(shown);
                EXPECT_EQ(option.get(), shown) << option.name;
            }
        }
    };
    Enter("Map");
    writeAllBack();

    Enter("Home");
    writeAllBack();
    // "Test" comes first because it has to be loaded already: the two entries after it are no
    // languages to load, and must leave it in place.
    for (const char* language : {"Test", "Elvish", "10"}) {
        Type("Language", language);
        EXPECT_EQ(LocalizationManager::Instance()->GetLanguageLoaded(), "Test") << language;
    }
    Click("ViewTweaksValues");
    EXPECT_EQ(Front(), "UICheatsTweaksPopup");

    Savegame::Current().SetNextLevel(2);
    PellwynBlackboard::Instance()->SetDisableTutorials(true);
    Enter("Game");
    auto* logic = Match3BoardGameLogic::Instance();
    // The board's options are read and written below, so the level must be ready first.
    ASSERT_TRUE(Wait(30, [&] { return logic->IsReady(); }));
    writeAllBack();
    // Lets the board come to rest, so that the changed text below comes from the reshuffle and not
    // from tiles still falling.
    Settle(2);
    const std::string before = logic->CurrentBoardData()->ToString();
    Click("Reshuffle");
    Settle(5);
    EXPECT_NE(logic->CurrentBoardData()->ToString(), before);
    Click("LoseLevel");
    EXPECT_TRUE(Wait(10, [&] { return logic->IsGameOver(); }));
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(DebugPanel, TheMapTellsItsOpenNodesAndChangesWhatIsRepairedForNothing) {
    // A short cutscene followed by one task. After five seconds the cutscene is over and the open
    // task is told as "1".
    WriteStory({{{CutScene("Intro", {Node("CurtainNode", {{"duration", 0.1}})}), TaskStep("Yard_Sign")}}});
    Enter("Map");
    Engine::Game::RunFor(5);
    EXPECT_EQ(MapCheatsContainer::GetCurrentNodes(MapFSM::Instance()->chapterSequencePlayer), "1");

    std::vector<CustomizableItem*> items = Engine::FindAll<CustomizableItem>();
    // Items with a single skin have nothing to change, so they are dropped. At least two must
    // remain: one to repair and one to leave alone.
    std::erase_if(items, [](const auto* item) { return !item->Data()->HasMultipleSkins(); });
    CustomizableItem* repaired = items.at(1);
    repaired->SelectSkin(0, false);
    const int coins = Savegame::Current().coins;
    Click("Set3");
    // The sets are counted from 1 and the skins from 0, so Set3 selects skin 2.
    EXPECT_EQ(repaired->Data()->SelectedSkinIdx(), 2);
    // The unrepaired item must stay so: a set changes looks but repairs nothing.
    EXPECT_FALSE(items.at(0)->Data()->IsRepaired());
    EXPECT_EQ(Savegame::Current().coins, coins);
}

}  // namespace
