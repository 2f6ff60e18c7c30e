/*
 * Checks the names that a script uses against the loaded content and turns them into paths,
 * positions or headings. Things on the map are found by their unique id in the hotel template.
 * Assets go through Existing, which loads the path as the wanted type and fails at the script's
 * line if that gives nothing. Gesture and IdleSet check the character before they read its data;
 * TalkInMood takes no line and expects a known one.
 */
#include "story/Stage.h"

#include <nlohmann/json.hpp>

#include "characters/CharacterData.h"
#include "engine/animation/Clip.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Sprite.h"
#include "engine/register/JsonText.h"
#include "services/UniqueId.h"
#include "story/items/CustomizableItemData.h"

namespace Story::Stage {

namespace {

using Engine::SceneObject;

constexpr const char* Hotel = "Hotel/Hotel";
constexpr float CameraPitch = 35;  // that of Map/Camera

const SceneObject* FindOnMap(const Line& line, const std::string& id) {
    // A linear search that gives the first match; the callers have to deal with null.
    for (const UniqueId* one : Engine::LoadTemplate(Template(line, Hotel))->GetAllInChildren<UniqueId>(true)) {
        if (one->uniqueId == id) return one->Host();
    }
    return nullptr;
}

template <class T>
std::string Existing(const Line& line, const std::string& path, const std::string& what) {
    if (!Engine::Load<T>(path)) line.Fail("there is no " + what);
    return path;
}

std::string Quoted(const std::string& text) {
    return "\"" + text + "\"";
}

}  // namespace

Place FindPlace(const Line& line, const std::string& name) {
    // "Yard/Gate" looks for the id Yard, then for Places/Gate below it, then for Gate itself.
    // Without a slash, substr takes the whole name and the object with that id is the place.
    const std::size_t slash = name.find('/');
    const SceneObject* place = FindOnMap(line, name.substr(0, slash));
    if (place && slash != std::string::npos) {
        const std::string rest = name.substr(slash + 1);
        const SceneObject* listed = place->Find("Places/" + rest);
        place = listed ? listed : place->Find(rest);
    }
    if (!place) line.Fail("there is no place " + Quoted(name));
    const Engine::Vector3 forward = place->Forward();
    // A forward of (0, 0, -1) gives 180 and (1, 0, 0) gives 90.
    return {place->Position(), glm::degrees(std::atan2(forward.x, forward.z))};
}

Engine::Vector3 CameraPosition(Engine::Vector3 point, float distance) {
    // Steps back from the point along the pitched view: of a distance of 45, about 36.9 lie along
    // z and 25.8 along y, while x stays the same.
    return point - Engine::FromEuler({CameraPitch, 0, 0}) * Engine::Vector3(0, 0, distance);
}

const SceneObject& FindThing(const Line& line, const std::string& id, const char* componentClass) {
    const SceneObject* thing = FindOnMap(line, id);
    if (!thing) line.Fail("nothing on the map has the id " + Quoted(id));
    const auto isWanted = [&](const Engine::Component* one) { return one->Class().shortName == componentClass; };
    // The null test must come first, since isWanted compares with the string.
    if (componentClass && std::ranges::none_of(thing->Components(), isWanted)) {
        line.Fail(Quoted(id) + " has no " + componentClass);
    }
    return *thing;
}

int CountVariants(const Line& line, const std::string& item) {
    // The item must stand on the map with this component and also have data of its own; if either
    // is missing, the line fails.
    FindThing(line, item, "CustomizableItem");
    const std::string path = Existing<CustomizableItemData>(line, "Items/" + item, "item " + Quoted(item));
    return int(Engine::Load<CustomizableItemData>(path)->variants.size());
}

std::string DataOf(const std::string& character) {
    return "Cast/" + character + "/Data";
}

std::string Character(const Line& line, const std::string& name) {
    return Existing<CharacterData>(line, DataOf(name), "character " + Quoted(name));
}

std::string Expression(const Line& line, const std::string& name) {
    return Existing<Engine::Asset>(line, "Cast/Expressions/" + name, "expression " + Quoted(name));
}

std::string Gesture(const Line& line, const std::string& character, const std::string& name) {
    if (!Engine::Load<CharacterData>(Character(line, character))->GetAnimationData(name)) {
        line.Fail(character + " has no animation " + Quoted(name));
    }
    return "Cast/Gestures/" + name;
}

std::string TalkInMood(const std::string& character, const std::string& expression) {
    // "happy" becomes "TalkHappy". The expression mustn't be empty, as front needs a character.
    const std::string name = std::string("Talk") + char(std::toupper(expression.front())) + expression.substr(1);
    return Engine::Load<CharacterData>(DataOf(character))->GetAnimationData(name) ? "Cast/Gestures/" + name : "";
}

std::string IdleSet(const Line& line, const std::string& character, const std::string& name) {
    const std::string path = "Cast/Idles/" + name;
    auto* identifier = Engine::Load<CharacterIdleIdentifier>(path);
    if (!identifier || !Engine::Load<CharacterData>(Character(line, character))->GetIdle(identifier)) {
        line.Fail(character + " has no idle set " + Quoted(name));
    }
    return path;
}

std::string Outfit(const Line& line, const std::string& character, const std::string& name) {
    return Existing<Engine::Asset>(line, "Cast/" + character + "/Skins/" + name, "outfit " + Quoted(name));
}

std::string Template(const Line& line, const std::string& path) {
    return Existing<SceneObject>(line, path, "template " + Quoted(path));
}

std::string Clip(const Line& line, const std::string& path) {
    return Existing<Engine::Clip>(line, path, "clip " + Quoted(path));
}

std::string Picture(const Line& line, const std::string& path) {
    // A template is tried first, then a sprite, so the message appears only when both are missing.
    return Engine::LoadTemplate(path) ? path : Existing<Engine::Sprite>(line, path, "picture " + Quoted(path));
}

std::string SoundEvent(const Line& line, const std::string& name) {
    const auto* file = Engine::Load<Engine::TextAsset>("Sounds/Events");
    // Without the events file this is an empty object, so every name fails below.
    const Engine::Json banks = Engine::ParseJson(file ? file->text : "{}");
    if (std::ranges::none_of(banks, [&](const Engine::Json& bank) { return bank.contains(name); })) {
        line.Fail("there is no sound event " + Quoted(name));
    }
    return name;
}

}  // namespace Story::Stage
