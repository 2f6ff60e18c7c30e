/*
 * Looks up authored board content by path in the engine's resources and logs an error when a
 * lookup finds nothing. The named getters load one asset from a fixed folder or path, while the
 * searches by type load the sets folder and filter it by class. Results pass through OrComplain or
 * an emptiness check, so callers get null or an empty list together with a log line. Board
 * templates differ from the rest: the caller receives a new instance under its own parent, not the
 * loaded asset.
 */
#include "board/grid/DataController.h"

#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/MoveDefinition.h"
#include "core/PathUtils.h"
#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "matching/AbstractBoardController.h"

namespace Gemvale::Core::Data {

using Engine::Object;
using Utils::PathUtils::Combine;

namespace {

// Loads each path in the sets folder as a plain asset and keeps those whose class is the wanted
// type or derives from it. The order is that of the resource list, which FindDefaultConfigSet
// relies on.
std::vector<Object*> SetsOf(const Engine::ClassInfo& type) {
    std::vector<Object*> sets;
    for (const std::string& path : Engine::Resources::List(DataController::RESOURCES_FOLDER_DATABASE)) {
        Object* set = Engine::LoadObject(path, Engine::ClassOf<Engine::Asset>());
        if (set && set->Class().IsA(type)) sets.push_back(set);
    }
    return sets;
}

// Always written, also when the framework's log is silent: whoever made the content has to know.
void Complain(const std::string& message) {
    Engine::Log::Error("[DataController] " + message);
}

// Passes the pointer through unchanged, so a lookup and its error message fit in one return
// statement.
template <class T>
T* OrComplain(T* found, const std::string& message) {
    if (!found) Complain(message);
    return found;
}

}  // namespace

// An empty name counts as "no set chosen" and gives null without a log line; a name that matches
// nothing is logged.
Object* DataController::FindConfigSet(const Engine::ClassInfo& type, const std::string& name) {
    if (name.empty()) return nullptr;
    Object* set = Engine::LoadObject(Combine(RESOURCES_FOLDER_DATABASE, name), type);
    // The legacy folder is asked only after the current one fails, so a set present in both under
    // the same name comes from the current folder. The error is written only when both miss.
    if (!set) set = Engine::LoadObject(Combine(RESOURCES_FOLDER_DATABASE_LEGACY, name), type);
    return OrComplain(set, "Config set not exits. name = " + name);
}

std::vector<Object*> DataController::FindAllConfigSets(const Engine::ClassInfo& type) {
    std::vector<Object*> sets = SetsOf(type);
    if (sets.empty()) Complain("Don't exits any config set. type = " + type.shortName);
    return sets;
}

// The default is simply the first match in the sets folder. With two sets of a type, the one
// listed first wins.
Object* DataController::FindDefaultConfigSet(const Engine::ClassInfo& type) {
    const std::vector<Object*> sets = SetsOf(type);
    return OrComplain(sets.empty() ? nullptr : sets.front(), "Defuault config set not exits. type = " + type.shortName);
}

MoveDefinition* DataController::GetDefaultMoveDefinition() {
    return OrComplain(Engine::Load<MoveDefinition>(RESOURCES_FOLDER_DEFAULT_MOVE_DEFINITION),
                      "Default Move Config set not exits.");
}

RendererMoveDefinition* DataController::GetDefaultRendererMoveDefinition() {
    const std::string path = RESOURCES_FOLDER_DEFAULT_RENDERER_MOVE_DEFINITION;
    return OrComplain(Engine::Load<RendererMoveDefinition>(path),
                      "Default Renderer Move Config set not exits at: " + path);
}

BoardConfiguration* DataController::GetDefaultBoardConfiguration() {
    return OrComplain(Engine::Load<BoardConfiguration>(RESOURCES_FOLDER_DEFAULT_BOARD_CONFIGURATION),
                      "Default Board Config set not exits.");
}

BoardData* DataController::GetBoardTemplate(const std::string& id, Engine::SceneObject* parent) {
    // The loaded board stays the shared source; a missing one is never handed to Instantiate.
    const auto* source = Engine::Load<BoardData>(Combine(RESOURCES_FOLDER_BOARD_TEMPLATES, id));
    return OrComplain(source ? Engine::Instantiate(source, parent) : nullptr, "Board template not exits. id = " + id);
}

BoardData* DataController::GetDefaultBoardTemplate(Engine::SceneObject* parent) {
    return GetBoardTemplate(DEFAULT_BOARD_TEMPLATE_ID, parent);
}

// The names returned here serve as ids: GetBoardTemplate joins an id to this same folder, so a
// board's name has to match its resource path there.
std::vector<std::string> DataController::GetAllBoardTemplateIds() {
    std::vector<std::string> ids;
    for (const BoardData* board : Engine::LoadAll<BoardData>(RESOURCES_FOLDER_BOARD_TEMPLATES))
        ids.push_back(board->Name());
    if (ids.empty()) Complain("There aren't board templates.");
    return ids;
}

Engine::Sprite* DataController::GetGizmo(const std::string& gizmo) {
    return OrComplain(Engine::Load<Engine::Sprite>(Combine(RESOURCES_FOLDER_GIZMOS, gizmo)),
                      "Gizmo not exits = " + gizmo);
}

std::vector<AbstractBoardController*> DataController::GetAllControllers() {
    auto controllers = Engine::LoadAll<AbstractBoardController>(RESOURCES_FOLDER_CONTROLLERS);
    if (controllers.empty()) Complain("Don't exits any controller.");
    return controllers;
}

AbstractBoardController* DataController::GetController(const std::string& name) {
    // As with config sets, an empty name is a silent null.
    if (name.empty()) return nullptr;
    return OrComplain(Engine::Load<AbstractBoardController>(Combine(RESOURCES_FOLDER_CONTROLLERS, name)),
                      "Controller not exits. name = " + name);
}

}  // namespace Gemvale::Core::Data
