/*
 * Adds the analytics component to its own object at the start, and on request prepares the
 * attribution, which starts after a delay. The attribution is given the analytics user id, so both
 * services know the player by the same name.
 */
#include "services/outside/AnalyticsInitializer.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/outside/Analytics.h"
#include "services/outside/AnalyticsClient.h"
#include "services/outside/AttributionClient.h"
#include "services/state/ServiceKeys.h"

namespace IntegrationsTemplate::Scripts {

REGISTER_CLASS(AnalyticsInitializer)

void AnalyticsInitializer::OnStart() {
    DeltaDNAAnalytics::Load(Host(), false);
    if (includeAttribution) StartAttribution();
}

void AnalyticsInitializer::StartAttribution() {
    const auto& application = Engine::Device::Current().application;
    const AttributionClient::Settings settings{ServiceKeys::Get("Attribution"), AnalyticsClient::Current().UserId(),
                                               application.packageId, application.isDebugBuild};
    // Without a key only a warning is logged; the analytics loaded before go on.
    if (settings.developerKey.empty()) {
        Engine::Log::Warning("[AnalyticsInitializer] Without its key the attribution isn't started");
        return;
    }
    // The component must exist first, because Start is told the name it goes by.
    const std::string name = Engine::NewObject("AttributionClient")->AddComponent<AttributionClient>()->Name();
    // Settings and name are captured by value, as the locals are gone when this runs two seconds
    // later.
    MonoBehaviorExtensions::DoAfterSeconds(this, 2, [settings, name] { AttributionClient::Start(settings, name); });
}

}  // namespace IntegrationsTemplate::Scripts
