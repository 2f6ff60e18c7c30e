/*
 * Puts a card for a new task on the lowest free place, and leaves it to the card's animation to
 * say when the place is free and when the card can go.
 */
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
    const auto freeSlot = [this, slot] { usedPivots.erase(slot); };
    // Holds the card and the caller's callback but not this component, unlike freeSlot, which
    // needs usedPivots.
    const auto removeCard = [card, onDone = std::move(onDone)] {
        Engine::Destroy(card);
        onDone();
    };
    card->Get<TaskAnimationInfo>()->ShowTask(slot, {this, freeSlot}, removeCard);
}

int MapTasks::TakeSlot() {
    for (int slot = 0; slot < std::ssize(taskPivots); slot++) {
        // The insert succeeds only for a slot not yet in use: with 0 and 2 taken, it returns 1.
        if (usedPivots.insert(slot).second) return slot;
    }
    // All are taken: cards on their way out make room, and the new one shares the first.
    for (const auto& pivot : taskPivots) {
        if (auto* card = pivot->GetInChildren<TaskAnimationInfo>()) card->Kill();
    }
    return 0;
}
