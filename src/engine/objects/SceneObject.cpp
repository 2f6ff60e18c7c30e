/*
 * Keeps each object's place in the tree and works out world poses only when they are read. Setters
 * write local numbers and let Touch mark the subtree stale; world getters go through Refresh or
 * multiply up the parents. World setters turn the wanted value into the parent's space and hand it
 * to the local setter. Switching on or off and changing parents update the flags here, but leave
 * waking, sleeping and relinking to Life.
 */
#include "engine/objects/SceneObject.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/objects/Life.h"

namespace Engine {

void SceneObject::SetActive(bool value) {
    if (activeSelf == value) return;
    activeSelf = value;
    // Templates and leaving objects only record the flag.
    if (dormant || leaving) return;
    if (value) {
        if (!parent || parent->activeInHierarchy) Life::Wake(this);
    } else {
        Life::Sleep(this);
    }
}

void SceneObject::SetParent(SceneObject* value, bool keepWorld) {
    // A parent from its own subtree would close a ring, and the loops in Root and Scene would not
    // end. IsBelow counts the object itself, so it can't be its own parent either.
    if (value == parent || leaving || (value && (!value->IsAlive() || value->IsBelow(this)))) return;
    // Read before Detach, since these values depend on the old parent.
    const Vector3 position = Position();
    const Quaternion rotation = Rotation();
    const Vector3 scale = Scale();
    Life::Detach(this);
    Life::Attach(this, value, value ? nullptr : ActiveScene());
    if (keepWorld) {
        // From here on parent is the new one. A world scale of 6 under a parent of scale 2 gives a
        // local 3; a parent scale of 0 gives 0 instead of a division by zero.
        const Vector3 above = parent ? parent->Scale() : One;
        const auto part = [](float wanted, float from) { return from == 0 ? 0 : wanted / from; };
        SetLocalScale({part(scale.x, above.x), part(scale.y, above.y), part(scale.z, above.z)});
        SetRotation(rotation);
        SetPosition(position);
    }
    if (dormant) return;
    if (parent && parent->dormant) {
        Life::Sleep(this);
        return;
    }
    // What it should be now, against what it still is from the old place. Life is called only when
    // the two differ.
    const bool active = activeSelf && (!parent || parent->activeInHierarchy);
    if (active && !activeInHierarchy) Life::Wake(this);
    if (!active && activeInHierarchy) Life::Sleep(this);
}

std::vector<SceneObject*>* SceneObject::Siblings() const {
    return parent ? &parent->children : scene ? &scene->roots : nullptr;
}

int SceneObject::SiblingIndex() const {
    const auto* siblings = Siblings();
    return siblings ? int(std::find(siblings->begin(), siblings->end(), this) - siblings->begin()) : 0;
}

void SceneObject::SetSiblingIndex(int index) {
    auto* siblings = Siblings();
    if (!siblings) return;
    // Taken out first, so the index counts places in the list without it: moving A to 2 in A, B, C
    // gives B, C, A.
    std::erase(*siblings, this);
    siblings->insert(siblings->begin() + std::clamp(index, 0, int(siblings->size())), this);
    if (placement) placement->OnReorder();
}

void SceneObject::SetLastSibling() {
    // Far beyond the end; the clamp makes it the last place.
    SetSiblingIndex(1 << 30);
}

SceneObject* SceneObject::Root() {
    SceneObject* object = this;
    while (object->parent) object = object->parent;
    return object;
}

Engine::Scene* SceneObject::Scene() const {
    const SceneObject* object = this;
    while (object->parent) object = object->parent;
    return object->scene;
}

bool SceneObject::IsBelow(const SceneObject* ancestor) const {
    for (const SceneObject* object = this; object; object = object->parent) {
        if (object == ancestor) return true;
    }
    return false;
}

SceneObject* SceneObject::Find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    // Without a slash this is the whole path, as substr cuts npos down to the length.
    const std::string_view first = path.substr(0, slash);
    for (SceneObject* child : children) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child;
        // Siblings may share a name. If the first "Panel" has no "Icon", the search goes on with
        // the next "Panel".
        if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

// --- Transform -------------------------------------------------------------------------------------------------------

// Marks the world pose of the whole tree as out of date. One that is stale already has only stale children.
void SceneObject::Touch() const {
    if (worldStale) return;
    worldStale = true;
    for (const SceneObject* child : children) child->Touch();
}

void SceneObject::Refresh() const {
    // Comes before the stale check, because a new local position can make the pose stale.
    if (placement) placement->BeforeRead();
    if (!worldStale) return;
    glm::mat4 local = glm::mat4_cast(localRotation);
    // Scaling the columns means a point is scaled first, then turned, then shifted: with scale 2,
    // no turn and position x = 5, local x = 1 lands at 7.
    local[0] *= localScale.x;
    local[1] *= localScale.y;
    local[2] *= localScale.z;
    local[3] = glm::vec4(localPosition, 1);
    // Makes the parent fresh first, so reading a child leaves no stale parent above it. Touch
    // relies on that when it stops early.
    world = parent ? parent->WorldMatrix() * local : local;
    worldStale = false;
    // Several moves between two reads count as one change.
    poseVersion++;
}

const glm::mat4& SceneObject::WorldMatrix() const {
    Refresh();
    return world;
}

std::uint32_t SceneObject::PoseVersion() const {
    Refresh();
    return poseVersion;
}

Vector3 SceneObject::LocalPosition() const {
    if (placement) placement->BeforeRead();
    return localPosition;
}

void SceneObject::SetLocalPosition(Vector3 value) {
    // What it is placed by may have changed, so that the same numbers can be a move.
    if (localPosition == value && !placement) return;
    localPosition = value;
    Touch();
    if (placement) placement->AfterMove();
}

void SceneObject::SetLocalRotation(Quaternion value) {
    localRotation = value;
    Touch();
}

void SceneObject::SetLocalScale(Vector3 value) {
    if (localScale == value) return;
    localScale = value;
    Touch();
}

Vector3 SceneObject::Position() const {
    return Vector3(WorldMatrix()[3]);
}

void SceneObject::SetPosition(Vector3 value) {
    SetLocalPosition(parent ? parent->PointToLocal(value) : value);
}

Quaternion SceneObject::Rotation() const {
    return parent ? parent->Rotation() * localRotation : localRotation;
}

void SceneObject::SetRotation(Quaternion value) {
    // World rotation is the parent's times the local one, so the parent's is undone from the left.
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * value : value);
}

