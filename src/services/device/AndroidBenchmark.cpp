/*
 * Sorts the device into a speed segment once, keeps the result in the settings, and on request
 * lowers the resolution of weak devices.
 */
#include "services/device/AndroidBenchmark.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Screen.h"
#include "engine/system/Device.h"
#include "engine/system/Settings.h"

namespace AndroidBenchmark {

int deviceSegment = -1;

void RunBenchmark(bool runPerformancePolicies) {
    // A missing setting reads as -1, which leads to a measurement; later runs take the stored
    // segment.
    deviceSegment = Engine::Settings::GetInt(DEVICE_SEGMENT, -1);
    if (deviceSegment == -1) {
        deviceSegment = Engine::Device::Current().MeasureSpeed();
        Engine::Settings::SetInt(DEVICE_SEGMENT, deviceSegment);
    }
    if (runPerformancePolicies) ResolutionPolicy();
}

void ResolutionPolicy() {
    const bool isWeak = deviceSegment == LOW_END || deviceSegment == MID_LOW_END;
    // 720 x 1280 becomes 576 x 1024, while 480 x 800 stays as it is.
    if (!isWeak || GetSmallestScreenDimensionValue() <= 480) return;
    const auto reduced = [](int pixels) { return int(std::lround(pixels * 0.8)); };
    Engine::Device::Current().SetResolution(reduced(Engine::Screen::Width()), reduced(Engine::Screen::Height()));
}

int GetSmallestScreenDimensionValue() {
    return std::min(Engine::Screen::Width(), Engine::Screen::Height());
}

}  // namespace AndroidBenchmark
