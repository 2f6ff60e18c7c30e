#include "story/nodes/LoadLevelNode.h"

#include "flow/economy/LivesSystem.h"
#include "services/state/PellwynBlackboard.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(LoadLevelNode)

namespace {

constexpr int SecondsOfFreeLives = 3600;  // nobody shall run out of lives before the game has begun

}  // namespace

void LoadLevelNode::PlayImp(Engine::Action onComplete) {
    Savegame& savegame = PellwynBlackboard::Instance()->savegame;
    if (requiredLevel < savegame.GetNextLevel(Savegame::GameContext::NormalProgression)) return onComplete();
    if (requiredLevel == 1 && !LivesSystem::InfiniteLives()) {
        LivesSystem::AddInfiniteLivesPeriod(SecondsOfFreeLives, false);
    }
    if (MapFSM* map = MapFSM::Instance()) map->PlayNextLevel();
}
