#pragma once

#include <functional>

#include "engine/objects/Scene.h"

namespace Engine {
class Camera;
}

// Everyday work with scene objects.
namespace GameObjectExtensions2 {

// A copy below the parent, at its origin and on its layer.
Engine::SceneObject* InstantiateOnParent(const Engine::SceneObject* source, Engine::SceneObject* parent);
template <class T>
    requires std::is_base_of_v<Engine::Component, T>
T* InstantiateOnParent(const T* source, Engine::SceneObject* parent);

template <class T>
T* GetOrAddComponent(Engine::SceneObject* object) {
    return object->GetOrAdd<T>();
}
Engine::Component* GetOrAddComponent(Engine::SceneObject* object, const Engine::ClassInfo& type);

// The object first, then each child's whole subtree, inactive ones too.
void DoRecursively(Engine::SceneObject* object, const std::function<void(Engine::SceneObject*)>& action);
void ChangeLayerRecursively(Engine::SceneObject* object, int layer);

// What an object measures in the world by itself: its picture, else its rectangle, else its collider.
std::optional<Engine::Bounds> GetGOBounds(Engine::SceneObject* object);
// With all that is active below it, except what carries IgnoreBounds; all zero when there is nothing to measure.
Engine::Bounds GetBounds(Engine::SceneObject* object, bool recursive = true);
// As if it stood at the world's origin, unturned and with a scale of one.
Engine::Bounds GetLocalBounds(Engine::SceneObject* object);
// Moves an object of the interface until it lies within this part of the camera's view.
void ClampInsideViewport(Engine::SceneObject* object, Engine::Camera* camera, float minX, float maxX, float minY,
                         float maxY);

}  // namespace GameObjectExtensions2

namespace TransformExtensions {

// Below the object, at any depth; the name can be a path.
Engine::SceneObject* FindRecursively(Engine::SceneObject* object, std::string_view name);
void PositionOnParent(Engine::SceneObject* object, Engine::SceneObject* parent, bool resetScale = false);
std::vector<Engine::SceneObject*> FindChildren(Engine::SceneObject* object, std::string_view name);
// The nearest one above it.
Engine::SceneObject* FindParentRecursively(Engine::SceneObject* object, std::string_view name);

}  // namespace TransformExtensions

namespace ComponentExtensions {

template <class T>
void SafeComponentCall(Engine::Component* component, const std::function<void(T*)>& action) {
    T* found = component ? component->Get<T>() : nullptr;
    if (found && action) action(found);
}

}  // namespace ComponentExtensions

namespace SystemObjectExtensions {

bool IsKindOfType(const Engine::Object* object, const Engine::ClassInfo& type, bool checkDerivedType = true);

}  // namespace SystemObjectExtensions

template <class T>
    requires std::is_base_of_v<Engine::Component, T>
T* GameObjectExtensions2::InstantiateOnParent(const T* source, Engine::SceneObject* parent) {
    T* copy = Engine::Instantiate(source);
    TransformExtensions::PositionOnParent(copy->Host(), parent);
    return copy;
}

// Leaves its object, and all below it, out of what is measured with the rest.
class IgnoreBounds : public Engine::Component {
    BOOST_DESCRIBE_CLASS(IgnoreBounds, (Engine::Component), (), (), ())
};

// Ends its object after a while.
class Autodestroy : public Engine::Component {
public:
    float lifeTime = 0;

    void OnStart() override;

    BOOST_DESCRIBE_CLASS(Autodestroy, (Engine::Component), (lifeTime), (), ())
};
