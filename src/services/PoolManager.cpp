/*
 * Hands out copies of templates and uses them again instead of making new ones. PoolManager::Get
 * finds the template's pool, or registers one, and asks it for an element, which is switched on
 * and placed. Nothing is handed back by a call: an element is free again once IsAvailable says so,
 * by default when its object is switched off. Pools and manager are made on first use.
 */
#include "services/PoolManager.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "services/GameObjectExtensions2.h"

REGISTER_ENUM(Poolable::ACTION_WHEN_EMPTY, .As("Poolable+ACTION_WHEN_EMPTY"))
REGISTER_CLASS(Poolable)
REGISTER_CLASS(Pool)
REGISTER_CLASS(PoolManager)
REGISTER_CLASS(InstantianteOnParent)
REGISTER_CLASS(SortingLayerExposed)

namespace {

Engine::Ref<PoolManager> manager;

}  // namespace

void Pool::Init(Engine::SceneObject* newSource, int maxSize, Poolable::ACTION_WHEN_EMPTY action) {
    source = newSource;
    actionWhenEmpty = action;
    pooledElements.clear();
    for (int i = 0; i < maxSize; i++) AddNewInstance();
}

// Expects Init to have set the source. The copy is made below the disabled pivot and switched off
// there before it moves to the pool's own object; moved while still on, it would become active
// under an active pool.
Poolable* Pool::AddNewInstance() {
    Engine::SceneObject* copy = Engine::Instantiate(source.Readable(), Engine::Zero, Engine::Quaternion(1, 0, 0, 0),
                                                    PoolManager::Instance()->disabledGO());
    copy->SetActive(false);
    auto* element = copy->GetOrAdd<Poolable>();
    pooledElements.push_back(element);
    copy->SetParent(Host());
    return element;
}

Poolable* Pool::GetElement() {
    auto taken = pooledElements.end();
    // Stops at the first free element. Elements destroyed elsewhere are dropped on the way, but
    // those behind the one taken stay until a later search reaches them.
    for (auto at = pooledElements.begin(); at != pooledElements.end() && taken == pooledElements.end();) {
        if (!*at) {
            Engine::Log::Warning("Null element on pool");
            at = pooledElements.erase(at);
        } else if ((*at)->IsAvailable()) {
            taken = at;
        } else {
            ++at;
        }
    }
    if (taken == pooledElements.end()) {
        using Action = Poolable::ACTION_WHEN_EMPTY;
        if (actionWhenEmpty == Action::CREATE_NEW) {
            AddNewInstance();
            taken = std::prev(pooledElements.end());
        } else if (actionWhenEmpty == Action::RETURN_OLDEST && !pooledElements.empty()) {
            // The front was handed out longest ago, though it is still in use. With A, B, C all
            // busy this takes A and leaves B, C, A, so B is next.
            taken = pooledElements.begin();
        } else {
            return nullptr;
        }
    }
    // Moving the node to the end keeps the list in the order of handing out, which RETURN_OLDEST
    // relies on. A splice leaves the iterator valid, so it can be read afterwards.
    pooledElements.splice(pooledElements.end(), pooledElements, taken);
    Poolable* element = *taken;
    element->Host()->SetActive(true);
    return element;
}

Poolable* Pool::GetElement(Engine::Vector3 position) {
    Poolable* element = GetElement();
    if (element) element->Host()->SetPosition(position);
    return element;
}

Poolable* Pool::GetElement(Engine::Vector3 position, Engine::Quaternion rotation) {
    Poolable* element = GetElement(position);
    if (element) element->Host()->SetRotation(rotation);
    return element;
}

void Pool::Initialize(const InitFunc& function) {
    for (const auto& element : pooledElements) function(element);
}

// The pivot is made along with the manager because every pool needs it to make copies.
PoolManager* PoolManager::Instance() {
    if (manager) return manager;
    manager = Engine::NewObject("Pool Manager")->AddComponent<PoolManager>();
    Engine::SceneObject* pivot = Engine::NewObject("Disabled Pivot", manager->Host());
    pivot->SetActive(false);
    manager->disabledPivot = pivot;
    return manager;
}

void PoolManager::OnDestroy() {
    // The comparison keeps a manager that is not the known one from clearing the reference.
    if (manager == this) manager = nullptr;
}

Engine::SceneObject* PoolManager::Get(Engine::SceneObject* source, Engine::Vector3 position,
                                      Engine::Quaternion rotation) {
    const Poolable* element = Instance()->GetPool(source, true)->GetElement(position, rotation);
    return element ? element->Host() : nullptr;
}

Pool* PoolManager::GetPool(Engine::SceneObject* source, bool registerIfNotYetRegistered) {
    if (const auto found = pools.find(source); found != pools.end()) return found->second;
    return registerIfNotYetRegistered ? Register(source) : nullptr;
}

// Makes a new pool even if the template has one, and the map then points to the new one; GetPool
// looks first. A template without Poolable starts with no copies and grows on demand, while a
// poolSize of 3 makes three at once.
Pool* PoolManager::Register(Engine::SceneObject* source) {
    auto* pool = Engine::NewObject("Pool " + source->NameText())->AddComponent<Pool>();
    if (const auto* settings = source->Get<Poolable>()) {
        pool->Init(source, settings->poolSize, settings->actionWhenEmpty);
    } else {
        pool->Init(source, 0, Poolable::ACTION_WHEN_EMPTY::CREATE_NEW);
    }
    pools[source] = pool;
    pool->Host()->SetParent(Host());
    return pool;
}

void InstantianteOnParent::Instantiate() {
    // Each call with a usable prefab makes another copy, and instance refers to the latest.
    if (prefab.Readable()) instance = GameObjectExtensions2::InstantiateOnParent(prefab.Readable(), Host());
}
