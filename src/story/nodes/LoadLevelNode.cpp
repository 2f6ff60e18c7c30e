#include "story/nodes/LoadLevelNode.h"

#include "engine/content/Resources.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "flow/economy/LivesSystem.h"
#include "services/state/PellwynBlackboard.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(LoadLevelNode)

namespace {

constexpr int SecondsOfFreeLives = 3600;  // nobody shall run out of lives before the game has begun

}  // namespace

void LoadLevelNode::PlayImp(Engine::Action onComplete) {
    Savegame& savegame = Savegame::Current();
    if (requiredLevel < savegame.GetNextLevel(Savegame::GameContext::NormalProgression)) return onComplete();
    const bool exists = Engine::Resources::Exists(Engine::Format("Levels/Level_{0}", requiredLevel));
    if (!exists || PellwynBlackboard::Instance()->EndOfNormalProgressionReached()) {
        // The map and a level that isn't there would send the player to and fro for ever.
        Engine::Log::Error(Engine::Format("{0}: there is no level {1}", ToText(), requiredLevel));
        return onComplete();
    }
    if (requiredLevel == 1 && !LivesSystem::InfiniteLives()) {
        LivesSystem::AddInfiniteLivesPeriod(SecondsOfFreeLives, false);
    }
    if (MapFSM* map = MapFSM::Instance()) map->PlayNextLevel();
}
