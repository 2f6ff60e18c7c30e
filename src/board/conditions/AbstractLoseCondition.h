#pragma once

#include <functional>
#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data::Condition {

using ConditionCheckedCoroutine = std::function<Engine::Routine()>;

// The limit that a level is played against: moves or time.
class AbstractLoseCondition : public Engine::Component {
public:
    Engine::Event<> OnLoseChecked;  // once, until the player is granted more
    Engine::Event<> OnNewMove;
    ConditionCheckedCoroutine OnNewMoveCoroutine;  // what it gives is started with every move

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
    virtual std::string GetString() { return {}; }
    virtual std::string GetStringUnit() { return {}; }
    virtual std::string GetStringValue() { return {}; }
    virtual std::string GetLoseString() { return {}; }
    // Exactly so much is left from now on.
    virtual void UpdateCondition(int condition);
    virtual void DoWin() {}
    // Takes over a template's settings and children.
    virtual void InitWith(AbstractLoseCondition* other);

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
