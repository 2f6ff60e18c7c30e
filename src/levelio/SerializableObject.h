#pragma once

#include <string>
#include <vector>

#include "board/grid/BaseSet.h"
#include "core/EngineJsonContractResolver.h"
#include "core/Framework.h"
#include "core/ReflectionUtils.h"
#include "engine/objects/Component.h"
#include "engine/register/Types.h"

namespace Gemvale::Serialization {

using namespace Gemvale::Core;

// What a level file stores of one component, and the way there and back.
class ISerializableObject : public Engine::Record {
public:
    virtual void Serialize(Engine::Component* obj) = 0;
    virtual void Deserialize(Engine::Component* obj) = 0;

    BOOST_DESCRIBE_CLASS(ISerializableObject, (Engine::Record), (), (), ())
};

// Root of the records of cells, tiles, controllers and conditions. Each knows its template and, beside its own keys, a
// map of all that the component's class has and the keys don't cover.
class SerializableObject : public ISerializableObject, public ConstructibleWith<Engine::Component*> {
public:
    std::string name;  // of the scene object
    std::string id;    // of the template in its set

    // None is a JSON null.
    Engine::Json ExtraParams() const;
    void SetExtraParams(const Engine::Json& value);
    // With the component whose members need no storing where they are the same.
    void Construct(Engine::Component* compared) override { objectToCompare = compared; }

    void Serialize(Engine::Component* obj) override;
    // A value of the wrong kind throws an Engine::ContentError.
    void Deserialize(Engine::Component* obj) override;

protected:
    // A key of the record, and the member of the component that it stands for.
    struct KeyMember {
        const char* key;
        const char* member;
    };
    // What is copied as it is. A key wins over the map.
    virtual std::vector<KeyMember> Keys() const { return {}; }

    virtual Engine::Component* GetObjectToCompare() { return objectToCompare; }
    virtual std::string SerializeId(Engine::Component* obj);
    virtual std::string SerializeName(Engine::Component* obj);
    virtual std::string DeserializeName(Engine::Component* obj);
    // The classes whose members the keys cover.
    virtual std::vector<const Engine::ClassInfo*> GetDeclaringTypesToIgnoreForExtraParams() const;
    virtual std::vector<const Engine::ClassInfo*> GetTypesToIgnoreForExtraParams() const { return {}; }
    virtual std::vector<std::string> GetNamespacesToIgnoreForExtraParams() const { return {"Engine"}; }

    Engine::Ref<Engine::Component> objectToCompare;

private:
    EngineJsonContractResolver Resolver() const;

    std::shared_ptr<const Engine::Json> extraParams;

    BOOST_DESCRIBE_CLASS(SerializableObject, (ISerializableObject), (name, id, ExtraParams, SetExtraParams), (), ())
};

// A record whose component was made from a template of a set.
class SerializableObjectWithDataSet : public SerializableObject, public ConstructibleWith<BaseSet*> {
public:
    using SerializableObject::Construct;
    void Construct(BaseSet* set) override { dataSet = set; }

protected:
    Engine::Component* GetObjectToCompare() override;
    std::string SerializeId(Engine::Component* obj) override;
    // The template of the set from which an object was made: by its name, or by its class when it has been renamed.
    static std::string FindId(const BaseSet& set, const Engine::Component* obj);

    Engine::Ref<BaseSet> dataSet;

private:
    BOOST_DESCRIBE_CLASS(SerializableObjectWithDataSet, (SerializableObject), (), (), ())
};

}  // namespace Gemvale::Serialization
