#include "story/tasks/MapTasks.h"

#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"
#include "story/tasks/TaskAnimationInfo.h"
#include "story/tasks/TaskView.h"

REGISTER_CLASS(MapTasks)

void MapTasks::ShowTask(const Task& task, Engine::Action onDone) {
    SoundManager::Play(SoundEvents::UI_NEW_TASK);
    const int slot = TakeSlot();
    const Engine::Ref card = Engine::Instantiate(taskInfoPrefab, taskPivots[slot]);
    card->SetPosition(tasksOrigin->Position());
    card->Get<TaskView>()->SetTask(&task);
    card->Get<TaskAnimationInfo>()->ShowTask(slot, {this, [this, slot] { usedPivots.erase(slot); }},
                                             [card, onDone = std::move(onDone)] {
                                                 Engine::Destroy(card);
                                                 onDone();
                                             });
}

int MapTasks::TakeSlot() {
    for (int slot = 0; slot < std::ssize(taskPivots); slot++) {
        if (usedPivots.insert(slot).second) return slot;
    }
    for (const auto& pivot : taskPivots) {
        if (auto* card = pivot->GetInChildren<TaskAnimationInfo>()) card->Kill();
    }
    return 0;
}
