/*
 * Turns JSON text into a template's tree, the roots of a scene or an asset, in two passes. The
 * first makes the objects, components and nodes and notes in a pending list which JSON belongs to
 * which; ReadMembers then fills them in, when references within the file have something to point
 * to. The notes are pointers into the parsed JSON, so the reader has to live until the second pass
 * is over. A mistake in one part is logged with file and line, and the rest is still read.
 */
#include "engine/content/TemplateReader.h"

#include <nlohmann/json.hpp>

#include "engine/content/NodeGraph.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Layers.h"
#include "engine/objects/Copier.h"
#include "engine/objects/Life.h"
#include "engine/register/Register.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Engine {

namespace {

// Gives the n-th object met on a depth-first walk the n-th line of the list, so both must have the
// same order. In {"a": {}, "b": {}} the root takes the first, "a" the second and "b" the third.
// The keys are addresses: the JSON must not be copied or rebuilt afterwards.
void NumberObjects(const Json& json, const std::vector<int>& starts, std::size_t& next,
                   std::unordered_map<const Json*, int>& lines) {
    if (json.is_object() && next < starts.size()) lines[&json] = starts[next++];
    if (!json.is_structured()) return;
    for (const Json& one : json) NumberObjects(one, starts, next, lines);
}

// A missing key leaves the value untouched and gives false, which is how Build keeps what an
// object has inherited.
template <class T>
bool ReadPart(const Json& node, const char* key, T& value) {
    const auto found = node.find(key);
    if (found == node.end()) return false;
    ReadValue(&value, TypeOf<T>(), *found);
    return true;
}

void CheckPath(const std::string& path) {
    if (!Resources::IsSafePath(path)) throw ContentError("\"" + path + "\" is no path inside the content");
}

void CollectBases(const Json& node, std::vector<std::string>& bases) {
    if (const auto base = node.find("extends"); base != node.end() && base->is_string()) {
        // An unsafe path is passed over in silence, because Build complains about it later. The
        // same base may appear in the list several times.
        if (Resources::IsSafePath(base->get<std::string>())) bases.push_back(base->get<std::string>());
    }
    if (const auto children = node.find("children"); children != node.end() && children->is_array()) {
        for (const Json& child : *children) CollectBases(child, bases);
    }
}

// An object that names no layer is on its parent's.
void SpreadLayer(SceneObject* object) {
    // 0 stands for no layer named. With layers 5, 0, 0 from parent to grandchild all become 5; a
    // child with a layer of its own keeps it, and nothing below it is touched.
    if (object->Layer() == 0) return;
    for (SceneObject* child : object->Children()) {
        if (child->Layer() != 0) continue;
        child->SetLayer(object->Layer());
        SpreadLayer(child);
    }
}

}  // namespace

TemplateReader::TemplateReader(std::string name, const std::string& text) : name(std::move(name)) {
    std::vector<int> starts;
    // The JSON lives on the heap, so the addresses kept in the line table and in the pending list
    // hold.
    root = std::make_unique<Json>(ParseJson(text, &starts));
    std::size_t next = 0;
    NumberObjects(*root, starts, next, lines);
    if (!root->is_object()) throw ContentError("line 1: an object was expected");
}

TemplateReader::~TemplateReader() = default;

bool TemplateReader::IsAsset() const {
    return root->contains("class");
}

bool TemplateReader::CheckIsScene() const {
    const auto objects = root->find("objects");
    if (objects != root->end() && objects->is_array()) return true;
    Complain(*root, "a scene holds a list of \"objects\"");
    return false;
}

std::vector<std::string> TemplateReader::Bases() const {
    std::vector<std::string> bases;
    CollectBases(*root, bases);
    return bases;
}

void TemplateReader::InheritAgain() const {
    // Has to run before ReadMembers, or the base's values would replace those that the template
    // sets itself.
    for (const Copier::Twins& twins : copies) Copier::CopyAgain(twins);
}

void TemplateReader::Complain(const Json& place, const std::string& what) const {
    const auto line = lines.find(&place);
    Log::Error(name + ":" + std::to_string(line == lines.end() ? 1 : line->second) + ": " + what);
}

