/*
 * Turns the holding of the pointer into a pressure between 0 and maxPressure, and shows it as the
 * height of the water and the strength of the particle systems. OnUpdate drives this frame by
 * frame while the player is in charge. SetHosePower jumps to full or none at once and keeps
 * OnUpdate out until the next press. Both end in ShowPressure, which needs the start position and
 * the particle references that OnStart gathers.
 */
#include "minigames/HoseRotator.h"

#include "engine/Time.h"
#include "engine/drawing/Particles.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "services/sound/SoundEvents.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(HoseRotator)

namespace {

// A weak jet falls back at once, a strong one hardly at all; the chance makes it splutter.
void ShapeJet(Engine::Particles* jet, float speed, float share) {
    Engine::RandomStream& chance = Engine::Random::Cosmetic();
    const int heavy = chance.Int(3, 5);
    const int light = chance.Int(0, 3);
    jet->SetStartSpeed(speed);
    // The draws are new at every call, so the fall of the drops changes from frame to frame. With
    // heavy 4 and light 1, gravity is 4 without pressure, 2.5 at half and 1 at the full one.
    jet->SetGravity(Engine::Vector2(Engine::Lerp(float(heavy), float(light), share)));
}

}  // namespace

void HoseRotator::OnStart() {
    HandTool::OnStart();
    waterOriginalPosition = waterTransform->LocalPosition();
    const auto part = [this](const char* name) { return hoseParticles->Find(name)->Get<Engine::Particles>(); };
    mist = part("Mist");
    mist_2 = part("Mist_2");
    drops = part("Drops");
    dropsStart = part("Drops_Start");
}

void HoseRotator::OnPointerDown(const Engine::Pointer& pointer) {
    HandTool::OnPointerDown(pointer);
    // After a mere tap no end of a drag would come to stop the sound.
    if (std::exchange(autoMode, false)) SoundManager::Play(SoundEvents::MAP_HOE_OFF);
}

void HoseRotator::OnBeginDrag(const Engine::Pointer&) {
    if (!autoMode) SoundManager::Play(SoundEvents::MAP_HOE_ON);
}

void HoseRotator::OnEndDrag(const Engine::Pointer& pointer) {
    if (!autoMode) SoundManager::Play(SoundEvents::MAP_HOE_OFF);
    HandTool::OnEndDrag(pointer);
}

void HoseRotator::OnUpdate() {
    // A step towards the pointer or a lean would pull against the tweens that the wasp game starts
    // on the same object when it takes over.
    if (autoMode) return;
    if (IsHeld()) UpdateHoseRotation(hoseTransform);
    // Scaled by maxPressure, so the full range takes a second whatever the maximum is: at 2, a
    // frame of 0.02 seconds adds 0.04. Letting go drains it at the same pace.
    const float step = maxPressure * Engine::Time::Delta();
    currentPressure = std::clamp(currentPressure + (IsHeld() ? step : -step), 0.0f, maxPressure);
    ShowPressure(currentPressure / maxPressure);
    Lean(hoseTransform);
}

void HoseRotator::SetHosePower(HosePower power) {
    const bool isOn = power == HosePower::MaxPower;
    autoMode = true;
    SoundManager::Play(isOn ? SoundEvents::MAP_HOE_ON : SoundEvents::MAP_HOE_OFF);
    ShowPressure(isOn ? 1 : 0);
}

void HoseRotator::ShowPressure(float share) {
    const auto between = [share](float base, float final) { return Engine::Lerp(base, final, share); };
    // Counted from the stored start, not from where the water is now, or the calls would add up.
    // Half the pressure lifts it by 1 when maxPressure is 2.
    waterTransform->SetLocalPosition(waterOriginalPosition + Engine::Vector3(0, maxPressure * share, 0));
    mist->SetStartSpeed(between(mistStartSpeedBase, mistStartSpeedFinal));
    mist->SetRate(between(mistEmisionRateOverTimeBase, mistEmisionRateOverTimeFinal));
    mist->SetStretch(between(mistRenderModeLengtScaleBase, mistRenderModeLengtScaleFinal));
    mist_2->SetMaximum(int(between(mist_2MaxParticlesBase, mist_2MaxParticlesFinal)));
    ShapeJet(drops, between(dropsStartSpeedBase, dropsStartSpeedFinal), share);
    ShapeJet(dropsStart, between(drops_StartStartSpeedBase, drops_StartStartSpeedFinal), share);
}
