/*
 * Keeps the game's clock. BeginFrame moves the frame's clock on, then BeginFixedStep moves a
 * second one after it by one FixedStep a call, until it returns false. From a BeginFixedStep that
 * returned true up to EndFixedStep, Now and Delta give the step's values instead of the frame's.
 */
#include "engine/Time.h"

#include "engine/system/Log.h"

namespace Engine::Time {

namespace {

// After a stall the game doesn't run after what was missed.
constexpr float longestFrame = 0.25f;
// Beyond it a frame's steps would take longer than the frame.
constexpr float largestScale = 100;

struct State {
    double now = 0;
    double fixedNow = 0;  // of the last fixed step
    double real = 0;
    float delta = 0;
    float realDelta = 0;
    float scale = 1;
    std::int64_t frame = 0;
    bool inFixedStep = false;
};
constinit State state;

}  // namespace

float Now() {
    return float(NowExact());
}
double NowExact() {
    return state.inFixedStep ? state.fixedNow : state.now;
}
float Delta() {
    return state.inFixedStep ? FixedStep : state.delta;
}
std::int64_t Frame() {
    return state.frame;
}
float Scale() {
    return state.scale;
}
void SetScale(float value) {
    if (value < 0) {
        Log::Error("Time can't run backwards");
        return;
    }
    state.scale = std::min(value, largestScale);
}
float RealNow() {
    return float(state.real);
}
float RealDelta() {
    return state.realDelta;
}
float Approach(float share) {
    // A share of 0.1 in a frame of 1/30 s gives 1 - 0.9^2 = 0.19, as two frames of 1/60 s would.
    return 1 - std::pow(1 - share, 60 * Delta());
}

void Steps::BeginFrame(float seconds) {
    state.realDelta = seconds;
    state.real += seconds;
    state.delta = std::min(seconds, longestFrame) * state.scale;
    state.now += state.delta;
    state.frame++;
}

bool Steps::BeginFixedStep() {
    // The margin lets a step fall due when the summed times end a rounding error short of it.
    if (state.fixedNow + FixedStep > state.now + 1e-6) return false;
    state.fixedNow += FixedStep;
    state.inFixedStep = true;
    return true;
}

void Steps::EndFixedStep() {
    state.inFixedStep = false;
}

void Steps::Reset() {
    state = {};
}

}  // namespace Engine::Time
