/*
 * Turns the progress of the day's sequence graph, and the popup in front, into states of the map
 * and modes of its main display. OnCreate makes the machine and subscribes to the sequence player
 * and the popups; OnStart completes the interface and enters stateEnter. After that
 * OnOpenNodesModified chooses between stateSequence and stateIdle, a finished graph leads to
 * statePartFinished, and Leave to stateExit. The cameraInputLock, shared with the edit state,
 * switches the draggable camera on and off.
 */
#include "story/map/MapFSM.h"

#include "engine/Game.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Log.h"
#include "flow/popups/MainUIAnimations.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/GameLoopPopup.h"
#include "flow/uikit/UICurtain.h"
#include "flow/uikit/UIHelpShiftButton.h"
#include "flow/uikit/buttons/UIDrag.h"
#include "flow/uikit/buttons/UILongPress.h"
#include "services/GameObjectExtensions2.h"
#include "services/SceneLoader.h"
#include "services/bundles/AssetBundleDownloader.h"
#include "services/sound/SoundManager.h"
#include "services/state/Savegame.h"
#include "services/state/TweaksSystem.h"
#include "story/camera/DragableCamera.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/chapters/SequenceLoaderNode.h"

// It starts the day in its OnStart, when the camera, the items and the masks have had theirs.
REGISTER_CLASS(MapFSM, .Order(50).Single())

Engine::Event<> MapFSM::OnChapterSettled;

namespace {

using Match3Engine::LockHold;
using UITrigger = PellwynPopup::UITrigger;

void Hide(Engine::SceneObject* object) {
    if (object) object->SetActive(false);
}

const SequenceLoaderNode* FirstOpenCutScene(const SequencePlayer& player) {
    for (const SequenceBaseNode* node : player.OpenNodes()) {
        if (const auto* loader = dynamic_cast<const SequenceLoaderNode*>(node)) return loader;
    }
    return nullptr;
}

// What the rooms below ask of the map, if there is one.
const Engine::Game::Startup connect([] {
    GameLoopPopup::pressPlay = [] {
        // Looked up at each press, as this hook is set once at startup while maps come and go.
        // Outside stateIdle the press does nothing.
        MapFSM* map = MapFSM::Instance();
        if (map && map->IsIn(map->stateIdle)) map->stateIdle.UIButtonClick_onAnyButtonClick("BtnPlay", nullptr);
    };
    AssetBundleDownloader::isLastTaskOfDayOpen = [] {
        const MapFSM* map = MapFSM::Instance();
        if (!map) return false;
        const ChapterSequencePlayer& day = *map->chapterSequencePlayer;
        // One task left isn't enough, it must be open too: with 5 tasks and 4 completed this stays
        // false while a cut-scene still comes before the fifth.
        return day.GetDayTasksCount() - day.GetCompletedTasksCount() == 1 && day.GetOpenTasks().size() == 1;
    };
});

}  // namespace

void MapFSM::OnCreate() {
    fsm = Host()->AddComponent<FSM>();
    if (auto* camera = Engine::FindFirst<DragableCamera>()) {
        const auto follow = [camera](const Match3Engine::LockCounter* lock) { camera->SetEnabled(lock->IsUnlocked()); };
        cameraInputLock.OnLocked.Add(camera, follow);
        cameraInputLock.OnUnlocked.Add(camera, follow);
    }
    chapterSequencePlayer->OnSequenceGraphCompleted.Add(this, [this](auto*, auto*) { ChangeState(statePartFinished); });
    chapterSequencePlayer->OnOpenNodesModified.Add(this, &MapFSM::OnOpenNodesModified);
    if (auto* popups = PopupManager::Instance()) popups->OnFrontPopupchanged.Add(this, &MapFSM::OnFrontPopupChanged);
}

void MapFSM::OnStart() {
    FindInterface();
    UIDraggableImage::defaultCamera = uiCamera;
    mainUIAnimations->SetTrigger(UITrigger::ShowNothing);
    for (const auto& panel : {editUI, dialogOptionsUI, minigamesUI}) Hide(panel);

    ChangeState(stateEnter);

    Hide(mainUIBtnAlbum);
    const int chapter = Savegame::Current().currentChapter;
    // Without the tweak the button is hidden below chapter 1; a value of 3 hides it in chapter 2
    // as well.
    if (chapter < TweaksSystem::Instance()->TryGetIntValue("SkinSelectionMinChapter", 1)) Hide(odalieSetSkinBtnUI);
    // It has looked at the chapter before this visit moved it on.
    if (auto* help = mainUIAnimations->GetInChildren<UIHelpShiftButton>(true)) help->ShowIfDue();
}

void MapFSM::FindInterface() {
    const auto part = [](const char* name) {
        return TransformExtensions::FindRecursively(Engine::Find("MapUI"), name);
    };
    if (!mainUIAnimations) mainUIAnimations = part("MainUI")->Get<MainUIAnimations>();
    if (uiCamera) return;
    Engine::Log::Warning("uiCamera not assigned in MapFSM");
    uiCamera = part("UICamera")->Get<Engine::Camera>();
}

void MapFSM::OnDestroy() {
    if (auto* sound = Engine::FindFirst<WWiseSoundManager>()) sound->UnloadBank(SoundEvents::BANK_MAP);
}

UICurtain* MapFSM::Curtain() const {
    return curtainUI ? curtainUI->GetInChildren<UICurtain>(true) : nullptr;
}

bool MapFSM::Leave(MapFSMStateExitPoint exitPoint) {
    // Asked first, because ChangeState lets nothing out of stateExit: with a scene that can't be
    // loaded the player would be stuck there.
    if (!SceneLoader::CanLoad(MapFSMStateExit::SceneOf(exitPoint))) return false;
    ChangeState(stateExit, exitPoint);
    return true;
}

void MapFSM::PlayNextLevel() {
    Leave(MapFSMStateExitPoint::Game);
}

void MapFSM::OnOpenNodesModified(SequencePlayer* player, SequenceBaseNode*) {
    const SequenceLoaderNode* cutScene = FirstOpenCutScene(*player);
    const bool showsDisplay = cutScene && cutScene->showsMapMainUI;
    // A cut-scene that leaves the display shown runs in stateIdle, so the camera needs a hold of
    // its own here. Assigning an empty LockHold gives up the one before.
    displayedSceneHold = showsDisplay ? LockHold(cameraInputLock) : LockHold();
    FSM::State& target = cutScene && !showsDisplay ? static_cast<FSM::State&>(stateSequence) : stateIdle;
    // Nodes can change while the target stays the same; changing to it again would start the state
    // anew.
    if (!IsIn(target)) ChangeState(target);
}

void MapFSM::OnFrontPopupChanged(Popup* popup) {
    // Nobody goes on holding furniture that has been covered.
    if (popup) {
        for (auto* press : Engine::FindAll<UILongPress>()) press->Cancel();
    }
    const auto* withMode = Engine::As<PellwynPopup>(popup);
    // A PellwynPopup in front decides the display, whatever state the map is in. Otherwise
    // stateIdle shows everything, and the other states show nothing once no popup is left.
    if (withMode) return mainUIAnimations->SetTrigger(withMode->uiTrigger);
    if (IsIn(stateIdle)) return mainUIAnimations->SetTrigger(UITrigger::ShowAll);
    // What the store has brought in doesn't stay over an edit or a cut-scene.
    if (!popup) mainUIAnimations->SetTrigger(UITrigger::ShowNothing);
}
