#pragma once

namespace Engine {
class SceneObject;
}

// Lets a drag that begins on this object pan the map. Nothing in a scene without the map's camera.
void PassDragsToMapCamera(Engine::SceneObject& object);
