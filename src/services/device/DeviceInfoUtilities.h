#pragma once

#include <array>
#include <string>

// What the device says of itself.
namespace DeviceInfoUtilities {

std::string GetBundleId();
std::string GetCultureCode();
std::string GetRealTimeSinceStartup();
std::string FormatCurrencyForLocale(double number);
std::string FormatNumber(double number);
std::string GetMemoryAvailable();
std::string GetApplicationVersion();
std::string GetVersionCode();

// Whether the screen's shape hides part of it: on the left, top, right and bottom, in pixels and in percent.
bool IsNotchDisplay();
std::array<int, 4> GetSafeNotchDisplaySize();
std::array<double, 4> GetSafeNotchDisplayPercentage();
double GetSafeNotchDisplayMaxPercentage();

}  // namespace DeviceInfoUtilities
