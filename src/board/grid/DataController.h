/*
 * Offers static access to board configuration, templates, gizmos and controllers, with the
 * resource paths they are loaded from. The typed templates are thin wrappers: they pass the class
 * information of T to the private untyped searches and cast what comes back. No state is kept
 * here, so each call goes to the resource system again.
 */
#pragma once

#include "board/grid/BaseSet.h"

namespace Gemvale::Core::Data {

// Finds the authored sets, defaults and templates of boards. What is missing is logged and gives none.
class DataController {
public:
    // The configuration paths below spell this prefix out in full, so moving the folder means
    // changing each of them. Gizmos and controllers lie outside it.
    static constexpr const char* RESOURCES_FOLDER = "Gemvale/Configuration";
    static constexpr const char* RESOURCES_FOLDER_DATABASE = "Gemvale/Configuration/Sets";
    // Searched by FindConfigSet as a second choice; the default and the list of sets are taken
    // from the folder above.
    static constexpr const char* RESOURCES_FOLDER_DATABASE_LEGACY = "Gemvale/Configuration/Sets/Legacy";
    static constexpr const char* RESOURCES_FOLDER_DEFAULT_MOVE_DEFINITION =
        "Gemvale/Configuration/DefaultMoveDefinition";
    static constexpr const char* RESOURCES_FOLDER_DEFAULT_RENDERER_MOVE_DEFINITION =
        "Gemvale/Configuration/DefaultRendererMoveDefinition";
    static constexpr const char* RESOURCES_FOLDER_DEFAULT_BOARD_CONFIGURATION =
        "Gemvale/Configuration/DefaultBoardConfiguration";
    static constexpr const char* RESOURCES_FOLDER_BOARD_TEMPLATES = "Gemvale/Configuration/BoardTemplates";
    static constexpr const char* RESOURCES_FOLDER_GIZMOS = "Gemvale/Gizmos/";
    static constexpr const char* RESOURCES_FOLDER_CONTROLLERS = "Controllers";
    // An id, not a full path: GetBoardTemplate joins it to the templates folder.
    static constexpr const char* DEFAULT_BOARD_TEMPLATE_ID = "DefaultBoardTemplate";

    // The cast is valid because the search is given T's own class information. That slot is
    // dereferenced, so T's class must be registered before the first call.
    template <class T>
    static T* GetConfigSet(const std::string& name) {
        return static_cast<T*>(FindConfigSet(*Engine::ClassSlot<T>::info, name));
    }
    // Copies the untyped list into a typed one in the same order; the search has already dropped
    // sets of other classes.
    template <class T>
    static std::vector<T*> GetAllConfigSets() {
        std::vector<T*> sets;
        for (Engine::Object* set : FindAllConfigSets(*Engine::ClassSlot<T>::info)) sets.push_back(static_cast<T*>(set));
        return sets;
    }
    // Null when no set of this type exists, so callers have to check before use.
    template <class T>
    static T* GetDefaultConfigSet() {
        return static_cast<T*>(FindDefaultConfigSet(*Engine::ClassSlot<T>::info));
    }

    static MoveDefinition* GetDefaultMoveDefinition();
    static RendererMoveDefinition* GetDefaultRendererMoveDefinition();
    static BoardConfiguration* GetDefaultBoardConfiguration();
    static BoardData* GetBoardTemplate(const std::string& id, Engine::SceneObject* parent);
    static BoardData* GetDefaultBoardTemplate(Engine::SceneObject* parent);
    static std::vector<std::string> GetAllBoardTemplateIds();
    static Engine::Sprite* GetGizmo(const std::string& gizmo);
    static std::vector<AbstractBoardController*> GetAllControllers();
    static AbstractBoardController* GetController(const std::string& name);

private:
    static Engine::Object* FindConfigSet(const Engine::ClassInfo& type, const std::string& name);
    static std::vector<Engine::Object*> FindAllConfigSets(const Engine::ClassInfo& type);
    static Engine::Object* FindDefaultConfigSet(const Engine::ClassInfo& type);
};

}  // namespace Gemvale::Core::Data
