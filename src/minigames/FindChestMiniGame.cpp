#include "minigames/FindChestMiniGame.h"

#include "engine/physics/Collider.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/tween/Tween.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "sequences/SequencePlayer.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/sound/SoundEvents.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(RoomElement)
REGISTER_ENUM(RoomElement::RoomElementType, .As("RoomElement+RoomElementType"))
REGISTER_CLASS(TorchMove)
REGISTER_CLASS(FindChestMiniGame)

Engine::Event<RoomElement*> RoomElement::OnRoomElementLighted;

void RoomElement::OnTriggerEnter(Engine::Collider* other) {
    if (!HandTool::Owns(other)) return;
    OnRoomElementLighted(this);
    Get<Engine::Collider>()->SetEnabled(false);
}

void RoomElement::OnTriggerExit(Engine::Collider* other) {
    if (HandTool::Owns(other)) Engine::Log::Info("The light has left " + Name());
}

void TorchMove::OnStart() {
    HandTool::OnStart();
    cachedInitialPosition = tToMove->LocalPosition();
}

void TorchMove::OnUpdate() {
    if (!IsHeld() || !enableMove) return;
    UpdateHoseRotation(tToMove);
    Lean(tToMove);
}

void TorchMove::ResetPosition() {
    Engine::MoveLocal(tToMove, cachedInitialPosition, 0.6f);
}

void FindChestMiniGame::PrepareToShow() {
    torchMove = GetInChildren<TorchMove>();
    RoomElement::OnRoomElementLighted.Add(this, &FindChestMiniGame::OnElementLighted);
    Player()->OnSequenceGraphCompleted.Add(this, &FindChestMiniGame::OnSequenceCompleted);
}

void FindChestMiniGame::StartActivity() {
    SoundManager::Play(SoundEvents::DARK_GAME_BEGINS);
    SetTrigger("Entry_Light");
    torchMove->EnableMovement();
}

void FindChestMiniGame::EndActivity() {
    RoomElement::OnRoomElementLighted.RemoveAll(this);
    Player()->OnSequenceGraphCompleted.RemoveAll(this);
}

void FindChestMiniGame::OnElementLighted(RoomElement* element) {
    SoundManager::Play(SoundEvents::DARK_GAME_FIND);
    if (element->type == RoomElement::RoomElementType::typeTarget) {
        SetTrigger("ChestEntry");
        MonoBehaviorExtensions::DoAfterSeconds(this, 0.8f, [this] {
            if (!IsOver()) SoundManager::Play(SoundEvents::DARK_GAME_ENDS);
            OnMinigameCompleted();
        });
        return;
    }
    mirrorShine->SetActive(true);
    if (!inGameSequences.empty()) RunSequence(inGameSequences.front());
}

void FindChestMiniGame::OnSequenceCompleted(SequencePlayer*, SequenceBaseGraph* graph) {
    if (inGameSequences.empty() || inGameSequences.front() != graph) return;
    SetTrigger("Move");
    const float distance = background->Parent()->VectorToLocal(pivotOut->Position() - pivotIn->Position()).x;
    Engine::MoveBy(background, {-std::abs(distance), 0, 0}, bgAnimDuration).SetEase(bgAnimationCurve);
    torchMove->ResetPosition();
}

void FindChestMiniGame::UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) {
    if (id != "FindChestMiniGameElementClick") return;
    Engine::MoveWorldX(torchMove->tToMove, button->Host()->Position().x, 0.3f);
}
