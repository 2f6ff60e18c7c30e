#pragma once

#include "content/effects/FlightAnimationEffects.h"
#include "content/views/QP_TileView.h"

class QP_ColorAccumulatorTile;

// The sack. What flies into it sticks out of it; when it is full it closes, and its sign falls off.
class QP_ColorAccumulatorRenderer : public QP_TileView {
public:
    // What the sign shows while the sack takes this colour.
    struct Colors {
        TileColorType colorType = TileColorType::None;
        Engine::Ref<Engine::Sprite> icon;

        BOOST_DESCRIBE_CLASS(Colors, (), (colorType, icon), (), ())
    };
    // Places for what sticks out of the sack, which fill together.
    struct BagElements {
        std::vector<Engine::Ref<Engine::SceneObject>> bagItems;

        BOOST_DESCRIBE_CLASS(BagElements, (), (bagItems), (), ())
    };

    std::vector<Colors> allColors;
    std::vector<BagElements> allElementsInBag;  // its places, in the order in which they are filled
    Engine::Ref<Engine::SceneObject> sign;      // its first child shows the colour
    Engine::Ref<Engine::SpriteRenderer> icon;   // copies of it fill the places
    Engine::Ref<Engine::WorldText> debugCounter;
    Engine::Ref<Engine::StateMachine> colorAccumDestroyAnimator;
    Engine::Ref<Engine::SceneObject> masterPivot;  // what swells
    Engine::Ref<ColorAccumulator_AnimationEffect> animationEffectOnCollectTile;
    float deleteViewScale = 1.5f;
    // A template may give these; the sack does without them.
    Engine::Ref<Engine::SceneObject> sackContent, effectOnEnterElement, onEnterElementParticles;
    Engine::Curve flyMovementEase = Engine::Curve::EaseInOut(0, 0, 1, 1);

    void OnEnable() override;
    void SetupView() override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;
    void PrepareForFlyToObjective() override;

    int Places() const;
    void AssignColor(TileColorType color);
    void ActivateColorAccumulator();
    void SetupElements(int maxElements, int health);
    void ShowElementInBag(Engine::Action callback);
    void UpdateContent(Engine::Action callback);
    void FlyToBag(Engine::SceneObject* item, Engine::Vector3 destination, Engine::Action onDone,
                  Engine::Action forceDestroy);
    void CloseBag();
    void DeleteElementSign();

private:
    Engine::SceneObject* FreePlace() const;

    Engine::Ref<QP_ColorAccumulatorTile> myAccumulator;
    int delayCounter = 0;  // what is on its way into it
    bool active = false;   // it has a colour

    BOOST_DESCRIBE_CLASS(QP_ColorAccumulatorRenderer, (QP_TileView),
                         (allColors, allElementsInBag, sign, icon, debugCounter, colorAccumDestroyAnimator, masterPivot,
                          animationEffectOnCollectTile, deleteViewScale, sackContent, effectOnEnterElement,
                          onEnterElementParticles, flyMovementEase),
                         (), (active))
};