SceneObject* TemplateReader::MakeTree() {
    SceneObject* tree = Build(*root, nullptr);
    // Applies to a template that extends another as well: without a name of its own it is called
    // after its file, not after its base.
    if (!root->contains("name")) {
        const std::string file = Files::NameOf(name);
        tree->SetName(file.substr(0, file.find('.')));
    }
    roots = {tree};
    return tree;
}

std::vector<SceneObject*> TemplateReader::MakeScene() {
    // Makes Refer look for the first name of a path among the roots. The list of objects must
    // exist, so CheckIsScene comes before this.
    isScene = true;
    for (const Json& node : root->at("objects")) roots.push_back(Build(node, nullptr));
    return roots;
}

Object* TemplateReader::MakeAsset(const ClassInfo& wanted) {
    const auto named = root->find("class");
    const ClassInfo* type =
        named != root->end() && named->is_string() ? Register::Find(named->get<std::string>()) : nullptr;
    if (!type || !type->IsA(ClassOf<Asset>()) || type->IsAbstract()) {
        Complain(*root, "the class " + WriteJson(named == root->end() ? Json() : *named) + " is no kind of asset");
        return nullptr;
    }
    // Not a mistake in the file, just another kind than the one asked for, so nothing is logged.
    if (!type->IsA(wanted)) return nullptr;
    Object* asset = type->CreateObject();
    pending.push_back({asset, type, root.get()});
    graph = dynamic_cast<NodeGraph*>(asset);
    if (graph && root->contains("nodes")) MakeNodes();
    return asset;
}

void TemplateReader::MakeNodes() {
    // Moving the list leaves its elements where they are in memory, so their lines are still
    // found. It is kept in the reader because the pending list points into it.
    nodes = std::make_unique<Json>(std::move((*root)["nodes"]));  // they are no member of the graph
    if (!nodes->is_array()) {
        Complain(*root, "nodes are written as a list");
        return;
    }
    for (const Json& node : *nodes) {
        // Gives an empty text for a missing key or one that holds no string; such a node then ends
        // in one of the complaints below.
        const auto textOf = [&](const char* key) {
            return node.contains(key) && node[key].is_string() ? node[key].get<std::string>() : "";
        };
        const std::string nodeName = textOf("name");
        const ClassInfo* type = Register::Find(textOf("class"));
        // References find a node by its name, so a second one of the same name could not be
        // reached.
        if (nodeName.empty() || graph->Find(nodeName)) {
            Complain(node, "every node needs a name of its own");
        } else if (Node* made = type ? graph->AddNode(*type, nodeName) : nullptr) {
            pending.push_back({made, type, &node});
        } else {
            Complain(node, "the class \"" + textOf("class") + "\" is no kind of node");
        }
    }
}

