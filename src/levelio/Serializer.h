#pragma once

#include <memory>

#include "levelio/SerializableObject.h"

namespace Gemvale::Serialization {

// Tells which record of level files stands for which component. A component without a record of its own is stored by
// that of its nearest base.
namespace Serializer {

const Engine::ClassInfo* FindCustomSerializer(const Engine::ClassInfo* component);
bool HasCustomSerializer(const Engine::ClassInfo* component);
// Only the record's own binding counts, not that of a base.
const Engine::ClassInfo* GetSerializedTypeFromCustomSerializer(const Engine::ClassInfo* record);

// A new record, filled from the component; none when no record stands for it. With a set, or with the template itself,
// it holds only what differs from the template.
std::shared_ptr<ISerializableObject> Serialize(Engine::Component* object);
std::shared_ptr<ISerializableObject> SerializeWithDataSet(Engine::Component* object, BaseSet* set);
std::shared_ptr<ISerializableObject> SerializeComparingWithPrefab(Engine::Component* component,
                                                                  Engine::Component* prefab);
// Of a template itself, which is compared with nothing.
inline std::shared_ptr<ISerializableObject> SerializePrefab(Engine::Component* component) {
    return Serialize(component);
}

// A new scene object with the component that the record stands for, filled from it. None when that class is abstract,
// or when the record stands for none.
Engine::Component* Deserialize(ISerializableObject& record);
template <class T>
T* Deserialize(ISerializableObject& record) {
    return dynamic_cast<T*>(Deserialize(record));
}

template <class T>
std::shared_ptr<T> As(const std::shared_ptr<ISerializableObject>& record) {
    return std::dynamic_pointer_cast<T>(record);
}

}  // namespace Serializer
}  // namespace Gemvale::Serialization
