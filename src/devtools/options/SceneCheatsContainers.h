#pragma once

#include <limits>

#include "core/UseFramework.h"
#include "services/AbstractCheatsContainer.h"

class SequencePlayer;

// The debug panel's options on the title screen.
class HomeCheatsContainer : public AbstractCheatsContainer {
public:
    std::vector<Engine::DebugOption> Options() override;
    void Update() override {}
};

// Those of a level.
class GameCheatsContainer : public AbstractCheatsContainer {
public:
    enum class GravityCurve { Constant, Linear, EaseInOut };
    BOOST_DESCRIBE_NESTED_ENUM(GravityCurve, Constant, Linear, EaseInOut)

    std::vector<Engine::DebugOption> Options() override;
    void Update() override {}

private:
    void SetShowTilesCheats(bool value);
    void SetAccelerationCurve(GravityCurve value);
    MoveDefinition* Movement();  // none in a scene without a board

    bool isBoardStable = false;
    bool _showTilesCheats = false;
    Engine::Ref<MoveDefinition> moveDefinition;
    GravityCurve gravityCurve = GravityCurve::Linear;
};

// Those of the map.
class MapCheatsContainer : public AbstractCheatsContainer {
public:
    static constexpr float UPDATE_NODES_SECONDS = 1;

    // The places of its open nodes in its graph: "3, 5".
    static std::string GetCurrentNodes(const SequencePlayer* seqPlayer);
    // Gives every repaired item this variant, or its last one; -1 leaves each to chance.
    static void SetCustomizationSet(int setIdx);

    std::vector<Engine::DebugOption> Options() override;
    void Update() override;

private:
    float lastNodeUpdate = std::numeric_limits<float>::max();
    std::string currentNode;
    std::string currentNodeAnim;
};
