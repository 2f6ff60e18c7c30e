/*
 * Guards the unpacking with a flag that stays set until UnzipCompleted is called; until then
 * further requests are dropped without a word, not queued.
 */
#include "services/device/UnzipUtility.h"

#include "engine/system/Files.h"

namespace UnzipUtility {

namespace {
bool isUnzipping = false;
}

void UnzipFile(const std::string& filePath, const std::string& outputPath) {
    if (isUnzipping || filePath.empty()) return;
    isUnzipping = true;
    Engine::Files::Unzip(filePath, outputPath);
}

void UnzipCompleted() {
    isUnzipping = false;
}

}  // namespace UnzipUtility
