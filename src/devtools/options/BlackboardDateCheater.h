#pragma once

#include <optional>

#include "engine/objects/Component.h"

// Another date for trying out what the player waits for. It is switched off in all builds: it ends itself when it is
// made. Times are UTC, in the clock's ticks.
class BlackboardDateCheater : public Engine::Component {
public:
    enum class Mode { Remote, Local, Custom };
    BOOST_DESCRIBE_NESTED_ENUM(Mode, Remote, Local, Custom)

    static std::optional<std::int64_t> OverridenDate();

    Mode mode = Mode::Remote;
    std::optional<std::int64_t> overridenDate;

    void OnCreate() override;

private:
    static inline std::optional<std::int64_t> dateStart;
    static inline Engine::Ref<BlackboardDateCheater> dateCheater;

    BOOST_DESCRIBE_CLASS(BlackboardDateCheater, (Engine::Component), (mode, overridenDate), (), ())
};
