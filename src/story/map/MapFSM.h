#pragma once

#include <utility>

#include "core/LockCounter.h"
#include "flow/fsm/FSM.h"
#include "services/SceneSingleton.h"
#include "story/map/MapFSMStateEdit.h"
#include "story/map/MapFSMStateEnter.h"
#include "story/map/MapFSMStateIdle.h"
#include "story/map/MapFSMStates.h"
#include "story/tasks/Task.h"

namespace Engine {
class Camera;
}
class ChapterSequencePlayer;
class MainUIAnimations;
class Popup;
class SequenceBaseNode;
class SequencePlayer;
class UICurtain;

// Leads through a visit of the map. The day's open nodes say what state it is in: the player is free while they wait
// for a task, watches while they play a cut-scene, and the map is loaded anew when none is left.
class MapFSM : public SceneSingleton<MapFSM> {
public:
    // The save game names the chapter of this visit now, and nothing of its day has been played yet.
    static Engine::Event<> OnChapterSettled;

    Engine::Ref<FSM> fsm;
    Engine::Ref<Engine::Camera> uiCamera;

    Match3Engine::LockCounter cameraInputLock;  // while somebody holds it, the map can't be dragged

    MapFSMStateEnter stateEnter;
    MapFSMStateIdle stateIdle;
    MapFSMStateEdit stateEdit;
    MapFSMStateSequence stateSequence;
    MapFSMStatePartFinished statePartFinished;
    MapFSMStateExit stateExit;

    Engine::Ref<MainUIAnimations> mainUIAnimations;
    Engine::Ref<Engine::SceneObject> mainUIBtnAlbum;
    Engine::Ref<Engine::SceneObject> editUI;
    Engine::Ref<Engine::SceneObject> curtainUI;
    Engine::Ref<Engine::SceneObject> dialogOptionsUI;
    Engine::Ref<Engine::SceneObject> minigamesUI;
    Engine::Ref<Engine::SceneObject> odalieSetSkinBtnUI;  // may be unset

    Engine::Ref<ChapterSequencePlayer> chapterSequencePlayer;  // plays the day
    Engine::Ref<SequencePlayer> animationsSequencePlayer;      // plays its cut-scenes

    bool enableAutoShowPopups = true;  // the visit's one popup that opens by itself is still to come
    // The areas of the day's tasks, by their roots.
    Engine::OrderedMap<Engine::Ref<Engine::SceneObject>, Task::AreaInfo> areaInfos;

    UICurtain* Curtain() const;  // none on a map without one

    bool IsIn(const FSM::StateI& state) const { return fsm && fsm->currentState == &state; }
    // Once the map is being left it stays so, whatever still comes to an end behind the loading screen.
    template <class State, class... Arguments>
    void ChangeState(State& state, Arguments&&... arguments) {
        if (!IsIn(stateExit)) fsm->ChangeState(&state, std::forward<Arguments>(arguments)...);
    }
    // False, and nothing changes, when the next scene can't be read.
    bool Leave(MapFSMStateExitPoint exitPoint);
    void PlayNextLevel();

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void FindInterface();
    void OnOpenNodesModified(SequencePlayer* player, SequenceBaseNode* removed);
    void OnFrontPopupChanged(Popup* popup);

    Match3Engine::LockHold displayedSceneHold;  // on the camera, by a cut-scene that leaves the display shown

    BOOST_DESCRIBE_CLASS(MapFSM, (SceneSingleton<MapFSM>),
                         (uiCamera, stateIdle, stateEdit, statePartFinished, mainUIAnimations, mainUIBtnAlbum, editUI,
                          curtainUI, dialogOptionsUI, minigamesUI, odalieSetSkinBtnUI, chapterSequencePlayer,
                          animationsSequencePlayer),
                         (), ())
};
