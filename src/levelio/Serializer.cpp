/*
 * Turns live components into the records that level files hold, and back again. On the way out,
 * each serializing function ends in MakeRecord, which picks the record class through
 * CustomSerializerAttribute and lets the new record read the component. On the way back,
 * Deserialize goes from the record's class through the attribute's bindings to a component class,
 * builds an inactive scene object and has the record fill it.
 */
#include "levelio/Serializer.h"

#include "core/ReflectionUtils.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Serialization {

using Engine::ClassInfo;

namespace {

// The extra parameters go on to the record's constructor and so choose what it compares with:
// nothing, a set, or the prefab's component.
template <class... Params>
std::shared_ptr<ISerializableObject> MakeRecord(Engine::Component* object, Params... constructorParams) {
    if (!object) return nullptr;
    auto record = ReflectionUtils::CreateCustomAttributeWithType<CustomSerializerAttribute, ISerializableObject>(
        &object->Class(), constructorParams...);
    if (record) record->Serialize(object);
    return record;
}

}  // namespace

const ClassInfo* Serializer::FindCustomSerializer(const ClassInfo* component) {
    return ReflectionUtils::FindCustomAttributeWithType<CustomSerializerAttribute>(component);
}

bool Serializer::HasCustomSerializer(const ClassInfo* component) {
    return FindCustomSerializer(component) != nullptr;
}

const ClassInfo* Serializer::GetSerializedTypeFromCustomSerializer(const ClassInfo* record) {
    for (const TypeBinding& binding : ReflectionUtils::Bindings<CustomSerializerAttribute>()) {
        if (record && binding.carrier() == record) return binding.RelatedType();
    }
    return nullptr;
}

std::shared_ptr<ISerializableObject> Serializer::Serialize(Engine::Component* object) {
    return MakeRecord(object);
}

std::shared_ptr<ISerializableObject> Serializer::SerializeWithDataSet(Engine::Component* object, BaseSet* set) {
    return MakeRecord(object, set);
}

std::shared_ptr<ISerializableObject> Serializer::SerializeComparingWithPrefab(Engine::Component* component,
                                                                              Engine::Component* prefab) {
    return MakeRecord(component, prefab);
}

Engine::Component* Serializer::Deserialize(ISerializableObject& record) {
    // typeid on the reference gives the concrete class of the record, not the interface, and the
    // bindings are searched for exactly that class.
    const ClassInfo* type = GetSerializedTypeFromCustomSerializer(Engine::Register::Find(typeid(record)));
    if (!type || type->IsAbstract()) return nullptr;
    Engine::SceneObject* object = Engine::NewObject(type->shortName);
    object->SetActive(false);  // it wakes with the record's values
    Engine::Component* component = object->AddComponent(*type);
    try {
        record.Deserialize(component);
    } catch (...) {
        // Without this a record that throws would leave a half-filled, inactive object behind. The
        // caller still gets the exception.
        Engine::DestroyNow(object);
        throw;
    }
    object->SetActive(true);
    return component;
}

}  // namespace Gemvale::Serialization
