#pragma once

#include "content/views/QP_TileView.h"

class QP_DefaultTile;

// Tiles with layers. Explosions nearby don't push them.
class QP_LayeredRenderer : public QP_TileView {
public:
    std::vector<Engine::Ref<Engine::SceneObject>> hitParticles;  // by the health that the hit leaves

    void AffectedByShockwave(Engine::Vector3 /*origin*/) override {}

protected:
    // They stay where they are when the tile goes. With a time of 0 they end themselves.
    void SpawnParticles(const Engine::SceneObject* source, float seconds = 0);
    void SpawnHitParticles(int health, float seconds = 0);
    // Has the animator break the tile; one that flies to its goal stays whole for that.
    void TriggerBreaking(Engine::StateMachine* breaking, const char* trigger);
    int Health() const;

private:
    BOOST_DESCRIBE_CLASS(QP_LayeredRenderer, (QP_TileView), (hitParticles), (), ())
};

// A stack of pictures, one for each layer.
class QP_LayeredBlockerRenderer : public QP_LayeredRenderer {
public:
    Engine::Ref<Engine::SceneObject> layersPivot;
    Engine::Ref<Engine::StateMachine> layeredBlockerAnimator;  // hears "layer" and the health that is left

    void SetupView() override;
    void Hit(Engine::Object* source, EndCallback endCallback) override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;
    void PrepareForFlyToObjective() override;

    virtual void SetInitialLayers(int layers);
    virtual void ShowLayer(int layerIdx);

private:
    BOOST_DESCRIBE_CLASS(QP_LayeredBlockerRenderer, (QP_LayeredRenderer), (layersPivot, layeredBlockerAnimator), (), ())
};

// The honey pot, with a cover for each layer but the last.
class QP_HoneyTileRenderer : public QP_LayeredBlockerRenderer {
public:
    std::vector<Engine::Ref<Engine::SceneObject>> covers;
    Engine::Ref<Engine::SceneObject> destroyEffectParticles;
    Engine::Ref<Engine::SceneObject> hitEffectParticles;

    void Hit(Engine::Object* source, EndCallback endCallback) override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;
    void SetInitialLayers(int layers) override;

private:
    BOOST_DESCRIBE_CLASS(QP_HoneyTileRenderer, (QP_LayeredBlockerRenderer),
                         (covers, destroyEffectParticles, hitEffectParticles), (), ())
};

// An ordinary tile below a cover.
class QP_NormalTileBlockerRenderer : public QP_LayeredRenderer {
public:
    std::vector<Engine::Ref<Engine::SceneObject>> layers;  // by health
    std::vector<Engine::Ref<Engine::Sprite>> colors;       // known by the colour in their names
    Engine::Ref<Engine::SpriteRenderer> tileRenderer;
    float realDestroyTime = 0.7f;

    void SetupView() override;
    void Hit(Engine::Object* source, EndCallback endCallback) override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;
    void PrepareForFlyToObjective() override;

    void SetColor(TileColorType color);
    void SetLayers(int health);
    void SetInitialLayers(int health) { SetLayers(health); }
    void DeactivateAllLayers();

private:
    BOOST_DESCRIBE_CLASS(QP_NormalTileBlockerRenderer, (QP_LayeredRenderer),
                         (layers, colors, tileRenderer, realDestroyTime), (), ())
};

// A blocker that falls, with a picture for each health.
class QP_GravityBlockerTileRenderer : public QP_TileView {
public:
    Engine::Ref<Engine::SceneObject> layersParent;

    void SetupView() override;
    void Hit(Engine::Object* source, EndCallback endCallback) override;
    void PrepareForFlyToObjective() override;

    void UpdateHealthInView();

private:
    void ShowLayer(int health);

    Engine::Ref<QP_DefaultTile> gravityBlockerOwner;

    BOOST_DESCRIBE_CLASS(QP_GravityBlockerTileRenderer, (QP_TileView), (layersParent), (), ())
};
