#include "story/freewill/FreeWill.h"

#include <algorithm>

#include "characters/Character.h"
#include "characters/speech/SpeechBubble.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/Navigation.h"
#include "services/GameObjectExtensions2.h"
#include "services/TimeSpanExtensions.h"
#include "services/UniqueId.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/chapters/SequenceLoaderNode.h"
#include "story/freewill/AmbientSpeech.h"
#include "story/items/CustomizableItem.h"
#include "story/map/MapFSM.h"
#include "story/tasks/TaskNode.h"

REGISTER_CLASS(FreeWill)
REGISTER_CLASS(FreeWalk)
REGISTER_CLASS(StayingFreeWill)
REGISTER_CLASS(CompanionFreeSpeech)
REGISTER_CLASS(PigWill)

namespace {

constexpr float PollSeconds = 1;

void Welcome(Character& character) {
    character.Host()->AddComponent<AmbientSpeech>();
    if (auto* will = character.Get<FreeWill>()) will->SetEnabled(false);
}
[[maybe_unused]] const bool welcomes = (Character::onCreated = &Welcome, true);

template <class T>
const T& AnyOf(const std::vector<T>& list) {
    return list[Engine::Random::Int(0, int(list.size()))];
}

bool Happens(float probability) {
    return Engine::Random::Float(0, 1) <= probability;
}

const ChapterSequencePlayer* DayPlayer() {
    const MapFSM* map = MapFSM::Instance();
    return map ? map->chapterSequencePlayer : nullptr;
}

bool IsCutSceneOpen() {
    const ChapterSequencePlayer* day = DayPlayer();
    return day && std::ranges::any_of(day->OpenNodes(), [](const SequenceBaseNode* node) {
               return dynamic_cast<const SequenceLoaderNode*>(node) != nullptr;
           });
}

const Task::AreaInfo* AreaOfAnyOpenTask() {
    const ChapterSequencePlayer* day = DayPlayer();
    const std::vector<TaskNode*> tasks = day ? day->GetOpenTasks() : std::vector<TaskNode*>();
    if (tasks.empty()) return nullptr;
    return MapFSM::Instance()->areaInfos.Find(UniqueIdManager::Find(AnyOf(tasks)->task.areaRef));
}

}  // namespace

void FreeWill::OnCreate() {
    character = Get<Character>();
}

void FreeWill::OnEnable() {
    doCoroutine = Engine::StartRoutine(this, Do());
}

void FreeWill::OnDisable() {
    doCoroutine.Stop();
    currentArea.reset();
    if (character && character->speechBubble) character->speechBubble->ShutUp(true);
}

bool FreeWill::IsFree() const {
    return !character->IsWalking() && !IsCutSceneOpen();
}

Task::AreaInfo* FreeWill::GetCurrentArea() {
    if (!currentArea) {
        if (const Task::AreaInfo* area = AreaOfAnyOpenTask()) currentArea = *area;
    }
    return currentArea ? &*currentArea : nullptr;
}

Engine::Routine FreeWill::Do() {
    while (!IsFree()) co_await Engine::Seconds{PollSeconds};
    PrepareExecution();
    co_await Engine::Seconds{Engine::Random::Float(minInitTime, maxInitTime)};
    while (true) {
        while (!GetCurrentArea()) co_await Engine::NextFrame{};
        co_await Execute(*GetCurrentArea());
        co_await Engine::Seconds{Engine::Random::Float(minSteadyTime, maxSteadyTime)};
    }
}

Engine::Routine FreeWalk::Execute(Task::AreaInfo& areaInfo) {
    const Engine::Ref<Engine::SceneObject> point =
        areaInfo.pointsOfInterest.empty() ? nullptr : AnyOf(areaInfo.pointsOfInterest);
    if (!point) co_return;
    const Engine::Ref<CustomizableItem> subject = point->Get<CustomizableItem>();
    const auto standingPoints = TransformExtensions::FindChildren(point, "StandingPoint");
    const Engine::SceneObject* destination = standingPoints.empty() ? point.Readable() : AnyOf(standingPoints);

    wanders = true;
    character->MoveTo(destination->Position(), destination->Rotation(), 0, {this, [this] { wanders = false; }});
    while (wanders) co_await Engine::NextFrame{};

    if (!Happens(sayProbability)) co_return;
    if (subject) {
        Get<AmbientSpeech>()->SayCustomizableItemComment(sayDuration, subject);
    } else {
        Get<AmbientSpeech>()->SayAreaComment(sayDuration, areaInfo);
    }
}

// She stops where she is: else she would glide on through the cut-scene's first lines.
void FreeWalk::OnDisable() {
    FreeWill::OnDisable();
    const bool isLeaving = Enabled();  // then it is her whole object that goes
    if (wanders && !isLeaving) character->SetPositionAndRotation(Host()->Position(), Host()->Rotation());
}

void FreeWalk::FindInitialPosition() {
    const Task::AreaInfo* area = !Enabled() && IsFree() ? GetCurrentArea() : nullptr;
    if (!area || area->startingPoints.empty()) return;
    if (const Engine::SceneObject* start = AnyOf(area->startingPoints)) {
        character->SetPositionAndRotation(start->Position(), start->Rotation());
    }
}

void StayingFreeWill::OnDisable() {
    FreeWill::OnDisable();
    EnableAgent(true);
}

void StayingFreeWill::EnableAgent(bool enable) const {
    if (auto* agent = Get<Engine::NavigationAgent>()) agent->SetEnabled(enable);
}

Engine::Routine CompanionFreeSpeech::Execute(Task::AreaInfo& areaInfo) {
    const Engine::Renderer* body = character->SkinRenderer();
    if (body && body->IsVisible() && Comment(areaInfo)) co_await Engine::Seconds{commentDuration};
}

bool CompanionFreeSpeech::Comment(Task::AreaInfo& areaInfo) const {
    auto* speech = Get<AmbientSpeech>();
    if (Happens(areaCommentProbability)) return speech->SayAreaComment(commentDuration, areaInfo);
    ListExtensions::Shuffle(areaInfo.pointsOfInterest);
    return std::ranges::any_of(areaInfo.pointsOfInterest, [&](const Engine::SceneObject* point) {
        const auto* item = point ? point->Get<CustomizableItem>() : nullptr;
        return item && speech->SayCustomizableItemComment(commentDuration, item);
    });
}
