/*
 * Hands the sort mode and axis to the camera and remembers what it handed over, so OnUpdate
 * refreshes only after one of them differs.
 */
#include "story/camera/CameraTransparencyConfig.h"

REGISTER_CLASS(CameraTransparencyConfig, .Requires<Engine::Camera>().OlderName("sortMode", "transparencySortMode"))

void CameraTransparencyConfig::Refresh() {
    auto* camera = Get<Engine::Camera>();
    camera->SetSortMode(cachedTransparencySortMode = sortMode);
    camera->SetSortAxis(cachedSortAxis = sortAxis);
}

void CameraTransparencyConfig::OnUpdate() {
    if (sortMode != cachedTransparencySortMode || sortAxis != cachedSortAxis) Refresh();
}
