/*
 * Carries the state of one component into a record and back by reflection. Serialize notes name
 * and id, then a map of the component's values, cut down to the differences when there is a
 * component to compare with, and last the members that Keys lists. Deserialize merges the map into
 * the component and then copies the keys. Subclasses steer this through the virtual methods; with
 * a data set, the component to compare with is found through the id, which therefore has to be
 * known first.
 */
#include "levelio/SerializableObject.h"

#include <nlohmann/json.hpp>

#include "core/GameObjectMerger.h"
#include "core/ReflectionUtils.h"
#include "engine/register/JsonText.h"
#include "levelio/FileController.h"
#include "levelio/Serializer.h"

namespace Gemvale::Serialization {

using Engine::ClassInfo;
using Engine::Json;
using Engine::Member;

namespace {

// The pointers carry no type, so each must point to the base from which its class description
// counts; callers cast to Engine::Object or Engine::Record for that. Types must be identical, so
// an int isn't converted to a float but throws.
void CopyMember(const void* from, const ClassInfo& fromType, const char* fromName, void* to, const ClassInfo& toType,
                const char* toName) {
    const Member* source = fromType.FindMember(fromName);
    const Member* target = toType.FindMember(toName);
    if (!source || !target || &source->type() != &target->type()) {
        throw Engine::ContentError("a " + fromType.shortName + " with \"" + fromName + "\" doesn't fit a " +
                                   toType.shortName);
    }
    const Engine::TypeInfo& type = source->type();
    // Holds the value on its way across and frees it with its type's own function, even if Get or
    // Set throws.
    const std::unique_ptr<void, void (*)(void*)> value(type.create(), type.destroy);
    source->Get(from, value.get());
    target->Set(to, value.get());
}

}  // namespace

Json SerializableObject::ExtraParams() const {
    return extraParams ? *extraParams : Json();
}

void SerializableObject::SetExtraParams(const Json& value) {
    if (!value.is_null() && !value.is_object()) throw Engine::ContentError("a map was expected");
    // Null and an empty map both end as no map, so Deserialize skips the merge for them. Lists,
    // numbers and strings have been refused above.
    extraParams = value.empty() ? nullptr : std::make_shared<const Json>(value);
}

void SerializableObject::Serialize(Engine::Component* obj) {
    name = SerializeName(obj);
    // Must come before GetObjectToCompare, which may look the template up by this id.
    id = SerializeId(obj);
    EngineJsonContractResolver resolver = Resolver();
    resolver.DeclaringTypesToIgnore = GetDeclaringTypesToIgnoreForExtraParams();
    if (Engine::Component* original = GetObjectToCompare()) {
        SetExtraParams(GameObjectMerger::GetDiff(original, obj, resolver));
    } else {
        resolver.EnumsWithType = true;
        SetExtraParams(GameObjectMerger::GetDictionaryOfParams(obj, resolver));
    }
    // The typeid of *this is that of the actual subclass, so the keys a subclass adds are found.
    const ClassInfo& own = *Engine::Register::Find(typeid(*this));
    for (const auto& [key, member] : Keys()) {
        CopyMember(static_cast<Engine::Object*>(obj), obj->Class(), member, static_cast<Engine::Record*>(this), own,
                   key);
    }
}

void SerializableObject::Deserialize(Engine::Component* obj) {
    obj->Host()->SetName(DeserializeName(obj));
    if (extraParams) {
        EngineJsonContractResolver resolver = Resolver();
        resolver.EnumsWithType = true;
        resolver.LargestNumber = FileController::LargestNumber;
        const Json diff = GameObjectMerger::SanitizeDictionary(*extraParams, true);
        GameObjectMerger::MergeDiff(obj, diff, resolver);
    }
    const ClassInfo& own = *Engine::Register::Find(typeid(*this));
    // Runs after the merge, which is what lets a key have the last word.
    for (const auto& [key, member] : Keys()) {
        CopyMember(static_cast<Engine::Record*>(this), own, key, static_cast<Engine::Object*>(obj), obj->Class(),
                   member);
    }
}

// With a component to compare with, the id is that one's name, so a renamed object still leads
// back to its template.
std::string SerializableObject::SerializeId(Engine::Component* obj) {
    Engine::Component* original = objectToCompare;
    return SerializeName(original ? original : obj);
}

std::string SerializableObject::SerializeName(Engine::Component* obj) {
    return obj->Host()->NameText();
}

std::string SerializableObject::DeserializeName(Engine::Component* /*obj*/) {
    return name;
}

// Leaves out of the map what is declared by classes with a record of their own. For
// BoardPiecesBoardControllerSO these include BoardPiecesBoardController and
// AbstractBoardController; members of a further subclass without such a record still go into the
// map.
std::vector<const ClassInfo*> SerializableObject::GetDeclaringTypesToIgnoreForExtraParams() const {
    std::vector<const ClassInfo*> covered;
    const ClassInfo* own = Engine::Register::Find(typeid(*this));
    for (const ClassInfo* type :
         ReflectionUtils::GetClassHierarchy(Serializer::GetSerializedTypeFromCustomSerializer(own))) {
        if (Serializer::HasCustomSerializer(type)) covered.push_back(type);
    }
    return covered;
}

EngineJsonContractResolver SerializableObject::Resolver() const {
    return GameObjectMerger::GetSerializerSettings({}, GetTypesToIgnoreForExtraParams(),
                                                   GetNamespacesToIgnoreForExtraParams(), false);
}

Engine::Component* SerializableObjectWithDataSet::GetObjectToCompare() {
    // The template is searched for once and then kept. Without a set or an id there is nothing to
    // search by, and null makes Serialize store the full map.
    if (objectToCompare || !dataSet || id.empty()) return objectToCompare;
    const Engine::SceneObject* original = dataSet->GetPrefab(id);
    const ClassInfo* wanted = Serializer::GetSerializedTypeFromCustomSerializer(Engine::Register::Find(typeid(*this)));
    if (!original || !wanted) return nullptr;
    for (Engine::Component* component : original->Components()) {
        // Takes the first component of the wanted class or of one derived from it.
        if (!component->Class().IsA(*wanted)) continue;
        objectToCompare = component;
        break;
    }
    return objectToCompare;
}

std::string SerializableObjectWithDataSet::SerializeId(Engine::Component* obj) {
    return dataSet ? FindId(*dataSet, obj) : obj->Host()->NameText();
}

std::string SerializableObjectWithDataSet::FindId(const BaseSet& set, const Engine::Component* obj) {
    const std::string found = set.GetPrefabId(obj->Host());
    // A name that the set knows settles it. The search by class below is for objects whose name no
    // longer leads to a template.
    if (found.empty() || set.GetPrefabById(found)) return found;
    for (const Engine::SceneObject* original : set.prefabs) {
        if (!original) continue;
        for (const Engine::Component* component : original->Components()) {
            // Asks for exactly the same class, and the first template that has it wins, so the
            // order of the set matters when several share a class.
            if (&component->Class() == &obj->Class()) return original->NameText();
        }
    }
    return found;
}

}  // namespace Gemvale::Serialization

REGISTER_CLASS(Gemvale::Serialization::ISerializableObject)
REGISTER_CLASS(Gemvale::Serialization::SerializableObject,
               .TakesAnyNumber("ExtraParams").Named("name", "n").Named("id", "i").Named("ExtraParams", "ep"))
REGISTER_CLASS(Gemvale::Serialization::SerializableObjectWithDataSet)
