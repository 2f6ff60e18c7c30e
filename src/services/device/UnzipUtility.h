#pragma once

#include <string>

// Unpacks one archive at a time.
namespace UnzipUtility {

void UnzipFile(const std::string& filePath, const std::string& outputPath);
// The next archive can be unpacked.
void UnzipCompleted();

}  // namespace UnzipUtility
