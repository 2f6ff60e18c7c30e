#pragma once

#include <map>
#include <string>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

// The client of the service that knows which advertisement has brought a player here. This one asks nobody: it writes
// to the file "integrations.log" among the player's files.
class AttributionClient : public Engine::Component {
public:
    // Raised when the service has told where this player came from.
    static Engine::Event<const std::map<std::string, std::string>&> OnConversionData;

    struct Settings {
        std::string developerKey;
        std::string customerUserId;
        std::string packageId;
        bool isDebug = false;
    };
    // The service's answers come to the object of this name.
    static void Start(const Settings& settings, const std::string& callbackObject);

    BOOST_DESCRIBE_CLASS(AttributionClient, (Engine::Component), (), (), ())
};
