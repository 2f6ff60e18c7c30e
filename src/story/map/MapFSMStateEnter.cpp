#include "story/map/MapFSMStateEnter.h"

#include <algorithm>
#include <limits>

#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "services/UniqueId.h"
#include "services/sound/SoundManager.h"
#include "services/state/PellwynBlackboard.h"
#include "story/chapters/ChapterData.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/map/MapFSM.h"
#include "story/popups/NewDayPopup.h"
#include "story/tasks/TaskNode.h"

namespace {

void PlayMusic() {
    SoundManager* sound = SoundManager::Instance();
    if (!sound) return;
    if (auto* banks = Engine::As<WWiseSoundManager>(sound)) banks->LoadBankAsync(SoundEvents::BANK_MAP);
    sound->PlayMusic(SoundEvents::MUSIC_SCENE_MAP);
}

// A finished day gives way to the next. Behind the last one the player stays, at the place of the day that may come
// with another version of the game. What is there but can't be loaded just now is never passed over.
DayGraph* ChooseDay(Savegame& savegame) {
    int& chapter = savegame.currentChapter;
    int& part = savegame.currentChapterPart;
    const auto begin = [&](int nextChapter, int nextPart) {
        chapter = nextChapter;
        part = nextPart;
        savegame.SetOpenNodesIDs(std::nullopt);
    };
    chapter = std::max(chapter, 0);
    part = std::max(part, 0);
    const ChaptersDB* chapters = ChaptersDB::Load();
    const int lastChapter = chapters ? chapters->ChaptersCount() - 1 : -1;
    if (lastChapter < 0) return nullptr;
    if (chapter > lastChapter) {
        // Earlier versions went on to a chapter that didn't exist, and their last one had a single day.
        begin(lastChapter, 1);
    } else if (chapter > 0 && part == 0 && !savegame.OpenNodesIDs() && !DayGraph::Load(chapter, 0)) {
        // One that is announced, and hasn't come, is waited for behind the chapter before it.
        begin(chapter - 1, std::numeric_limits<int>::max());
    }
    const ChapterData* data = chapters->GetChapterData(chapter);
    if (!data) return nullptr;

    const auto& ids = savegame.OpenNodesIDs();
    if (part >= data->PartsCount()) {
        begin(chapter, data->PartsCount());
    } else if (ids && ids->empty()) {
        begin(chapter, part + 1);
    }
    if (part == data->PartsCount() && DayGraph::Load(chapter + 1, 0)) begin(chapter + 1, 0);
    return DayGraph::Load(chapter, part);
}

// What another version of the game has added to them counts as done. Right after a developer's jump, that is
// everything.
void CatchUpWithEarlierDays(PellwynBlackboard& blackboard) {
    if (blackboard.UsingFakeSaveGame() && !blackboard.SimulateMapProgress()) return;
    blackboard.SetSimulateMapProgress(false);
    const int part = blackboard.savegame.currentChapterPart;
    ChapterSequencePlayer::Simulate(blackboard.savegame.currentChapter - (part == 0 ? 1 : 0), part - 1);
}

void CollectAreas(MapFSM& map, const DayGraph& day) {
    for (const TaskNode* taskNode : day.NodesOf<TaskNode>()) {
        const Engine::SceneObject* root = UniqueIdManager::Find(taskNode->task.areaRef);
        if (root && !map.areaInfos.Has(root)) map.areaInfos[root] = Task::AreaInfo(root);
    }
}

// No node is opened twice, and the day only begins again when none of the saved ones is left.
std::vector<int> IndicesOf(const std::vector<std::string>& ids, const DayGraph& day) {
    const auto& nodes = day.Nodes();
    std::vector<int> indices;
    for (const std::string& id : ids) {
        const auto found = std::ranges::find_if(nodes, [&](const auto& node) {
            const auto* storyNode = dynamic_cast<const SequenceBaseNode*>(node.get());
            return storyNode && storyNode->NodeGuid() == id;
        });
        const int index = int(found - nodes.begin());
        if (found == nodes.end()) {
            Engine::Log::Warning("The saved node " + id + " is not in " + day.Name());
        } else if (std::ranges::count(indices, index) == 0) {
            indices.push_back(index);
        }
    }
    if (indices.empty()) indices.push_back(0);
    return indices;
}

}  // namespace

void MapFSMStateEnter::Enter() {
    MapFSM& map = *fsm->Get<MapFSM>();
    PellwynBlackboard& blackboard = *PellwynBlackboard::Instance();
    Savegame& savegame = blackboard.savegame;
    const Engine::Ref player = map.chapterSequencePlayer;

    PlayMusic();
    const Engine::Ref day = ChooseDay(savegame);
    MapFSM::OnChapterSettled();
    CatchUpWithEarlierDays(blackboard);
    if (!day) return map.ChangeState(map.stateIdle);

    CollectAreas(map, *day);
    if (const auto& ids = savegame.OpenNodesIDs()) {
        player->Run(day, IndicesOf(*ids, *day));
    } else if (savegame.currentChapter > 0) {
        return NewDayPopup::Show(savegame.currentChapterPart, {player, [player, day] { player->Run(day); }});
    } else {
        player->Run(day);
    }
    if (map.IsIn(*this)) map.ChangeState(map.stateIdle);
}
