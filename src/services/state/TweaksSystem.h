#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/Routine.h"
#include "engine/register/Types.h"

// The game's numbers and texts that can be tuned without touching the code: prices, rewards, limits. Whoever reads one
// brings a default. They come from the table "Data/tweaks_local", for half of the players also from
// "Data/tweaks_variant_stars", and from a table on the content server, which is asked for at most once an hour.
class TweaksSystem : public Engine::Component {
public:
    static constexpr const char* LocalTweaksPath = "Data/tweaks_local";
    static constexpr const char* TweaksPrefabPath = "Data/TweaksSystem";
    static constexpr const char* LocalTweaksPlayerPrefsDate = "TweaksSystem_LocalDate";
    static constexpr const char* TweaksConfigNameKey = "ConfigName";

    Engine::Event<> OnLocalTweaksLoaded;
    Engine::Event<> OnRemoteTweaksLoaded;
    float SecondsBetweenTweaksSync = 3600;
    std::map<std::string, int, std::less<>> intValues;
    std::map<std::string, float, std::less<>> floatValues;
    std::map<std::string, std::string, std::less<>> stringValues;

    // Made on first use; none once it was destroyed.
    static TweaksSystem* Instance();
    static TweaksSystem* Load() { return Instance(); }

    int TryGetIntValue(const std::string& name, int byDefault) const;
    float TryGetFloatValue(const std::string& name, float byDefault) const;
    std::string TryGetStringValue(const std::string& name, const std::string& byDefault) const;
    // Name of the table that was read last.
    std::string CurrentConfigName() const { return TryGetStringValue(TweaksConfigNameKey, ""); }

    // Lines of tab-separated cells below a header with Type, Name and Value.
    void LoadTweaks(const std::string& tableName, std::string_view text, bool reset);
    void Reset();
    // Reads the tables that come with the game, once. Its start does so, unless somebody needed them sooner.
    void LoadLocalTweaks();

    // Fetches the remote table, unless that was done within the hour. The callback hears whether it could be fetched.
    void Sync(Engine::Callback<bool> onDone = {}, bool forced = false);
    void DownloadRemoteTweaksFile(const std::string& fileName, Engine::Callback<bool> onDone = {});
    void DebugSync(const std::string& fileName);

    // When this version of the game first ran, and when the remote table was last fetched; local time.
    std::int64_t LocalTweaksDate() const;
    std::int64_t RemoteTweaksDate() const;
    std::string PersistentDataPath() const;
    std::string RemoteTweaksFilePath() const;

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void UpdateVersionDate();
    void LoadVariant();
    void SyncWithConfiguration() { Sync(); }
    Engine::Routine Download(std::string fileName, Engine::Callback<bool> onDone);

    std::string remoteTweaksDefaultFileName;
    std::string dDNAInitEventName = "initTweaks";
    std::string dDNAParameterNameTweaksFile;
    std::string remoteFileBaseURLPattern;
    bool ignoreRemoteTweaks = false;

    std::int64_t lastSync = 0;
    bool hasLocalTweaks = false;
    bool isDownloading = false;

    BOOST_DESCRIBE_CLASS(TweaksSystem, (Engine::Component), (SecondsBetweenTweaksSync), (),
                         (remoteTweaksDefaultFileName, dDNAInitEventName, dDNAParameterNameTweaksFile,
                          remoteFileBaseURLPattern, ignoreRemoteTweaks))
};

namespace TweaksSystemPellwynExtensions {

// A value of the level that is being opened or played: "Moves" is "Level12Moves".
int GetLoadedLevelIntValue(const TweaksSystem* tweaks, const std::string& property, int byDefault);

}  // namespace TweaksSystemPellwynExtensions

// Values for trying something out in one scene. It ends itself unless somebody applies it.
class TweaksOverride : public Engine::Component {
public:
    Engine::OrderedMap<std::string, std::string> tweaks;

    void OverrideTweaks();

    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(TweaksOverride, (Engine::Component), (tweaks), (), ())
};
