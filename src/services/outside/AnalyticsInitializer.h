#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace IntegrationsTemplate::Scripts {

// Starts the analytics of the game, which then stay on its object, and the attribution if that is wanted.
class AnalyticsInitializer : public Engine::Component {
public:
    bool includeAttribution = false;

    void OnStart() override;

private:
    void StartAttribution();

    BOOST_DESCRIBE_CLASS(AnalyticsInitializer, (Engine::Component), (includeAttribution), (), ())
};

}  // namespace IntegrationsTemplate::Scripts
