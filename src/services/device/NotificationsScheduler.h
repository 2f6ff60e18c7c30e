#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/objects/Component.h"

// Tells the player of new lives and rewards while the game is in the background.
class NotificationsScheduler : public Engine::Component {
public:
    enum class NotificationType { LivesRefill };
    BOOST_DESCRIBE_NESTED_ENUM(NotificationType, LivesRefill)

    // Seconds until there is something to tell; nothing is told for 0 and less. Set by the lives and the daily reward.
    static std::function<std::int64_t()> secondsUntilLivesAreFull;
    static std::function<std::int64_t()> secondsUntilDailyReward;

    void OnApplicationPause(bool paused) override;

private:
    void ScheduleNotifications();
    void ScheduleNotification(const std::string& title, const std::string& message, std::int64_t seconds,
                              const std::string& type);
    void CancelAllNotifications();

    BOOST_DESCRIBE_CLASS(NotificationsScheduler, (Engine::Component), (), (), ())
};
