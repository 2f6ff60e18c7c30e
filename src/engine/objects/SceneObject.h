#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/objects/Component.h"
#include "engine/objects/Object.h"
#include "engine/register/Types.h"

namespace Engine {

class Scene;

// A place in the tree of a scene: a name, a transform and the components that make it something. Templates are trees
// of the same kind that sleep: no hook of theirs ever runs.
class SceneObject final : public Object {
public:
    // Places an object by other rules than its own numbers, as the interface's layout does.
    class Placement {
    public:
        virtual ~Placement() = default;
        virtual void BeforeRead() = 0;  // bring the local position up to date
        virtual void AfterMove() = 0;   // somebody else has set it
        virtual void OnReorder() = 0;   // its parent or its place among its siblings has changed
    };

    ~SceneObject() override;

    std::string Name() const override { return name; }
    const std::string& NameText() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    int Layer() const { return layer; }
    void SetLayer(int value) { layer = value; }
    const std::string& Tag() const { return tag; }
    void SetTag(std::string value) { tag = std::move(value); }

    bool ActiveSelf() const { return activeSelf; }
    bool ActiveInHierarchy() const { return activeInHierarchy; }
    void SetActive(bool value);
    bool IsTemplate() const { return dormant; }
    // Destroy was asked for, but the frame hasn't ended yet.
    bool IsDoomed() const;

    SceneObject* Parent() const { return parent; }
    void SetParent(SceneObject* value, bool keepWorld = true);
    int ChildCount() const { return int(children.size()); }
    SceneObject* Child(int index) const { return children[index]; }
    const std::vector<SceneObject*>& Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetFirstSibling() { SetSiblingIndex(0); }
    void SetLastSibling();
    SceneObject* Root();
    bool IsBelow(const SceneObject* ancestor) const;  // itself counts
    Engine::Scene* Scene() const;                     // none for kept objects and templates
    // By a path of names from its own children ("Panel/Icon"), inactive ones too.
    SceneObject* Find(std::string_view path) const;

    const std::vector<Component*>& Components() const { return components; }
    // T may be a component, a base class of one, or an interface. In order of adding.
    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    // Itself first, then depth first. Inactive means switched off below this object; whatever is above doesn't count.
    template <class T>
    T* GetInChildren(bool includeInactive = false) const;
    template <class T>
    std::vector<T*> GetAllInChildren(bool includeInactive = false) const;
    // Itself first, then upward.
    template <class T>
    T* GetInParents() const;

    template <class T>
    T* AddComponent() {
        return static_cast<T*>(AddComponent(ClassOfComponent<T>()));
    }
    // None, and an error in the log, when the class allows one on each object and there is one.
    Component* AddComponent(const ClassInfo& type);
    template <class T>
    T* GetOrAdd() {
        T* found = Get<T>();
        return found ? found : AddComponent<T>();
    }

    Vector3 LocalPosition() const;
    void SetLocalPosition(Vector3 value);
    Quaternion LocalRotation() const { return localRotation; }
    void SetLocalRotation(Quaternion value);
    Vector3 LocalEuler() const { return ToEuler(localRotation); }
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalScale(Vector3 value);
    void SetLocalScale(float value) { SetLocalScale(Vector3(value, value, value)); }

    Vector3 Position() const;
    void SetPosition(Vector3 value);
    Quaternion Rotation() const;
    void SetRotation(Quaternion value);
    Vector3 Euler() const { return ToEuler(Rotation()); }
    void SetEuler(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
    Vector3 Scale() const;  // in the world
    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }

    Vector3 PointToWorld(Vector3 local) const;
    Vector3 PointToLocal(Vector3 world) const;
    Vector3 VectorToWorld(Vector3 local) const;
    Vector3 VectorToLocal(Vector3 world) const;
    void Translate(Vector3 offset, bool inWorld = false);
    void RotateAround(Vector3 point, Vector3 axis, float degrees);
    const glm::mat4& WorldMatrix() const;
    // Counts up with every change of the world matrix: lets others keep what they computed from it.
    std::uint32_t PoseVersion() const;

    void SetPlacement(Placement* value) { placement = value; }
    bool IsPlaced() const { return placement != nullptr; }

private:
    friend class Life;
    friend class Copier;
    friend class Component;
    friend class Rect;
    friend class RoutineRun;
    friend class Engine::Scene;

    template <class T>
    static const ClassInfo& ClassOfComponent() {
        if (!ClassSlot<T>::info) ComplainUnregistered(typeid(T).name());
        return *ClassSlot<T>::info;
    }
    template <class T, class F>
    bool VisitChildren(bool includeInactive, F&& visit) const;

    SceneObject() = default;
    std::vector<SceneObject*>* Siblings() const;
    void Touch() const;
    void Refresh() const;

    std::string name;
    std::string tag;
    int layer = 0;
    bool activeSelf = true;
    bool activeInHierarchy = false;
    bool dormant = false;
    bool leaving = false;
    bool doomed = false;
    std::uint32_t sleeps = 0;        // how often it was deactivated: ends its routines
    Engine::Scene* scene = nullptr;  // of a root object
    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;

    Vector3 localPosition{0, 0, 0};
    Quaternion localRotation{1, 0, 0, 0};
    Vector3 localScale{1, 1, 1};
    Placement* placement = nullptr;
    mutable glm::mat4 world{1};
    mutable bool worldStale = true;
    mutable std::uint32_t poseVersion = 0;
};

bool IsA(const Object& object, const ClassInfo& type);

// The component as T, or none: by the register for classes, by C++ for interfaces.
template <class T>
T* As(Component* component) {
    if (!component) return nullptr;
    if constexpr (std::is_base_of_v<Object, T>) {
        if (ClassSlot<T>::info) return IsA(*component, *ClassSlot<T>::info) ? static_cast<T*>(component) : nullptr;
    }
    return dynamic_cast<T*>(component);
}

template <class T>
T* SceneObject::Get() const {
    for (Component* component : components) {
        if (T* found = As<T>(component)) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> found;
    for (Component* component : components) {
        if (T* one = As<T>(component)) found.push_back(one);
    }
    return found;
}

template <class T, class F>
bool SceneObject::VisitChildren(bool includeInactive, F&& visit) const {
    for (Component* component : components) {
        if (T* one = As<T>(component); one && visit(one)) return true;
    }
    for (SceneObject* child : children) {
        if (!includeInactive && !child->activeSelf) continue;
        if (child->VisitChildren<T>(includeInactive, visit)) return true;
    }
    return false;
}

template <class T>
T* SceneObject::GetInChildren(bool includeInactive) const {
    T* found = nullptr;
    VisitChildren<T>(includeInactive, [&](T* one) {
        found = one;
        return true;
    });
    return found;
}

template <class T>
std::vector<T*> SceneObject::GetAllInChildren(bool includeInactive) const {
    std::vector<T*> found;
    VisitChildren<T>(includeInactive, [&](T* one) {
        found.push_back(one);
        return false;
    });
    return found;
}

template <class T>
T* SceneObject::GetInParents() const {
    for (const SceneObject* object = this; object; object = object->parent) {
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* Component::Get() const {
    return host->Get<T>();
}
template <class T>
std::vector<T*> Component::GetAll() const {
    return host->GetAll<T>();
}
template <class T>
T* Component::GetInChildren(bool includeInactive) const {
    return host->GetInChildren<T>(includeInactive);
}
template <class T>
std::vector<T*> Component::GetAllInChildren(bool includeInactive) const {
    return host->GetAllInChildren<T>(includeInactive);
}
template <class T>
T* Component::GetInParents() const {
    return host->GetInParents<T>();
}

}  // namespace Engine
