#pragma once

#include "core/EngineJsonContractResolver.h"

// How the resolver writes and reads what is no plain data. Objects are never made or replaced: reading fills in those
// that are there, and passes over what doesn't fit them.
namespace Gemvale::Serialization {

// {"$enumType": its full name, "value": its number}
struct EnumJsonConverter {
    static constexpr const char* ENUM_TYPE_TAG = "$enumType";
    static constexpr const char* ENUM_VALUE_TAG = "value";

    static Engine::Json Write(const void* value, const Engine::EnumInfo& type);
    // The same JSON with plain numbers, at any depth.
    static Engine::Json Read(const Engine::Json& json);
};

// The engine's own values, assets and single components are not written, and keep what they hold.
struct EngineTypeJsonConverter {
    static bool Handles(const Engine::TypeInfo& type);
};

// {"$1$Full.Class.Name": its members}, for each of the game's components by its place on the object.
struct SceneObjectJsonConverter {
    static bool Handles(const Engine::TypeInfo& type);
    static Engine::Json Write(Engine::Object* object, const EngineJsonContractResolver& resolver);
    static bool Read(Engine::Object* object, const Engine::Json& json, const EngineJsonContractResolver& resolver);
};

// Lists are read only while they are as long as when they were written.
struct SceneObjectCollectionJsonConverter {
    static bool Handles(const Engine::TypeInfo& type);
    static Engine::Json Write(void* list, const Engine::TypeInfo& type, const EngineJsonContractResolver& resolver);
    static void Read(void* list, const Engine::TypeInfo& type, const Engine::Json& json,
                     const EngineJsonContractResolver& resolver);
};

struct ComponentCollectionJsonConverter {
    static bool Handles(const Engine::TypeInfo& type);
    static Engine::Json Write(void* list, const Engine::TypeInfo& type, const EngineJsonContractResolver& resolver);
    static void Read(void* list, const Engine::TypeInfo& type, const Engine::Json& json,
                     const EngineJsonContractResolver& resolver);
};

}  // namespace Gemvale::Serialization
