#include "flow/economy/LivesSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/system/Clock.h"
#include "engine/ui/Text.h"
#include "services/TimeSpanExtensions.h"
#include "services/device/NotificationsScheduler.h"
#include "services/outside/Analytics.h"
#include "services/state/DataStore.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(LivesSystem::Data, .As("LivesSystem+Data"))
REGISTER_CLASS(LivesSystem::Data::LiveSystem, .As("LivesSystem+Data+LiveSystem"))
REGISTER_CLASS(LiveTimeInfiniteLives)

namespace {

constexpr const char* StoreKey = "LiveSystemData";
constexpr int DefaultRefillTime = 1800;
// Limits for what the tables say: the time for all lives must fit into the clock's ticks.
constexpr int LongestRefillTime = 365 * 24 * 3600;
constexpr int MostLives = 1000;

std::optional<LivesSystem::Data> data;
std::optional<LivesSystem> current;
std::string currentContext = "normalLives";
const Engine::Game::Reset forgetsLives([] {
    data.reset();
    current.reset();
    currentContext = "normalLives";
});

std::int64_t Now() {
    return PellwynBlackboard::NowLocal();
}
std::int64_t Ticks(double seconds) {
    return std::llround(seconds * double(Engine::Clock::TicksPerSecond));
}

// The remote table comes after the lives were first asked for, and may have other numbers.
void FollowRemoteTweaks() {
    static Engine::Ref<TweaksSystem> followed;
    TweaksSystem* tweaks = TweaksSystem::Instance();
    if (!tweaks || followed == tweaks) return;
    followed = tweaks;
    tweaks->OnRemoteTweaksLoaded.Add(tweaks, [] { current.reset(); });
}

const Engine::Game::Startup connectLives([] {
    NotificationsScheduler::secondsUntilLivesAreFull = [] {
        return LivesSystem::Instance().TimeUntilFull() / Engine::Clock::TicksPerSecond;
    };
    Analytics::addLives = [](Engine::Json& parameters) {
        parameters["userLives"] = LivesSystem::Instance().Lives();
        parameters["infiniteLivesTime"] =
            std::lrint(double(LivesSystem::GetInfiniteLivesPeriod()) / double(Engine::Clock::TicksPerSecond) / 60);
    };
});

}  // namespace

LivesSystem::Data& LivesSystem::Data::Instance() {
    if (!data) {
        PellwynBlackboard::Instance();  // the save game may know of later lives than the settings
        data.emplace();
        DataStore::LoadFromPlayerPrefs(StoreKey, *data);
    }
    return *data;
}

void LivesSystem::Data::Save() const {
    Savegame::Current().SaveIntoSettings(Engine::ToJson(*this), StoreKey);
}

LivesSystem::LivesSystem(const std::string& context) {
    if (const TweaksSystem* tweaks = TweaksSystem::Instance()) {
        maxLives = std::clamp(tweaks->TryGetIntValue("MaxLives", maxLives), 0, MostLives);
        // The table may come from outside; no life can come back in no time.
        const int refillTime = tweaks->TryGetIntValue("LifeRefillTime", DefaultRefillTime);
        rechargingSpeed = float(refillTime < 1 ? DefaultRefillTime : std::min(refillTime, LongestRefillTime));
    }
    const auto& pools = Data::Instance().liveSystems;
    if (const auto pool = pools.find(context); pool != pools.end()) {
        lastTimeEmpty = pool->second.lastTimeEmpty;
        extraLives = pool->second.extraLives;
    }
}

LivesSystem& LivesSystem::Instance() {
    if (!current) {
        current = LivesSystem(currentContext);
        FollowRemoteTweaks();
    }
    current->FollowCorrectedClock();
    return *current;
}

// A life that was lost while the clock was ahead would stay away until then. At worst all are gone now, and come back
// in their usual time.
void LivesSystem::FollowCorrectedClock() {
    const std::int64_t now = Now();
    if (lastTimeEmpty <= now) return;
    lastTimeEmpty = now;
    Save();
}

bool LivesSystem::CanPlay() {
    return InfiniteLives() || Instance().Lives() > 0;
}