Vector3 SceneObject::Scale() const {
    // Multiplied axis by axis; rotations between the levels are left out.
    return parent ? parent->Scale() * localScale : localScale;
}

Vector3 SceneObject::PointToWorld(Vector3 local) const {
    return Vector3(WorldMatrix() * glm::vec4(local, 1));
}

Vector3 SceneObject::PointToLocal(Vector3 world) const {
    // An object squeezed to nothing on one axis has no inverse; its children then all stand at its centre.
    const glm::mat4& matrix = WorldMatrix();
    if (std::abs(glm::determinant(matrix)) < 1e-12f) return Zero;
    return Vector3(glm::inverse(matrix) * glm::vec4(world, 1));
}

Vector3 SceneObject::VectorToWorld(Vector3 local) const {
    // The 0 as fourth number leaves out the position, so only turning and scaling apply.
    return Vector3(WorldMatrix() * glm::vec4(local, 0));
}

Vector3 SceneObject::VectorToLocal(Vector3 world) const {
    const glm::mat4& matrix = WorldMatrix();
    if (std::abs(glm::determinant(matrix)) < 1e-12f) return Zero;
    return Vector3(glm::inverse(matrix) * glm::vec4(world, 0));
}

void SceneObject::Translate(Vector3 offset, bool inWorld) {
    // An offset along its own axes is turned but not scaled, so it keeps its length in the world.
    SetPosition(Position() + (inWorld ? offset : Rotation() * offset));
}

void SceneObject::RotateAround(Vector3 point, Vector3 axis, float degrees) {
    const Quaternion turn = AngleAxis(degrees, axis);
    // Turns the arm from the point to the object: half a turn about y around the origin takes (1,
    // 0, 0) to (-1, 0, 0).
    SetPosition(point + turn * (Position() - point));
    SetRotation(turn * Rotation());
}

}  // namespace Engine
