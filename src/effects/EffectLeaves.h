/*
 * Declares the leaves of an effect tree, the steps that sequences and parallels put in order. A
 * parent hands a leaf the object to work on through Execute and waits for its onFinish before it
 * counts the step as done. A speed ratio comes down the tree through SetSpeedBased: a leaf that
 * overrides it inline multiplies the time in its own config, while one without an override
 * inherits the empty method of the base and keeps its authored settings. Since configs are changed
 * in place, a leaf object carries its changes into later calls.
 */
#pragma once

#include <string>
#include <vector>

#include "effects/EffectNode.h"
#include "engine/tween/Curve.h"

namespace Engine {
// Declared by name only, which is enough for the references held below; code that uses a clip or a
// sprite has to include the full type itself.
class Clip;
class Sprite;
}  // namespace Engine

// The steps of which effects are made. Each has its settings in a record of its own, which code may write before a run.

class Animation_EffectNode : public EffectNode {
public:
    // Holds no time of its own, and the node has no SetSpeedBased, so a ratio sent to its parent
    // leaves this config as it was.
    struct Animation_Config {
        Engine::Ref<Engine::Clip> animationClip;
        float duration() const;

        // The lists name bases, then public, protected and private members. Reflection sees only
        // what is named here, so a new setting has to be added to the list as well as to the
        // struct.
        BOOST_DESCRIBE_CLASS(Animation_Config, (), (animationClip), (), ())
    } config;

    // A sequence does not go on, and a parallel does not end, until onFinish has been called, so
    // every path through a step has to reach it, also one that finds nothing to do.
    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(Animation_EffectNode, (EffectNode), (config), (), ())
};

class ChangeLayer_EffectNode : public EffectNode {
public:
    // The layer is given by name, so a misspelt one gets past the compiler.
    struct ChangeLayer_Config {
        std::string layer;

        BOOST_DESCRIBE_CLASS(ChangeLayer_Config, (), (layer), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(ChangeLayer_EffectNode, (EffectNode), (config), (), ())
};

class ChangeSortingLayer_EffectNode : public EffectNode {
public:
    // Apart from the name in ChangeLayer_Config: an effect that is to change both needs a step of
    // each kind.
    struct ChangeSortingLayer_Config {
        std::string sortingLayer;

        BOOST_DESCRIBE_CLASS(ChangeSortingLayer_Config, (), (sortingLayer), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(ChangeSortingLayer_EffectNode, (EffectNode), (config), (), ())
};

class DebugLog_EffectNode : public EffectNode {
public:
    struct DebugLog_Config {
        std::string logMessage;

        BOOST_DESCRIBE_CLASS(DebugLog_Config, (), (logMessage), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(DebugLog_EffectNode, (EffectNode), (config), (), ())
};

// Calls what code has put into it.
class ExecuteAction_EffectNode : public EffectNode {
public:
    // An action is code and not authored data, so this record has no description, and the node's
    // own description leaves config out. Whatever walks the described members will not come across
    // the action; it has to be set from code.
    struct ExecuteAction_Config {
        Engine::Action action;
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(ExecuteAction_EffectNode, (EffectNode), (), (), ())
};

// Flies in a curve to the first place, then on through the others.
class FlyPath_EffectNode : public EffectNode {
public:
    struct FlyPath_Config {
        float duration = 0;
        int curvePoints = 5;
        float firstControlPointDistance = 0;
        float firstControlPointAngle = 0;
        bool absoluteFirstControlPointAngle = false;
        float secondControlPointDistance = 0;
        float secondControlPointAngle = 0;
        bool absoluteSecondControlPointAngle = false;
        // The order counts: the first entry ends the curve and the later ones are passed in turn.
        // It is empty by default, so the goals have to be filled in before the step runs.
        std::vector<Engine::Vector3> finalPositions;
        // The default is a constant 1, unlike the straight line from 0 to 1 with which the move,
        // turn and scale steps below begin.
        Engine::Curve ease = Engine::Curve::Constant(1);
        Engine::PathKind pathType = Engine::PathKind::CatmullRom;

