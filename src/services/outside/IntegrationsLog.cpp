#include "services/outside/IntegrationsLog.h"

#include "engine/system/Clock.h"
#include "engine/system/Files.h"

void WriteToIntegrationsLog(std::string_view what) {
    Engine::Files::Append(Engine::Files::Join(Engine::Files::PersistentFolder(), "integrations.log"),
                          Engine::Clock::ToText(Engine::Clock::Utc()) + " " + std::string(what) + "\n");
}
