#include "story/map/MapFSMStateEnter.h"

#include <algorithm>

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
    sound->PlaySound(SoundEvents::DAY_BREAKS);  // the story says if it is later
    sound->PlayMusic(SoundEvents::MUSIC_SCENE_MAP);
}

// Moves a finished day on to the next one. What is there but can't be loaded just now is never passed over.
DayGraph* StartNextDay(Savegame& savegame) {
    const ChapterData* chapter = ChapterData::Load(savegame.currentChapter);
    if (!chapter) return nullptr;
    const bool hasMoreDays = savegame.currentChapterPart < chapter->PartsCount() - 1;
    const int nextChapter = savegame.currentChapter + (hasMoreDays ? 0 : 1);
    const int nextPart = hasMoreDays ? savegame.currentChapterPart + 1 : 0;
    DayGraph* day = DayGraph::Load(nextChapter, nextPart);
    if (!day && hasMoreDays) return nullptr;
    savegame.currentChapter = nextChapter;
    savegame.currentChapterPart = nextPart;
    savegame.SetOpenNodesIDs(std::nullopt);
    return day;
}

DayGraph* ChooseDay(Savegame& savegame) {
    savegame.currentChapter = std::max(savegame.currentChapter, 0);
    savegame.currentChapterPart = std::max(savegame.currentChapterPart, 0);
    if (const auto& ids = savegame.OpenNodesIDs(); ids && ids->empty()) return StartNextDay(savegame);
    return DayGraph::Load(savegame.currentChapter, savegame.currentChapterPart);
}

// After a developer's jump: all that the days before would have left behind.
void SimulateEarlierDays(PellwynBlackboard& blackboard) {
    if (!blackboard.SimulateMapProgress()) return;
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
    SimulateEarlierDays(blackboard);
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
