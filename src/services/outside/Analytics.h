#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/register/Types.h"
#include "services/Singleton.h"

// Tells an outside service what players do. The instance is none where nobody wants to know, such as in a scene that
// was started alone.
class Analytics : public ::Singleton<Analytics> {
public:
    enum class AppEnvironment { PRODUCTION, DEVELOPMENT };

    void Init(bool testMode);
    virtual void InitSDK() {}
    virtual void LogAttributionEvent(const std::map<std::string, std::string>& conversionData) = 0;
    virtual void LogFtueInteraction(const std::string& step) = 0;
    virtual void Log(const std::string& eventName, const Engine::Json& parameters) = 0;
    virtual void LogUIInteraction(const std::string& action, const std::string& name, const std::string& location) = 0;
    // What was bought as Reward::GetAnalyticsInfo tells it.
    virtual void LogVCTransaction(const std::string& name, const std::vector<Engine::Json>& rewards,
                                  int coinsSpent) = 0;
    void Log(const std::string& text) const;

    // Logs it if there is an instance.
    static void LogEvent(const std::string& eventName, const Engine::Json& parameters);

    // "Level_0007": the next level by its place in the current progression, and by its number among the authored ones.
    static std::string NextLevelAnalyticsName();
    static std::string NextRealLevelAnalyticsName();

    // What every event of the game tells: version, platform and how the player stands.
    static Engine::Json PlayerParameters();
    // Adds what the upper rooms know of the player's lives; set by the lives system.
    static std::function<void(Engine::Json& parameters)> addLives;

protected:
    bool logEnabled = false;
    bool analyticsEnabled = false;
    AppEnvironment environment = AppEnvironment::PRODUCTION;

    BOOST_DESCRIBE_CLASS(Analytics, (::Singleton<Analytics>), (), (), ())
};

// The facade over the client of the analytics service.
class DeltaDNAAnalytics : public Analytics {
public:
    // Raised whenever the client has received its configuration.
    static Engine::Event<> OnSdkInitDDNA;

    static Engine::SceneObject* Load(Engine::SceneObject* object, bool testMode);

    void InitSDK() override;
    void LogAttributionEvent(const std::map<std::string, std::string>& conversionData) override;
    void LogFtueInteraction(const std::string& step) override;
    void Log(const std::string& eventName, const Engine::Json& parameters) override;
    void LogUIInteraction(const std::string& action, const std::string& name, const std::string& location) override;
    void LogVCTransaction(const std::string& name, const std::vector<Engine::Json>& rewards, int coinsSpent) override;
    using Analytics::Log;

    void OnStart() override;

private:
    void StartClient();

    std::map<std::string, std::string> attributionData;

    BOOST_DESCRIBE_CLASS(DeltaDNAAnalytics, (Analytics), (), (), ())
};
