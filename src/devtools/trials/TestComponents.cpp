/*
 * Runs single mechanisms of the game by hand: key presses search for matches or fly a tile,
 * starting writes JSON or logs a record's type, and two static functions play effects. The
 * components don't depend on each other. The static functions reach their settings through
 * instance, which is set when a TestEffectsManager is created.
 */
#include "devtools/trials/TestComponents.h"

#include <nlohmann/json.hpp>

#include "board/conditions/AbstractWinCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/FlyToTarget.h"
#include "effects/EffectNode.h"
#include "effects/EffectsManager.h"
#include "elements/DefaultTile.h"
#include "engine/input/Input.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"
#include "levelio/SerializableObject.h"
#include "levelio/Serializer.h"
#include "matching/finder/MatchesFinderByTiles.h"

REGISTER_CLASS(Gemvale::Core::Data::TestBoard)
REGISTER_CLASS(testanim)
REGISTER_CLASS(TestComponent4)
REGISTER_CLASS(TestEffectsManager)
REGISTER_CLASS(TestFindCustomSerializer)

namespace {

Engine::Action Switch(Engine::SceneObject* object, bool active) {
    // The object is handed over along with the lambda, which itself holds just a plain pointer to
    // it.
    return {object, [object, active] { object->SetActive(active); }};
}

}  // namespace

void Gemvale::Core::Data::TestBoard::OnUpdate() {
    if (!Engine::Input::KeyPressed(Engine::Key::F) || !Match3BoardGameLogic::IsInstanceValid()) return;
    // With a finder of another kind, the key does nothing.
    auto* finder = Engine::As<MatchesFinderByTiles>(Match3BoardGameLogic::Instance()->MatchesFinder);
    if (finder) finder->FindPossibleMatches();
}

void testanim::OnUpdate() {
    // The pivot was taken once in OnStart, so a later change of parent is not followed.
    if (!Engine::Input::KeyPressed(Engine::Key::N) || !moveTile || !pivot) return;
    GemvaleTools::MoveTweenActionWithPath(moveTile->Host(), pivot->Position(), timeTravel, 0.5f, 0.5f, [] {
        Engine::Log::Error("moved");
    }).SetEase(Engine::Ease::InOutQuad);
}

void TestComponent4::OnStart() {
    std::string name = Engine::NameOf(moveDirection);
    // Left is thus written as "left", so reading it back must not depend on case. The value()
    // there needs the name to be found.
    name.front() = char(std::tolower(name.front()));
    const std::string text = Engine::WriteJson(name);
    Engine::Log::Info(text);
    moveDirectionDest = Engine::ParseEnum<TileMoveDirection>(Engine::ParseJson(text).get<std::string>(), true).value();
    b = Engine::ParseJson(Engine::WriteJson(a)).get<int>();
}

void TestEffectsManager::TestAnimationEffect() {
    if (!instance || !instance->testTransform || !instance->testAnimationEffect) return;
    Engine::SceneObject* item = instance->testTransform;
    EffectsManager::Instance()->ExecuteAnimationEffect(item, instance->testAnimationEffect, Switch(item, false), {}, {},
                                                       {}, {}, Switch(item, true));
}

void TestEffectsManager::TestEffectNode() {
    if (!instance || !instance->testTransform || !instance->testEffectNode) return;
    Engine::SceneObject* item = instance->testTransform;
    // The two actions switch the same object, first off and then on again.
    EffectsManager::Instance()->ExecuteEffectNode(item, instance->testEffectNode, Switch(item, false),
                                                  Switch(item, true));
}

void TestFindCustomSerializer::OnStart() {
    const auto record = winCondition ? Gemvale::Serialization::Serializer::Serialize(winCondition) : nullptr;
    const auto* stored = record.get();
    // Looks up the class the record was really made as, not the base it is returned as. A null
    // record must not get to typeid, which would throw. "Null" is logged if there is no goal, no
    // record or no class found for it.
    const Engine::ClassInfo* type = stored ? Engine::Register::Find(typeid(*stored)) : nullptr;
    Engine::Log::Info(type ? type->name : "Null");
}
