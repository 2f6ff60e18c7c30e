// The hotel as it is authored: what the days' scripts and the edit mode take for granted.
#include "characters/NightEvents.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Navigation.h"
#include "services/GameObjectExtensions2.h"
#include "services/bundles/BundleAssets.h"
#include "services/state/LocalizationManager.h"
#include "story/MapTest.h"
#include "story/items/AreaMask.h"
#include "story/items/CustomizableItem.h"
#include "story/items/CustomizableItemData.h"

namespace {

using namespace Engine;

// Each test gets a hotel of its own, instantiated from the bundle into the map that MapTest sets
// up.
class Hotel : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        OpenBundles();
        hotel = Instantiate(LoadReferenced<SceneObject>(AssetBundleAssetReference{"Hotel/Hotel"}));
        ASSERT_TRUE(hotel);
        Game::Frames(2);
    }

    // Day is no environment of NightEvents: at -1 its object is switched off and SetEnvironment is
    // not called.
    static constexpr int Day = -1, Night = 0, Sunrise = 2;
    void SetHour(int hour, bool lights) {
        // The search includes inactive objects, because SetHour(Day, ...) switches this one off
        // and a later call has to find it again.
        auto* hours = hotel->GetInChildren<NightEvents>(true);
        hours->Host()->SetActive(hour != Day);
        if (hour != Day) hours->SetEnvironment(hour);
        hours->ConfigureLights(lights);
    }

    Ref<SceneObject> hotel;
};

// The objects below this one that are nothing but a name and a spot.
void CollectPlaces(const SceneObject* parent, std::vector<const SceneObject*>& places) {
    for (const SceneObject* child : parent->Children()) {
        // Neither the pivot nor anything below it is collected.
        if (child->Name() == "RendererPivot") continue;
        // An object with children counts as a group: it is searched, but is not a place itself.
        if (child->Children().empty()) places.push_back(child);
        CollectPlaces(child, places);
    }
}

TEST_F(Hotel, EveryPlaceLiesOnGroundThatCanBeReachedFromTheYard) {
    const Vector3 start = hotel->Find("Yard/StartingPoints")->Children().front()->Position();
    for (const std::string area : {"Yard", "Hall", "Orchard", "Terrace"}) {
        std::vector<const SceneObject*> places;
        for (const char* group : {"/PointsOfInterest", "/StartingPoints", "/Places"}) {
            CollectPlaces(hotel->Find(area + group), places);
        }
        // Guards against a renamed or emptied group, with which the loop below would pass without
        // checking much.
        EXPECT_GT(places.size(), 10u) << area;
        for (const SceneObject* place : places) {
            SCOPED_TRACE(area + ": " + place->Parent()->Name() + "/" + place->Name());
            const auto path = Navigation::FindPath(start, place->Position());
            // Finding a path is not enough, since it may end short of the place. Its last point
            // has to lie within 0.1 of it.
            EXPECT_TRUE(path && glm::distance(path->back(), place->Position()) < 0.1f);
        }
    }
}

TEST_F(Hotel, EveryItemHasARuinAndWholeVariants) {
    const Log::Capture log;
    const auto items = hotel->GetAllInChildren<CustomizableItem>();
    EXPECT_GE(items.size(), 18u);
    for (CustomizableItem* item : items) {
        SCOPED_TRACE(item->Name());
        const CustomizableItemData* data = item->Data();
        ASSERT_TRUE(data);
        // Before any variant is selected, the pivot already holds something: the ruin.
        EXPECT_FALSE(item->rendererPivot->Children().empty());
        // Variants are numbered from 0 without gaps, and the first missing number ends the loop.
        for (int variant = 0; data->HasVariant(variant); variant++) {
            bool built = false;
            // The variant is there when the callback has run. Colliders and preview are looked at
            // after that.
            item->SelectSkin(
                variant, true, [&] { built = true; }, true);
            ASSERT_TRUE(Wait(4, [&] { return built; }));
            EXPECT_FALSE(item->rendererPivot->GetAllInChildren<Collider>().empty());
            EXPECT_TRUE(item->GetSkinPreview(variant));

            // For variant 0 of Hall_Window the key is HALL_WINDOW_0, and
            // HALL_WINDOW_0_LONG_DESCRIPTION for the long text.
            std::string key = item->Name() + "_" + std::to_string(variant);
            for (char& letter : key) letter = char(std::toupper(letter));
            EXPECT_TRUE(LocalizationManager::Instance()->HasKey(key));
            EXPECT_TRUE(LocalizationManager::Instance()->HasKey(key + "_LONG_DESCRIPTION"));
            // Looks one variant ahead, so that variant 0 is exempt: it may be free, but those
            // after it need a price.
            if (data->HasVariant(variant + 1)) EXPECT_GT(data->Cost(variant + 1), 0);
        }
    }
    EXPECT_EQ(hotel->GetAllInChildren<AreaMask>().size(), 6u);
    EXPECT_EQ(log.Errors(), 0);
}

// The ruin stays until its dust has risen, the sun shines in at any hour but the night, and then the dark stands
// outside.
TEST_F(Hotel, ACleanWindowLetsTheLightIn) {
    CustomizableItem* window = CustomizableItem::Find("Hall_Window");
    const auto shows = [&](const char* part) {
        return TransformExtensions::FindRecursively(window->rendererPivot, part)->ActiveSelf();
    };
    window->SelectSkin(0, true, {}, true);
    Game::Frames(2);
    EXPECT_TRUE(shows("Old"));
    Game::RunFor(1);
    EXPECT_FALSE(shows("Old"));

    // Gives the pair of Sunlight and Dark. One of the two is expected at each hour, whether the
    // lamps are on or not.
    const auto look = [&](int hour, bool lights) {
        SetHour(hour, lights);
        return std::pair(shows("Sunlight"), shows("Dark"));
    };
    EXPECT_EQ(look(Sunrise, false), std::pair(true, false));
    EXPECT_EQ(look(Night, true), std::pair(false, true));
    EXPECT_EQ(look(Day, false), std::pair(true, false));
}

TEST_F(Hotel, TheMoonNeedsNoFuse) {
    const SceneObject* moon = TransformExtensions::FindRecursively(hotel, "Moon");
    const SceneObject* litWindow = TransformExtensions::FindRecursively(hotel, "Panes");
    // The moon follows the hour alone, while the panes need both the night and the lights.
    // ActiveInHierarchy is asked because by day a parent is switched off, which leaves an object's
    // own flag as it was.
    const auto look = [&](int hour, bool lights) {
        SetHour(hour, lights);
        return std::pair(moon->ActiveInHierarchy(), litWindow->ActiveInHierarchy());
    };
    EXPECT_EQ(look(Night, true), std::pair(true, true));
    EXPECT_EQ(look(Night, false), std::pair(true, false));
    EXPECT_EQ(look(Sunrise, false), std::pair(false, false));
    // The night comes a second time to show that the moon returns after an hour that had switched
    // it off.
    EXPECT_EQ(look(Night, false), std::pair(true, false));
    EXPECT_EQ(look(Day, false), std::pair(false, false));
}

}  // namespace
