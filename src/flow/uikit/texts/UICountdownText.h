#pragma once

#include <cstdint>
#include <optional>

#include "engine/objects/Component.h"
#include "services/TimeSpanExtensions.h"

// Counts down to a moment, by the player's clock: the game's own stands still while nobody looks.
class UICountdownText : public Engine::Component {
public:
    // In the clock's ticks.
    void Init(std::int64_t ticks);

    void OnCreate() override;
    void OnUpdate() override;

private:
    TimeSpanExtensions::TimerFormat format = TimeSpanExtensions::TimerFormat::CountdownDefault;
    std::optional<std::int64_t> endTime;

    BOOST_DESCRIBE_CLASS(UICountdownText, (Engine::Component), (), (), (format))
};
