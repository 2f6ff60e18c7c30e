#include "engine/drawing/Upright.h"

#include "engine/Time.h"
#include "engine/drawing/Camera.h"

// After everything that turns figures and cameras.
REGISTER_CLASS(Engine::Upright, .Order(9000).Single())

namespace Engine {
namespace {

// Shares of the heading that point to the left and away. Around each turning point lies a margin in which nothing
// changes, or a figure that walks just along it would flicker.
constexpr float Margin = 0.1f;
constexpr float AwayFrom = 0.55f;

constexpr float Narrowest = 0.72f;

bool Passes(float value, float point, bool before) {
    return value > point + (before ? -Margin : Margin);
}

void ShowSide(const SceneObject& joint, bool back) {
    for (SceneObject* child : joint.Children()) {
        const std::string name = child->Name();
        if (name == "Front" || name == "Back") {
            child->SetActive((name == "Back") == back);
        } else {
            ShowSide(*child, back);
        }
    }
}

}  // namespace

void Upright::OnEnable() {
    ShowSide(*Host(), showsBack);
    leadShowsBack = showsBack;
    isSeen = false;
    Face(true);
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
    Face(!std::exchange(isSeen, true) || turnSeconds <= 0);
}

void Upright::Face(bool atOnce) {
    const Camera* viewer = Viewer();
    if (!viewer) return;
    SceneObject& figure = *Host();
    figure.SetRotation(viewer->Host()->Rotation());
    if (!figure.Parent()) return;

    const Vector3 heading = figure.Parent()->Forward(), right = viewer->Host()->Right();
    const bool left = Passes(-glm::dot(heading, right), 0, mirrored);
    const bool away = Passes(glm::dot(heading, Vector3(-right.z, 0, right.x)), AwayFrom, showsBack);
    Vector3 scale = figure.LocalScale();
    const float fullWidth = std::abs(scale.x) / width;
    if (atOnce) {
        width = 1;
    } else {
        const float change = 2 * (1 - Narrowest) * Time::Delta() / turnSeconds;
        const bool turns = left != mirrored || away != showsBack;
        width = std::clamp(width + (turns ? -change : change), Narrowest, 1.0f);
    }
    if (atOnce || width == Narrowest) {
        mirrored = left;
        if (away != std::exchange(showsBack, away)) ShowSide(figure, showsBack);
    }
    scale.x = fullWidth * (mirrored ? -width : width);
    figure.SetLocalScale(scale);
    if (leading) Lead(left, away || showsBack);  // seen from behind, the body would cover a chin
}

void Upright::Lead(bool left, bool back) {
    Vector3 scale = leading->LocalScale();
    scale.x = left == mirrored ? std::abs(scale.x) : -std::abs(scale.x);
    leading->SetLocalScale(scale);
    if (back != std::exchange(leadShowsBack, back)) ShowSide(*leading, back);
}

}  // namespace Engine
