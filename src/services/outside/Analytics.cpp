/*
 * Gathers what the player does into named events and hands them to the AnalyticsClient. Load adds
 * the component and calls Init, which enables recording and has the client started on the next
 * frame. The specific log methods shape their parameters and pass through Log, which adds the
 * player's state; attribution takes its own way, with the common parameters alone. Callers
 * elsewhere can use the static LogEvent, which does nothing without an instance.
 */
#include "services/outside/Analytics.h"

#include <nlohmann/json.hpp>

#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/outside/AnalyticsClient.h"
#include "services/outside/AttributionClient.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(Analytics, .Single())
REGISTER_CLASS(DeltaDNAAnalytics)

Engine::Event<> DeltaDNAAnalytics::OnSdkInitDDNA;
// May stay unset; PlayerParameters then reports zero lives.
std::function<void(Engine::Json&)> Analytics::addLives;

namespace {

Engine::Json CommonParameters() {
    return {{"clientVersion", Engine::Device::Current().application.version}, {"platform", "android"}};
}

// The service takes at most 72 characters.
std::string Cut(const std::string& text) {
    return text.size() > 72 ? text.substr(0, 71) : text;
}

}  // namespace

// The environment must be settled before InitSDK, because StartClient reads it later. Only a debug
// build writes the text log and reports as DEVELOPMENT.
void Analytics::Init(bool) {
    analyticsEnabled = true;
    if (Engine::IsDebugBuild()) {
        logEnabled = true;
        environment = AppEnvironment::DEVELOPMENT;
    }
    InitSDK();
}

void Analytics::Log(const std::string& text) const {
    if (logEnabled) Engine::Log::Info(text);
}

void Analytics::LogEvent(const std::string& eventName, const Engine::Json& parameters) {
    if (Analytics* analytics = Instance()) analytics->Log(eventName, parameters);
}

std::string Analytics::NextLevelAnalyticsName() {
    return Engine::Format("Level_{0:0000}", Savegame::Current().GetNextLevel());
}

// Needs a living blackboard, unlike PlayerParameters, which copes without one.
std::string Analytics::NextRealLevelAnalyticsName() {
    return Engine::Format("Level_{0:0000}", PellwynBlackboard::Instance()->NextLevelRealIndex());
}

Engine::Json Analytics::PlayerParameters() {
    Engine::Json parameters = CommonParameters();
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    // The last level finished in the normal progression: when level 7 is next, this is 6. Without
    // a blackboard it is -999, which can't be mistaken for a level.
    parameters["userLevel"] =
        blackboard ? blackboard->savegame.GetNextLevel(Savegame::GameContext::NormalProgression) - 1 : -999;
    const Engine::Scene* scene = Engine::ActiveScene();
    parameters["userLocation"] = scene ? scene->Name() : "";
    parameters["userLives"] = 0;
    parameters["infiniteLivesTime"] = 0;
    // Called after the zeros are set, so that it can overwrite them.
    if (addLives) addLives(parameters);
    parameters["resourceBalanceSC"] = blackboard ? blackboard->savegame.coins : 0;
    parameters["resourceBalanceStars"] = blackboard ? blackboard->savegame.starsCount : 0;
    const auto* tweaks = TweaksSystem::Instance();
    parameters["currentTweaksConfig"] = tweaks ? tweaks->CurrentConfigName() : "";
    return parameters;
}

// Returns the object it was given, even when that is none or the component couldn't be added.
Engine::SceneObject* DeltaDNAAnalytics::Load(Engine::SceneObject* object, bool testMode) {
    if (object) {
        if (auto* analytics = object->AddComponent<DeltaDNAAnalytics>()) analytics->Init(testMode);
    }
    return object;
}

void DeltaDNAAnalytics::OnStart() {
    // Conversion data that arrives before this subscription doesn't reach this component.
    AttributionClient::OnConversionData.Add(this, &DeltaDNAAnalytics::LogAttributionEvent);
}

void DeltaDNAAnalytics::InitSDK() {
    // A client that is already running is left alone, so a second component neither starts it
    // again nor listens to its configuration.
    if (!AnalyticsClient::Current().HasStarted()) {
        MonoBehaviorExtensions::DoOnNextFrame(this, {this, &DeltaDNAAnalytics::StartClient});
    }
}

