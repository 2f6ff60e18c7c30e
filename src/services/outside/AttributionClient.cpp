/*
 * Notes the start of attribution in the integrations log, with the package, the customer's id and
 * the object named for the answers; the developer key stays out of the line.
 */
#include "services/outside/AttributionClient.h"

#include "engine/register/Register.h"
#include "services/outside/IntegrationsLog.h"

REGISTER_CLASS(AttributionClient)

Engine::Event<const std::map<std::string, std::string>&> AttributionClient::OnConversionData;

void AttributionClient::Start(const Settings& settings, const std::string& callbackObject) {
    WriteToIntegrationsLog("attribution: started for " + settings.packageId + ", user " + settings.customerUserId +
                           ", answers to " + callbackObject);
}
