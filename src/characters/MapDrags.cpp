#include "characters/MapDrags.h"

#include "engine/objects/Scene.h"
#include "flow/uikit/buttons/UIDrag.h"

void PassDragsToMapCamera(Engine::SceneObject& object) {
    const Engine::SceneObject* camera = Engine::FindByTag("DragableCamera");
    if (!camera) return;
    object.AddComponent<UIDragPasser>()->handler = dynamic_cast<Engine::Component*>(camera->Get<Engine::DragHandler>());
}
