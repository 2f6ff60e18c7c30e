/*
 * Works out what a task costs, takes the stars for it, and finds its pictures and text. Price
 * comes from the tuning tables, Cost may lower it to the stars in hand, and both CanBeCompleted
 * and Complete go by Cost. Complete changes the star count before it raises OnCompleted, so
 * listeners see the new count.
 */
#include "story/tasks/Task.h"

#include <algorithm>

#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(Task)

namespace {

std::vector<Engine::Ref<Engine::SceneObject>> PointsBelow(const Engine::SceneObject* root, const std::string& name) {
    const Engine::SceneObject* pivot = root->Find(name);
    if (pivot) return {pivot->Children().begin(), pivot->Children().end()};
    // A missing pivot is logged and gives an empty list, so the area can still be built.
    Engine::Log::Error(name + " not found on " + root->ToText());
    return {};
}

}  // namespace

Task::AreaInfo::AreaInfo(const Engine::SceneObject* root)
    : startingPoints(PointsBelow(root, StartingPointsPivotName)),
      pointsOfInterest(PointsBelow(root, PointsOfInterestPivotName)),
      name(root->Name()) {}

int Task::Price() const {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    // For the id "12" the key is "Task_12_Stars"; the task's own cost is the fallback.
    return tweaks ? tweaks->TryGetIntValue(Engine::Format("Task_{0}_Stars", id), cost) : cost;
}

int Task::Cost() const {
    PellwynBlackboard* state = PellwynBlackboard::Instance();
    const int price = Price(), stars = state->savegame.starsCount;
    // With a price of 5 and 3 stars this gives 5 during normal progression and 3 after its end.
    return price > stars && state->EndOfNormalProgressionReached() ? stars : price;
}

Engine::Sprite* Task::sprite() const {
    return LoadReferenced<Engine::Sprite>(todoSpriteRef);
}

Engine::Sprite* Task::spriteCompleted() const {
    return doneSpriteRef.assetGUID.empty() ? sprite() : LoadReferenced<Engine::Sprite>(doneSpriteRef);
}

std::string Task::Text() const {
    return LocalizationManager::Instance()->GetText(Engine::Format("Task_{0}_text", id));
}

bool Task::CanBeCompleted() const {
    return Savegame::Current().starsCount >= Cost();
}

bool Task::Complete(bool forced) {
    if (!forced && !CanBeCompleted()) return false;
    // Read before the stars are taken, since Cost depends on their count.
    const int cost = Cost();
    if (cost < Price()) Engine::Log::Info(Engine::Format("{0} costs only {1}: there are no more stars", id, cost));
    int& stars = Savegame::Current().starsCount;
    // Forced at a cost of 5 with 3 stars, the count stops at 0 instead of -2.
    stars = std::max(0, stars - cost);
    OnCompleted(this);
    return true;
}
