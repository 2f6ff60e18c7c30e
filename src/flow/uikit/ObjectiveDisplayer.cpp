#include "flow/uikit/ObjectiveDisplayer.h"

#include <algorithm>
#include <utility>

#include "board/conditions/CombinedWinCondition.h"
#include "board/level/LevelEndHold.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/effects/FlightAnimationEffects.h"
#include "content/objectives/QP_DestroyHoneyBoardPieceWinConditionUpdateInfo.h"
#include "content/views/QP_View.h"
#include "elements/DefaultTile.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(ObjectiveDisplayer)
REGISTER_CLASS(ObjectiveDisplayerItem)

namespace {

constexpr Engine::Vector3 BeforeItem{0, 0, -3};  // where a flight ends
constexpr Engine::Vector3 BeforeAll{0, 0, -10};  // where an item stands while it counts
constexpr float TimeToVanish = 0.15f;            // of a flight that has lost its goal

bool IsTaken(Engine::Vector3 restingValue) {
    return restingValue != Engine::Zero;
}

// What has swollen beyond the limit goes back to it, before it swells again.
void ClampScale(Engine::SceneObject* object, Engine::Vector3 resting, float limit) {
    if (glm::length(object->LocalScale()) > glm::length(resting) * limit) object->SetLocalScale(resting * limit);
}

}  // namespace

void ObjectiveDisplayer::OnCreate() {
    for (Engine::SceneObject* slot : Host()->Children()) {
        Engine::SceneObject* item = Engine::Instantiate(objectiveDisplayerItemPrefab, slot);
        item->SetName("ObjectiveDestroyerItem");
        GameObjectExtensions2::ChangeLayerRecursively(item, slot->Layer());
        objectives.push_back(item->Get<ObjectiveDisplayerItem>());
        slot->SetActive(false);
    }
}

void ObjectiveDisplayer::SetWinCondition(AbstractWinCondition* value) {
    winCondition = value;
    if (!value) return;
    std::vector<Engine::Ref<AbstractWinCondition>> goals{value};
    if (auto* combined = Engine::As<CombinedWinCondition>(value)) goals = combined->Conditions();
    if (goals.size() > objectives.size()) {
        Engine::Log::Error("There are more goals than places for them in " + ToText());
        goals.resize(objectives.size());
    }
    for (std::size_t i = 0; i < goals.size(); i++) {
        Host()->Child(int(i))->SetActive(true);
        goals[i]->ConfigureDisplayer(this, objectives[i].Readable());
    }
    for (std::size_t i = goals.size(); i < objectives.size(); i++) Host()->Child(int(i))->SetActive(false);
}

void ObjectiveDisplayer::FlyToObjective(ObjectiveDisplayerItem* item, Engine::SceneObject* flyTransform,
                                        Engine::Sprite* shadowSprite, Engine::Action onDone) {
    if (!item) {
        Engine::Log::Error("TargetPivot NOT found");
        onDone();
        return;
    }
    // Held by the level itself: a display in a popup may be gone before its flights have landed.
    const auto endHold = std::make_shared<LevelEndHold>(Match3BoardGameLogic::Instance());
    SoundManager::Play(SoundEvents::TILE_DESTROY_OBJECTIVE);

    // What it shed when it broke is seen again on the way.
    Engine::KillAll(flyTransform);
    if (auto* view = flyTransform->Get<QP_View>()) view->PrepareForFlyToObjective();
    Engine::SceneObject* copy = Engine::Instantiate(flyTransform, flyTransform->Position(), flyTransform->Rotation());
    copy->SetLocalScale(flyTransform->Scale());
    copy->SetActive(true);
    WinCondition_AnimationEffect* effect = Engine::Instantiate(winConditionAnimationEffect);
    effect->Init(item->Host()->Position() + BeforeItem, shadowSprite, nullptr, item->Host());
    item->Expect(copy);
    EffectsManager::Instance()->ExecuteAnimationEffect(copy, effect, {}, {}, {}, {}, {},
                                                       [endHold, onDone = std::move(onDone)] {
                                                           onDone();
                                                           endHold->Release();
                                                       });
}

void ObjectiveDisplayer::FlyToObjective(ObjectiveDisplayerItem* item, DefaultTile* tile, Engine::Sprite* shadowSprite,
                                        Engine::Action onDone) {
    FlyToObjective(item, tile->view->Host(), shadowSprite, std::move(onDone));
}

void ObjectiveDisplayerItem::OnCreate() {
    countTxt = GetInChildren<Engine::Text>(true);
    thumbnailSprite = Host()->Find("Icon")->Get<Engine::Image>();
    checkSprite = Host()->Find("Check")->Get<Engine::Image>();
}