// With an object given, the JSON changes an inherited child; without one, a new object is made or
// copied from a template. It gives an object even for unusable JSON, since the callers go on
// working with the result.
SceneObject* TemplateReader::Build(const Json& node, SceneObject* object) {
    static const char* const known[] = {"extends",  "name",  "active",     "layer",    "tag",    "position",
                                        "rotation", "scale", "components", "children", "remove", "comment"};
    if (!node.is_object()) {
        Complain(*root, "an object was expected, not " + WriteJson(node));
        return object ? object : Life::Make("?");
    }
    for (const auto& [key, value] : node.items()) {
        // An unknown key is logged and otherwise ignored, so a misspelt one doesn't cost the whole
        // object.
        if (std::find(std::begin(known), std::end(known), key) == std::end(known)) {
            Complain(node, "\"" + key + "\" means nothing here");
        }
    }
    try {
        std::string text;
        if (ReadPart(node, "extends", text)) {
            CheckPath(text);
            if (object) {
                Complain(node, "\"" + object->NameText() + "\" is inherited and can't extend another template");
            } else if (const SceneObject* base = LoadTemplate(text)) {
                object = Copier::CopyTree(base);
                // Remembers which part was copied from which, for InheritAgain, in case the base
                // has no members yet.
                copies.push_back(Copier::TwinsOf(base, object));
            } else {
                Complain(node, "there is no template \"" + text + "\" to extend");
            }
        }
        if (!object) object = Life::Make("");
        if (ReadPart(node, "name", text)) object->SetName(text);
        if (ReadPart(node, "tag", text)) object->SetTag(text);
        if (ReadPart(node, "layer", text)) {
            const int layer = LayerIndex(text);
            if (layer < 0) Complain(node, "there is no layer \"" + text + "\"");
            // An unknown layer becomes 0, as if none were named. Spreading here reaches inherited
            // children; those written under "children" don't exist yet and are served by
            // ReadChildren.
            object->SetLayer(std::max(layer, 0));
            SpreadLayer(object);
        }
        bool active = true;
        if (ReadPart(node, "active", active)) Life::Switch(object, active);
        Vector3 vector;
        // An inherited element that layout has put at (120, 40) and that is given [10, 20, -2]
        // ends at (120, 40, -2).
        if (ReadPart(node, "position", vector)) {
            // Layout decides where an inherited element of the interface stands; only its depth is its own.
            if (object->IsPlaced()) vector = {Vector2(object->LocalPosition()), vector.z};
            object->SetLocalPosition(vector);
        }
        // A single number turns around z: 90 becomes (0, 0, 90). Anything else is read as three
        // angles.
        if (const auto turn = node.find("rotation"); turn != node.end() && turn->is_number()) {
            object->SetLocalEuler({0, 0, turn->get<float>()});  // of a picture
        } else if (ReadPart(node, "rotation", vector)) {
            object->SetLocalEuler(vector);
        }
        if (ReadPart(node, "scale", vector)) object->SetLocalScale(vector);
    } catch (const ContentError& error) {
        // The first bad part skips those after it in this block, but components and children are
        // still read. If extending failed there is no object yet, so an empty one takes its place.
        Complain(node, error.what());
        if (!object) object = Life::Make("");
    }
    if (const auto components = node.find("components"); components != node.end()) ReadComponents(object, *components);
    if (const auto children = node.find("children"); children != node.end()) ReadChildren(object, *children);
    return object;
}

// "Image" is the object's first component of that class, "Image#2" its second.
Component* TemplateReader::FindOrAdd(SceneObject* object, const std::string& key, const Json& place) {
    const std::size_t hash = key.find('#');
    const ClassInfo* type = Register::Find(std::string_view(key).substr(0, hash));
    if (!type || !type->IsA(ClassOf<Component>()) || type->IsAbstract()) {
        Complain(place, "there is no component class \"" + key.substr(0, hash) + "\"");
        return nullptr;
    }
    // Counts down over components of exactly this class; derived ones don't count. For "Image#2"
    // on an object with one Image the count stops at 1 and a second Image is added.
    int index = hash == std::string::npos ? 1 : std::atoi(key.c_str() + hash + 1);
    for (Component* component : object->Components()) {
        if (&component->Class() == type && --index == 0) return component;
    }
    // Reached when the wanted one wasn't found, so for a single class that already has its
    // component this means a number like "#2".
    if (type->IsSingle() &&
        std::ranges::count(object->Components(), type, [](Component* one) { return &one->Class(); })) {
        Complain(place, "an object has only one " + type->shortName);
        return nullptr;
    }
    return Life::AddSleeping(object, *type);
}

void TemplateReader::ReadComponents(SceneObject* object, const Json& components) {
    if (!components.is_object()) {
        Complain(*root, "components are written as {\"Class\": {members}}");
        return;
    }
    for (const auto& [key, members] : components.items()) {
        if (members.is_null()) {  // an inherited one that this template does without
            Component* unwanted = FindOrAdd(object, key, components);
            if (unwanted) Life::Drop(unwanted);
            continue;
        }
        if (!members.is_object()) {
            Complain(components, key + ": members are written as {\"name\": value}");
            continue;
        }
        if (Component* component = FindOrAdd(object, key, components)) {
            // Values wait for ReadMembers, since they may refer to objects further down that don't
            // exist yet.
            pending.push_back({component, &component->Class(), &members});
        }
    }
}

