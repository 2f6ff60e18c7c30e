#pragma once

#include <cstdint>

// Game time. It is the same all through a frame; inside a fixed step it is that step's.
namespace Engine::Time {

inline constexpr float FixedStep = 0.02f;

float Now();
float Delta();
double NowExact();
std::int64_t Frame();

// 0 stops steps and waits, not frames; negative values are refused, and 100 is the most.
float Scale();
void SetScale(float value);

// Unscaled.
float RealNow();
float RealDelta();

// What closes this share of a gap in a sixtieth of a second closes so much of it in this frame.
float Approach(float share);

// Only the frame calls these.
namespace Steps {
void BeginFrame(float seconds);
bool BeginFixedStep();  // false when none is due
void EndFixedStep();
void Reset();
}  // namespace Steps

}  // namespace Engine::Time
