/*
 * Covers the times when the player can't act on the map: a cut-scene, the end of a day and the way
 * out. The first two hold the camera lock from Enter to Exit. The end of the day also draws the
 * curtain and asks MapFSM to leave after a delay, while the exit state picks a scene and loads it.
 */
#include "story/map/MapFSMStates.h"

#include "engine/physics/Navigation.h"
#include "flow/uikit/UICurtain.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/PellwynTools.h"
#include "services/SceneLoader.h"
#include "services/sound/SoundManager.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(MapFSMStatePartFinished)

void MapFSMStateSequence::Enter() {
    cameraHold = Match3Engine::LockHold(fsm->Get<MapFSM>()->cameraInputLock);
}

void MapFSMStateSequence::Exit() {
    // The story may lead people over a link; they never take one by themselves.
    if (!meshesLinks) {
        // Searched at the first exit and kept; even an empty result fills the optional and isn't
        // looked for again.
        const auto links = PellwynTools::FindObjectsOfTypeInScene<Engine::NavigationLink>();
        meshesLinks.emplace(links.begin(), links.end());
    }
    for (const auto& link : *meshesLinks) {
        // A link may have gone since the search.
        if (link) link->SetActivated(false);
    }
    cameraHold = {};
}

void MapFSMStatePartFinished::Enter() {
    constexpr float CurtainTime = 10;  // longer than the scene lasts
    MapFSM* map = fsm->Get<MapFSM>();
    cameraHold = Match3Engine::LockHold(map->cameraInputLock);
    if (UICurtain* curtain = map->Curtain()) curtain->Show("", CurtainTime);
    // With the default of 3 seconds, 7 of the curtain's 10 remain for the loading.
    MonoBehaviorExtensions::DoAfterSeconds(fsm, timeToExit, [map] {
        if (map->Leave(MapFSMStateExitPoint::Map)) return SoundManager::Play(SoundEvents::MUSIC_FADE_OUT);
        // A map that can't be read again is played on.
        if (UICurtain* curtain = map->Curtain()) curtain->Host()->SetActive(false);
        map->ChangeState(map->stateIdle);
    });
}

void MapFSMStatePartFinished::Exit() {
    cameraHold = {};
}

void MapFSMStateExit::Enter(MapFSMStateExitPoint exitPoint) {
    SceneLoader::LoadScene(SceneOf(exitPoint), exitPoint == MapFSMStateExitPoint::Game ? "LoadingGame" : "LoadingMap");
}

const char* MapFSMStateExit::SceneOf(MapFSMStateExitPoint exitPoint) {
    if (exitPoint == MapFSMStateExitPoint::Home) return "Home";
    return exitPoint == MapFSMStateExitPoint::Game ? "Game" : "Map";
}