void TemplateReader::ReadChildren(SceneObject* object, const Json& children) {
    if (!children.is_array()) {
        Complain(*root, "children are written as a list");
        return;
    }
    // A copy of the inherited children, taken before new ones are added. So two new children of
    // the same name in this list become two objects instead of the second changing the first.
    std::vector<SceneObject*> present = object->Children();
    for (const Json& node : children) {
        SceneObject* inherited = nullptr;
        // A child that extends a template is always a new one, even if an inherited child has its
        // name.
        if (node.is_object() && node.contains("name") && node["name"].is_string() && !node.contains("extends")) {
            const std::string& childName = node["name"].get_ref<const std::string&>();
            const auto same = std::find_if(present.begin(), present.end(),
                                           [&](SceneObject* child) { return child->NameText() == childName; });
            if (same != present.end()) inherited = *same;
        }
        if (inherited && node.contains("remove")) {
            // Taken out of the list as well, so that a later node of the same name can't find the
            // dropped child.
            std::erase(present, inherited);
            Life::Drop(inherited);
            continue;
        }
        SceneObject* child = Build(node, inherited);
        // An inherited child already stands below the object; a new one is attached here.
        if (!inherited) Life::Adopt(object, child);
    }
    // New children were built without a parent, so they can take over its layer only now.
    SpreadLayer(object);
}

// "@Wait" is a node of this graph, "Story/Monday@Wait" one of another.
Object* TemplateReader::ReferToNode(const std::string& text, const ClassInfo& type) const {
    // In "Story/Monday@Wait" the sign is at 12: the first 12 characters name the graph and the
    // text from 13 on the node. Without a sign no node is found and the reference fails. Loading
    // another graph also marks what is being read as ending with the scene.
    const std::size_t at = text.find('@');
    const NodeGraph* owner = at == 0 ? graph : Load<NodeGraph>(text.substr(0, at));
    Node* node = owner && at != std::string::npos ? owner->Find(text.substr(at + 1)) : nullptr;
    if (!node || !node->Class().IsA(type)) throw ContentError("there is no " + type.shortName + " \"" + text + "\"");
    return node;
}

// "@" is the template's root, "@Panel/Icon" an object below it; in a scene the first name is a root's. Everything else
// is the path of another piece of content.
Object* TemplateReader::Refer(const std::string& text, const ClassInfo& type) const {
    // Nodes come first, because for them "@" means a node of the graph and not an object of the
    // tree.
    if (type.IsA(ClassOf<Node>())) return ReferToNode(text, type);
    if (text[0] != '@') {
        CheckPath(text);
        Object* found = LoadObject(text, type);
        if (!found) throw ContentError("there is no " + type.shortName + " \"" + text + "\"");
        return found;
    }
    std::string path = text.substr(1);
    SceneObject* object = nullptr;
    if (!isScene) {
        if (!roots.empty()) object = path.empty() ? roots.front() : roots.front()->Find(path);
    } else {
        const std::size_t slash = path.find('/');
        // "@Hud/Panel/Icon" looks for "Panel/Icon" below the root "Hud". If several roots have
        // that name, the next one is tried when the path isn't found below the first.
        for (SceneObject* one : roots) {
            if (one->NameText() != path.substr(0, slash)) continue;
            object = slash == std::string::npos ? one : one->Find(path.substr(slash + 1));
            if (object) break;
        }
    }
    if (!object) throw ContentError("there is no object \"" + text + "\" in this file");
    if (type.IsA(ClassOf<SceneObject>())) return object;
    for (Component* component : object->Components()) {
        if (component->Class().IsA(type)) return component;
    }
    if (&type == ClassSlot<Object>::info) return object;
    throw ContentError("\"" + text + "\" has no " + type.shortName);
}

void TemplateReader::ReadMembers() {
    // Reading may load other content, but that has readers of its own, so this list doesn't change
    // during the loop.
    for (const Pending& one : pending) {
        ReadOptions options;
        options.strict = true;
        options.reference = [&](const std::string& text, const ClassInfo& type) { return Refer(text, type); };
        // The members' own JSON object is the place, so a complaint gets the line where that
        // object begins.
        options.complain = [&](const std::string& what) { Complain(*one.members, what); };
        Populate(one.object, *one.type, *one.members, options);
    }
    pending.clear();
}

}  // namespace Engine
