#pragma once

#include <optional>
#include <vector>

#include "board/conditions/AbstractWinCondition.h"
#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine
class ObjectiveDisplayerItem;
class WinCondition_AnimationEffect;

// Shows a level's goals, one in each of its children. What is collected flies from the board to its goal, which counts
// when it arrives; the level ends only after that.
class ObjectiveDisplayer : public Engine::Component {
public:
    std::vector<Engine::Ref<ObjectiveDisplayerItem>> objectives;

    AbstractWinCondition* WinCondition() const { return winCondition; }
    // Also shows its goals.
    void SetWinCondition(AbstractWinCondition* value);

    // A copy flies.
    void FlyToObjective(ObjectiveDisplayerItem* item, Engine::SceneObject* flyTransform, Engine::Sprite* shadowSprite,
                        Engine::Action onDone);
    void FlyToObjective(ObjectiveDisplayerItem* item, DefaultTile* tile, Engine::Sprite* shadowSprite,
                        Engine::Action onDone);

    void OnCreate() override;

private:
    Engine::Ref<Engine::SceneObject> objectiveDisplayerItemPrefab;
    Engine::Ref<WinCondition_AnimationEffect> winConditionAnimationEffect;
    Engine::Ref<AbstractWinCondition> winCondition;

    BOOST_DESCRIBE_CLASS(ObjectiveDisplayer, (Engine::Component), (), (),
                         (objectiveDisplayerItemPrefab, winConditionAnimationEffect))
};

// One goal: its picture, and how many are left or a tick. When it goes, or is switched off, what flies to it ends.
class ObjectiveDisplayerItem : public Engine::Component, public IObjectiveDisplayerItem {
public:
    int Count() const { return count; }
    AbstractWinCondition* WinCondition() const { return winCondition; }
    ::ObjectiveDisplayer* ObjectiveDisplayer() const { return objectiveDisplayer; }

    void Configure(Engine::Object* displayer, AbstractWinCondition* condition, Engine::Sprite* thumbnail) override;
    void UpdateDisplay(int amount, bool animated);
    void Expect(Engine::SceneObject* flown) { flights.push_back(flown); }

    void OnCreate() override;
    void OnDisable() override;

private:
    void HandleOnConditionUpdated(AbstractWinCondition* condition, AbstractWinConditionUpdateInfo* info);
    void Animate();
    void AnimateAmount();

    float maxScale = 1.6f;
    float collectItemScale = 0.14f;  // by which it swells each time
    float scaleUpDuration = 0.1f;
    float scaleDownDuration = 0.8f;
    float textAnimDelay = 0.2f;
    Engine::Ref<Engine::Text> countTxt;
    Engine::Ref<Engine::Image> thumbnailSprite;
    Engine::Ref<Engine::Image> checkSprite;
    // At rest; none or zero until they are first needed.
    std::optional<Engine::Vector3> originalPosition;
    Engine::Vector3 thumbnailOriginalScale{0, 0, 0};
    Engine::Vector3 countOriginalScale{0, 0, 0};
    Engine::Ref<AbstractWinCondition> winCondition;
    Engine::Ref<::ObjectiveDisplayer> objectiveDisplayer;
    std::vector<Engine::Ref<Engine::SceneObject>> flights;  // also those that have landed
    int count = 0;

    BOOST_DESCRIBE_CLASS(ObjectiveDisplayerItem, (Engine::Component), (), (),
                         (maxScale, collectItemScale, scaleUpDuration, scaleDownDuration, textAnimDelay))
};
