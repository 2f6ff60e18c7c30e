#include "story/camera/CameraLimits.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "services/state/Savegame.h"
#include "story/map/MapFSM.h"

// Before whatever follows the map on the screen.
REGISTER_CLASS(CameraLimits, .Order(60))
REGISTER_CLASS(CameraLimits::Limits, .As("CameraLimits+Limits"))
REGISTER_ENUM(CameraLimits::FitType, .As("CameraLimits+FitType"))
REGISTER_CLASS(ChapterCameraLimits, .Requires<CameraLimits>())
REGISTER_CLASS(ChapterCameraLimits::ChapterCameraSetup, .As("ChapterCameraLimits+ChapterCameraSetup"))

namespace {

constexpr float HeightTolerance = 0.001f;

// How far a stretch has to move to lie within another; one that is too long is centred.
float ShiftInto(float from, float to, float min, float max) {
    if (to - from > max - min) return (min + max) / 2 - (from + to) / 2;
    if (to > max) return max - to;
    if (from < min) return min - from;
    return 0;
}

}  // namespace

void CameraLimits::OnStart() {
    if (auto* listener = OrientationListener::Instance()) {
        listener->OnOrientationChanged.Add(this, &CameraLimits::OnOrientationChanged);
    }
    ClampH();
}

Engine::Plane CameraLimits::MapPlane() const {
    return Engine::Plane::Through(-Host()->Forward(), Host()->Position());
}

float CameraLimits::CameraH() const {
    return cam->IsOrthographic() ? cam->OrthographicSize() : MapPlane().DistanceTo(cam->Host()->Position());
}

std::array<Engine::Vector3, 4> CameraLimits::GetFrustumIntersection(bool innerLimit) const {
    const auto corner = [this, map = MapPlane()](float x, float y) {
        const Engine::Ray ray = cam->ViewportRay({x, y});
        float along = 0;
        map.Raycast(ray, along);
        return Host()->PointToLocal(ray.At(along));
    };
    std::array points{corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)};
    if (innerLimit) {
        const Engine::Vector3 excess = ((points[3] - points[2]) - (points[1] - points[0])) / 2.0f;
        points[2] += excess;
        points[3] -= excess;
    }
    return points;
}

CameraLimits::Limits CameraLimits::GetCameraLimits() const {
    const auto points = GetFrustumIntersection();
    const auto [left, right] = std::ranges::minmax(points, {}, [](Engine::Vector3 point) { return point.x; });
    const auto [bottom, top] = std::ranges::minmax(points, {}, [](Engine::Vector3 point) { return point.y; });
    return {.top = top.y, .bottom = bottom.y, .left = left.x, .right = right.x};
}

Engine::Vector2 CameraLimits::ClampedH() const {
    const Limits view = GetCameraLimits();
    const float byWidth = CameraH() * limits.Width() / view.Width();
    const float byHeight = CameraH() * limits.Height() / view.Height();
    const float fitting = fit == FitType::FitWidth    ? byWidth
                          : fit == FitType::FitHeight ? byHeight
                          : fit == FitType::FitMin    ? std::min(byWidth, byHeight)
                                                      : 0;
    return {std::min(limits.minH, fitting), std::min(limits.maxH, fitting)};
}

bool CameraLimits::ClampH() {
    if (!cam) return false;
    const Engine::Vector2 range = ClampedH();
    const float height = std::abs(CameraH());
    const float allowed = glm::clamp(height, range.x, range.y);
    if (cam->IsOrthographic()) {
        cam->SetOrthographicSize(allowed);
        return allowed != height;
    }
    if (std::abs(height - allowed) <= HeightTolerance || height == 0) return false;

    // Along its view, so that it keeps looking at the same point; that lies behind a camera which looks away.
    const Engine::Ray view{cam->Host()->Position(), cam->Host()->Forward()};
    float along = 0;
    MapPlane().Raycast(view, along);
    cam->Host()->SetPosition(view.At(along * (1 - allowed / height)));
    return true;
}

void CameraLimits::Correct() {
    if (!cam) return;
    if (ClampH()) onHClamped();
    const Limits view = GetCameraLimits();
    const Engine::Vector3 shift =
        Host()->VectorToWorld({ShiftInto(view.left, view.right, limits.left, limits.right),
                               ShiftInto(view.bottom, view.top, limits.bottom, limits.top), 0});
    if (shift == Engine::Zero) return;
    cam->Host()->Translate(shift, true);
    onMovementLimited(shift);
}

float CameraLimits::FittedAspect() const {
    const float aspect = float(Engine::Screen::Width()) / float(Engine::Screen::Height());
    return fit == FitType::FitHeight || (fit == FitType::FitMin && aspect >= 1) ? 1 : aspect;
}

float CameraLimits::GetCameraOrthographicSizeW(const Engine::Camera* camera) const {
    return camera->OrthographicSize() * FittedAspect();
}

void CameraLimits::SetCameraOrthographicSizeW(Engine::Camera* camera, float size) const {
    camera->SetOrthographicSize(size / FittedAspect());
}

void ChapterCameraLimits::OnCreate() {
    // The map is made before it moves on to the next chapter.
    MapFSM::OnChapterSettled.Add(this, &ChapterCameraLimits::Apply);
}

void ChapterCameraLimits::Apply() {
    const int chapter = Savegame::Current().currentChapter;
    const ChapterCameraSetup* latest = nullptr;
    for (const ChapterCameraSetup& setup : setups) {
        if (setup.fromChapter <= chapter && (!latest || setup.fromChapter > latest->fromChapter)) latest = &setup;
    }
    if (latest) Get<CameraLimits>()->limits = latest->limits;
}
