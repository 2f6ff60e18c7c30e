#pragma once

// How strong this device is. Measured once in an installation, and kept among the settings.
namespace AndroidBenchmark {

inline constexpr int LOW_END = 0;
inline constexpr int MID_LOW_END = 1;
inline constexpr int MID_HIGH_END = 2;
inline constexpr int HIGH_END = 3;
inline constexpr const char* DEVICE_SEGMENT = "Device_Segment";

extern int deviceSegment;  // -1 until measured

void RunBenchmark(bool runPerformancePolicies);
// Weak devices with a large screen draw with fewer pixels.
void ResolutionPolicy();
int GetSmallestScreenDimensionValue();

}  // namespace AndroidBenchmark
