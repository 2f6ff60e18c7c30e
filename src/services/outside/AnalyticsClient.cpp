/*
 * Holds the one current analytics client and provides a default that writes events to a local log.
 * Current makes that default on first use, unless Use has put another in its place. Both the
 * client and its started state last until the game is reset.
 */
#include "services/outside/AnalyticsClient.h"

#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/register/JsonText.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "engine/system/Settings.h"
#include "services/outside/LocalLog.h"

namespace {

std::unique_ptr<AnalyticsClient>& Slot() {
    // Never deleted, so that the slot can still be reached while static objects are destroyed at
    // exit.
    static auto* const client = new std::unique_ptr<AnalyticsClient>();
    return *client;
}
const Engine::Game::Reset forgetsClient([] { Slot().reset(); });

}  // namespace

AnalyticsClient& AnalyticsClient::Current() {
    if (!Slot()) Slot() = std::make_unique<AnalyticsClient>();
    return *Slot();
}

void AnalyticsClient::Use(std::unique_ptr<AnalyticsClient> client) {
    // Destroys the former client with its listeners, so references from Current must not be kept
    // across this call. After a null pointer, Current makes the default again.
    Slot() = std::move(client);
}

void AnalyticsClient::Start(const std::string&, bool) {
    hasStarted = true;
    // Raised before Start returns; false, as nothing was remembered from an earlier run.
    OnConfiguration(false);
}

std::string AnalyticsClient::UserId() const {
    constexpr const char* key = "Analytics_userId";
    // Made once and stored, so the player keeps the same id in later runs.
    if (!Engine::Settings::Has(key)) Engine::Settings::SetText(key, Engine::Random::Guid());
    return Engine::Settings::GetText(key);
}

void AnalyticsClient::RecordEvent(const std::string& name, const Engine::Json& parameters) {
    const Engine::Json event{
        {"time", Engine::Clock::ToText(Engine::Clock::Utc())}, {"event", name}, {"parameters", parameters}};
    AppendToLocalLog("analytics.log", Engine::WriteJson(event));
}

void AnalyticsClient::RecordEvent(const std::string& name, const Engine::Json& parameters, const GameParameters&) {
    // Records the event like any other; the callback isn't called here.
    RecordEvent(name, parameters);
}
