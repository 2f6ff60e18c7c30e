/*
 * Combines the settings of the enabled groups from an object up to its topmost ancestor. Alphas
 * are multiplied, while a single group that says no settles the other two questions. The queries
 * share one walk, and a null object gives the neutral answer, 1 or true.
 */
#include "engine/ui/CanvasGroup.h"

namespace Engine {

REGISTER_CLASS(CanvasGroup)

namespace {
template <class F>
void ForGroupsAbove(const SceneObject* object, F&& visit) {
    for (; object; object = object->Parent()) {
        const auto* group = object->Get<CanvasGroup>();
        if (group && group->Enabled()) visit(*group);
    }
}
}  // namespace

float CanvasGroup::AlphaAt(const SceneObject* object) {
    float alpha = 1;
    // Two nested groups of 0.5 leave 0.25.
    ForGroupsAbove(object, [&](const CanvasGroup& group) { alpha *= group.alpha; });
    return alpha;
}

bool CanvasGroup::InteractableAt(const SceneObject* object) {
    bool interactable = true;
    ForGroupsAbove(object, [&](const CanvasGroup& group) { interactable &= group.interactable; });
    return interactable;
}

bool CanvasGroup::CatchesPointerAt(const SceneObject* object) {
    bool catches = true;
    ForGroupsAbove(object, [&](const CanvasGroup& group) { catches &= group.catchesPointer; });
    return catches;
}

}  // namespace Engine
