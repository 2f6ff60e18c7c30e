/*
 * Plans notifications when the game is paused and cancels them when it resumes. The waiting times
 * come from two functions that other systems set; each is asked anew at every pause, so the plan
 * follows the player's current state. Both kinds of notification end in ScheduleNotification,
 * which hands them to the device.
 */
#include "services/device/NotificationsScheduler.h"

#include "engine/register/Register.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "services/state/LocalizationManager.h"

REGISTER_ENUM(NotificationsScheduler::NotificationType, .As("NotificationsScheduler+NotificationType"))
REGISTER_CLASS(NotificationsScheduler)

std::function<std::int64_t()> NotificationsScheduler::secondsUntilLivesAreFull;
std::function<std::int64_t()> NotificationsScheduler::secondsUntilDailyReward;

namespace {

// Falls back to the given words when the key has no text. The localization must already exist, as
// its instance is used unchecked.
std::string TextOr(const char* key, const char* otherwise) {
    const auto* texts = LocalizationManager::Instance();
    return texts->HasKey(key) ? texts->GetText(key) : otherwise;
}

}  // namespace

// Cancelling on return also keeps the next pause from adding to an old plan.
void NotificationsScheduler::OnApplicationPause(bool paused) {
    if (paused) {
        ScheduleNotifications();
    } else {
        CancelAllNotifications();
    }
}

void NotificationsScheduler::ScheduleNotifications() {
    // A function nobody has set counts as 0 seconds, and so does nothing, just like lives that are
    // already full.
    if (const std::int64_t seconds = secondsUntilLivesAreFull ? secondsUntilLivesAreFull() : 0; seconds > 0) {
        ScheduleNotification(TextOr("NOTIFICATION_LIVESREFILL_TITLE", "Vardenne hotel"),
                             TextOr("NOTIFICATION_LIVESREFILL_MESSAGE", "Lives!"), seconds,
                             Engine::NameOf(NotificationType::LivesRefill));
    }
    if (const std::int64_t seconds = secondsUntilDailyReward ? secondsUntilDailyReward() : 0; seconds > 0) {
        const auto* texts = LocalizationManager::Instance();
        // Unlike the lives, this asks for its texts without a fallback. Its type is a plain
        // string, since the enum has no value for it.
        ScheduleNotification(texts->GetText("NOTIFICATION_DAILYREWARD_TITLE"),
                             texts->GetText("NOTIFICATION_DAILYREWARD_MESSAGE"), seconds, "DailyReward");
    }
}

void NotificationsScheduler::ScheduleNotification(const std::string& title, const std::string& message,
                                                  std::int64_t seconds, const std::string& type) {
    Engine::Notification notification;
    notification.type = type;
    notification.title = title;
    notification.message = message;
    // A delay counted from now, not a time of day.
    notification.seconds = seconds;
    notification.icon = "small_vardenne_icon";
    notification.smallIcon = "vardenne_hotel_icon";
    Engine::Device::Current().Schedule(notification);
}

void NotificationsScheduler::CancelAllNotifications() {
    Engine::Log::Info("<color=green>[NotificationsScheduler] Cancelling all notifications...</color>");
    Engine::Device::Current().CancelNotification("");
}
