/*
 * Puts the UTC time before each line and appends it to "integrations.log".
 */
#include "services/outside/IntegrationsLog.h"

#include "engine/system/Clock.h"
#include "services/outside/LocalLog.h"

void WriteToIntegrationsLog(std::string_view what) {
    AppendToLocalLog("integrations.log", Engine::Clock::ToText(Engine::Clock::Utc()) + " " + std::string(what));
}
