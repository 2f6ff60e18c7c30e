/*
 * Changes scenes step by step, each step started by the callback of the one before. LoadScene
 * queues the names and lets the transition enter, StartLoading runs Load, which passes through
 * "Empty" unless the load is additive, and LoadNextScenes works off the queue. The transition then
 * exits and EndLoading removes the loader. All steps share the state in current, so one load runs
 * at a time.
 */
#include "services/SceneLoader.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/content/SceneFile.h"
#include "engine/input/EventSystem.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "services/PellwynTools.h"
#include "services/SceneTransition.h"

REGISTER_CLASS(SceneTransition)
REGISTER_CLASS(SceneLoader)

std::function<bool()> SceneLoader::hasZeroButtonSubscribers;

namespace {

// alreadyLoading covers the time from the request to the last scene, while sceneLoader stays set
// until the screen is uncovered. The two differ during the exit.
struct {
    std::vector<std::string> nextScenes;
    bool alreadyLoading = false;
    bool additiveLoad = false;
    Engine::Ref<SceneTransition> sceneTransition;
    Engine::Ref<SceneLoader> sceneLoader;
} current;

const Engine::Game::Reset forgetsLoader([] { current = {}; });

}  // namespace

bool SceneLoader::CanLoad(const std::string& scene) {
    return Engine::CanReadScene(scene);
}

void SceneLoader::LoadScene(const std::string& nextLevel, const std::string& transitionPath) {
    LoadScene(std::vector{nextLevel}, false, transitionPath);
}

void SceneLoader::LoadScene(const std::string& nextLevel, bool additive, const std::string& transitionPath) {
    LoadScene(std::vector{nextLevel}, additive, transitionPath);
}

void SceneLoader::LoadScene(const std::vector<std::string>& nextLevels, bool additive,
                            const std::string& transitionPath) {
    if (current.alreadyLoading && !additive) {
        Engine::Log::Error("Trying to load scene non additively while a current loading is still in progress");
        return;
    }
    // One unreadable scene rejects the whole request, before anything is queued.
    if (!std::ranges::all_of(nextLevels, CanLoad)) return;
    current.nextScenes.insert(current.nextScenes.end(), nextLevels.begin(), nextLevels.end());
    // The running load picks up the added names; the transition path of this request is not used.
    if (current.alreadyLoading) return;
    if (current.sceneLoader) EndLoading();  // the last one is still uncovering the screen

    current.alreadyLoading = true;
    current.additiveLoad = additive;
    EnableInput(false);
    Engine::SceneObject* object = Engine::NewObject("LoadingScene");
    // The loader's routines and the transition below it have to outlive the scenes that are
    // replaced.
    Engine::KeepAcrossScenes(object);
    current.sceneLoader = object->AddComponent<SceneLoader>();
    if (const auto* source = Engine::Load<SceneTransition>(transitionPath)) {
        current.sceneTransition = Engine::Instantiate(source, object);
        // Enter may call back at once, so the loader, the transition and the flags are all set
        // before it.
        current.sceneTransition->Enter({static_cast<SceneLoader*>(current.sceneLoader), &SceneLoader::StartLoading});
    } else {
        Engine::Log::Error("[SceneLoader] \"" + transitionPath + "\" is no transition; the scene changes without one");
        current.sceneLoader->StartLoading();
    }
}

bool SceneLoader::IsLoading() {
    return current.alreadyLoading;
}

void SceneLoader::EnableInput(bool enable) {
    if (enable) return;
    // Reaches only the event systems of scenes loaded at this moment, those on inactive objects
    // included.
    for (auto* events : PellwynTools::FindObjectsOfTypeInScene<Engine::EventSystem>()) events->SetEnabled(false);
}

void SceneLoader::StartLoading() {
    // A callback from a loader that has been replaced does nothing.
    if (current.sceneLoader == this) Engine::StartRoutine(this, Load());
}

Engine::Routine SceneLoader::Load() {
    // An additive load must keep the present scenes, so it skips "Empty". Otherwise resources are
    // released here, once the old scene no longer holds them.
    if (!current.additiveLoad) {
        co_await Engine::LoadScene("Empty");
        Engine::Resources::ReleaseUnused();
    }
    if (hasZeroButtonSubscribers && !hasZeroButtonSubscribers()) {
        Engine::Log::Error("[WARNING!!!] Pending UIBUttonClick subscriptions found");
    }
    // The custom actions may take several frames; the scenes are loaded only when they report that
    // they are done.
    const auto loadNextScenes = [this] { Engine::StartRoutine(this, LoadNextScenes()); };
    if (current.sceneTransition) {
        current.sceneTransition->DoCustomActions({this, loadNextScenes});
    } else {
        loadNextScenes();
    }
}

Engine::Routine SceneLoader::LoadNextScenes() {
    // Additive requests that come meanwhile lengthen the list.
    for (std::size_t i = 0; i < current.nextScenes.size(); i++) {
        // A copy, because a request that joins during the wait can make the vector move its
        // strings.
        const std::string name = current.nextScenes[i];
        const bool isFirst = name == current.nextScenes.front();
        const bool isSingle = isFirst && !current.additiveLoad;
        // A non-additive request for "A" and "B" loads A as Single, which replaces "Empty", and
        // adds B to it. An additive request adds both.
        co_await Engine::LoadScene(name, isSingle ? Engine::LoadMode::Single : Engine::LoadMode::Additive);
    }
    // Also when a scene could not be loaded, or no later one ever would be.
    current.alreadyLoading = false;
    // Emptied before Exit, so that a request made while the screen is being uncovered begins its
    // own list and does not load these scenes again.
    current.nextScenes.clear();
    if (current.sceneTransition) {
        current.sceneTransition->Exit({this, &SceneLoader::OnTransitionLeft});
    } else {
        OnTransitionLeft();
    }
}

// An old transition may come to its end in the frame in which a new load has taken its place.
void SceneLoader::OnTransitionLeft() {
    if (current.sceneLoader == this) EndLoading();
}

void SceneLoader::EndLoading() {
    if (!current.sceneLoader) return;
    // The transition was made below this object and goes with it.
    Engine::Destroy(current.sceneLoader->Host());
    current.sceneLoader = nullptr;
    current.sceneTransition = nullptr;
    Engine::Resources::ReleaseUnused();
}
