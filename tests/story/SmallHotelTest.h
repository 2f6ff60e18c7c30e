/*
 * Puts a small hotel in the place of the game's own before each test. SetUp has ItemObject write
 * the data and models of each item, hangs the returned objects into the yard and lists it all as
 * bundled, before a map is opened. A test then tells its story with Choose and handles the items
 * through Item and TryVariant.
 */
#pragma once

#include "services/state/TweaksSystem.h"
#include "story/MapTest.h"
#include "story/items/CustomizableItem.h"

// The map with a hotel of the tests' own: a sign with one variant, two benches with three, a cushion on the first of
// them, and mist.
class SmallHotelTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        Json bench = ItemObject("Yard_Benches", 3, 0);
        // The cushion is a child of the bench's own object, beside its RendererPivot.
        bench["children"].push_back(ItemObject("Cushion", 1, 0));
        Json hotel = Engine::ParseJson(R"({"layer": "Map", "children": [
            {"name": "Yard", "components": {"UniqueId": {"uniqueId": "Yard"}}, "children": [
                {"name": "PointsOfInterest"}, {"name": "StartingPoints", "children": [{"name": "Gate"}]}]},
            {"name": "Mist", "position": [0, 0, 12], "components": {
                "UniqueId": {"uniqueId": "Mist"}, "AreaMask": {}, "MeshRenderer": {"sprite": "Art/UI/Rays"}}}]})");
        hotel["children"][0]["children"][0]["children"] = {bench, ItemObject("Yard_Benches2", 3, 4),
                                                           ItemObject("Sign", 1, -4)};
        WriteBundled("Hotel/Hotel", hotel);
        // A later WriteStory lists these paths again along with its own, as the list of bundled
        // paths is kept.
        ListBundled();
    }

    static Json Choose(const std::string& item) { return Node("CustomizeItemNode", {{"customizableItemRef", item}}); }
    // The item has to be on the open map, as the result of Find is not checked.
    static CustomizableItem& Item(const std::string& name) { return *CustomizableItem::Find(name); }
    // Counts from 0 in the tray of options, so the edit interface has to be open.
    static void TryVariant(int variant) {
        Settle();
        Tap(Map().editUI->Find("Slide/Tray/Options")->Child(variant));
        Settle(0.3f);
    }

private:
    // Writes files as well as returning the object: for "Sign" with one variant these are
    // Test/Sign/Ruin, Test/Sign/0 and Test/Sign.
    Json ItemObject(const std::string& name, int variants, float x) {
        const std::string path = "Test/" + name;
        const auto model = [&](const std::string& variant, const std::string& sprite) {
            Json json = Engine::ParseJson(R"({"components": {
                "BoxCollider": {"size": [2, 2, 2]},
                "CustomizableItemBasicAnimation": {"buildEffect": "Hotel/BuildEffect", "pivots": ["@A", "@B", "@C"]}},
                "children": [{"name": "A", "rotation": [35, 0, 0]}, {"name": "B"}, {"name": "C"}]})");
            json["position"] = {x, 0, 0};
            json["children"][0]["components"]["MeshRenderer"]["sprite"] = sprite;
            WriteBundled(path + "/" + variant, json);
            return Reference(path + "/" + variant);
        };
        Json data{{"class", "CustomizableItemData"}, {"defaultPrefab", model("Ruin", "Art/UI/Lock")}};
        for (int i = 0; i < variants; i++) {
            // Variants count from 0 but the pictures from 1: variant 2 shows Chest3.
            data["variants"].push_back({{"prefab", model(std::to_string(i), "Art/UI/Chest" + std::to_string(i + 1))}});
        }
        WriteBundled(path, data);
        Json object{{"name", name}, {"position", {x, 0, 0}}};
        object["components"]["UniqueId"]["uniqueId"] = name;
        object["components"]["CustomizableItem"]["dataRef"] = Reference(path);
        object["children"][0]["name"] = "RendererPivot";
        return object;
    }
};
