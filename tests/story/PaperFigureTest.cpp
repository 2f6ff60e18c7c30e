#include <set>
#include <span>

#include "characters/skins/PaperLeg.h"
#include "engine/animation/Clip.h"
#include "engine/drawing/Camera.h"
#include "story/CastTest.h"

using namespace Engine;

namespace {

using PaperFigureTest = CastTest;

// A joint that a clip leaves out would stay where the clip before had put it.
TEST_F(PaperFigureTest, AllClipsOfAFigureMoveTheSameJoints) {
    const auto jointsOf = [](const std::string& path) {
        std::set<std::string> joints;
        for (const ClipTrack& track : LoadReferenced<Clip>({path})->Tracks()) joints.insert(track.path + track.member);
        return joints;
    };
    for (const std::string name : {"IdleVar1", "IdleVar2", "Talk", "Walk"}) {
        EXPECT_EQ(jointsOf("Cast/Animations/" + name), jointsOf("Cast/Animations/Idle")) << name;
        EXPECT_EQ(jointsOf("Cast/Piggy/Animations/" + name), jointsOf("Cast/Piggy/Animations/Idle")) << name;
    }
    for (const std::string name : {"Clap", "Point", "Shrug", "Work", "Wave", "SelfieIn", "SelfieOut", "SitDown",
                                   "Sitting", "SittingTalk", "StandUp"}) {
        EXPECT_EQ(jointsOf("Cast/Animations/" + name), jointsOf("Cast/Animations/Idle")) << name;
    }
}

TEST_F(PaperFigureTest, FeetKeepTheirSpotWhileTheyAreDownInEveryHeading) {
    const Vector3 corners[] = {{-5, 0, -5}, {5, 0, -5}, {5, 0, 5}, {-5, 0, 5}, {-5, 0, -5}};
    const auto onScreen = [](Vector3 point) { return Vector2(MainCamera()->WorldToScreen(point)); };
    for (const std::string id : {"Odalie", "Marlo", "Berthe", "Anselm", "Piggy"}) {
        Character& walker = Place(id, corners[0]);
        for (const Vector3 corner : std::span(corners).subspan(1)) {
            walker.MoveTo(corner, Facing(180), 0);
            Game::RunFor(1);
            const SceneObject* foot = walker.GetInChildren<PaperLeg>()->Host()->Find("Foot");
            int planted = 0;
            for (int frame = 0; frame < 60; frame++) {
                const Vector2 footBefore = onScreen(foot->Position()), before = onScreen(walker.Host()->Position());
                Game::Frames(1);
                const float way = glm::distance(before, onScreen(walker.Host()->Position()));
                planted += glm::distance(footBefore, onScreen(foot->Position())) < way / 10;
            }
            EXPECT_GE(planted, 10) << id << " on the way to " << corner.x << ", " << corner.z;
            ASSERT_TRUE(Wait(60, [&] { return walker.IsIdle(); }));
        }
        CharactersCache::Instance()->UnloadCharacter(DataOf(id));
    }
}

}  // namespace
