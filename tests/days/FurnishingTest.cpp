#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "services/GameObjectExtensions2.h"
#include "story/MapTest.h"
#include "story/camera/MapCamera.h"
#include "story/items/CustomizableItem.h"

namespace {

// The game's own hotel when all days are over, and its furniture is changed.
class FurnishingTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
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
        const Engine::Vector2 min(camera.WorldToViewport(bounds.Min())), max(camera.WorldToViewport(bounds.Max()));
        return {min, max - min};
    }
};

TEST_F(FurnishingTest, TheRoomIsShownBesideThePanelInEveryWindow) {
    const CustomizableItem* floor = CustomizableItem::Find("Hall_Floor");
    Map().ChangeState(Map().stateEdit, &Map().stateIdle, CustomizableItem::Find("Hall_Floor"));
    Settle(2);
    for (const Engine::Vector2 window : {Engine::Vector2(540, 960), {960, 540}, {540, 1200}, {1200, 540}}) {
        Engine::Screen::SetSize(int(window.x), int(window.y));
        Settle(1);
        const Engine::Area room = SeenBy(*Engine::MainCamera(), floor->rendererPivot);
        EXPECT_TRUE(Engine::Area({-0.02f, -0.02f}, {1.04f, 1.04f}).Contains(room.min)) << window.x;
        EXPECT_TRUE(Engine::Area({-0.02f, -0.02f}, {1.04f, 1.04f}).Contains(room.Max())) << window.x;
        EXPECT_FALSE(room.Overlaps(SeenBy(*Map().uiCamera, Map().editUI->Find("Slide/Tray/Panel")))) << window.x;
    }
}

TEST_F(FurnishingTest, WhatChangesTogetherAnswersTogether) {
    for (const auto& [item, part] : {std::pair{"Hall_Floor", "Painting"}, {"Yard_Flowers", "GateWest"}}) {
        const Engine::SceneObject* object =
            TransformExtensions::FindRecursively(CustomizableItem::Find(item)->Host(), part);
        MapCamera::Main()->MoveToTarget(object->Position(), 0, 45, Engine::Ease::Linear);
        Settle(0.2f);
        LongPress(object);
        ASSERT_TRUE(IsEditing()) << part;
        EXPECT_EQ(Map().stateEdit.ItemToEdit()->Name(), item);
        TapOn("BtnCancel");
        ASSERT_TRUE(Wait(3, IsIdle));
    }
}

}  // namespace
