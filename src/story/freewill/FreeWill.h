#pragma once

#include <optional>

#include "engine/objects/Routine.h"
#include "story/tasks/Task.h"

class Character;

// What a character does of their own accord: now and then one action, in the area of an open task. The map enables it
// while the player is free.
class FreeWill : public Engine::Component {
public:
    // Seconds before the first action, and after each.
    float minInitTime = 3;
    float maxInitTime = 5;
    float minSteadyTime = 5;
    float maxSteadyTime = 10;

    // That of one of the open tasks, and the same until it is disabled; none while there is no such task.
    Task::AreaInfo* GetCurrentArea();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void PrepareExecution() {}
    // One action. The area stays as long as the routine runs.
    virtual Engine::Routine Execute(Task::AreaInfo& areaInfo) = 0;

    // The story has no use for them at the moment.
    bool IsFree() const;

    Engine::Ref<Character> character;

private:
    Engine::Routine Do();

    std::optional<Task::AreaInfo> currentArea;
    Engine::RoutineHandle doCoroutine;

    BOOST_DESCRIBE_CLASS(FreeWill, (Engine::Component), (minInitTime, maxInitTime, minSteadyTime, maxSteadyTime), (),
                         ())
};

// Wanders from one thing to the next, and says what she thinks of it.
class FreeWalk : public FreeWill {
public:
    float sayProbability = 1;
    float sayDuration = 4;

    // Puts her on a starting point of her area, unless she is about already.
    void FindInitialPosition();

    void OnDisable() override;

protected:
    Engine::Routine Execute(Task::AreaInfo& areaInfo) override;

private:
    bool wanders = false;  // on a walk that she began herself

    BOOST_DESCRIBE_CLASS(FreeWalk, (FreeWill), (sayProbability, sayDuration), (), ())
};

// Base of those who keep their place, and let nobody push them from it.
class StayingFreeWill : public FreeWill {
public:
    void OnDisable() override;

protected:
    void PrepareExecution() override { EnableAgent(false); }

private:
    void EnableAgent(bool enable) const;

    BOOST_DESCRIBE_CLASS(StayingFreeWill, (FreeWill), (), (), ())
};

// Remarks on the area or on something in it, when the player can see who speaks.
class CompanionFreeSpeech : public StayingFreeWill {
public:
    float areaCommentProbability = 0.5f;
    float commentDuration = 3;

protected:
    Engine::Routine Execute(Task::AreaInfo& areaInfo) override;

private:
    bool Comment(Task::AreaInfo& areaInfo) const;

    BOOST_DESCRIBE_CLASS(CompanionFreeSpeech, (StayingFreeWill), (areaCommentProbability, commentDuration), (), ())
};

// Is content.
class PigWill : public StayingFreeWill {
protected:
    Engine::Routine Execute(Task::AreaInfo&) override { co_return; }

    BOOST_DESCRIBE_CLASS(PigWill, (StayingFreeWill), (), (), ())
};
