/*
 * Finds the story's data by index and loads it on demand. A day is reached from the chapter list
 * through its chapter to the graph, and a step that finds nothing passes null on, so callers have
 * to check. The list itself hangs on a component of the global state's object.
 */
#include "story/chapters/ChapterData.h"

#include "engine/Game.h"
#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "sequences/SequenceBaseGraph.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(ChapterData::ImageData, .As("ChapterData+ImageData"))
REGISTER_CLASS(ChapterData)
REGISTER_CLASS(ChaptersDB)
REGISTER_CLASS(ChaptersDBController)

namespace {

// Indices come from save games too.
template <class T>
T* LoadAt(const std::vector<AssetBundleAssetReference>& references, int index) {
    return index >= 0 && index < std::ssize(references) ? LoadReferenced<T>(references[index]) : nullptr;
}

}  // namespace

Engine::Sprite* ChapterData::ImageData::Sprite() const {
    return LoadReferenced<Engine::Sprite>(picture);
}

Engine::SceneObject* ChapterData::ImageData::Obj() const {
    return LoadReferenced<Engine::SceneObject>(picture);
}

ChapterData* ChapterData::Load(int chapterIdx) {
    const ChaptersDB* chapters = ChaptersDB::Load();
    return chapters ? chapters->GetChapterData(chapterIdx) : nullptr;
}

std::string ChapterData::GetChapterTitle(int chapterIdx) {
    // The index goes into the key as it is: 3 asks for CHAPTER_3_NAME.
    return LocalizationManager::Instance()->GetText(Engine::Format("CHAPTER_{0}_NAME", chapterIdx));
}

DayGraph* ChapterData::GetPartGraph(int partGraphIdx) const {
    return LoadAt<DayGraph>(partsGraphs, partGraphIdx);
}

std::vector<DayGraph*> ChapterData::GetAllPartsGraphs() const {
    std::vector<DayGraph*> graphs;
    while (DayGraph* graph = GetPartGraph(int(graphs.size()))) graphs.push_back(graph);
    // The list's size doubled as the next index, so a day after a gap is not included.
    return graphs;
}

ChaptersDB* ChaptersDB::Load() {
    // Added on first use: the global state knows nothing of the story.
    return PellwynBlackboard::Instance()->Host()->GetOrAdd<ChaptersDBController>()->ChaptersData();
}

ChapterData* ChaptersDB::GetChapterData(int idx) const {
    return LoadAt<ChapterData>(chaptersData, idx);
}

void ChaptersDBController::OnCreate() {
    if (auto* blackboard = Get<PellwynBlackboard>()) blackboard->chaptersDBController = this;
}

// Gives the global state a function that lists a day's node ids, so it needs no knowledge of
// graphs. A day that can't be loaded yields an empty list.
static const Engine::Game::Startup tellsNodesOfDays([] {
    PellwynBlackboard::dayGraphNodes = [](int chapter, int part) {
        std::vector<std::string> ids;
        if (const DayGraph* day = DayGraph::Load(chapter, part)) {
            for (const SequenceBaseNode* node : day->NodesOf()) ids.push_back(node->NodeGuid());
        }
        return ids;
    };
});

DayGraph* DayGraph::Load(int chapterIdx, int partIdx) {
    const ChapterData* chapter = ChapterData::Load(chapterIdx);
    // A missing chapter and a missing day look the same to the caller.
    return chapter ? chapter->GetPartGraph(partIdx) : nullptr;
}
