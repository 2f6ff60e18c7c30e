/*
 * Places paper figures on a stage, gives them a direction or a goal, runs the game frame by frame
 * and measures what the scene objects do. The first test alone plays nothing: it goes through the
 * character database and compares the joints of the clips. The others read scales, positions and
 * directions from the running figure, so each lets some time pass between the order and the
 * measurement. How long that is decides whether the turn, the walk or the end of either is
 * measured.
 */
#include <set>
#include <span>

#include "characters/MeshWalker.h"
#include "characters/skins/PaperLeg.h"
#include "engine/animation/Clip.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/Upright.h"
#include "story/CastTest.h"

using namespace Engine;

namespace {

using PaperFigureTest = CastTest;

// A joint that a clip leaves out would stay where the clip before had put it. The figure as a whole only turns round,
// and ends as it began.
TEST_F(PaperFigureTest, AllClipsOfAFigureMoveTheSameJoints) {
    // The key is the path together with the member, so two clips that move different members of
    // one joint count as different. Tracks with an empty path belong to the whole figure and are
    // left out.
    const auto jointsOf = [](const Clip* clip) {
        std::set<std::string> joints;
        for (const ClipTrack& track : clip->Tracks()) {
            if (!track.path.empty()) joints.insert(track.path + track.member);
        }
        return joints;
    };
    CharactersDBController::Instance()->CharacterDB()->IterateCharacterData([&](const CharacterData* data) {
        std::vector<const Clip*> clips;
        const auto addSet = [&](const IdleAnimations& set) {
            clips.insert(clips.end(), {set.enteringClip(), set.mainIdleClip(), set.talkingClip(), set.exitingClip()});
            clips.insert(clips.end(), set.idleVarClips().begin(), set.idleVarClips().end());
        };
        addSet(data->defaultIdle);
        for (const auto& entry : data->idles) addSet(entry.animation);
        for (const auto& entry : data->animations) clips.push_back(entry.animation.LoopClip());
        // A set need not fill each of its slots. The nulls go first, so that front() below is a
        // real clip to compare with.
        std::erase(clips, nullptr);
        for (const Clip* clip : clips) EXPECT_EQ(jointsOf(clip), jointsOf(clips.front())) << clip->Path();
        return true;
    });
}

TEST_F(PaperFigureTest, ItTurnsOverLikeACardHeadFirstAndFromBehindItsArmsAreBeyondItsBody) {
    const Character& odalie = Place("Odalie");
    const SceneObject& paper = *odalie.GetInChildren<Upright>()->Host();
    const auto& arms = *paper.Find("Body/Hips/Arms")->Get<SortingGroup>();
    Game::Frames(2);
    EXPECT_FALSE(arms.Enabled());

    // The turn takes time. Two frames later the card is still narrowing, with its x scale between
    // 0.7 and 1, while the neck is already mirrored.
    odalie.Host()->SetRotation(Facing(-20));
    Game::Frames(2);
    const SceneObject& neck = *paper.Find("Body/Hips/Neck");
    EXPECT_GT(paper.LocalScale().x, 0.7f);
    EXPECT_LT(paper.LocalScale().x, 1);
    EXPECT_LT(neck.LocalScale().x, 0);
    EXPECT_TRUE(neck.Find("Head/Back")->ActiveSelf());
    Game::RunFor(0.3f);
    // Now the card itself is mirrored and the neck no longer is. The product of the two scales is
    // negative in both measurements, so the head keeps its new side while the body follows.
    EXPECT_NEAR(paper.LocalScale().x, -1, 0.001f);
    EXPECT_GT(neck.LocalScale().x, 0);
    EXPECT_TRUE(arms.Enabled());
}

TEST_F(PaperFigureTest, ItLooksWhereItGoesAtEveryFrameRate) {
    for (const float framesPerSecond : {30.0f, 60.0f, 240.0f}) {
        Character& walker = Place("Odalie", {-8, 0, -8});
        walker.MoveTo({8, 0, -8}, Facing(180), 0);
        for (float passed = 0; passed < 3; passed += 1 / framesPerSecond) Game::Frame(1 / framesPerSecond);
        ASSERT_TRUE(walker.IsWalking());
        // The direction may be off the way, which runs along x, by less than 2.6 degrees.
        EXPECT_GT(glm::dot(walker.Host()->Forward(), Vector3(1, 0, 0)), std::cos(glm::radians(2.6f)));
    }
}

TEST_F(PaperFigureTest, FeetKeepTheirSpotWhileTheyAreDownInEveryHeading) {
    const Vector3 corners[] = {{-5, 0, -5}, {5, 0, -5}, {5, 0, 5}, {-5, 0, 5}, {-5, 0, -5}};
    const auto onScreen = [](Vector3 point) { return Vector2(MainCamera()->WorldToScreen(point)); };
    for (const std::string id : {"Odalie", "Marlo", "Berthe", "Anselm", "Piggy"}) {
        Character& walker = Place(id, corners[0]);
        // The first corner is where the figure is placed. The other four give one walk of ten
        // units in each direction: +x, +z, -x and -z.
        for (const Vector3 corner : std::span(corners).subspan(1)) {
            walker.MoveTo(corner, Facing(180), 0);
            Game::RunFor(1);
            const SceneObject* foot = walker.GetInChildren<PaperLeg>()->Host()->Find("Foot");
            int planted = 0;
            for (int frame = 0; frame < 60; frame++) {
                const Vector2 footBefore = onScreen(foot->Position()), before = onScreen(walker.Host()->Position());
                Game::Frames(1);
                const float way = glm::distance(before, onScreen(walker.Host()->Position()));
                // A foot is down when it moves less than a tenth as far on the screen as the
                // figure: under 0.3 when that moves 3. A figure that stands still has a way of 0,
                // which no foot can undercut, so it cannot pass.
                planted += glm::distance(footBefore, onScreen(foot->Position())) < way / 10;
            }
            EXPECT_GE(planted, 10) << id << " on the way to " << corner.x << ", " << corner.z;
            ASSERT_TRUE(Wait(60, [&] { return walker.IsIdle(); }));
        }
        CharactersCache::Instance()->UnloadCharacter(DataOf(id));
    }
}

TEST_F(PaperFigureTest, WhoeverTurnsOnTheSpotTakesSmallSteps) {
    Character& walker = Place("Odalie", {-5, 0, -5});
    const SceneObject* foot = walker.GetInChildren<PaperLeg>()->Host()->Find("Foot");
    const auto longestStep = [&] {
        float longest = 0;
        for (int frame = 0; frame < 34; frame++) {  // of one leg and the other
            Game::Frames(1);
            longest = std::max(longest, std::abs(foot->LocalPosition().x));
        }
        return longest;
    };
    walker.MoveTo({5, 0, -5}, Facing(270), 0);
    Game::RunFor(1);
    const float onTheWay = longestStep();
    ASSERT_TRUE(Wait(10, [&] { return walker.Get<MeshWalker>()->IsTurning(); }));
    Game::RunFor(0.3f);
    EXPECT_LT(longestStep(), onTheWay / 2);
    // Without this, a figure that had already come to a stop would pass with its short steps.
    EXPECT_TRUE(walker.IsWalking());
}

}  // namespace
