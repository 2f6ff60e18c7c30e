#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data::Condition {

// The limit that a level is played against: moves or time.
class AbstractLoseCondition : public Engine::Component {
public:
    Engine::Event<> OnLoseChecked;  // once, until the player is granted more
    Engine::Event<> OnNewMove;

    bool IsPaused() const { return paused; }
    Data::LoseConditionSet* LoseConditionsSet() const;
    void SetLoseConditionsSet(Data::LoseConditionSet* value);

    virtual void InitComponent() {}
    virtual bool Check() = 0;
    virtual void Pause(bool pause) { paused = pause; }
    virtual void NewMove();
    virtual std::string GetCurrentStatusString();
    virtual std::string GetLoseCondTypeDescription();
    virtual int GetLoseCondLeft() { return 0; }
    // Exactly so much is left from now on.
    virtual void UpdateCondition(int condition);
    virtual void DoWin() {}

    void RaiseOnLoseChecked();

protected:
    Engine::Ref<Data::LoseConditionSet> loseConditionsSet;
    bool raisedLoseEvent = false;
    bool paused = true;

private:
    BOOST_DESCRIBE_CLASS(AbstractLoseCondition, (Engine::Component), (LoseConditionsSet, SetLoseConditionsSet),
                         (loseConditionsSet), ())
};

}  // namespace Gemvale::Core::Data::Condition
