/*
 * Tries out the object merger and a derived level record. On start, TestGameObjectMerger has the
 * fields of one component gathered as JSON twice and logs both results. TestBoardControllerSO adds
 * coords to what its base record carries to and from a controller.
 */
#include "devtools/trials/SerializationFixtures.h"

#include <nlohmann/json.hpp>

#include "core/GameObjectMerger.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"
#include "matching/TestBoardController.h"

namespace Gemvale::Serialization {

REGISTER_CLASS(RefClassTest)
REGISTER_CLASS(TestClass2)
REGISTER_CLASS(TestComponent1)
REGISTER_CLASS(TestCompponent2)
REGISTER_CLASS(TestComponent3)
REGISTER_CLASS(TestComponentToCompare)
REGISTER_CLASS(TestComponentToCompareChild)
REGISTER_CLASS(TestScriptableObject)
REGISTER_ENUM(TestGameObjectMerger::TestEnum)
REGISTER_CLASS(TestGameObjectMerger)
REGISTER_CLASS(TestBoardControllerSO)

void TestGameObjectMerger::OnStart() {
    if (!monoEnum) return;
    EngineJsonContractResolver resolver;
    resolver.DeclaringTypesToIgnore = {&Engine::ClassOf<Engine::Component>()};
    resolver.EnumsWithType = true;
    Engine::Log::Info(Engine::WriteJson(GameObjectMerger::GetDictionaryOfParams(monoEnum, resolver)));
    // The resolver is used again with its ignored type unchanged, so the two logs differ only by
    // how enumerations are treated.
    resolver.EnumsWithType = false;
    LogDictionary(GameObjectMerger::GetDictionaryOfParams(monoEnum, resolver));
}

void TestGameObjectMerger::LogDictionary(const Engine::Json& dictionary) {
    for (const auto& entry : dictionary.items()) {
        const Engine::Json& value = entry.value();
        // Only objects are entered, and their entries are logged without the outer key. An array
        // is written whole, as JSON text.
        if (value.is_object()) {
            Engine::Log::Info(entry.key() + "=");
            LogDictionary(value);
        } else {
            // A string is taken as it is, because WriteJson would put quotes around it.
            const std::string text = value.is_string() ? value.get<std::string>() : Engine::WriteJson(value);
            Engine::Log::Info(entry.key() + "=" + text + ". type = " + value.type_name());
        }
    }
}

void TestBoardControllerSO::Serialize(Engine::Component* obj) {
    BoardControllerSO::Serialize(obj);
    // For any other kind of component only the base part is stored, and coords stay as they were.
    // Deserialize makes the same test on the way back.
    if (auto* controller = Engine::As<Core::TestBoardController>(obj)) coords = controller->coords;
}

void TestBoardControllerSO::Deserialize(Engine::Component* obj) {
    BoardControllerSO::Deserialize(obj);
    if (auto* controller = Engine::As<Core::TestBoardController>(obj)) controller->coords = coords;
}

}  // namespace Gemvale::Serialization
