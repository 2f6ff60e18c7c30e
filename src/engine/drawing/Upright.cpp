#include "engine/drawing/Upright.h"

#include "engine/drawing/Camera.h"

// After everything that turns figures and cameras.
REGISTER_CLASS(Engine::Upright, .Order(9000).Single())

namespace Engine {
namespace {

// Shares of the heading that point to the left and away. Around each turning point lies a margin in which nothing
// changes, or a figure that walks just along it would flicker.
constexpr float Margin = 0.1f;
constexpr float AwayFrom = 0.55f;

bool Passes(float value, float point, bool before) {
    return value > point + (before ? -Margin : Margin);
}

}  // namespace

void Upright::OnEnable() {
    OnLateUpdate();
}

const Camera* Upright::Viewer() {
    const auto shows = [&](const Camera* one) { return one && one->ActiveAndEnabled() && one->Sees(Host()->Layer()); };
    if (shows(camera)) return camera;
    const std::vector<Camera*> all = AllCameras();
    const auto found = std::ranges::find_if(all, shows);
    camera = found == all.end() ? nullptr : *found;
    return camera;
}

void Upright::OnLateUpdate() {
    const Camera* viewer = Viewer();
    if (!viewer) return;
    SceneObject& figure = *Host();
    figure.SetRotation(viewer->Host()->Rotation());
    if (!figure.Parent()) return;

    const Vector3 heading = figure.Parent()->Forward(), right = viewer->Host()->Right();
    mirrored = Passes(-glm::dot(heading, right), 0, mirrored);
    Vector3 scale = figure.LocalScale();
    scale.x = std::copysign(scale.x, mirrored ? -1.0f : 1.0f);
    figure.SetLocalScale(scale);

    SceneObject *front = figure.Find("Front"), *back = figure.Find("Back");
    if (!front || !back) return;
    showsBack = Passes(glm::dot(heading, Vector3(-right.z, 0, right.x)), AwayFrom, showsBack);
    front->SetActive(!showsBack);
    back->SetActive(showsBack);
}

}  // namespace Engine
