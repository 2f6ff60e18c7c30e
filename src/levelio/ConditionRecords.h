#pragma once

#include "levelio/SerializableObject.h"

namespace Gemvale::Serialization {

class BoardDataSO;

// The limit of a board or a level. One by moves keeps its values in the map of further members.
class AbstractLoseConditionSO : public SerializableObjectWithDataSet {
public:
    void Deserialize(Engine::Component* obj) override;

protected:
    std::string SerializeId(Engine::Component* obj) override;

private:
    BOOST_DESCRIBE_CLASS(AbstractLoseConditionSO, (SerializableObjectWithDataSet), (), (), ())
};

class RescueLoseConditionSO : public AbstractLoseConditionSO {
public:
    float maxMoves = 0;
    bool checkMoves = false;

protected:
    std::vector<KeyMember> Keys() const override;

private:
    BOOST_DESCRIBE_CLASS(RescueLoseConditionSO, (AbstractLoseConditionSO), (maxMoves, checkMoves), (), ())
};

class TimeLoseConditionSO : public AbstractLoseConditionSO {
public:
    float maxTime = 0;
    float notifyInterval = 0;

protected:
    std::vector<KeyMember> Keys() const override;

private:
    BOOST_DESCRIBE_CLASS(TimeLoseConditionSO, (AbstractLoseConditionSO), (maxTime, notifyInterval), (), ())
};

// The goal of a board.
class AbstractWinConditionSO : public SerializableObjectWithDataSet {
public:
    bool isCombined = false;
    bool isOptional = false;
    bool isCompleted = false;

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;
    // For authors: how much the board gives to ask for.
    virtual void CalculateObjectives(const BoardDataSO& /*board*/) {}

protected:
    std::string SerializeId(Engine::Component* obj) override;

private:
    BOOST_DESCRIBE_CLASS(AbstractWinConditionSO, (SerializableObjectWithDataSet), (isCombined, isOptional, isCompleted),
                         (), ())
};

class CombinedWinConditionSO : public AbstractWinConditionSO {
public:
    std::optional<std::vector<std::shared_ptr<AbstractWinConditionSO>>> conditions;

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

    BOOST_DESCRIBE_CLASS(CombinedWinConditionSO, (AbstractWinConditionSO), (conditions), (), ())
};

class DestroyTileWinConditionSO : public AbstractWinConditionSO {
public:
    Types::TileType tileType = Types::TileType::NORMAL;
    TileColorType tileColor = TileColorType::None;
    int groupColor = -1;
    int minTiles = 0;
    bool checkTileColor = false;
    bool checkTileType = false;
    bool checkRemove = false;  // has no meaning any more

protected:
    std::vector<KeyMember> Keys() const override;

private:
    BOOST_DESCRIBE_CLASS(DestroyTileWinConditionSO, (AbstractWinConditionSO),
                         (tileType, tileColor, groupColor, minTiles, checkTileColor, checkTileType, checkRemove), (),
                         ())
};

}  // namespace Gemvale::Serialization

class QP_DestroyHoneyBoardPieceWinConditionSO : public Gemvale::Serialization::AbstractWinConditionSO {
public:
    int minHoneyDestroyed = 0;

    // All the honey that the board's pots will pour over its honey cells.
    void CalculateObjectives(const Gemvale::Serialization::BoardDataSO& board) override;

protected:
    std::vector<KeyMember> Keys() const override;

private:
    BOOST_DESCRIBE_CLASS(QP_DestroyHoneyBoardPieceWinConditionSO, (Gemvale::Serialization::AbstractWinConditionSO),
                         (minHoneyDestroyed), (), ())
};