void ObjectiveDisplayerItem::OnDisable() {
    if (winCondition) winCondition->OnConditionUpdated.Remove(this, &ObjectiveDisplayerItem::HandleOnConditionUpdated);
    for (const auto& flown : std::exchange(flights, {})) {
        if (!flown || flown->IsDoomed()) continue;  // it has landed, or its scene takes it along, and all of its effect
        EffectsManager::Instance()->DestroyParentPivotEffect(flown->Parent());
        flown->SetParent(nullptr);
        Engine::ScaleTo(flown, 0, TimeToVanish);
        Engine::Destroy(flown, TimeToVanish);
    }
}

void ObjectiveDisplayerItem::Configure(Engine::Object* displayer, AbstractWinCondition* condition,
                                       Engine::Sprite* thumbnail) {
    thumbnailSprite->SetSprite(thumbnail);
    thumbnailSprite->SetEnabled(thumbnail);
    if (winCondition) winCondition->OnConditionUpdated.Remove(this, &ObjectiveDisplayerItem::HandleOnConditionUpdated);
    winCondition = condition;
    condition->OnConditionUpdated.Add(this, &ObjectiveDisplayerItem::HandleOnConditionUpdated);
    objectiveDisplayer = dynamic_cast<::ObjectiveDisplayer*>(displayer);
    condition->ConfigureDestroyNumber();
    count = condition->GetObjectivesLeft();
    UpdateDisplay(0, false);
}

void ObjectiveDisplayerItem::HandleOnConditionUpdated(AbstractWinCondition*, AbstractWinConditionUpdateInfo* info) {
    if (const auto* honey = dynamic_cast<QP_DestroyHoneyBoardPieceWinConditionUpdateInfo*>(info)) {
        UpdateDisplay(honey->objectivesUpdated, false);
        return;
    }
    const auto* update = dynamic_cast<FlyToObjectiveWinConditionUpdateInfo*>(info);
    if (!update) return;
    if (!update->ShouldFlyObjective()) {
        UpdateDisplay(update->objectivesUpdated, false);
        return;
    }
    objectiveDisplayer->FlyToObjective(
        this, update->flyTransform.Readable(), update->shadowSprite,
        {this, [this, amount = update->objectivesUpdated] { UpdateDisplay(amount, true); }});
}

void ObjectiveDisplayerItem::UpdateDisplay(int amount, bool animated) {
    count += amount;
    countTxt->Host()->SetActive(count > 0);
    checkSprite->Host()->SetActive(count <= 0);
    countTxt->SetContent(std::to_string(count));
    if (count == 0) SoundManager::Play(SoundEvents::TILE_OBJECTIVE_GOAL_COMPLETE);
    if (!animated) return;
    SoundManager::Play(SoundEvents::TILE_OBJECTIVE_GOAL);
    Animate();
}

void ObjectiveDisplayerItem::Animate() {
    Engine::SceneObject* icon = thumbnailSprite->Host();
    Engine::SceneObject* number = countTxt->Host();
    Engine::KillAll(icon);
    Engine::KillAll(number);
    if (!IsTaken(thumbnailOriginalScale)) thumbnailOriginalScale = icon->LocalScale();
    if (!IsTaken(countOriginalScale) && count > 0) countOriginalScale = number->LocalScale();
    if (!originalPosition) originalPosition = Host()->LocalPosition();
    ClampScale(icon, thumbnailOriginalScale, maxScale);
    if (IsTaken(countOriginalScale)) ClampScale(number, countOriginalScale, maxScale);

    Host()->SetLocalPosition(*originalPosition + BeforeAll);
    const Engine::Vector3 swollen = icon->LocalScale() + thumbnailOriginalScale * collectItemScale;
    Engine::ScaleTo(icon, swollen, scaleUpDuration).OnComplete({this, [this, icon] {
                                                                    Engine::ScaleTo(icon, thumbnailOriginalScale,
                                                                                    scaleDownDuration);
                                                                }});
    AnimateAmount();
}

void ObjectiveDisplayerItem::AnimateAmount() {
    const bool isDone = count <= 0;
    Engine::SceneObject* mark = isDone ? checkSprite->Host() : countTxt->Host();
    if (isDone) Engine::KillAll(mark, true);  // a late one must not find it swollen
    const Engine::Vector3 resting = isDone ? mark->LocalScale() : countOriginalScale;
    const Engine::Vector3 swollen = mark->LocalScale() + resting * collectItemScale;
    Engine::StartSequence(mark)
        .Append(Engine::ScaleTo(mark, swollen, scaleUpDuration))
        .Append(Engine::ScaleTo(mark, resting, scaleDownDuration).SetEase(Engine::Ease::OutQuad))
        .Call({this, [this] { Host()->SetLocalPosition(*originalPosition); }})
        .SetDelay(textAnimDelay);
}