void DeltaDNAAnalytics::StartClient() {
    const auto* configuration = Engine::Load<Engine::TextAsset>("ddna_configuration");
    if (!configuration) Engine::Log::Error("[DeltaDNAAnalytics] DDNA config xml not found");
    // A missing configuration is logged but doesn't stop the start; the client gets an empty text
    // and uses its own.
    AnalyticsClient& client = AnalyticsClient::Current();
    // Subscribes before Start, because the client may raise this event within that very call.
    client.OnConfiguration.Add(this, [](bool) { OnSdkInitDDNA(); });
    client.Start(configuration ? configuration->text : "", environment == AppEnvironment::DEVELOPMENT);
}

// Exceptions end here, so an event that can't be built or recorded costs a line in the log and
// doesn't disturb the game.
void DeltaDNAAnalytics::Log(const std::string& eventName, const Engine::Json& parameters) {
    try {
        if (!eventName.empty() && analyticsEnabled) {
            Engine::Json all = PlayerParameters();
            // The event's own parameters come last and win over the player's where names are
            // equal.
            for (const auto& [name, value] : parameters.items()) all[name] = value;
            AnalyticsClient::Current().RecordEvent(eventName, all);
        }
        Log("[Analytics] Logging event: " + eventName);
    } catch (const std::exception&) {
        Log("[Analytics] Error Logging event: " + eventName);
    }
}

// The service's fields for the interface are filled with "none", as a tutorial step belongs to no
// button.
void DeltaDNAAnalytics::LogFtueInteraction(const std::string& step) {
    Log("ftueInteraction", {{"ftueStep", step}, {"UIAction", "none"}, {"UIName", "none"}, {"UIType", "none"}});
}

void DeltaDNAAnalytics::LogUIInteraction(const std::string& action, const std::string& name,
                                         const std::string& location) {
    Log("uiInteraction", {{"UIAction", action}, {"UIName", name}, {"UIType", "button"}, {"UILocation", location}});
}

void DeltaDNAAnalytics::LogVCTransaction(const std::string& name, const std::vector<Engine::Json>& rewards,
                                         int coinsSpent) {
    // One currency wrapped in an object of its own; below it becomes the single entry of an array,
    // beside the list of received items.
    const Engine::Json coins{{"virtualCurrency",
                              {{"virtualCurrencyName", "Coins"},
                               {"virtualCurrencyType", "SoftCoin"},
                               {"virtualCurrencyAmount", coinsSpent}}}};
    Log("transaction", {{"transactionName", name},
                        {"transactionType", "PURCHASE"},
                        {"productsReceived", {{"items", Engine::Json(rewards)}}},
                        {"productsSpent", {{"virtualCurrencies", Engine::Json::array({coins})}}}});
}

// Translates the attribution's keys into the names of the event. Missing keys read as empty text,
// so the data may be incomplete.
void DeltaDNAAnalytics::LogAttributionEvent(const std::map<std::string, std::string>& conversionData) {
    if (!analyticsEnabled) return;
    attributionData = conversionData;
    const auto text = [&](const char* key) {
        const auto found = conversionData.find(key);
        return found == conversionData.end() ? std::string() : found->second;
    };
    const std::string status = text("status"), source = text("media_source");
    Engine::Json event = CommonParameters();
    // Case and surrounding spaces don't matter: " Organic " gives ORGANIC, and so does a missing
    // status. Anything else, such as "Non-organic", gives NON-ORGANIC.
    event["attributionStatus"] =
        status.empty() || Engine::ToLower(Engine::Trim(status)) == "organic" ? "ORGANIC" : "NON-ORGANIC";
    // Text that can't be read as a yes or no counts as false.
    event["isSocialNetwork"] = Engine::ParseBool(text("is_social")).value_or(false);
    event["mediaSource"] = source;
    event["campaign"] = text("campaign");
    if (conversionData.contains("adset_id")) event["adsetId"] = Cut(text("adset_id"));
    event["acquisitionChannel"] = source.empty() ? "Organic" : Cut(source);
    // These are sent empty, whereas the optional keys below are left out when they have no value.
    for (const char* unused : {"clickId", "costCurrency", "costModel"}) event[unused] = "";
    for (const char* key : {"adgroup", "adgroup_id", "adset", "message", "campaign_id", "agency", "ad_id", "site_id",
                            "sub1", "sub2", "sub3", "sub4", "sub5"}) {
        if (!text(key).empty()) event[key] = text(key);
    }
    // Goes straight to the client, since Log would add the player's state.
    AnalyticsClient::Current().RecordEvent("attribution", event);
    Log("[Analytics] Event sent: AttributionEvent");
}
