/*
 * Holds the settings and state of a time limit that OnUpdate drives, with two static events that
 * carry its ticks and its end to listeners.
 */
#pragma once

#include "board/conditions/AbstractLoseCondition.h"

namespace Gemvale::Core::Data::Condition {

// A time in seconds, which stands still while it is paused.
class TimeLoseCondition : public AbstractLoseCondition {
public:
    // Shared by all time limits, so a listener tells them apart by the argument.
    static inline Engine::Event<TimeLoseCondition*> OnTimeUpdated;
    static inline Engine::Event<TimeLoseCondition*> OnTimeOver;

    float MaxTime = 60;
    // Seconds of running time between two updates; it also sets how often the end is looked for.
    float NotifyInterval = 1;
    // Set by StartTimer and cleared when the time is up; while it is false, OnUpdate does nothing.
    bool IsEnabled = false;
    float TimeFromLastNotify = 0;

    float TimeLeft() const { return timeLeft; }
    void SetTimeLeft(float value) { timeLeft = value; }

    void OnUpdate() override;
    void InitComponent() override;
    bool Check() override;
    std::string GetLoseCondTypeDescription() override;
    int GetLoseCondLeft() override;
    void UpdateCondition(int condition) override;  // 0 leaves the time that the restart has given
    void DoWin() override;
    void InitWith(AbstractLoseCondition* other) override;

    virtual void HandleOnStartGame();
    virtual void StartTimer();
    virtual void NotifyUpdate();
    virtual void NotifyTimeOver();

protected:
    float timeLeft = 0;

private:
    BOOST_DESCRIBE_CLASS(TimeLoseCondition, (AbstractLoseCondition), (TimeLeft, SetTimeLeft, MaxTime, NotifyInterval),
                         (timeLeft), ())
};

}  // namespace Gemvale::Core::Data::Condition
