#include "flow/scenes/level/GameFSMStateQuit.h"

#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "engine/objects/Scene.h"
#include "flow/economy/LivesDestroyer.h"
#include "flow/economy/LivesSystem.h"
#include "flow/scenes/level/GameFSM.h"
#include "services/SceneLoader.h"
#include "services/sound/SoundManager.h"

REGISTER_ENUM(GameFSMStateQuitExitType)

void GameFSMStateQuit::Enter(GameFSMStateQuitExitType exitType) {
    const auto& lives = GameFSM::Instance()->livesDestroyer;
    if (!Match3BoardGameLogic::Instance()->IsLevelWon() && lives && lives->CanDestroyLife()) lives->DestroyLife();
    GoToScene(exitType);
}

void GameFSMStateQuit::GoToScene(GameFSMStateQuitExitType exitType) {
    auto* sounds = SoundManager::Instance();
    if (auto* banks = sounds ? Engine::As<WWiseSoundManager>(sounds) : nullptr) {
        banks->UnloadBank(SoundEvents::BANK_GAME);
    }
    const std::string& ownScene = Engine::ActiveScene()->Name();
    const bool retries = exitType == GameFSMStateQuitExitType::Retry && LivesSystem::CanPlay();
    if (retries && SceneLoader::CanLoad(ownScene)) {
        if (sounds) sounds->PlayMusic(SoundEvents::MUSIC_RETRY_LEVEL);
        SceneLoader::LoadScene(ownScene, "LoadingGame");
    } else {
        // A level that is over is no place to stay.
        SceneLoader::LoadScene(SceneLoader::CanLoad("Map") ? "Map" : "Home", "LoadingMap");
    }
}
