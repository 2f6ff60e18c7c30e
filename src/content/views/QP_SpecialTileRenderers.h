#pragma once

#include "content/views/QP_TileView.h"

// Special tiles end by themselves, not as ordinary ones do: their effect takes over what is seen.
class QP_SpecialTileRenderer : public QP_TileView {
public:
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;

protected:
    virtual void PlayDestruction() {}

private:
    BOOST_DESCRIBE_CLASS(QP_SpecialTileRenderer, (QP_TileView), (), (), ())
};

class QP_BombTileRenderer : public QP_SpecialTileRenderer {
protected:
    void PlayDestruction() override;

private:
    BOOST_DESCRIBE_CLASS(QP_BombTileRenderer, (QP_SpecialTileRenderer), (), (), ())
};

// Fades after a while.
class QP_ColorBombTileRenderer : public QP_SpecialTileRenderer {
public:
    float waitTime = 0.5f;  // in which it fades
    // Kept for whoever sets the bomb off; the view itself does without them.
    Engine::Ref<Engine::SceneObject> destroyEffectColorBombWithNormalOrTriggerTilePrefab;
    Engine::Ref<Engine::SceneObject> destroyEffectColorBombWithColorBombPrefab;
    Engine::Ref<Engine::SceneObject> DestroyEffectPrefabToSpawn;
    TileColorType effectColor = TileColorType::None;
    const Engine::ClassInfo* triggerType = nullptr;

protected:
    void PlayDestruction() override;

private:
    BOOST_DESCRIBE_CLASS(QP_ColorBombTileRenderer, (QP_SpecialTileRenderer),
                         (waitTime, destroyEffectColorBombWithNormalOrTriggerTilePrefab,
                          destroyEffectColorBombWithColorBombPrefab),
                         (), ())
};

class QP_DirectionalTileRenderer : public QP_SpecialTileRenderer {
public:
    Engine::Ref<Engine::SceneObject> particlesEffect;

private:
    BOOST_DESCRIBE_CLASS(QP_DirectionalTileRenderer, (QP_SpecialTileRenderer), (particlesEffect), (), ())
};

class QP_ObjectiveDestroyerRenderer : public QP_SpecialTileRenderer {
    BOOST_DESCRIBE_CLASS(QP_ObjectiveDestroyerRenderer, (QP_SpecialTileRenderer), (), (), ())
};

// What an effect on the board shows: particles that appear after a moment and stay for a while.
class QP_TileEffectRenderer : public View {
public:
    Engine::Ref<Engine::SceneObject> particlesEffect;
    float destroyDuration = 0.3f;
    float delayToStartDestruction = 0.3f;

    void OnCreate() override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;

private:
    Engine::Routine ShowParticles(bool useEffect);

    BOOST_DESCRIBE_CLASS(QP_TileEffectRenderer, (View), (particlesEffect, destroyDuration, delayToStartDestruction), (),
                         ())
};

class QP_BombTileEffectRenderer : public QP_TileEffectRenderer {
    BOOST_DESCRIBE_CLASS(QP_BombTileEffectRenderer, (QP_TileEffectRenderer), (), (), ())
};

class QP_DirectionalTileEffectRenderer : public QP_TileEffectRenderer {
    BOOST_DESCRIBE_CLASS(QP_DirectionalTileEffectRenderer, (QP_TileEffectRenderer), (), (), ())
};
