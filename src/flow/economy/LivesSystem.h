#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// The player's lives. Nothing counts them: how many there are follows from one stored moment and the clock, so they
// come back while the game is closed. All moments and spans are in the clock's ticks, UTC.
class LivesSystem {
public:
    // What is kept among the settings.
    struct Data {
        // The lives of one context.
        struct LiveSystem {
            std::int64_t lastTimeEmpty = 0;
            int extraLives = 0;

            BOOST_DESCRIBE_CLASS(LiveSystem, (), (lastTimeEmpty, extraLives), (), ())
        };

        std::int64_t infiniteLivesEndTime = 0;
        std::map<std::string, LiveSystem> liveSystems;  // by context

        static Data& Instance();
        void Save() const;

        BOOST_DESCRIBE_CLASS(Data, (), (infiniteLivesEndTime, liveSystems), (), ())
    };

    // Of the current context. Ask for it anew each time: it is made again when infinite lives are given.
    static LivesSystem& Instance();
    static const std::string& CurrentContext();
    static void SetCurrentContext(const std::string& value);

    // Whether a level can be begun.
    static bool CanPlay();
    int Lives() const;
    // Kept by the next Save, Consume or AddLives.
    void SetLives(int value);
    int MaxLives() const { return maxLives; }  // more than these don't come by themselves
    // False when none was left. Infinite lives are never taken.
    bool Consume(int units);
    void AddLives(int units);
    void Fill();
    std::int64_t TimeUntilNextDelivery() const;
    std::int64_t TimeUntilFull() const;
    void Save() const;

    static bool InfiniteLives();
    static std::int64_t InfiniteLivesEndTime();
    static std::int64_t GetInfiniteLivesPeriod();  // what is left of it
    // Prolongs a period that is running, unless debug asks for exactly so many seconds from now.
    static void AddInfiniteLivesPeriod(int secondsToAdd, bool debug);
    static std::string GetTimerString(std::int64_t span);

private:
    explicit LivesSystem(const std::string& context);
    void FollowCorrectedClock();

    std::int64_t lastTimeEmpty = 0;  // when the lives that come by themselves were none, or would have been
    int extraLives = 0;              // beyond maxLives
    int maxLives = 5;
    float rechargingSpeed = 1800;  // seconds for each
};

// What is left of the time with infinite lives.
class LiveTimeInfiniteLives : public Engine::Component {
public:
    void OnStart() override;
    void OnUpdate() override;

    BOOST_DESCRIBE_CLASS(LiveTimeInfiniteLives, (Engine::Component), (), (), ())
};
