/*
 * Helpers that copy, place, search and measure scene objects, mostly by walking their subtrees.
 * DoRecursively is the shared walk: layer changes and recursive bounds both run through it.
 * GetBounds joins what GetGOBounds finds for single objects, and GetLocalBounds and
 * ClampInsideViewport build on that result. Two small components stand beside them, one that
 * excludes objects from measuring and one that destroys its host after a time.
 */
#include "services/GameObjectExtensions2.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshStandIn.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Rect.h"

REGISTER_CLASS(IgnoreBounds)
REGISTER_CLASS(Autodestroy)

namespace GameObjectExtensions2 {

namespace {

// Lines, trails and particles have no size of their own.
bool IsPicture(const Engine::Renderer& renderer) {
    // Compares exact classes, so a renderer derived from one of these three doesn't count.
    const Engine::ClassInfo* type = &renderer.Class();
    return type == &Engine::ClassOf<Engine::MeshRenderer>() ||
           type == &Engine::ClassOf<Engine::SkinnedMeshRenderer>() ||
           type == &Engine::ClassOf<Engine::SpriteRenderer>();
}

}  // namespace

Engine::SceneObject* InstantiateOnParent(const Engine::SceneObject* source, Engine::SceneObject* parent) {
    Engine::SceneObject* copy = Engine::Instantiate(source);
    TransformExtensions::PositionOnParent(copy, parent);
    return copy;
}

Engine::Component* GetOrAddComponent(Engine::SceneObject* object, const Engine::ClassInfo& type) {
    for (Engine::Component* component : object->Components()) {
        if (Engine::IsA(*component, type)) return component;
    }
    return object->AddComponent(type);
}

void DoRecursively(Engine::SceneObject* object, const std::function<void(Engine::SceneObject*)>& action) {
    action(object);
    // Read after the action has run, so children that it adds to this object are visited as well.
    const auto children = object->Children();  // the action may change them
    for (Engine::SceneObject* child : children) DoRecursively(child, action);
}

void ChangeLayerRecursively(Engine::SceneObject* object, int layer) {
    DoRecursively(object, [layer](Engine::SceneObject* one) { one->SetLayer(layer); });
}

std::optional<Engine::Bounds> GetGOBounds(Engine::SceneObject* object) {
    const auto* renderer = object->Get<Engine::Renderer>();
    const auto* rectangle = object->Get<Engine::Rect>();
    std::optional<Engine::Bounds> bounds;
    if (renderer && IsPicture(*renderer)) bounds = renderer->WorldBounds();
    if (rectangle) {
        const Engine::Bounds area = rectangle->WorldBounds();
        // A rectangle with a size replaces the picture's bounds; one of zero size leaves them.
        if (area.size != Engine::Zero) bounds = area;
    }
    // The collider counts only if there is neither renderer nor rectangle. A line with a collider
    // therefore measures nothing.
    if (!renderer && !rectangle) {
        if (const auto* collider = object->Get<Engine::Collider>()) bounds = collider->Bounds();
    }
    return bounds;
}

Engine::Bounds GetBounds(Engine::SceneObject* object, bool recursive) {
    if (!recursive) return GetGOBounds(object).value_or(Engine::Bounds{});

    // Starts without a value, because zero bounds would stretch the result to the world's origin.
    std::optional<Engine::Bounds> all;
    DoRecursively(object, [&all](Engine::SceneObject* one) {
        if (!one->ActiveInHierarchy() || one->GetInParents<IgnoreBounds>()) return;
        const auto bounds = GetGOBounds(one);
        if (!bounds) return;
        if (all) {
            all->Include(*bounds);
        } else {
            all = bounds;
        }
    });
    return all.value_or(Engine::Bounds{});
}

Engine::Bounds GetLocalBounds(Engine::SceneObject* object) {
    Engine::SceneObject* const parent = object->Parent();
    const int place = object->SiblingIndex();
    const Engine::Quaternion rotation = object->Rotation();
    const Engine::Vector3 position = object->Position();
    const Engine::Vector3 scale = object->LocalScale();

    // Detached first, so that no parent's turn, place or scale affects the measurement.
    object->SetParent(nullptr);
    object->SetRotation(Engine::FromEuler(Engine::Zero));
    object->SetPosition(Engine::Zero);
    object->SetLocalScale(Engine::One);
    const Engine::Bounds bounds = GetBounds(object);

    // The parent comes back before rotation and position, which are world values and would
    // otherwise be changed by attaching. The sibling index restores the place among the parent's
    // children.
    object->SetParent(parent);
    object->SetSiblingIndex(place);
    object->SetRotation(rotation);
    object->SetPosition(position);
    object->SetLocalScale(scale);
    return bounds;
}

void ClampInsideViewport(Engine::SceneObject* object, Engine::Camera* camera, float minX, float maxX, float minY,
                         float maxY) {
    const Engine::Vector3 size = GetBounds(object).size;
    const Engine::Vector2 pivot = object->Get<Engine::Rect>()->Pivot();
    const Engine::Vector3 min = camera->ViewportToWorld({minX, minY, 0});
    const Engine::Vector3 max = camera->ViewportToWorld({maxX, maxY, 0});
    Engine::Vector3 position = object->Position();
    // The pivot divides the size between both sides: in a range from 0 to 10, a width of 4 with
    // pivot 0.5 keeps x between 2 and 8. If the object is wider than the range, the upper limit
    // wins: a width of 12 gives limits 6 and 4, and x becomes 4.
    position.x = std::min(std::max(position.x, min.x + size.x * pivot.x), max.x - size.x * (1 - pivot.x));
    position.y = std::min(std::max(position.y, min.y + size.y * pivot.y), max.y - size.y * (1 - pivot.y));
    object->SetPosition(position);
}

}  // namespace GameObjectExtensions2

