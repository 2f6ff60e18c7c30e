#pragma once

#include <string>
#include <vector>

#include "engine/objects/Copier.h"
#include "engine/register/JsonText.h"

namespace Engine {

class NodeGraph;

// Reads templates, scenes and configuration assets: see the section "Templates" of assets/README.md. What is wrong in
// a file is logged with file and line, and left out; the rest is read.
class TemplateReader {
public:
    // The file's text; the name stands in messages. Throws a ContentError when it is no JSON at all.
    TemplateReader(std::string name, const std::string& text);
    ~TemplateReader();

    // Asleep, and with its members still unset: they are read by ReadMembers, when others can already refer to it.
    SceneObject* MakeTree();
    std::vector<SceneObject*> MakeScene();
    Object* MakeAsset(const ClassInfo& wanted);
    void ReadMembers();

    // Takes over the members of its bases once more: they were still unread when it was made.
    void InheritAgain() const;

    bool IsAsset() const;
    bool CheckIsScene() const;               // complains when it is none
    std::vector<std::string> Bases() const;  // the templates that it or its children extend

private:
    struct Pending {
        Object* object;
        const ClassInfo* type;
        const Json* members;
    };

    SceneObject* Build(const Json& node, SceneObject* object);
    void ReadComponents(SceneObject* object, const Json& components);
    void ReadChildren(SceneObject* object, const Json& children);
    Component* FindOrAdd(SceneObject* object, const std::string& key, const Json& place);
    void MakeNodes();
    Object* ReferToNode(const std::string& text, const ClassInfo& type) const;
    Object* Refer(const std::string& text, const ClassInfo& type) const;
    void Complain(const Json& place, const std::string& what) const;

    std::string name;
    std::unique_ptr<Json> root;
    std::unordered_map<const Json*, int> lines;
    std::vector<Pending> pending;
    std::vector<Copier::Twins> copies;
    std::vector<SceneObject*> roots;  // what "@" means
    NodeGraph* graph = nullptr;       // or, in a graph's file, that
    std::unique_ptr<Json> nodes;
    bool isScene = false;
};

}  // namespace Engine
