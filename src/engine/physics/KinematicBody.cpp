/*
 * Lets objects that move in fixed steps glide in the picture. BeginStep notes the time of a step,
 * MoveTo places the object and remembers where it came from, and DrawnPosition blends the two.
 * MoveTo must run at the time that BeginStep noted, or there is no glide. DrawnBodies moves the
 * objects to their drawn places and back.
 */
#include "engine/physics/KinematicBody.h"

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/register/Register.h"

namespace Engine {

REGISTER_CLASS(KinematicBody, .Single())

namespace {

double latestStep = -1;

std::vector<KinematicBody*>& Bodies() {
    static auto* list = new std::vector<KinematicBody*>();
    return *list;
}

}  // namespace

void KinematicBody::MoveTo(Vector3 position) {
    const Vector3 now = Host()->Position();
    // Several moves in one step glide as one.
    if (movedAt != Time::NowExact() || now != to) from = now;
    movedAt = Time::NowExact();
    Host()->SetPosition(position);
    // Read back, because the way through the parent may round, and DrawnPosition compares exactly.
    to = Host()->Position();
}

Vector3 KinematicBody::DrawnPosition() const {
    const Vector3 position = Host()->Position();
    if (movedAt != latestStep || position != to || !ActiveAndEnabled()) return position;
    const double along = (Time::NowExact() - latestStep) / Time::FixedStep;
    return LerpClamped(from, to, float(along));
}

void KinematicBody::OnEnable() {
    Bodies().push_back(this);
}

void KinematicBody::OnDisable() {
    std::erase(Bodies(), this);
}

void KinematicBody::BeginStep() {
    latestStep = Time::NowExact();
}

DrawnBodies::DrawnBodies() {
    for (KinematicBody* body : Bodies()) {
        const Vector3 drawn = body->DrawnPosition();
        SceneObject* object = body->Host();
        if (drawn == object->Position()) continue;
        // The local position can be restored wherever the parents stand by then.
        moved.emplace_back(object, object->LocalPosition());
        object->SetPosition(drawn);
    }
}

DrawnBodies::~DrawnBodies() {
    for (auto it = moved.rbegin(); it != moved.rend(); ++it) it->first->SetLocalPosition(it->second);
}

namespace {
const Game::Reset forgetsBodies([] {
    Bodies().clear();
    latestStep = -1;
});
}  // namespace

}  // namespace Engine