        BOOST_DESCRIBE_CLASS(FlyPath_Config, (),
                             (duration, curvePoints, firstControlPointDistance, firstControlPointAngle,
                              absoluteFirstControlPointAngle, secondControlPointDistance, secondControlPointAngle,
                              absoluteSecondControlPointAngle, finalPositions, ease, pathType),
                             (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;
    // The product is written back, so calls add up: a duration of 0.5 becomes 1 after a ratio of
    // 2, and 2 after a second one. A ratio of 1 changes nothing, and a duration of 0 stays 0.
    void SetSpeedBased(float ratio) override { config.duration *= ratio; }

    BOOST_DESCRIBE_CLASS(FlyPath_EffectNode, (EffectNode), (config), (), ())
};

// Flies with a shadow below it. The other steps turn, scale and lift it on the way; it ends with the flight.
class FlyWithShadow_EffectNode : public EffectNode {
public:
    struct FlyWithShadow_Config {
        Engine::Ref<Engine::Sprite> shadowSprite;

        BOOST_DESCRIBE_CLASS(FlyWithShadow_Config, (), (shadowSprite), (), ())
    } config;

    // These steps sit in members of their own and not in childrenEffects, because this class
    // derives from EffectNode and not from EffectListNode. Nothing in the list class reaches them,
    // so a step added here also has to be provided for in Init, Execute and SetSpeedBased.
    Engine::Ref<EffectNode> rotateEffectNode;
    Engine::Ref<EffectNode> scaleEffectNode;
    Engine::Ref<EffectNode> moveYEffectNode;
    Engine::Ref<EffectNode> specificAnimationEffectNode;
    Engine::Ref<EffectNode> flyPathEffectNode;
    Engine::Ref<Engine::SceneObject> shadowPrefab;

    // Overridden because the base stores the manager for this node alone. A sequence or parallel
    // among the inner steps starts no routine until it has been given its owner.
    void Init(EffectsManager* value) override;
    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;
    // Without an override, the base's empty method would swallow the ratio here and the inner
    // steps would never hear of it.
    void SetSpeedBased(float ratio) override;
    void OnDestroy() override;

private:
    // A member rather than a local of Execute, since a flight can go on long after that call has
    // returned. It is state of a run and no setting, so the description below does not list it.
    Engine::Ref<Engine::SceneObject> pivot;  // carries the item and its shadow

    BOOST_DESCRIBE_CLASS(FlyWithShadow_EffectNode, (EffectNode),
                         (config, rotateEffectNode, scaleEffectNode, moveYEffectNode, specificAnimationEffectNode,
                          flyPathEffectNode, shadowPrefab),
                         (), ())
};

class InstantiateGO_EffectNode : public EffectNode {
public:
    struct InstantiateGO_Config {
        Engine::Ref<Engine::SceneObject> gameObjectToInstantiate;
        bool onEffectItem = true;  // else below the parent
        Engine::Vector3 localPosition{0, 0, 0};
        Engine::Ref<Engine::SceneObject> parent;

        BOOST_DESCRIBE_CLASS(InstantiateGO_Config, (), (gameObjectToInstantiate, onEffectItem, localPosition, parent),
                             (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(InstantiateGO_EffectNode, (EffectNode), (config), (), ())
};

class MovePosition_EffectNode : public EffectNode {
public:
    struct MovePosition_Config {
        float duration = 0;
        bool additiveMove = false;
        bool localMove = false;
        Engine::Vector3 position{0, 0, 0};
        // A straight line from value 0 at time 0 to value 1 at time 1: at time 0.5 it stands at
        // 0.5, so by default the pace is even.
        Engine::Curve ease = Engine::Curve::Linear(0, 0, 1, 1);

        BOOST_DESCRIBE_CLASS(MovePosition_Config, (), (duration, additiveMove, localMove, position, ease), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;
    void SetSpeedBased(float ratio) override { config.duration *= ratio; }

    BOOST_DESCRIBE_CLASS(MovePosition_EffectNode, (EffectNode), (config), (), ())
};

// From where one layer's camera shows it to the same point of the screen in another's.
class MovePositionBetweenLayers_EffectNode : public EffectNode {
public:
    // Has no duration, so stretching the steps around it leaves it as it is.
    struct MovePositionBetweenLayers_Config {
        std::string currentLayer;
        std::string desiredLayer;
        float zDistance = 0;

        BOOST_DESCRIBE_CLASS(MovePositionBetweenLayers_Config, (), (currentLayer, desiredLayer, zDistance), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(MovePositionBetweenLayers_EffectNode, (EffectNode), (config), (), ())
};

class PlaySound_EffectNode : public EffectNode {
public:
    // The sound is named by its id and not held by reference, so nothing here ties the step to an
    // asset that could be checked when the code is built.
    struct PlaySound_Config {
        std::string soundId;

        BOOST_DESCRIBE_CLASS(PlaySound_Config, (), (soundId), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(PlaySound_EffectNode, (EffectNode), (config), (), ())
};

// Has a duration but no SetSpeedBased, so it keeps its authored length when its parent is
// stretched: beside a flight that goes from 1 to 2 seconds, a punch of 0.3 still lasts 0.3.
class PunchScale_EffectNode : public EffectNode {
public:
    struct PunchScale_Config {
        float duration = 0;
        Engine::Vector3 punchScale{0, 0, 0};
        int vibrato = 0;
        float elasticity = 0;

        BOOST_DESCRIBE_CLASS(PunchScale_Config, (), (duration, punchScale, vibrato, elasticity), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(PunchScale_EffectNode, (EffectNode), (config), (), ())
};

class Rotate_EffectNode : public EffectNode {
public:
    struct Rotate_Config {
        float duration = 0;
        bool localRotation = false;
        bool additiveRotation = false;
        Engine::Vector3 toEulerRotation{0, 0, 0};
        Engine::LoopKind loopType = Engine::LoopKind::Restart;
        // One pass by default. The finish is due when the work is over, so further passes hold
        // back the next step of a sequence.
        int numLoops = 1;
        Engine::Curve ease = Engine::Curve::Linear(0, 0, 1, 1);

        BOOST_DESCRIBE_CLASS(Rotate_Config, (),
                             (duration, localRotation, additiveRotation, toEulerRotation, loopType, numLoops, ease), (),
                             ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;
    void SetSpeedBased(float ratio) override { config.duration *= ratio; }

    BOOST_DESCRIBE_CLASS(Rotate_EffectNode, (EffectNode), (config), (), ())
};

class Scale_EffectNode : public EffectNode {
public:
    struct Scale_Config {
        float duration = 0;
        bool multiplierScale = false;  // times the scale that it has in the world
        // Zero by default, so a step whose goal was left unset shrinks its object to nothing, with
        // the multiplier too, since zero times any scale is zero.
        Engine::Vector3 toScale{0, 0, 0};
        Engine::Curve ease = Engine::Curve::Linear(0, 0, 1, 1);

        BOOST_DESCRIBE_CLASS(Scale_Config, (), (duration, multiplierScale, toScale, ease), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;
    void SetSpeedBased(float ratio) override { config.duration *= ratio; }

    BOOST_DESCRIBE_CLASS(Scale_EffectNode, (EffectNode), (config), (), ())
};

// Lets other steps last longer, the farther away the goal is.
class SetSpeedBased_EffectNode : public EffectNode {
public:
    struct SetSpeedBased_Config {
        // An entry that is a list passes the ratio on to its children. Naming both a list and one
        // of its children would therefore stretch that child twice: a ratio of 2 would make it
        // last four times as long.
        std::vector<Engine::Ref<EffectNode>> objectiveNode;
        Engine::Vector3 finalPosition{0, 0, 0};
        float baseDistance = 0;  // for which the steps were authored
        float smoothing = 0;     // 1 leaves them as they are

        BOOST_DESCRIBE_CLASS(SetSpeedBased_Config, (), (objectiveNode, finalPosition, baseDistance, smoothing), (), ())
    } config;

    // Belongs before the steps that it stretches. In a sequence an earlier place ensures this, as
    // the next child starts only when this one has finished; in a parallel the children are
    // started in the order of the list.
    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

    BOOST_DESCRIBE_CLASS(SetSpeedBased_EffectNode, (EffectNode), (config), (), ())
};

class WaitForSeconds_EffectNode : public EffectNode {
public:
    struct WaitForSeconds_Config {
        float seconds = 0;

        BOOST_DESCRIBE_CLASS(WaitForSeconds_Config, (), (seconds), (), ())
    } config;

    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;
    // Scaling the pause with the moves keeps them in step: a wait of 0.3 beside a flight of 0.6
    // becomes 0.6 beside 1.2 at a ratio of 2, still half of it.
    void SetSpeedBased(float ratio) override { config.seconds *= ratio; }

    BOOST_DESCRIBE_CLASS(WaitForSeconds_EffectNode, (EffectNode), (config), (), ())
};
