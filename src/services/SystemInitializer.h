#pragma once

#include "engine/objects/Component.h"

// Both run once, when the first scene has been loaded; neither waits for the other.
namespace SystemInitializer {

// Tuning values and sound.
void OnRuntimeMethodLoad();

}  // namespace SystemInitializer

namespace TemplateInitializer {

// Measures the device and starts the clients of outside services.
void OnRuntimeLoad();

}  // namespace TemplateInitializer

// Start the clients of a social network and of a crash reporter. These send nothing: they write to the file
// "integrations.log" among the player's files.
class SocialNetworkClient : public Engine::Component {
public:
    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(SocialNetworkClient, (Engine::Component), (), (), ())
};

class CrashReporterClient : public Engine::Component {
public:
    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(CrashReporterClient, (Engine::Component), (), (), ())
};
