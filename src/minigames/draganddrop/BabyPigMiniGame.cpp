#include "minigames/draganddrop/BabyPigMiniGame.h"

#include "engine/animation/StateMachine.h"
#include "engine/drawing/Particles.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "engine/tween/Tween.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "minigames/MiniGamesUI.h"
#include "sequences/SequencePlayer.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(BabyPigMiniGame)
REGISTER_CLASS(BabyPigMiniGame::PigWalkPoints, .As("BabyPigMiniGame+PigWalkPoints"))
REGISTER_CLASS(BabyPigMiniGameBushAnimationEvents)

namespace {

constexpr int PointsPerBush = 2;
constexpr float StepTime = 0.5f;

void Trigger(const Engine::SceneObject* phase, std::string_view name) {
    phase->Get<Engine::StateMachine>()->SetTrigger(name);
}

bool IsIntro(const SequenceBaseGraph* graph) {
    const std::string name = graph->Name();
    return name.find("INTRO") != name.npos || name.find("Intro") != name.npos;
}

}  // namespace

void BabyPigMiniGame::PrepareToShow() {
    DragAndDropMinigame::PrepareToShow();
    toRight = Engine::Random::Int(0, 2) == 0;
    std::vector<int> hidingPlaces;
    for (int i = 0; i < int(walkablePoints.size()); i++) {
        if (walkablePoints[i].bush) hidingPlaces.push_back(i);
    }
    if (!hidingPlaces.empty()) pointsofStopIndex = hidingPlaces[Engine::Random::Int(0, int(hidingPlaces.size()))];
    pig->SetPosition(walkablePoints[pointsofStopIndex].walkPivot->Position());

    findPigMiniGame->SetActive(false);
    followPigMiniGame->SetActive(true);
    followPigMiniGameActive = true;
    DisableBushes();
    Player()->OnSequenceGraphCompleted.Add(this, &BabyPigMiniGame::OnSequenceCompleted);
    const std::vector<Engine::Particles*> particles = pig->GetAllInChildren<Engine::Particles>();
    pigParticleSystem.assign(particles.begin(), particles.end());
    SetRunning(false);
}

void BabyPigMiniGame::EndActivity() {
    Player()->OnSequenceGraphCompleted.Remove(this, &BabyPigMiniGame::OnSequenceCompleted);
}

Engine::SceneObject* BabyPigMiniGame::ItemTransformToHighlight() {
    if (Engine::SceneObject* leaves = followPigMiniGameActive ? nullptr : TopmostImage()) return leaves;
    return bushActive;
}

void BabyPigMiniGame::OnSequenceCompleted(SequencePlayer*, SequenceBaseGraph* graph) {
    if (!followPigMiniGameActive) return;
    if (!IsIntro(graph)) return RustleWhileWaiting();
    StartAnimateBush({});
    RunSequenceOf(followPigInGameSequences, 0);
}

void BabyPigMiniGame::StartAnimateBush(Engine::Action callback) {
    SoundManager::Play(SoundEvents::MAP_BUSH_MOVEMENT_OINK);
    GoToNextStopPoint(std::move(callback));
}

void BabyPigMiniGame::GoToNextStopPoint(Engine::Action callback) {
    if (pointsofStopIndex == int(walkablePoints.size()) - 1) toRight = false;
    if (pointsofStopIndex == 0) toRight = true;
    AnimToNextPoint(std::move(callback));
}

void BabyPigMiniGame::AnimToNextPoint(Engine::Action callback) {
    pointsofStopIndex += toRight ? 1 : -1;
    // Below its parent, so that the goal stays where it is when the window changes its shape meanwhile.
    const Engine::Vector3 goal = pig->Parent()->PointToLocal(walkablePoints[pointsofStopIndex].walkPivot->Position());
    Engine::Vector3 scale = pig->LocalScale();
    scale.x = std::copysign(scale.x, goal.x - pig->LocalPosition().x);
    pig->SetLocalScale(scale);
    SetRunning(true);
    const auto arrive = [this, callback] {
        if (UIButtonClick* bush = walkablePoints[pointsofStopIndex].bush) return HideIn(bush, callback);
        GoToNextStopPoint(callback);
    };
    Engine::MoveLocal(pig, goal, StepTime).OnComplete({this, arrive});
}

void BabyPigMiniGame::HideIn(UIButtonClick* bush, const Engine::Action& callback) {
    SetRunning(false);
    bush->SetEnabled(true);
    bushActive = bush->Host();
    callback();
    RustleWhileWaiting();
}

// A line can end before the run does, or after it: whichever ends last sets the bush going.
void BabyPigMiniGame::RustleWhileWaiting() {
    const UIButtonClick* bush = walkablePoints[pointsofStopIndex].bush;
    if (bush && bush->Enabled() && !Player()->CurrentGraph()) TriggerBush("Loop");
}

void BabyPigMiniGame::UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick*) {
    if (!followPigMiniGameActive) return;
    if (id != "bush" + std::to_string(pointsofStopIndex / PointsPerBush) + "FollowPigMiniGame") return;
    SoundManager::Play(SoundEvents::MAP_BUSH_CLICK_OINK);
    TriggerBush("Tap");
    DisableBushes();
    if (++touchIndex < MAX_TOUCHES) {
        StartAnimateBush({this, [this] { RunSequenceOf(followPigInGameSequences, touchIndex); }});
    } else {
        Engine::StartRoutine(this, StartTransition());
    }
}

Engine::Routine BabyPigMiniGame::StartTransition() {
    co_await Engine::Seconds(0.8f);
    followPigMiniGameActive = false;
    SubscribeToEvents(false);
    minigamesUI->SetBalloonText(findPigBaloonTextId);
    Trigger(followPigMiniGame, "Exit_FollowPig");
    co_await Engine::Seconds(0.4f);
    findPigMiniGame->SetActive(true);
    Trigger(findPigMiniGame, "Entry_FindPig");
    co_await Engine::Seconds(1.1f);
    followPigMiniGame->SetActive(false);
    RunSequenceOf(transitionSequences, 0);
}

void BabyPigMiniGame::OnImageDragBegin(UIDraggableImage*) {
    SoundManager::Play(SoundEvents::MAP_REMOVE_LEAVES);
}

void BabyPigMiniGame::OnAllImagesDragged(Engine::Action onDone) {
    SoundManager::Play(SoundEvents::MAP_PIGGY_REVEAL);
    Trigger(findPigMiniGame, "ShowPig");
    MonoBehaviorExtensions::DoAfterSeconds(this, 2, std::move(onDone));
}

void BabyPigMiniGame::RunSequenceOf(const std::vector<Engine::Ref<SequenceGraph>>& sequences, int index) {
    if (index < int(sequences.size())) RunSequence(sequences[index]);
}

void BabyPigMiniGame::SetRunning(bool isRunning) {
    if (auto* legs = pig->Get<Engine::StateMachine>()) legs->SetBool("Running", isRunning);
    for (Engine::Particles* particles : pigParticleSystem) {
        particles->SetLoop(isRunning);
        if (isRunning) particles->Play();
    }
}

void BabyPigMiniGame::DisableBushes() {
    for (const PigWalkPoints& point : walkablePoints) {
        if (point.bush) point.bush->SetEnabled(false);
    }
}

void BabyPigMiniGame::TriggerBush(const char* what) {
    bushesAnimator->SetTrigger("Bush_0" + std::to_string(pointsofStopIndex / PointsPerBush + 1) + "_" + what);
}

void BabyPigMiniGameBushAnimationEvents::StartAnimationPoint() {
    SoundManager::Play(SoundEvents::MAP_BUSH_MOVEMENT);
}
