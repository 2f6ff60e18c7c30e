#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/objects/Event.h"
#include "engine/register/Types.h"

// The client of the analytics service. This one sends nothing: it writes what it would have sent to the file
// "analytics.log" among the player's files, one event a line.
class AnalyticsClient {
public:
    using GameParameters = std::function<void(const Engine::Json& parameters)>;

    virtual ~AnalyticsClient() = default;

    static AnalyticsClient& Current();
    static void Use(std::unique_ptr<AnalyticsClient> client);

    // Raised when the service has told what it is set up to do; true when that was remembered from an earlier run.
    Engine::Event<bool> OnConfiguration;

    // The configuration is an XML record, or empty for the client's own.
    virtual void Start(const std::string& configuration, bool isDevelopment);
    virtual bool HasStarted() const { return hasStarted; }
    // Names this player to the service; made at the first start.
    virtual std::string UserId() const;

    virtual void RecordEvent(const std::string& name, const Engine::Json& parameters);
    // Also does what the service has planned for this event, which may hand over parameters for the game.
    virtual void RecordEvent(const std::string& name, const Engine::Json& parameters,
                             const GameParameters& onParameters);

private:
    bool hasStarted = false;
};
