// Turning objects into maps of values, comparing such maps, and merging them back.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "core/Enumerations.h"
#include "core/GameObjectMerger.h"
#include "core/ReflectionUtils.h"
#include "engine/Game.h"
#include "engine/objects/Component.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace Gemvale::Serialization {
namespace {

using Core::Types::TileColorType;
using Engine::Json;
using namespace std::string_literals;

// A plain value inside RedCart, alone and in a list. BOOST_DESCRIBE_CLASS is what lets the merger
// see its members; one left out there would be missing from the maps.
struct Wheel {
    int spokes = 12;
    TileColorType color = TileColorType::Red;

    BOOST_DESCRIBE_CLASS(Wheel, (), (spokes, color), (), ())
};

class Cart : public Engine::Component {
public:
    int load = 1;
    float speed = 2;
    BOOST_DESCRIBE_CLASS(Cart, (Engine::Component), (load, speed), (), ())
};

// Has one member of each kind the merger treats differently: a list, an enumeration, a nested
// value, an engine vector, and references to components and objects, single and in a list.
class RedCart : public Cart {
public:
    std::vector<int> stops{1, 2, 3};
    TileColorType color = TileColorType::Red;
    Wheel wheel;
    std::vector<Wheel> spares;
    Engine::Vector3 place{1, 2, 3};
    Engine::Ref<Cart> follower;
    Engine::Ref<Engine::SceneObject> trailer;
    std::vector<Engine::Ref<Cart>> train;