const std::string& LivesSystem::CurrentContext() {
    return currentContext;
}

void LivesSystem::SetCurrentContext(const std::string& value) {
    if (value == currentContext) return;
    currentContext = value;
    current.reset();
}

int LivesSystem::Lives() const {
    const double elapsed = double(Now() - lastTimeEmpty) / double(Engine::Clock::TicksPerSecond);
    const auto periods = std::int64_t(elapsed / double(rechargingSpeed));
    return extraLives + int(std::clamp<std::int64_t>(periods, 0, maxLives));
}

void LivesSystem::SetLives(int value) {
    lastTimeEmpty = Now() + Ticks(-rechargingSpeed * float(value));
    extraLives = std::max(0, value - maxLives);
}

bool LivesSystem::Consume(int units) {
    if (InfiniteLives()) return true;
    if (Lives() < 1) return false;
    if (units >= 1 && extraLives >= 1) {
        const int taken = std::min(units, extraLives);
        extraLives -= taken;
        units -= taken;
    }
    if (units >= 1) {
        const int lives = Lives();
        if (lives == maxLives) {
            // However long they had been full, the next life begins to come now.
            lastTimeEmpty = Now() + Ticks(-rechargingSpeed * float(lives - units));
        } else {
            lastTimeEmpty += Ticks(rechargingSpeed * float(units));
        }
    }
    Save();
    return true;
}

void LivesSystem::AddLives(int units) {
    const int missing = maxLives - (Lives() - extraLives);
    const int recharged = std::min(units, missing);
    extraLives += units - recharged;
    if (recharged >= 1) lastTimeEmpty -= Ticks(rechargingSpeed * float(recharged));
    Save();
}

void LivesSystem::Fill() {
    if (Lives() < maxLives) AddLives(maxLives - Lives());
}

std::int64_t LivesSystem::TimeUntilNextDelivery() const {
    if (Lives() >= maxLives) return 0;
    const std::int64_t now = Now();
    const std::int64_t period = Ticks(rechargingSpeed);
    // One that comes at this very moment is counted already.
    const std::int64_t periods = now < lastTimeEmpty ? 0 : (now - lastTimeEmpty) / period + 1;
    return lastTimeEmpty + periods * period - now;
}

std::int64_t LivesSystem::TimeUntilFull() const {
    return std::max<std::int64_t>(0, lastTimeEmpty + Ticks(rechargingSpeed * float(maxLives)) - Now());
}

void LivesSystem::Save() const {
    Data& stored = Data::Instance();
    stored.liveSystems[currentContext] = {lastTimeEmpty, extraLives};
    stored.Save();
}

bool LivesSystem::InfiniteLives() {
    return InfiniteLivesEndTime() > Now();
}

std::int64_t LivesSystem::InfiniteLivesEndTime() {
    return Data::Instance().infiniteLivesEndTime;
}

std::int64_t LivesSystem::GetInfiniteLivesPeriod() {
    return InfiniteLives() ? InfiniteLivesEndTime() - Now() : 0;
}

void LivesSystem::AddInfiniteLivesPeriod(int secondsToAdd, bool debug) {
    Data& stored = Data::Instance();
    const std::int64_t begin = InfiniteLives() && !debug ? stored.infiniteLivesEndTime : Now();
    stored.infiniteLivesEndTime = begin + secondsToAdd * Engine::Clock::TicksPerSecond;
    // When it is over, all lives are there.
    for (auto& [context, pool] : stored.liveSystems) pool.lastTimeEmpty = 0;
    current.reset();
    stored.Save();
}

std::string LivesSystem::GetTimerString(std::int64_t span) {
    return TimeSpanExtensions::ToString(span);
}

void LiveTimeInfiniteLives::OnStart() {
    if (auto* label = Get<Engine::Text>()) {
        label->SetContent(LivesSystem::GetTimerString(LivesSystem::GetInfiniteLivesPeriod()));
    }
}

void LiveTimeInfiniteLives::OnUpdate() {
    if (LivesSystem::InfiniteLives()) OnStart();
}
