#pragma once

#include <cstdint>
#include <optional>

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "services/TimeSpanExtensions.h"

// Counts down to a moment, second by second.
class UICountdownText : public Engine::Component {
public:
    // In the clock's ticks.
    void Init(std::int64_t ticks);

    void OnCreate() override;
    void OnEnable() override { StartTicking(); }
    void OnDisable() override { updateCoroutine.Stop(); }

private:
    void StartTicking();
    void Show();
    Engine::Routine Tick();

    TimeSpanExtensions::TimerFormat format = TimeSpanExtensions::TimerFormat::CountdownDefault;
    std::optional<std::int64_t> timeSpan;  // what is left
    Engine::RoutineHandle updateCoroutine;

    BOOST_DESCRIBE_CLASS(UICountdownText, (Engine::Component), (), (), (format))
};