    int Seats() const { return seats; }
    void SetSeats(int value) { seats = value; }

private:
    int seats = 4;
    // Seats and SetSeats together form one property, and the field seats is described as private.
    // Maps therefore hold "Seats", written after the fields, and not "seats".
    BOOST_DESCRIBE_CLASS(RedCart, (Cart),
                         (Seats, SetSeats, stops, color, wheel, spares, place, follower, trailer, train), (), (seats))
};

// An empty tag that gives the binding test a list of its own in Bindings.
struct Carries {};

class Merger : public testing::Test {
protected:
    void TearDown() override { Engine::Game::ResetAll(); }
    RedCart* NewCart() { return Engine::NewObject("Cart")->AddComponent<RedCart>(); }
    Engine::Log::Capture log;
    EngineJsonContractResolver resolver;
};

TEST_F(Merger, DifferencesOfMaps) {
    // An empty map means nothing differs, null that the two can't be compared, as when 2.0 meets
    // 2. Nested maps are reduced to what changed, while a list with any change is taken whole.
    const struct {
        const char *before, *after, *difference;
        // When true, maps with different keys at the top give null. When false, keys found on one
        // side are passed over: from a, b against b, c just b is compared.
        bool sameKeys = true;
    } cases[] = {
        {R"({"a":1,"b":2.0})", R"({"a":1,"b":2.0})", "{}"},
        {R"({"a":1,"b":2.0})", R"({"a":2,"b":2.0})", R"({"a":2})"},
        {R"({"a":1,"b":2.0})", R"({"a":1,"b":2})", "null"},
        {R"({"a":1})", R"({"b":1})", "null"},
        {R"({"a":1,"b":2})", R"({"b":3,"c":1})", R"({"b":3})", false},
        {R"({"m":{"x":1,"y":2}})", R"({"m":{"x":1,"y":3}})", R"({"m":{"y":3}})"},
        {R"({"m":{"x":1,"y":2}})", R"({"m":{"x":1}})", "{}"},
        {R"({"l":[1,2,3]})", R"({"l":[1,2,4]})", R"({"l":[1,2,4]})"},
        {R"({"l":[1,2,3]})", R"({"l":[1,2]})", R"({"l":[1,2]})"},
        {R"({"l":[{"x":1}]})", R"({"l":[{"x":1}]})", "{}"},
        {"null", R"({"a":1})", R"({"a":1})"},
        {R"({"a":1})", "null", "null"},
    };
    for (const auto& one : cases) {
        const Json diff = GameObjectMerger::GetDiffOfDictionaries(Engine::ParseJson(one.before),
                                                                  Engine::ParseJson(one.after), one.sameKeys);
        // Compared as text, which keeps 2.0 apart from 2.
        EXPECT_EQ(Engine::WriteJson(diff), one.difference) << one.before << " and " << one.after;
    }
}

TEST_F(Merger, AMapHoldsWhatTheGameDeclares) {
    RedCart* cart = NewCart();
    // Drops load and speed, which Cart declares, although the object itself is a RedCart.
    resolver.DeclaringTypesToIgnore = {Engine::ClassSlot<Cart>::info};
    const std::string all = Engine::WriteJson(GameObjectMerger::GetDictionaryOfParams(cart, resolver));
    EXPECT_EQ(all, R"({"stops":[1,2,3],"color":7,"wheel":{"spokes":12,"color":7},"spares":[],"Seats":4})")
        << "no engine values, no references, no field behind a property";
    // Ignoring Wheel removes the list of wheels too, not just the single one.
    resolver.TypesToIgnore = {Engine::ClassSlot<Wheel>::info};
    resolver.EnumsWithType = true;
    EXPECT_EQ(Engine::WriteJson(GameObjectMerger::GetDictionaryOfParams(cart, resolver)),
              R"({"stops":[1,2,3],"color":{"$enumType":"Gemvale.Core.Types.TileColorType","value":7},"Seats":4})");
}

TEST_F(Merger, ObjectsThatAMemberNamesAreFilledInPlace) {
    RedCart *from = NewCart(), *to = NewCart();
    for (RedCart* cart : {from, to}) {
        cart->trailer = NewCart()->Host();
        // The second entry is the cart itself, so writing and merging both have to cope with a
        // cycle.
        cart->train = {NewCart(), cart};  // leads back to itself
    }
    from->trailer->Get<Cart>()->load = 5;
    from->train[0]->load = 6;
    const std::string text = GameObjectMerger::GetDictionaryOfParamsString(from, resolver);
    // The merge changes the carts that the target already refers to; it doesn't swap in those of
    // the source.
    GameObjectMerger::MergeDiff(to, text, resolver);
    EXPECT_EQ(to->trailer->Get<Cart>()->load, 5) << text;
    EXPECT_EQ(to->train[0]->load, 6);
    to->train = {NewCart()};
    GameObjectMerger::MergeDiff(to, text, resolver);
    EXPECT_EQ(to->train[0]->load, 1) << "a list of another length is left alone";
    resolver.NamespacesToIgnore = {"Engine"};
    const Json without = GameObjectMerger::GetDictionaryOfParams(from, resolver);
    EXPECT_FALSE(without.contains("trailer") || without.contains("train"));
}

TEST_F(Merger, MembersAndEnumerationsAreKnownByName) {
    EXPECT_EQ(ReflectionUtils::GetMemberName(&Cart::speed), "speed");
    EXPECT_EQ(ReflectionUtils::ConvertEnum<Core::Types::TileCornerDirection>(TileColorType::None),
              Core::Types::TileCornerDirection::None);
    EXPECT_THROW(ReflectionUtils::ConvertEnum<Core::Types::TileType>(TileColorType::Red), std::invalid_argument);
    EXPECT_EQ(
        std::ranges::count(ReflectionUtils::GetAllEnumTypeNames("Gemvale.Core.Types"), "Gemvale.Core.Types.TileType"),
        1);
}

TEST_F(Merger, ADifferenceMakesOneObjectLikeTheOther) {
    RedCart* from = NewCart();
    from->stops = {4};
    from->wheel.spokes = 8;
    from->SetSeats(6);
    from->speed = 2.5f;
    RedCart* to = NewCart();
    // The first argument is the object to be changed, the second the one to resemble. Load is
    // equal in both and so is absent, and of the wheel just the spokes are written.
    const Json diff = GameObjectMerger::GetDiff(to, from, resolver);
    EXPECT_EQ(Engine::WriteJson(diff), R"({"speed":2.5,"stops":[4],"wheel":{"spokes":8},"Seats":6})");
    GameObjectMerger::MergeDiff(to, diff, resolver);
    EXPECT_EQ(GameObjectMerger::GetDiff(to, from, resolver), Json::object());
    EXPECT_EQ(to->Seats(), 6);
}

TEST_F(Merger, EnumerationsAndTagsOfOtherWriters) {
    const Json written = Engine::ParseJson(R"({
        "color": {"$enumType": "Gemvale.Core.Types.TileColorType", "value": 3},
        "load": {"$enumType": "System.Nothing", "value": 3},
        "stops": {"$type": "List", "$values": [5, 6]},
        "wheel": {"$type": "Map", "spokes": 9, "color": {"$enumType": "Gemvale.Core.Types.TileColorType", "value": 2}}})");
    // Without the flag the tagged value at the top stays an object, but the one nested in wheel
    // still becomes a plain 2.
    EXPECT_TRUE(GameObjectMerger::SanitizeDictionary(written, false)["color"].is_object());
    EXPECT_EQ(GameObjectMerger::SanitizeDictionary(written, false)["wheel"]["color"], 2);
    RedCart* cart = NewCart();
    GameObjectMerger::MergeDiff(cart, GameObjectMerger::SanitizeDictionary(written, true), resolver);
    EXPECT_EQ(cart->color, TileColorType::Blue);
    // The tag names no known enumeration, so the value 3 is passed over and load keeps its
    // default.
    EXPECT_EQ(cart->load, 1);
    EXPECT_EQ(cart->stops, (std::vector{5, 6}));
    EXPECT_EQ(cart->wheel.spokes, 9);
    EXPECT_EQ(cart->wheel.color, TileColorType::White);

