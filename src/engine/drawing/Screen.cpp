#include "engine/drawing/Screen.h"

#include "engine/drawing/Window.h"

namespace Engine::Screen {
namespace {

glm::ivec2 size{720, 1280};
float density = 1;
std::optional<Area> safeArea;
int quality = BestQuality;

}  // namespace

int Width() {
    return size.x;
}
int Height() {
    return size.y;
}
Vector2 Size() {
    return size;
}
float Density() {
    return density;
}
float Aspect() {
    return float(size.x) / float(size.y);
}
bool IsWide() {
    return Aspect() > 1.4f;
}
Area SafeArea() {
    return safeArea.value_or(Area{{0, 0}, Size()});
}
void SetSafeArea(Area area) {
    safeArea = area;
}

int QualityLevel() {
    return quality;
}
void SetQualityLevel(int level) {
    quality = std::clamp(level, 0, BestQuality);
}

void SetSize(int width, int height) {
    safeArea.reset();
    if (Window::IsOpen()) {
        Window::Resize(int(float(width) / density), int(float(height) / density));
    } else {
        size = {width, height};
    }
}

void OnWindowSized(int width, int height, float pixelsPerPoint) {
    size = {width, height};
    density = pixelsPerPoint;
}

}  // namespace Engine::Screen
