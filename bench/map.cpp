// The finished hotel: what a frame of it costs when all is in view, what its pictures weigh, and how long it takes to
// resume each day at its last task.
#include <cstdio>

#include "BareSdl.h"
#include "characters/Character.h"
#include "characters/CharactersCache.h"
#include "engine/drawing/AtlasPage.h"
#include "engine/objects/Scene.h"
#include "engine/system/Files.h"
#include "engine/system/Random.h"
#include "services/SceneLoader.h"
#include "services/SystemInitializer.h"
#include "services/state/Savegame.h"
#include "story/camera/MapCamera.h"
#include "story/chapters/ChapterData.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/items/CustomizableItem.h"
#include "story/map/MapFSM.h"
#include "story/tasks/TaskNode.h"

namespace {

// Of these the quickest one counts, which leaves out frames that something else held up.
constexpr int Frames = 60;

// Writes a save in which everything is done, then loads the map from it. Chapters count from 0, so
// their number as the current chapter lies one past the last. Returns once the loading is over and
// its loader is gone.
void OpenFinishedMap() {
    Savegame& saved = Savegame::Current();
    saved.currentChapter = ChaptersDB::Load()->ChaptersCount();
    saved.currentChapterPart = 0;
    saved.SetOpenNodesIDs({});
    saved.unmaskedAreas = {"Hall_Mask", "Orchard_Mask", "Terrace_Mask"};
    // Finds items only in what is loaded now, so they get their first skin only if the map is
    // already open.
    for (const auto* item : Engine::FindAll<CustomizableItem>())
        saved.customizedItems[item->Name()].selectedSkinIdx = 0;
    // Comes last, as the map has to find the finished save when it opens.
    SceneLoader::LoadScene("Map", "LoadingMap");
    while (SceneLoader::IsLoading() || Engine::FindFirst<SceneLoader>()) Engine::Game::Frame(0.1f);
}

void MeasureDrawing() {
    float x = -4;
    for (const std::string name : {"Odalie", "Marlo", "Berthe", "Anselm", "Piggy"}) {
        // Moves x before using it: the five stand at -2.4, -0.8, 0.8, 2.4 and 4, side by side in
        // view.
        CharactersCache::Find({"Cast/" + name + "/Data"}, true)
            ->SetPositionAndRotation({x += 1.6f, 0, -8}, {1, 0, 0, 0});
    }
    MapCamera::Main()->MoveToTarget({0, 0, 0}, 0, 85, Engine::Ease::Linear, {});
    Engine::Game::Frames(10);
    // Taken before the long rest below, to be compared with the figure after it.
    const std::size_t pictures = Engine::AtlasPage::BytesLoaded();
    double game = 1e9, bare = 1e9;
    for (int frame = 0; frame < Frames; frame++) {
        // Must come before DrawBare, which draws the triangles that this call has just recorded.
        // The two minima may stem from different frames.
        game = std::min(game, MeasureFrame());
        bare = std::min(bare, Measure(DrawBare));
    }
    std::printf("%zu triangles: a frame of the game %.2f ms, SDL alone %.2f ms, ratio %.2f\n", Triangles(), game, bare,
                game / bare);
    // 150 frames of 0.2 seconds make the 30 seconds of rest.
    Engine::Game::Frames(150, 0.2f);
    // Both figures become doubles before the subtraction, since an unsigned difference would wrap
    // around if fewer pictures were loaded by now.
    std::printf("Pictures of %.0f MB; %.1f MB more after half a minute of rest\n", double(pictures) / 1e6,
                (double(Engine::AtlasPage::BytesLoaded()) - double(pictures)) / 1e6);
}

// Opens the map afresh for each day, so that no replay starts from what the one before it changed.
void MeasureResuming(int chapter, int part) {
    OpenFinishedMap();
    DayGraph* day = DayGraph::Load(chapter, part);
    const auto nodes = day->NodesOf();
    // The player wants a position among all nodes, not among the tasks: with tasks at 2 and 5 this
    // gives 5. The day must have at least one task, or back() has nothing to give.
    const int last = int(std::ranges::find(nodes, day->NodesOf<TaskNode>().back()) - nodes.begin());
    Measure([] {});  // the frames before are drawn to their end
    const double time =
        Measure([&] { MapFSM::Instance()->chapterSequencePlayer->RunInstanlyUpTo(day, std::vector{last}); });
    std::printf("%s is replayed in %.1f ms\n", day->Name().c_str(), time);
}

}  // namespace

int main() {
    const std::string folder = "/tmp/vardenne-bench-" + Engine::Random::Guid();
    // Both are added before Start, so that they are known when the game starts up.
    Engine::Game::AddStartup(SystemInitializer::OnRuntimeMethodLoad);
    Engine::Game::AddStartup(TemplateInitializer::OnRuntimeLoad);
    // Small, since this machine may paint with its processor; every screen up to 1080 x 1920 takes the same pictures.
    Engine::Game::Start({.headless = false, .width = 360, .height = 640, .dataFolder = folder});
    Engine::LoadScene("Launch");
    while (Engine::ActiveScene()->Name() != "Home") Engine::Game::Frame(0.1f);

    OpenFinishedMap();  // which tells what items there are
    OpenFinishedMap();
    MeasureDrawing();
    // Goes on until nothing loads for a number, so new chapters and days are measured without a
    // change here.
    for (int chapter = 0; ChapterData::Load(chapter); chapter++) {
        for (int part = 0; DayGraph::Load(chapter, part); part++) MeasureResuming(chapter, part);
    }
    Engine::Game::End();
    Engine::Files::Delete(folder);
}
