/*
 * Answers questions about the application, the device and the screen, mostly as text ready to show
 * or send. The values are fetched anew on each call. The functions about hidden edges build on one
 * another: pixels, then percentages, then the largest of these.
 */
#include "services/device/DeviceInfoUtilities.h"

#include <algorithm>

#include "engine/drawing/Screen.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"

namespace DeviceInfoUtilities {

std::string GetBundleId() {
    return Engine::Device::Current().application.packageId;
}
std::string GetCultureCode() {
    return Engine::Device::Current().Language();
}
std::string GetRealTimeSinceStartup() {
    return Engine::ToText(Engine::Device::Current().SecondsSinceStart());
}
std::string FormatCurrencyForLocale(double number) {
    return Engine::Format("{0:N2}", number);
}
std::string FormatNumber(double number) {
    return Engine::Format("{0:N0}", number);
}
std::string GetMemoryAvailable() {
    return Engine::ToText(Engine::Device::Current().MemoryAvailable());
}
std::string GetApplicationVersion() {
    return Engine::Device::Current().application.version;
}
std::string GetVersionCode() {
    return Engine::ToText(Engine::Device::Current().application.versionCode);
}

std::array<int, 4> GetSafeNotchDisplaySize() {
    return Engine::Device::Current().HiddenEdges();
}

bool IsNotchDisplay() {
    // One edge other than zero is enough.
    return GetSafeNotchDisplaySize() != std::array<int, 4>{};
}

// Left and right are measured against the width, top and bottom against the height. With 96 hidden
// pixels at the top of a 1080 x 2400 screen the second value is 96 * 100 / 2400 = 4.
std::array<double, 4> GetSafeNotchDisplayPercentage() {
    const auto edges = GetSafeNotchDisplaySize();
    // At least 1, so that a screen without a size doesn't lead to a division by zero.
    const double width = std::max(1, Engine::Screen::Width());
    const double height = std::max(1, Engine::Screen::Height());
    return {edges[0] * 100 / width, edges[1] * 100 / height, edges[2] * 100 / width, edges[3] * 100 / height};
}

double GetSafeNotchDisplayMaxPercentage() {
    const auto edges = GetSafeNotchDisplayPercentage();
    return *std::max_element(edges.begin(), edges.end());
}

}  // namespace DeviceInfoUtilities
