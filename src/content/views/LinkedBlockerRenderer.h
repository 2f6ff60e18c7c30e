#pragma once

#include "content/views/QP_BlockerRenderers.h"

class LinkedBlockerTile;
class LinkedBlockerRenderer;

// How a link lies in its chain.
BOOST_DEFINE_ENUM_CLASS(LinkedDirection, Middle, Corner, End)

// One way to draw a link.
struct LinkedDirectionRenderer {
    LinkedDirection direction = LinkedDirection::Middle;
    bool isVertical = false;                       // of a middle
    Engine::Ref<Engine::SceneObject> go;           // hidden until it is chosen
    Engine::Ref<Engine::SceneObject> layersPivot;  // its picture for each health
    Engine::Ref<Engine::SceneObject> bg;           // turned towards the neighbours

    BOOST_DESCRIBE_CLASS(LinkedDirectionRenderer, (), (direction, isVertical, go, layersPivot, bg), (), ())
};

// A link, drawn so that it joins its neighbours. A hit on it runs along the chain as a wave.
class LinkedBlockerRenderer : public QP_LayeredBlockerRenderer {
public:
    Engine::Ref<Engine::SceneObject> blockImg;
    std::vector<LinkedDirectionRenderer> linkedDirectionRenderers;
    Engine::Ref<Engine::SceneObject> spreadParticles;
    float spreadDelay = 0.1f;
    float destroyDelay = 0.1f;  // before it follows a neighbour that has broken

    void SetupView() override;
    void Hit(Engine::Object* source, EndCallback endCallback) override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;
    void SetInitialLayers(int layers) override;
    void ShowLayer(int layerIdx) override;
    void PrepareForFlyToObjective() override;

    // When the whole board stands.
    virtual void SetupLinkedGroupRenderer();
    void BlockedViewAspect();
    void SpreadHit(LinkedBlockerTile* origin);
    void HitEventHandler();

private:
    void FindNeighbours();
    LinkedDirection WantedDirection() const;
    int ChooseVariant(LinkedDirection direction) const;
    float BackgroundAngle(LinkedDirection direction) const;

    Engine::Ref<Engine::StateMachine> rendererAnimator;
    int curRendererIndex = -1;
    Engine::Ref<LinkedBlockerTile> linkedBlockerOwner;
    Engine::Ref<LinkedBlockerTile> afterTile;
    Engine::Ref<LinkedBlockerTile> beforeTile;
    bool spreading = false;

    BOOST_DESCRIBE_CLASS(LinkedBlockerRenderer, (QP_LayeredBlockerRenderer),
                         (blockImg, linkedDirectionRenderers, spreadParticles, spreadDelay, destroyDelay), (), ())
};

// Tells the link when the movement of a hit has reached the moment at which its picture changes.
class LinkedBlockerAnimationEventHandler : public Engine::Component {
public:
    Engine::Ref<LinkedBlockerRenderer> linkedBlockerRenderer;

    void HitEvent();

private:
    BOOST_DESCRIBE_CLASS(LinkedBlockerAnimationEventHandler, (Engine::Component), (linkedBlockerRenderer, HitEvent), (),
                         ())
};