    resolver.EnumsWithType = true;
    // With EnumsWithType the merge reads the tagged form directly and goes by its value, even
    // under an unknown type name. Keys that match no visible member are skipped without an
    // exception.
    GameObjectMerger::MergeDiff(
        cart, R"({"color": {"$enumType": "Whatever", "value": 1}, "Seats": 9, "seats": 1, "nobody": 1})"s, resolver);
    EXPECT_EQ(cart->color, TileColorType::Pink);
    EXPECT_EQ(cart->Seats(), 9) << "the field behind it can't be named";
}

TEST_F(Merger, WrongValuesAreToldToTheCaller) {
    RedCart* cart = NewCart();
    // In turn: text for a number, a fraction for an int, a number that is no colour, a number for
    // a list, and broken JSON.
    for (const char* text : {R"({"load": "many"})", R"({"load": 1.5})", R"({"color": 77})", R"({"stops": 3})", "{"}) {
        EXPECT_THROW(GameObjectMerger::MergeDiff(cart, std::string(text), resolver), Engine::ContentError) << text;
    }
    // Empty text and a missing target are different: they are logged and the call returns without
    // throwing.
    GameObjectMerger::MergeDiff(cart, ""s, resolver);
    GameObjectMerger::MergeDiff(nullptr, "{}"s, resolver);
    EXPECT_TRUE(log.Contains("[GameObjectMerger] serialized info to populate is EMPTY"));
    EXPECT_TRUE(log.Contains("[GameObjectMerger] objectToMerge is NULL"));
}

TEST_F(Merger, TheNearestBindingServesAClass) {
    using namespace ReflectionUtils;
    auto& bindings = Bindings<Carries>();
    // The first function of a pair gives the answer, the second the class it serves. RedCart has
    // no entry, so the one for its base Cart is found; Wheel is an answer here, not a served
    // class, and gets null.
    bindings = {{[] { return Engine::ClassSlot<Wheel>::info; }, [] { return Engine::ClassSlot<Cart>::info; }}};
    EXPECT_EQ(FindCustomAttributeWithType<Carries>(Engine::ClassSlot<RedCart>::info), Engine::ClassSlot<Wheel>::info);
    EXPECT_EQ(FindCustomAttributeWithType<Carries>(Engine::ClassSlot<Wheel>::info), nullptr);
    EXPECT_EQ(GetDefaultEnumValue("Gemvale.Core.Data.PropertyType"), 0) << "negative values count as the largest";
    EXPECT_EQ(GetEnumType("PropertyType"), nullptr) << "full names only";
}

}  // namespace
}  // namespace Gemvale::Serialization

// Registered outside the namespaces, hence the full names. The unnamed namespace is no obstacle,
// as its members can be named through the enclosing one within the same source.
REGISTER_CLASS(Gemvale::Serialization::Wheel)
REGISTER_CLASS(Gemvale::Serialization::Cart)
REGISTER_CLASS(Gemvale::Serialization::RedCart)
