#pragma once

#include "engine/content/Resources.h"
#include "engine/objects/Component.h"
#include "levelio/LevelRecords.h"

// Things with a little of every kind of member, on which level files and the merging of objects can be tried by hand.
namespace Gemvale::Serialization {

struct RefClassTest {
    int testInt = 15;

    BOOST_DESCRIBE_CLASS(RefClassTest, (), (testInt), (), ())
};

struct TestClass2 {
    int testInt = 25;

    BOOST_DESCRIBE_CLASS(TestClass2, (), (testInt), (), ())
};

class TestComponent1 : public Engine::Component {
public:
    std::string testString = "cosa";
    Engine::Ref<Engine::SceneObject> gameObjectTest2;

    BOOST_DESCRIBE_CLASS(TestComponent1, (Engine::Component), (testString, gameObjectTest2), (), ())
};

class TestCompponent2 : public Engine::Component {
public:
    int testInt = 50;

    BOOST_DESCRIBE_CLASS(TestCompponent2, (Engine::Component), (testInt), (), ())
};

class TestComponent3 : public Engine::Component {
public:
    float floatTest = 3;
    TestClass2 testClass2;

    BOOST_DESCRIBE_CLASS(TestComponent3, (Engine::Component), (floatTest, testClass2), (), ())
};

class TestComponentToCompare : public Engine::Component {
    BOOST_DESCRIBE_CLASS(TestComponentToCompare, (Engine::Component), (), (), ())
};

class TestComponentToCompareChild : public TestComponentToCompare {
public:
    int testIntInChild = 23;
    std::vector<Engine::Ref<Engine::Component>> testMonoArray;

    BOOST_DESCRIBE_CLASS(TestComponentToCompareChild, (TestComponentToCompare), (testIntInChild, testMonoArray), (), ())
};

class TestScriptableObject : public Engine::Asset {
public:
    int testInt = 21;

    BOOST_DESCRIBE_CLASS(TestScriptableObject, (Engine::Asset), (testInt), (), ())
};

// Logs what the merger makes of monoEnum.
class TestGameObjectMerger : public Engine::Component {
public:
    enum class TestEnum { HOLA, ADIOS };
    BOOST_DESCRIBE_NESTED_ENUM(TestEnum, HOLA, ADIOS)

    static void LogDictionary(const Engine::Json& dictionary);

    Engine::Ref<Engine::Component> orig, compared, destination, monoEnum;
    Engine::Ref<Core::Match3BoardPiece> boardPiece;
    TestEnum testEnum = TestEnum::HOLA;

    void OnStart() override;

    BOOST_DESCRIBE_CLASS(TestGameObjectMerger, (Engine::Component),
                         (orig, compared, destination, boardPiece, monoEnum, testEnum), (), ())
};

// The record of a TestBoardController. It is bound to no class, so the serializer never chooses it by itself.
class TestBoardControllerSO : public BoardControllerSO {
public:
    std::vector<Engine::Vector2> coords;

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

    BOOST_DESCRIBE_CLASS(TestBoardControllerSO, (BoardControllerSO), (coords), (), ())
};

}  // namespace Gemvale::Serialization
