#pragma once

#include <string>
#include <vector>

namespace Engine {

class SceneObject;

bool CanReadScene(const std::string& name);  // says why not
// Makes the objects of a scene file, each below no parent and still asleep; false when there is no such file.
bool ReadScene(const std::string& name, std::vector<SceneObject*>& roots);

}  // namespace Engine
