#include "characters/skins/PaperLeg.h"

#include "characters/MeshWalker.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Upright.h"
#include "engine/objects/SceneObject.h"
#include "engine/register/Register.h"

using namespace Engine;

// After Upright has turned the paper.
REGISTER_CLASS(PaperLeg, .Order(9100))

namespace {

// The figure is drawn half turned, so even seen from straight ahead its knees and toes point a little to the side.
constexpr float LeastKneeTurn = 0.7f;
constexpr float LeastFootLength = 0.8f;
constexpr float FootTurnDegrees = 30;
constexpr float StrideOnTheSpot = 0.3f;

// The stroke on the paper that covers a way through the world.
Vector2 AsSeenOn(const SceneObject& paper, Vector3 way, const Camera& viewer) {
    const Vector3 local = paper.PointToLocal(paper.Position() + way);
    const Vector3 eye = paper.PointToLocal(viewer.Host()->Position());
    if (viewer.IsOrthographic() || eye.z >= 0) return Vector2(local);
    return Vector2(local - eye * (local.z / eye.z));
}

void Span(SceneObject& bone, Vector2 from, Vector2 to, float drawnLength) {
    const Vector2 along = to - from;
    bone.SetLocalPosition({from, 0});
    bone.SetLocalEuler({0, 0, glm::degrees(std::atan2(along.x, -along.y))});
    bone.SetLocalScale({1, glm::length(along) / drawnLength, 1});
}

// From the middle between hip and ankle to the knee, seen from the side. A leg that can't reach is straight.
Vector2 Bend(Vector2 hipToAnkle, float boneLength) {
    const float reach = glm::length(hipToAnkle);
    if (reach <= 0 || reach >= 2 * boneLength) return {0, 0};
    return Vector2(-hipToAnkle.y, hipToAnkle.x) / reach * std::sqrt(boneLength * boneLength - reach * reach / 4);
}

}  // namespace

void PaperLeg::OnLateUpdate() {
    Upright* paper = GetInParents<Upright>();
    if (!paper || !hip || !thigh || !shin || !foot) return;
    const SceneObject* walker = paper->Host()->Parent();
    const Camera* viewer = paper->Viewer();
    if (!walker || !viewer) return;

    const auto* way = GetInParents<MeshWalker>();
    stride += ((way && way->IsTurning() ? StrideOnTheSpot : 1) - stride) * Time::Approach(0.2f);
    const Vector3 taken = step * stride;

    const Vector2 ahead = AsSeenOn(*Host(), walker->Forward(), *viewer);
    const Vector2 top(Host()->PointToLocal(hip->Position()));
    const Vector2 ankle = ahead * taken.x + Vector2(0, taken.y);
    const Vector2 bend = Bend(Vector2(taken) - top, boneLength);
    const Vector2 kneeAhead(std::max(ahead.x, LeastKneeTurn), ahead.y);
    const Vector2 knee = (top + ankle) / 2.0f + kneeAhead * bend.x + Vector2(0, bend.y);

    Span(*thigh, top, knee, boneLength);
    Span(*shin, knee, ankle, boneLength);
    foot->SetLocalPosition({ankle, 0});
    foot->SetLocalEuler({0, 0, taken.z * kneeAhead.x + ahead.y * FootTurnDegrees});
    foot->SetLocalScale({std::max(ahead.x, LeastFootLength), 1, 1});
}
