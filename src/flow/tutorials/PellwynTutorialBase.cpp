#include "flow/tutorials/PellwynTutorialBase.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "elements/Match3BoardPiece.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogManagerSelector.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "flow/tutorials/PellwynTutorialPanel.h"
#include "flow/uikit/PositionTransfer.h"
#include "matching/AbstractTileInput.h"
#include "services/GameObjectExtensions2.h"
#include "services/PoolManager.h"
#include "services/UniqueId.h"

REGISTER_ENUM(PellwynTutorialBase::HighlightType, .As("PellwynTutorialBase+HighlightType"))
REGISTER_CLASS(PellwynTutorialBase::BoardPieceRef, .As("PellwynTutorialBase+BoardPieceRef"))
REGISTER_CLASS(PellwynTutorialBase::HighlightItem, .As("PellwynTutorialBase+HighlightItem"))
REGISTER_CLASS(PellwynTutorialBase)

Match3BoardPiece* PellwynTutorialBase::BoardPieceRef::Piece() const {
    return BoardData::Current()->At(int(pos.y), int(pos.x));
}

Engine::SceneObject* PellwynTutorialBase::BoardPieceRef::gameObject() const {
    const Match3BoardPiece* piece = Piece();
    return piece ? piece->Host() : nullptr;
}

Engine::SceneObject* PellwynTutorialBase::HighlightItem::GetItem() const {
    return type == HighlightType::BoardPiece ? boardPiece.gameObject() : (*UniqueIdManager::Instance())[sceneRef];
}

void PellwynTutorialBase::GoBase(PellwynTutorialManager* manager, Engine::Action onDone) {
    if (!CheckPossible()) return;
    StabilityChecker::Instance()->OnStableBoard.Add(this, &PellwynTutorialBase::HandleOnStableBoard);
    AbstractTileInput::Instance()->InputFilter = [this](auto... move) { return Allows(move...); };
    GameFSM::Instance()->tutorialsHighlight->SetActive(true);
    for (const HighlightItem& item : highlightObjects) Highlight(manager, item.GetItem(), false);
    auto* panel = messageKey.empty() ? nullptr : Engine::FindFirst<PellwynTutorialPanel>();
    if (panel) {
        panel->continueText->Host()->SetActive(false);
        panel->Show(messageKey, messagePosition);
    }
    Go(manager, {this, [this, manager, onDone] { End(manager, onDone); }});
}

bool PellwynTutorialBase::IsBoardAtRest() {
    return Match3BoardGameLogic::Instance()->CanFinishBoard();
}

bool PellwynTutorialBase::CheckPossible() {
    if (!IsBoardAtRest() || IsPossible()) return true;
    Engine::Log::Warning("What " + messageKey + " teaches isn't on the board: the tutorial is over");
    Engine::Destroy(Host());
    return false;
}

void PellwynTutorialBase::End(PellwynTutorialManager* manager, const Engine::Action& onDone) {
    StabilityChecker::Instance()->OnStableBoard.Remove(this, &PellwynTutorialBase::HandleOnStableBoard);
    for (auto* frame : manager->dialogManagerSelectorPrefab->Parent()->GetAllInChildren<DialogManagerSelector>()) {
        frame->onClick.Clear();
        frame->onBeginDrag.Clear();
        frame->SetTarget(nullptr);  // back to the pool
    }
    GameFSM::Instance()->tutorialsHighlight->SetActive(false);
    RemoveMarks();
    if (!messageKey.empty()) {
        if (auto* panel = Engine::FindFirst<PellwynTutorialPanel>()) panel->Hide();
    }
    AbstractTileInput::Instance()->InputFilter = {};
    const bool isLast = manager->actionIdx == int(manager->actions.size());
    Engine::StartRoutine(this, Pause(!isLast, onDone));
}

// The next step may be about what still falls.
Engine::Routine PellwynTutorialBase::Pause(bool untilRest, Engine::Action onDone) {
    {
        const Match3Engine::LockHold inputHold = AbstractTileInput::Hold();
        co_await Engine::Seconds{nextTutorialDelay};
        if (untilRest) co_await Engine::Until{IsBoardAtRest};
    }
    onDone();
}

void PellwynTutorialBase::RemoveMarks() {
    for (const auto& effect : std::exchange(effectsObjs, {})) Engine::Destroy(effect);
    Engine::Destroy(moveArrow);
}

void PellwynTutorialBase::OnDestroy() {
    RemoveMarks();
}

DialogManagerSelector* PellwynTutorialBase::Highlight(PellwynTutorialManager* manager, Engine::SceneObject* target,
                                                      bool raycastTarget,
                                                      const Engine::SceneObject* alternateHighlightEffect) {
    if (!target) {
        Engine::Log::Error("What " + Name() + " highlights isn't there");
        return nullptr;
    }
    Engine::SceneObject* source = manager->dialogManagerSelectorPrefab;
    auto* frame = PoolManager::Get<DialogManagerSelector>(source, source->Position(), source->Rotation());
    frame->Host()->SetParent(source->Parent(), false);
    frame->Host()->SetLocalPosition(Engine::Zero);
    frame->Host()->SetLocalScale(1);
    frame->SetTarget(target);
    frame->recursiveBounds = false;
    if (auto* image = frame->GetInChildren<Engine::Image>()) image->SetCatchesPointer(raycastTarget);
    if (showHighlightEffect) {
        const Engine::SceneObject* effect = manager->highlightEffect.Readable();
        if (alternateHighlightEffect) effect = alternateHighlightEffect;
        if (effect) effectsObjs.push_back(Engine::Instantiate(effect, target));
    }
    return frame;
}

void PellwynTutorialBase::SetArrowIndicator(Engine::SceneObject* target, const std::string& clipName, float angle) {
    const auto* source = Engine::LoadTemplate("Game/Tutorials/Movetile_Indicator");
    if (!source || !target) return;
    moveArrow = Engine::Instantiate(source, target);
    auto* follower = moveArrow->Get<PositionTransfer>();
    for (Engine::Camera* camera : Engine::AllCameras()) {
        if (!camera->Sees(target->Layer())) continue;
        follower->sourceCamera = camera;
        break;
    }
    const auto* canvas = GameFSM::Instance()->tutorialsHighlight->GetInParents<Engine::Canvas>();
    follower->targetCamera = canvas->RootCanvas().Camera();
    if (auto* player = moveArrow->GetInChildren<Engine::ClipPlayer>()) player->Play(clipName);
    moveArrow->SetLocalPosition({0, 0, -1});
    const Engine::Vector3 turned = moveArrow->LocalEuler();
    moveArrow->SetLocalEuler({turned.x, turned.y, angle});
    follower->pivot->SetRotation(moveArrow->Rotation());  // from where it is taken in each frame
    if (Engine::SceneObject* pivot = TransformExtensions::FindRecursively(moveArrow, "Pivot")) {
        const Engine::Vector3 euler = pivot->Euler();
        pivot->SetEuler({euler.x, euler.y, -45});
    }
    FitArrow();
}

// As large as the board is seen, whatever the target's own scale. A window of another shape shows the board in another
// size.
void PellwynTutorialBase::FitArrow() {
    const auto* follower = moveArrow ? moveArrow->Get<PositionTransfer>() : nullptr;
    if (!follower) return;
    const bool isOnBoard = follower->sourceCamera && follower->sourceCamera != follower->targetCamera;
    const float size =
        isOnBoard ? follower->targetCamera->OrthographicSize() / follower->sourceCamera->OrthographicSize() : 1;
    moveArrow->SetLocalScale(moveArrow->LocalScale() * (size / moveArrow->Scale().x));
}
