#include "levelio/Serializer.h"

#include "core/ReflectionUtils.h"

namespace Gemvale::Serialization {

using Engine::ClassInfo;

namespace {

std::shared_ptr<ISerializableObject> MakeRecord(Engine::Component* object) {
    if (!object) return nullptr;
    return ReflectionUtils::CreateCustomAttributeWithType<CustomSerializerAttribute, ISerializableObject>(
        &object->Class());
}

std::shared_ptr<ISerializableObject> Filled(std::shared_ptr<ISerializableObject> record, Engine::Component* object) {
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
        if (record && binding.carrier() == record) return binding.related();
    }
    return nullptr;
}

std::shared_ptr<ISerializableObject> Serializer::Serialize(Engine::Component* object) {
    return Filled(MakeRecord(object), object);
}

std::shared_ptr<ISerializableObject> Serializer::SerializeWithDataSet(Engine::Component* object, BaseSet* set) {
    auto record = MakeRecord(object);
    if (const auto withSet = As<SerializableObjectWithDataSet>(record)) withSet->SetDataSet(set);
    return Filled(record, object);
}

std::shared_ptr<ISerializableObject> Serializer::SerializeComparingWithPrefab(Engine::Component* component,
                                                                              Engine::Component* prefab) {
    auto record = MakeRecord(component);
    if (const auto comparing = As<SerializableObject>(record)) comparing->SetObjectToCompare(prefab);
    return Filled(record, component);
}

}  // namespace Gemvale::Serialization
