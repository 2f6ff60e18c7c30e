/*
 * Checks the editing of furniture on the finished map: that the edit panel leaves an item visible
 * where its first choice is made, and that pressing a part of an item edits the whole item. The
 * fixture writes a finished story into the save game before the map opens. Camera positions for
 * the first check are gathered from the story's own graphs, so they follow changes to the story.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "services/GameObjectExtensions2.h"
#include "story/MapTest.h"
#include "story/camera/CameraNodes.h"
#include "story/camera/MapCamera.h"
#include "story/chapters/ChapterData.h"
#include "story/chapters/SequenceLoaderNode.h"
#include "story/items/CustomizableItem.h"
#include "story/items/CustomizeItemNode.h"

namespace {

// The game's own hotel when all days are over, and its furniture is changed.
class FurnishingTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        // The save game is filled before OpenMap, so that the map comes up in this state. With no
        // open nodes, it can reach idle.
        Savegame::Current().currentChapter = 4;
        Savegame::Current().currentChapterPart = 1;
        Savegame::Current().SetOpenNodesIDs(std::vector<std::string>());
        Savegame::Current().unmaskedAreas = {"Hall_Mask", "Yard_GrassFront", "Yard_GrassWest", "Yard_GrassEast"};
        for (const char* item : {"Hall_Floor", "Yard_Flowers"}) {
            Savegame::Current().customizedItems[item] = {0, {true, false, false}};
        }
        OpenMap();
        ASSERT_TRUE(Wait(10, IsIdle));
    }
    static Engine::Area SeenBy(const Engine::Camera& camera, Engine::SceneObject* object) {
        const Engine::Bounds bounds = GameObjectExtensions2::GetBounds(object);
        // Both cameras give viewport coordinates, so an area seen by the UI camera can be compared
        // with one seen by the map's camera.
        const Engine::Vector2 min(camera.WorldToViewport(bounds.Min())), max(camera.WorldToViewport(bounds.Max()));
        return {min, max - min};
    }
    // Where the story has put the camera when it asks for a variant.
    static std::map<const CustomizableItem*, Engine::Vector3> ViewsOfFirstChoices() {
        std::vector<SequenceBaseNode*> steps;
        // The first index without a chapter ends the loop.
        for (int index = 0; const ChapterData* chapter = ChapterData::Load(index); index++) {
            for (const DayGraph* day : chapter->GetAllPartsGraphs()) {
                for (const auto* scene : day->NodesOf<SequenceLoaderNode>())
                    std::ranges::copy(scene->sequenceGraph->NodesOf(), back_inserter(steps));
            }
        }
        std::map<const CustomizableItem*, Engine::Vector3> views;
        // The view is carried from step to step and from scene to scene, so a choice without a
        // camera move of its own gets the last one before it. The order in which the steps were
        // gathered therefore matters.
        Engine::Vector3 view(0);
        for (SequenceBaseNode* step : steps) {
            if (const auto* look = dynamic_cast<CameraMoveTo*>(step)) view = look->worldPos;
            const auto* choice = dynamic_cast<CustomizeItemNode*>(step);
            const auto* item = choice ? CustomizableItem::Find(choice->customizableItemRef) : nullptr;
            // An item with a single skin offers no choice and is left out. If an item is chosen
            // twice, the later view replaces the earlier.
            if (item && item->Data()->HasMultipleSkins()) views[item] = view;
        }
        return views;
    }
};

TEST_F(FurnishingTest, AFirstChoiceIsMadeWhereThePanelLeavesTheItemFree) {
    const auto views = ViewsOfFirstChoices();
    // Without any views the loops below would pass without checking anything.
    ASSERT_FALSE(views.empty());
    // The floor is edited merely to bring up the panel, which is then compared with the other
    // items too.
    Map().ChangeState(Map().stateEdit, &Map().stateIdle, CustomizableItem::Find("Hall_Floor"));
    Settle(2);
    // The panel is measured anew after each resize, as its share of the window may change with the
    // shape.
    for (const Engine::Vector2 window : {Engine::Vector2(540, 960), {960, 540}, {540, 1200}, {1200, 540}}) {
        Engine::Screen::SetSize(int(window.x), int(window.y));
        for (const auto& [item, view] : views) {
            MapCamera::Main()->Move(view, 0, Engine::Ease::Linear);
            Settle(0.1f);
            const Engine::Area panel = SeenBy(*Map().uiCamera, Map().editUI->Find("Slide/Tray/Panel"));
            EXPECT_FALSE(SeenBy(*Engine::MainCamera(), item->rendererPivot).Overlaps(panel))
                << item->Name() << " in a window " << window.x << " wide";
        }
    }
}

TEST_F(FurnishingTest, WhatChangesTogetherAnswersTogether) {
    for (const auto& [item, part] : {std::pair{"Hall_Floor", "Painting"}, {"Yard_Flowers", "GateWest"}}) {
        // The part lies somewhere below the item's own object, so the press has to be traced back
        // up to the item.
        const Engine::SceneObject* object =
            TransformExtensions::FindRecursively(CustomizableItem::Find(item)->Host(), part);
        MapCamera::Main()->MoveToTarget(object->Position(), 0, 45, Engine::Ease::Linear);
        Settle(0.2f);
        // Taken after the camera has settled on the part, so that a difference later can come only
        // from the press.
        const Engine::Vector3 view = Engine::MainCamera()->Host()->Position();
        LongPress(object);
        ASSERT_TRUE(IsEditing()) << part;
        EXPECT_EQ(Engine::MainCamera()->Host()->Position(), view);
        EXPECT_EQ(Map().stateEdit.ItemToEdit()->Name(), item);
        TapOn("BtnCancel");
        // The next pair needs the map idle again before its long press.
        ASSERT_TRUE(Wait(3, IsIdle));
    }
}

}  // namespace
