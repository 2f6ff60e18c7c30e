#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// A level: one or more boards, played in order, and sometimes a limit that spans them all.
class LevelData : public Engine::Component {
public:
    virtual void InitComponent();
    virtual std::string GetLevelType() const;  // what its goals are

    const std::vector<Engine::Ref<BoardData>>& BoardDatas() const;
    bool IsMultiboard() const;  // has any board at all
    AbstractLoseCondition* GlobalLoseCondition() const;
    Data::LoseConditionSet* LoseConditionsSet() const;
    void SetLoseConditionsSet(Data::LoseConditionSet* value);
    AbstractLoseCondition* SearchGlobalLoseCondition() const;
    void SetAutoGenerateRandom(bool value);
    void AddBoardData(BoardData* boardData);

protected:
    mutable std::vector<Engine::Ref<BoardData>> boardDatas;
    mutable bool boardsLookedUp = false;
    Engine::Ref<AbstractLoseCondition> globalLoseCondition;
    Engine::Ref<Data::LoseConditionSet> loseConditionsSet;

private:
    BOOST_DESCRIBE_CLASS(LevelData, (Engine::Component), (LoseConditionsSet, SetLoseConditionsSet), (loseConditionsSet),
                         ())
};

}  // namespace Gemvale::Core::Data
