#include "story/freewill/FreeWill.h"

#include <algorithm>
#include <cmath>

#include "characters/Character.h"
#include "characters/speech/SpeechBubble.h"
#include "engine/Game.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/Navigation.h"
#include "services/GameObjectExtensions2.h"
#include "services/PellwynTools.h"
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
const Engine::Game::Startup welcomesNewcomers([] { Character::onCreated = &Welcome; });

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

// Whoever stood there would hide another, or be hidden.
bool IsTaken(const Engine::SceneObject& place, const Character& comer) {
    constexpr float Elbowroom = 1.3f, Depth = 2.6f;
    return std::ranges::any_of(PellwynTools::FindObjectsOfTypeInScene<Character>(), [&](const Character* other) {
        const Engine::Vector3 way = other->Host()->Position() - place.Position();
        return other != &comer && other->Host()->ActiveInHierarchy() && std::abs(way.x) < Elbowroom &&
               std::abs(way.z) < Depth;
    });
}

// Where one stands to look at the point.
std::vector<Engine::SceneObject*> FreePlacesAt(Engine::SceneObject* point, const Character& comer) {
    std::vector<Engine::SceneObject*> places;
    if (point) places = TransformExtensions::FindChildren(point, "StandingPoint");
    if (point && places.empty()) places = {point};
    std::erase_if(places, [&comer](const Engine::SceneObject* place) { return IsTaken(*place, comer); });
    return places;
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
    auto points = areaInfo.pointsOfInterest;
    std::erase_if(points, [this](Engine::SceneObject* point) { return FreePlacesAt(point, *character).empty(); });
    if (points.empty()) co_return;
    Engine::SceneObject* point = AnyOf(points);
    const Engine::Ref<CustomizableItem> subject = point->Get<CustomizableItem>();
    const Engine::SceneObject* destination = AnyOf(FreePlacesAt(point, *character));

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