namespace TransformExtensions {

Engine::SceneObject* FindRecursively(Engine::SceneObject* object, std::string_view name) {
    // Find is tried at each level before going deeper, so a match it reaches from here wins over
    // one further down.
    if (Engine::SceneObject* found = object->Find(name)) return found;
    for (Engine::SceneObject* child : object->Children()) {
        if (Engine::SceneObject* found = FindRecursively(child, name)) return found;
    }
    return nullptr;
}

void PositionOnParent(Engine::SceneObject* object, Engine::SceneObject* parent, bool resetScale) {
    object->SetParent(parent);
    // Local values refer to the parent, so they are set after it. The scale stays as it is unless
    // resetScale is given.
    object->SetLocalPosition(Engine::Zero);
    object->SetLocalEuler(Engine::Zero);
    if (resetScale) object->SetLocalScale(1);
    GameObjectExtensions2::ChangeLayerRecursively(object, parent->Layer());
}

std::vector<Engine::SceneObject*> FindChildren(Engine::SceneObject* object, std::string_view name) {
    std::vector<Engine::SceneObject*> found;
    for (Engine::SceneObject* child : object->Children()) {
        if (child->NameText() == name) found.push_back(child);
    }
    return found;
}

Engine::SceneObject* FindParentRecursively(Engine::SceneObject* object, std::string_view name) {
    // The object's own name is not tested; the result is null when the top is passed without a
    // match.
    Engine::SceneObject* parent = object->Parent();
    while (parent && parent->NameText() != name) parent = parent->Parent();
    return parent;
}

}  // namespace TransformExtensions

bool SystemObjectExtensions::IsKindOfType(const Engine::Object* object, const Engine::ClassInfo& type,
                                          bool checkDerivedType) {
    return &object->Class() == &type || (checkDerivedType && object->Class().IsA(type));
}

void Autodestroy::OnStart() {
    // The time runs from OnStart and is read once, so changing lifeTime later has no effect. The
    // whole host goes, not just this component.
    Engine::Destroy(Host(), lifeTime);
}
