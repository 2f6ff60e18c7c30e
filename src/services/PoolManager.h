#pragma once

#include <functional>
#include <list>
#include <map>

#include "engine/objects/Component.h"

// An object that goes back to its pool by being switched off. On a template it also says how the pool behaves.
class Poolable : public Engine::Component {
public:
    enum class ACTION_WHEN_EMPTY { RETURN_NULL, RETURN_OLDEST, CREATE_NEW };
    BOOST_DESCRIBE_NESTED_ENUM(ACTION_WHEN_EMPTY, RETURN_NULL, RETURN_OLDEST, CREATE_NEW)

    int poolSize = 0;  // made when the pool is
    ACTION_WHEN_EMPTY actionWhenEmpty = ACTION_WHEN_EMPTY::CREATE_NEW;

    virtual bool IsAvailable() const { return !Host()->ActiveSelf(); }

    BOOST_DESCRIBE_CLASS(Poolable, (Engine::Component), (poolSize, actionWhenEmpty), (), ())
};

// The copies of one template that are used again and again.
class Pool : public Engine::Component {
public:
    using InitFunc = std::function<void(Poolable*)>;

    void Init(Engine::SceneObject* source, int maxSize, Poolable::ACTION_WHEN_EMPTY action);
    Poolable* AddNewInstance();
    // Active; the one that was handed out longest ago first. None when the pool is empty and may not grow.
    Poolable* GetElement();
    Poolable* GetElement(Engine::Vector3 position);
    Poolable* GetElement(Engine::Vector3 position, Engine::Quaternion rotation);
    void Initialize(const InitFunc& function);

private:
    std::list<Engine::Ref<Poolable>> pooledElements;  // the one that was handed out last stands last
    Engine::Ref<Engine::SceneObject> source;
    Poolable::ACTION_WHEN_EMPTY actionWhenEmpty = Poolable::ACTION_WHEN_EMPTY::CREATE_NEW;

    BOOST_DESCRIBE_CLASS(Pool, (Engine::Component), (), (), ())
};

// The pools of the current scene, which end with it.
class PoolManager : public Engine::Component {
public:
    static PoolManager* Instance();

    // An active copy of the template at this place.
    static Engine::SceneObject* Get(Engine::SceneObject* source, Engine::Vector3 position,
                                    Engine::Quaternion rotation = {1, 0, 0, 0});
    template <class T>
    static T* Get(Engine::SceneObject* source, Engine::Vector3 position, Engine::Quaternion rotation = {1, 0, 0, 0}) {
        Engine::SceneObject* element = Get(source, position, rotation);
        return element ? element->Get<T>() : nullptr;
    }
    Pool* GetPool(Engine::SceneObject* source, bool registerIfNotYetRegistered);
    Pool* Register(Engine::SceneObject* source);

    // Switched off, so that what is made below it doesn't begin to live.
    Engine::SceneObject* disabledGO() const { return disabledPivot; }

    void OnDestroy() override;

private:
    std::map<Engine::Ref<Engine::SceneObject>, Engine::Ref<Pool>> pools;
    Engine::Ref<Engine::SceneObject> disabledPivot;

    BOOST_DESCRIBE_CLASS(PoolManager, (Engine::Component), (), (), ())
};

// Makes a copy of a template below itself.
class InstantianteOnParent : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> prefab;
    Engine::Ref<Engine::SceneObject> instance;

    void Instantiate();
    void OnCreate() override { Instantiate(); }

    BOOST_DESCRIBE_CLASS(InstantianteOnParent, (Engine::Component), (prefab), (), ())
};

// Marks objects whose sorting layer is chosen by their authors.
class SortingLayerExposed : public Engine::Component {
    BOOST_DESCRIBE_CLASS(SortingLayerExposed, (Engine::Component), (), (), ())
};
