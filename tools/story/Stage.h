#pragma once

#include <string>

#include "engine/Math.h"
#include "story/Script.h"

namespace Engine {
class ClassInfo;
class SceneObject;
}  // namespace Engine

// What a script can name: the cast, the places and things of the map, sounds and pictures. All of it is looked up in
// the loaded content, and each of these fails at the script's line when there is no such thing.
namespace Story::Stage {

struct Place {
    Engine::Vector3 position;
    float heading;  // degrees about y; 180 faces the camera
};

// "Yard_Benches/Left", "Yard/Gate", or an item itself.
Place FindPlace(const Line& line, const std::string& name);
// Where the camera stands when it looks at a point from so far away.
Engine::Vector3 CameraPosition(Engine::Vector3 point, float distance);

// The object of the map with this unique id; it must have a component of the class, if one is named.
const Engine::SceneObject& FindThing(const Line& line, const std::string& id, const char* componentClass = nullptr);
int CountVariants(const Line& line, const std::string& item);

// These give the path of the content.
std::string DataOf(const std::string& character);  // of one that is known to exist
std::string Character(const Line& line, const std::string& name);
std::string Expression(const Line& line, const std::string& name);
std::string Gesture(const Line& line, const std::string& character, const std::string& name);
std::string TalkInMood(const std::string& character, const std::string& expression);  // empty for the usual way
std::string IdleSet(const Line& line, const std::string& character, const std::string& name);
std::string Outfit(const Line& line, const std::string& character, const std::string& name);
std::string Template(const Line& line, const std::string& path);
std::string Clip(const Line& line, const std::string& path);
std::string Picture(const Line& line, const std::string& path);

std::string SoundEvent(const Line& line, const std::string& name);

}  // namespace Story::Stage
