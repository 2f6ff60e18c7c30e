#pragma once

#include "minigames/HandTool.h"

namespace Engine {
class Particles;
}

// The garden hose. While it is held its pressure builds up, within a second, and the jet rises with it.
class HoseRotator : public HandTool {
public:
    enum class HosePower { MaxPower, MinPower };

    Engine::Ref<Engine::SceneObject> hoseTransform;
    bool autoMode = false;  // the game has taken over, until the next press

    void SetHosePower(HosePower power);

    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnBeginDrag(const Engine::Pointer& pointer) override;
    void OnEndDrag(const Engine::Pointer& pointer) override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void ShowPressure(float share);

    float maxPressure = 2;  // also how far the water rises
    // Each without pressure, and at the full one.
    float mistStartSpeedBase = 12.86f, mistStartSpeedFinal = 5;
    float mistEmisionRateOverTimeBase = 0, mistEmisionRateOverTimeFinal = 29.6f;
    float mistRenderModeLengtScaleBase = 2, mistRenderModeLengtScaleFinal = 2.9f;
    float mist_2MaxParticlesBase = 0, mist_2MaxParticlesFinal = 50;
    float dropsStartSpeedBase = 20, dropsStartSpeedFinal = 50.7f;
    float drops_StartStartSpeedBase = 20, drops_StartStartSpeedFinal = 29.39f;
    Engine::Ref<Engine::SceneObject> waterTransform;  // has the collider that wets the nests
    Engine::Ref<Engine::SceneObject> hoseParticles;   // with the children Mist, Mist_2, Drops and Drops_Start

    float currentPressure = 0;
    Engine::Vector3 waterOriginalPosition{0, 0, 0};
    Engine::Ref<Engine::Particles> mist, mist_2, drops, dropsStart;

    BOOST_DESCRIBE_CLASS(HoseRotator, (HandTool), (hoseTransform), (),
                         (maxPressure, mistStartSpeedBase, mistStartSpeedFinal, mistEmisionRateOverTimeBase,
                          mistEmisionRateOverTimeFinal, mistRenderModeLengtScaleBase, mistRenderModeLengtScaleFinal,
                          mist_2MaxParticlesBase, mist_2MaxParticlesFinal, dropsStartSpeedBase, dropsStartSpeedFinal,
                          drops_StartStartSpeedBase, drops_StartStartSpeedFinal, waterTransform, hoseParticles))
};
