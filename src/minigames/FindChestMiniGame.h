#pragma once

#include <vector>

#include "engine/physics/Trigger.h"
#include "engine/tween/Curve.h"
#include "minigames/HandTool.h"
#include "minigames/MiniGameActivity.h"

class SequenceBaseGraph;

// Something in the dark room. It tells once that the torch's light has reached it.
class RoomElement : public Engine::Component, public Engine::TriggerHandler {
public:
    enum class RoomElementType { typeOther, typeTarget };
    BOOST_DESCRIBE_NESTED_ENUM(RoomElementType, typeOther, typeTarget)

    static Engine::Event<RoomElement*> OnRoomElementLighted;

    RoomElementType type = RoomElementType::typeOther;

    void OnTriggerEnter(Engine::Collider* other) override;
    void OnTriggerExit(Engine::Collider* other) override;

    BOOST_DESCRIBE_CLASS(RoomElement, (Engine::Component), (type), (), ())
};

// The torch. It follows the finger once play has begun.
class TorchMove : public HandTool {
public:
    Engine::Ref<Engine::SceneObject> tToMove;  // the torch; its light has the collider

    void EnableMovement() { enableMove = true; }
    void ResetPosition();

    void OnStart() override;
    void OnUpdate() override;

private:
    Engine::Vector3 cachedInitialPosition{0, 0, 0};  // below its parent, which is still on its way in
    bool enableMove = false;

    BOOST_DESCRIBE_CLASS(TorchMove, (HandTool), (tToMove), (), ())
};

// A dark room is searched with a torch. Whatever else its light finds is talked about, and the view slides on; the
// chest wins.
class FindChestMiniGame : public MiniGameActivity {
public:
    void PrepareToShow() override;
    void StartActivity() override;
    void EndActivity() override;
    Engine::SceneObject* ItemTransformToHighlight() override { return hightLightPivot; }
    void UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) override;

private:
    void OnElementLighted(RoomElement* element);
    void OnSequenceCompleted(SequencePlayer* player, SequenceBaseGraph* graph);

    std::vector<Engine::Ref<SequenceGraph>> inGameSequences;  // only the first is played
    Engine::Ref<Engine::SceneObject> background;
    Engine::Ref<Engine::SceneObject> pivotIn, pivotOut;  // as far apart as the view slides
    Engine::Ref<Engine::SceneObject> hightLightPivot;
    Engine::Ref<Engine::SceneObject> mirrorShine;
    float bgAnimDuration = 0.4f;
    Engine::Curve bgAnimationCurve;

    Engine::Ref<TorchMove> torchMove;

    BOOST_DESCRIBE_CLASS(FindChestMiniGame, (MiniGameActivity), (), (),
                         (inGameSequences, background, pivotIn, pivotOut, hightLightPivot, mirrorShine, bgAnimDuration,
                          bgAnimationCurve))
};
