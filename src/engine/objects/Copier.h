#pragma once

#include "engine/objects/Scene.h"

namespace Engine {

// Copies trees and assets through the register: described fields by value, references inside the copied tree pointing
// into the copy. Only the engine's own files use it.
class Copier {
public:
    // The copy belongs nowhere yet, and sleeps. Also tells what became of one component.
    static SceneObject* CopyTree(const SceneObject* source, const Component* wanted = nullptr,
                                 Component** twin = nullptr);
    // An object that belongs to no tree.
    static void CopyAlone(const Object* from, Object* to, const ClassInfo& type);

    // Each object and component of a tree, with what it became in a copy that nothing has changed yet.
    using Twins = std::vector<std::pair<Ref<Object>, Ref<Object>>>;
    static Twins TwinsOf(const SceneObject* source, const SceneObject* copy);
    // The members of those components that are still there.
    static void CopyAgain(const Twins& twins);

private:
    static SceneObject* CopyObjects(const SceneObject* source);
    static void CopyMembers(const Object* from, Object* to, const ClassInfo& type);
    static void RedirectMembers(Object* copy, const ClassInfo& type);
    static void FinishTree(const SceneObject* source);
    static void Redirect(void* value, const struct TypeInfo& type);
};

}  // namespace Engine
