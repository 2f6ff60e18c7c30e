/*
 * Takes objects and components through their life: made asleep, woken, started, called in the
 * passes of a frame, removed and freed. Waking, sleeping and removal first set flags over a whole
 * tree and then call the hooks, so a hook finds the tree in its new state. Hooks can change what
 * is being walked, so the loops that call them mostly go over separate lists and look at the flags
 * again before a call. Removal only marks an object dead and puts it in the world's `buried` list;
 * the memory goes later, which keeps pointers in the pass lists readable until FreeBuried has
 * cleaned those lists.
 */
#include "engine/objects/Life.h"

#include "engine/Time.h"
#include "engine/content/MadeAssets.h"
#include "engine/objects/Routine.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/objects/World.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

namespace Engine {

namespace {

// A scene that is played for hours lets go of what was removed so many removals ago.
constexpr std::size_t mostBuried = 10000;

// The hooks that have a list in the world and run in every pass. HookStart isn't among them, since
// OnStart comes once, from StartNew.
constexpr unsigned hookKinds[] = {HookFixedUpdate, HookUpdate, HookLateUpdate};

void CollectComponents(SceneObject* object, std::vector<Component*>& found) {
    for (Component* component : object->Components()) found.push_back(component);
    for (SceneObject* child : object->Children()) CollectComponents(child, found);
}

}  // namespace

// Made on first use and never deleted, so it is still there for whatever runs while the program
// ends.
World& TheWorld() {
    static auto* world = new World();
    return *world;
}

// --- Objects and their components ------------------------------------------------------------------------------------

SceneObject* Life::Make(std::string_view name) {
    auto* object = new SceneObject();
    object->name = name;
    return object;
}

// The whole tree below goes along, so only the root of a removed tree is buried. What is removed
// alone must first be taken out of these lists, or it would be deleted twice.
SceneObject::~SceneObject() {
    for (Component* component : components) delete component;
    for (SceneObject* child : children) delete child;
}

Component* Life::AddSleeping(SceneObject* object, const ClassInfo& type) {
    if (type.IsAbstract() || !type.IsA(ClassOf<Component>())) {
        Log::Error("[" + object->name + "] " + type.name + " can't be added to an object");
        return nullptr;
    }
    if (type.IsSingle()) {
        for (const Component* present : object->components) {
            // Compares the exact class: a component of a derived class doesn't count as the one
            // already there.
            if (&present->Class() != &type) continue;
            Log::Error("[" + object->name + "] has a " + type.name + " already, and allows no second one");
            return nullptr;
        }
    }
    // Requirements of base classes count too, and a component of a derived class meets them. The
    // recursion puts them in order: if A requires B and B requires C, the object gets C, B, A.
    for (const ClassInfo* info : type.Chain()) {
        for (const auto required : info->Required()) {
            const ClassInfo* wanted = required();
            const bool there = std::any_of(object->components.begin(), object->components.end(),
                                           [&](Component* present) { return present->Class().IsA(*wanted); });
            if (!there) AddSleeping(object, *wanted);
        }
    }
    auto* component = static_cast<Component*>(type.CreateObject());
    Settle(component, object, type);
    return component;
}

void Life::Settle(Component* component, SceneObject* object, const ClassInfo& type) {
    component->host = object;
    component->order = type.OrderNumber();
    // Numbers components in the order in which they were made, which decides between equal order
    // numbers in Before.
    component->sequence = ++TheWorld().made;
    object->components.push_back(component);
    component->OnAttach();
}

Component* SceneObject::AddComponent(const ClassInfo& type) {
    // Whatever stands behind this index afterwards is new, the required components included.
    const std::size_t before = components.size();
    Component* added = Life::AddSleeping(this, type);
    // On a sleeping object nothing more happens now; WakeAll calls OnCreate and OnEnable when it
    // wakes.
    if (!added || !activeInHierarchy) return added;
    // What it requires was added before it, and comes first.
    const std::vector<Component*> fresh(components.begin() + before, components.end());
    for (Component* component : fresh) {
        if (component->created || leaving) continue;
        component->created = true;
        Guarded(component, [&] { component->OnCreate(); });
    }
    for (Component* component : fresh) Life::Enable(component);
    return added;
}

void Life::MakeTemplate(SceneObject* object) {
    // Remove passes over dormant objects and their components, so a template is released by
    // FreeTemplate or Drop instead.
    object->dormant = true;
    for (SceneObject* child : object->children) MakeTemplate(child);
}

void Life::FreeTemplate(SceneObject* object) {
    delete object;
}

void Life::Adopt(SceneObject* parent, SceneObject* child) {
    child->parent = parent;
    parent->children.push_back(child);
    child->Touch();
}

// Deletes at once, without hooks and without burial, so nothing may have been listed or queued for
// this tree. The object must have a parent.
void Life::Drop(SceneObject* object) {
    std::erase(object->parent->children, object);
    delete object;
}

void Life::Drop(Component* component) {
    std::erase(component->host->components, component);
    delete component;
}

void Life::Detach(SceneObject* object) {
    // An object stands in exactly one list: its parent's, its scene's or the kept one. Only a root
    // names its scene, so the parent is asked first, and Attach chooses by the same order.
    auto& siblings = object->parent ? object->parent->children : object->scene ? object->scene->roots : TheWorld().kept;
    std::erase(siblings, object);
    object->parent = nullptr;
    object->scene = nullptr;
}

void Life::Attach(SceneObject* object, SceneObject* parent, Scene* scene) {
    object->parent = parent;
    object->scene = parent ? nullptr : scene;
    auto& siblings = parent ? parent->children : scene ? scene->roots : TheWorld().kept;
    siblings.push_back(object);
    object->Touch();
    if (object->placement) object->placement->OnReorder();
}

void Life::Wake(SceneObject* object) {
    WakeAll({object});
}

void Life::Sleep(SceneObject* object) {
    std::vector<Component*> slept;
    const std::function<void(SceneObject*)> mark = [&](SceneObject* one) {
        // Below a sleeping object everything sleeps already, so the walk can stop here.
        if (!one->activeInHierarchy) return;
        one->activeInHierarchy = false;
        one->sleeps++;
        for (Component* component : one->components) slept.push_back(component);
        for (SceneObject* child : one->children) mark(child);
    };
    mark(object);
    for (Component* component : slept) Disable(component);
}

void Life::Enable(Component* component) {
    if (component->enabled || component->leaving || !component->created || !component->enabledSwitch) return;
    if (!component->host->activeInHierarchy) return;
    component->enabled = true;
    Guarded(component, [&] { component->OnEnable(); });
    // OnEnable may have switched the component off again; it must not be queued or listed then.
    if (!component->enabled) return;
    if (component->started) {
        List(component);
    } else if (!component->startQueued) {
        component->startQueued = true;
        TheWorld().toStart.push_back(component);
    }
}

void Life::Disable(Component* component) {
    if (!component->enabled) return;
    component->enabled = false;
    // The component stays in the lists for now, since a pass may be walking them. Run throws it
    // out when it next begins.
    for (const unsigned hook : hookKinds) {
        if (component->listed & hook) TheWorld().hooks[hook].stale = true;
    }
    Guarded(component, [&] { component->OnDisable(); });
}

bool Component::ActiveAndEnabled() const {
    return enabledSwitch && host->ActiveInHierarchy();
}

std::string Component::Name() const {
    return host ? host->Name() : Object::Name();
}

void Component::SetEnabled(bool value) {
    if (enabledSwitch == value) return;
    // The wish is kept even while the object sleeps. Enable does nothing then, and WakeAll takes
    // it up later.
    enabledSwitch = value;
    if (value) {
        Life::Enable(this);
    } else {
        Life::Disable(this);
    }
}

// --- Removal ---------------------------------------------------------------------------------------------------------

namespace {

template <class F>
void ForTree(SceneObject* object, F&& visit) {
    visit(object);
    for (SceneObject* child : object->Children()) ForTree(child, visit);
}

}  // namespace

// Every OnDisable of all these trees, then every OnDestroy; what the hooks have put below them meanwhile goes the same
// way. Only then nobody finds them any more.
void Life::RemoveTrees(const std::vector<SceneObject*>& roots) {
    // Goes on until a round finds nothing new. If the OnDestroy of A adds B to the tree, the first
    // round takes A, the second B, and the third is empty and ends the loop.
    while (true) {
        std::vector<Component*> going;
        for (SceneObject* root : roots) {
            ForTree(root, [](SceneObject* one) { one->leaving = true; });
            CollectComponents(root, going);
        }
        std::erase_if(going, [](Component* component) { return component->leaving; });
        if (going.empty()) break;
        // All are flagged before the first hook runs, so a hook that removes one of them again
        // gets nowhere and no OnDestroy comes twice.
        for (Component* component : going) component->leaving = true;
        for (Component* component : going) Disable(component);
        for (Component* component : going) {
            // OnDestroy is the counterpart of OnCreate: a component that never woke gets neither.
            if (component->created) Guarded(component, [&] { component->OnDestroy(); });
        }
    }
    for (SceneObject* root : roots) {
        if (!root->IsAlive()) continue;  // its own hooks have removed what it stood in, and it went along
        ForTree(root, [](SceneObject* one) {
            one->activeInHierarchy = false;
            one->sleeps++;
            for (Component* component : one->components) component->MarkDestroyed();
            one->MarkDestroyed();
        });
        // Only the root is cut off. The rest of the tree hangs on to it and is freed by its
        // destructor.
        Detach(root);
        TheWorld().buried.push_back(root);
    }
}

void Life::RemoveScenes(const std::vector<Scene*>& leaving) {
    while (true) {  // hooks may make new objects
        std::vector<SceneObject*> roots;
        // A list of its own, because RemoveTrees takes the roots out of their scenes while it
        // works.
        for (const Scene* scene : leaving) roots.insert(roots.end(), scene->roots.begin(), scene->roots.end());
        if (roots.empty()) return;
        RemoveTrees(roots);
    }
}

void Life::Remove(SceneObject* object) {
    if (!object->leaving && !object->dormant) RemoveTrees({object});
}

void Life::Remove(Component* component) {
    if (component->leaving || component->host->dormant) return;
    component->leaving = true;
    Disable(component);
    if (component->created) Guarded(component, [&] { component->OnDestroy(); });
    // The component is then buried with its object, and burying it here as well would free it
    // twice.
    if (!component->IsAlive()) return;  // its hooks have removed the whole object
    component->MarkDestroyed();
    std::erase(component->host->components, component);
    TheWorld().buried.push_back(component);
}

void Destroy(Object* object, float seconds) {
    if (!object || !object->IsAlive()) return;
    if (seconds > 0) {
        // Waits with its due time: at 12 seconds with a delay of 3 it is due at 15. It isn't
        // flagged as doomed, so it can still be destroyed earlier; DestroyNow passes over it later
        // if it is dead by then.
        TheWorld().doomed.push_back({object, Time::NowExact() + seconds});
    } else if (Life::Doom(object)) {
        TheWorld().doomed.push_back({object, 0});
    }
}

// False when it is doomed already.
bool Life::Doom(Object* object) {
    // The exchange hands back the old flag, so the first call gives true and later ones false, and
    // the object is queued once.
    if (auto* one = dynamic_cast<SceneObject*>(object)) return !std::exchange(one->doomed, true);
    if (auto* one = dynamic_cast<Component*>(object)) return !std::exchange(one->doomed, true);
    return true;
}

void DestroyNow(Object* object) {
    if (!object || !object->IsAlive()) return;
    if (auto* one = dynamic_cast<SceneObject*>(object)) {
        Life::Remove(one);
    } else if (auto* component = dynamic_cast<Component*>(object)) {
        Life::Remove(component);
    } else {
        object->MarkDestroyed();
        // Other objects are buried only when MadeAssets reports that it has let go of them;
        // otherwise they are just marked dead.
        if (MadeAssets::Remove(object)) TheWorld().buried.push_back(object);
    }
}

void Life::DestroyDoomed() {
    std::vector<Doomed>& doomed = TheWorld().doomed;
    if (doomed.empty()) return;
    std::vector<Doomed> later;
    // What is doomed by the hooks of this pass goes in it too.
    for (std::size_t i = 0; i < doomed.size(); i++) {
        const Doomed one = doomed[i];
        if (one.due > Time::NowExact()) {
            later.push_back(one);
        } else {
            DestroyNow(one.object);
        }
    }
    doomed = std::move(later);
}

bool SceneObject::IsDoomed() const {
    // Whatever stands below a doomed object counts as doomed too, which keeps StartNew from
    // starting it.
    for (const SceneObject* one = this; one; one = one->parent) {
        if (one->doomed || one->leaving) return true;
    }
    return false;
}

// --- Passes ----------------------------------------------------------------------------------------------------------

bool Life::Before(const Component* a, const Component* b) {
    // With order numbers 5, 0 and 0 and sequences 1, 9 and 7, the result is 7, 9, 1.
    return a->order != b->order ? a->order < b->order : a->sequence < b->sequence;
}

void Life::List(Component* component) {
    const unsigned hooks = component->Class().hooks;
    for (const unsigned hook : hookKinds) {
        if (!(hooks & hook) || (component->listed & hook)) continue;
        component->listed |= hook;
        // Goes to the waiting list and not to the running one, which a pass may be walking. A
        // component listed during a pass is called from the next one on.
        TheWorld().hooks[hook].arrived.push_back(component);
    }
}

void Life::Run(unsigned hook, void (Component::*call)()) {
    HookList& list = TheWorld().hooks[hook];
    if (list.stale) {
        list.stale = false;
        for (auto* components : {&list.running, &list.arrived}) {
            std::erase_if(*components, [&](Component* component) {
                // Switched off and on again since the last pass, a component keeps its place and
                // its bit, so List has not entered it twice.
                if (component->enabled) return false;
                component->listed &= ~hook;
                return true;
            });
        }
    }
    if (!list.arrived.empty()) {
        std::sort(list.arrived.begin(), list.arrived.end(), &Before);
        // The running part is sorted already. The sorted arrivals are put behind it and merged
        // from this index on, which saves sorting the whole list in each pass.
        const std::size_t middle = list.running.size();
        list.running.insert(list.running.end(), list.arrived.begin(), list.arrived.end());
        list.arrived.clear();
        std::inplace_merge(list.running.begin(), list.running.begin() + middle, list.running.end(), &Before);
    }
    // Only this function changes the list, and no pass runs inside itself.
    for (Component* component : list.running) {
        // Asked again for each one, since a component earlier in this pass may have switched it
        // off.
        if (component->enabled) Guarded(component, [&] { (component->*call)(); });
    }
}

void Life::FixedUpdate() {
    Run(HookFixedUpdate, &Component::OnFixedUpdate);
}
void Life::Update() {
    Run(HookUpdate, &Component::OnUpdate);
}
void Life::LateUpdate() {
    Run(HookLateUpdate, &Component::OnLateUpdate);
}

void Life::StartNew() {
    World& world = TheWorld();
    // OnStart may bring in more components. They land in the emptied queue and are started in the
    // next round, before this function returns.
    while (!world.toStart.empty()) {
        std::vector<Component*> batch;
        batch.swap(world.toStart);
        std::stable_sort(batch.begin(), batch.end(), &Before);
        for (Component* component : batch) {
            // Cleared before the tests, so that a component passed over because it is off can be
            // queued again when it is enabled.
            component->startQueued = false;
            if (!component->enabled || component->started || component->doomed || component->host->IsDoomed()) continue;
            component->started = true;
            if (component->Class().hooks & HookStart) Guarded(component, [&] { component->OnStart(); });
            if (component->enabled) List(component);
        }
    }
}

void Life::TellPause(bool paused) {
    std::vector<Component*> all;
    for (SceneObject* root : AllRoots()) CollectComponents(root, all);
    for (Component* component : all) {
        // Sleeping objects hear nothing of a pause. TellQuit does reach them, if they were awake
        // once.
        if (component->created && !component->leaving && component->host->activeInHierarchy) {
            Guarded(component, [&] { component->OnApplicationPause(paused); });
        }
    }
}

void Life::TellQuit() {
    std::vector<Component*> all;
    for (SceneObject* root : AllRoots()) CollectComponents(root, all);
    for (Component* component : all) {
        if (component->created && !component->leaving) Guarded(component, [&] { component->OnApplicationQuit(); });
    }
}

// Together: every OnCreate, then every OnEnable.
void Life::WakeAll(const std::vector<SceneObject*>& roots) {
    std::vector<Component*> woken;
    const std::function<void(SceneObject*)> mark = [&](SceneObject* one) {
        // Looks only at the object itself and not at what it stands in, so the caller must know
        // that its parent is active. An object switched off keeps its whole tree asleep.
        if (!one->activeSelf || one->activeInHierarchy) return;
        one->activeInHierarchy = true;
        for (Component* component : one->components) woken.push_back(component);
        for (SceneObject* child : one->children) mark(child);
    };
    for (SceneObject* root : roots) mark(root);
    // Sorted by order number alone. Equal ones keep the order of the walk, parents before
    // children, whatever their age.
    std::stable_sort(woken.begin(), woken.end(), [](Component* a, Component* b) { return a->order < b->order; });
    for (Component* component : woken) {
        // Some have been created in an earlier waking, and an OnCreate in this loop may have
        // removed others or put them to sleep.
        if (component->created || component->leaving || !component->host->activeInHierarchy) continue;
        component->created = true;
        Guarded(component, [&] { component->OnCreate(); });
    }
    for (Component* component : woken) Enable(component);
}

void Life::FreeOldest() {
    const std::size_t count = TheWorld().buried.size();
    constexpr std::size_t atOnce = 50;  // so that no frame takes long
    // Starts above 10050 and frees 50: from 10051 it goes down to 10001, and rests until the limit
    // is passed again.
    if (count > mostBuried + atOnce) FreeBuried(atOnce);
}

void Life::FreeBuried(std::size_t count) {
    World& world = TheWorld();
    const auto purge = [](std::vector<Component*>& list) {
        std::erase_if(list, [](Component* component) { return !component->IsAlive(); });
    };
    // The dead must leave every list before any memory goes, because the passes would read their
    // flags. This changes the running lists, so it can't be called from inside a pass.
    for (auto& [hook, list] : world.hooks) {
        purge(list.running);
        purge(list.arrived);
    }
    purge(world.toStart);
    RoutineScheduler::FreeEnded();
    for (; count > 0 && !world.buried.empty(); count--) {
        // The front is the oldest burial. Deleting a root takes its whole tree along.
        delete world.buried.front();
        world.buried.pop_front();
    }
}

void Life::RemoveEverything() {
    World& world = TheWorld();
    std::vector<Scene*> leaving;
    for (const auto& scene : world.scenes) leaving.push_back(scene.get());
    RemoveScenes(leaving);
    // Copied because each removal takes its object out of the kept list. The loop below then
    // removes what the hooks have put there meanwhile.
    const std::vector<SceneObject*> kept = world.kept;
    for (SceneObject* object : kept) Remove(object);
    while (!world.kept.empty()) Remove(world.kept.back());
    world.scenes.clear();
    world.ListScenes();
    world.active = nullptr;
    world.loads.clear();
    world.doomed.clear();
    // Comes last and frees all that is buried. Until then the pointers in the copied list above
    // stay readable, even if a hook has removed their object.
    FreeBuried();
}

}  // namespace Engine
