#include "services/state/TweaksSystem.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/system/Clock.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/system/Settings.h"
#include "engine/system/Web.h"
#include "services/outside/Analytics.h"
#include "services/outside/AnalyticsClient.h"
#include "services/state/PellwynBlackboard.h"

// Its tables are read before anybody else starts.
REGISTER_CLASS(TweaksSystem, .Order(-900))
REGISTER_CLASS(TweaksOverride)

namespace {

Engine::Ref<TweaksSystem> tweaksSystem;
bool tweaksSystemDestroyed = false;

const Engine::Game::Reset forgetsTweaks([] {
    tweaksSystem = nullptr;
    tweaksSystemDestroyed = false;
});

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (true) {
        const std::size_t at = text.find(separator);
        parts.push_back(text.substr(0, at));
        if (at == std::string_view::npos) return parts;
        text.remove_prefix(at + 1);
    }
}

// Seconds for a table of a few kilobytes. A server that never answers would keep all later tables from being asked for.
constexpr int downloadTimeout = 30;

// Whole numbers are prices, amounts, levels and times. None is below zero, and some hundred of the largest can be
// added.
constexpr int MostOfAnything = 10'000'000;

constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";  // spreadsheets begin their files with it

// Where the cells stand that a table must have.
struct Columns {
    std::size_t type = 0, name = 0, value = 0;
};

std::optional<Columns> ColumnsOf(std::string_view header) {
    const auto cells = Split(header, '\t');
    const auto find = [&](std::string_view name) {
        return std::size_t(std::find_if(cells.begin(), cells.end(),
                                        [&](std::string_view cell) { return Engine::Trim(cell) == name; }) -
                           cells.begin());
    };
    const Columns columns{find("Type"), find("Name"), find("Value")};
    if (std::max({columns.type, columns.name, columns.value}) == cells.size()) return {};
    return columns;
}

// The server's names become a part of an address.
bool IsPlainFileName(std::string_view name) {
    return !name.empty() && name.front() != '.' && std::all_of(name.begin(), name.end(), [](unsigned char c) {
        return std::isalnum(c) || c == '.' || c == '_' || c == '-';
    });
}

template <class T>
T Find(const std::map<std::string, T, std::less<>>& values, const std::string& name, const T& byDefault) {
    const auto found = values.find(name);
    return found == values.end() ? byDefault : found->second;
}

std::string ContentOf(const char* path) {
    const auto* content = Engine::Load<Engine::TextAsset>(path);
    return content ? content->text : std::string();
}

}  // namespace

TweaksSystem* TweaksSystem::Instance() {
    if (tweaksSystem || tweaksSystemDestroyed) return tweaksSystem;
    const auto* source = Engine::Load<Engine::SceneObject>(TweaksPrefabPath);
    Engine::SceneObject* object = source ? Engine::Instantiate(source) : Engine::NewObject("TweaksSystem");
    Engine::KeepAcrossScenes(object);
    tweaksSystem = object->GetOrAdd<TweaksSystem>();
    return tweaksSystem;
}

void TweaksSystem::OnDestroy() {
    if (tweaksSystem == this) tweaksSystemDestroyed = true;
}

int TweaksSystem::TryGetIntValue(const std::string& name, int byDefault) const {
    return Find(intValues, name, byDefault);
}
float TweaksSystem::TryGetFloatValue(const std::string& name, float byDefault) const {
    return Find(floatValues, name, byDefault);
}
std::string TweaksSystem::TryGetStringValue(const std::string& name, const std::string& byDefault) const {
    return Find(stringValues, name, byDefault);
}

void TweaksSystem::Reset() {
    intValues.clear();
    floatValues.clear();
    stringValues.clear();
}

void TweaksSystem::LoadTweaks(const std::string& tableName, std::string_view text, bool reset) {
    if (reset) Reset();
    const auto lines = Split(text, '\n');
    const auto columns = ColumnsOf(lines.front());
    if (!columns) {
        Engine::Log::Error("[TweaksSystem] Malformed tweaks file, missing column");
        return;
    }
    for (std::size_t i = 1; i < lines.size(); i++) {
        const auto cells = Split(lines[i], '\t');
        // The last line of most tables is empty.
        if (std::max({columns->type, columns->name, columns->value}) >= cells.size()) continue;
        const std::string name(cells[columns->name]);
        const std::string_view type = cells[columns->type], value = Engine::Trim(cells[columns->value]);
        bool understood = true;
        if (type == "int") {
            if (const auto number = Engine::ParseInt(value)) {
                intValues[name] = std::clamp(*number, 0, MostOfAnything);
            } else {
                understood = false;
            }
        } else if (type == "float") {
            if (const auto number = Engine::ParseFloat(value)) {
                floatValues[name] = *number;
            } else {
                understood = false;
            }
        } else if (type == "string") {
            stringValues[name] = value;
        }
        if (!understood) {
            Engine::Log::Warning(
                Engine::Format("[TweaksSystem] {0}, line {1}: \"{2}\" is no {3}", tableName, i + 1, value, type));
        }
    }
    stringValues[TweaksConfigNameKey] = tableName;
    Engine::Log::Info(Engine::Format("[Tweaks System] Tweaks contents loaded ({0} keys)", lines.size()));
}

void TweaksSystem::OnCreate() {
    const bool isDebug = Engine::IsDebugBuild();
    remoteFileBaseURLPattern = Engine::Files::Join(remoteFileBaseURLPattern, isDebug ? "dev" : "prod");
    Reset();
    UpdateVersionDate();
    Engine::Files::MakeFolder(PersistentDataPath());
}

void TweaksSystem::UpdateVersionDate() {
    const std::string stored = Engine::Settings::GetText(LocalTweaksPlayerPrefsDate);
    const std::string& version = Engine::Device::Current().application.version;
    if (stored.substr(0, stored.find('_')) == version) return;
    Engine::Log::Info("[TweaksSystem] Updating player prefs date for version: " + version);
    Engine::Settings::SetText(LocalTweaksPlayerPrefsDate, Engine::Format("{0}_{1}", version, Engine::Clock::Local()));
    Engine::Settings::Flush();
}

void TweaksSystem::LoadLocalTweaks() {
    if (std::exchange(hasLocalTweaks, true)) return;
    LoadTweaks("tweaks_local", ContentOf(LocalTweaksPath), true);
    LoadVariant();
}

void TweaksSystem::OnStart() {
    LoadLocalTweaks();
    OnLocalTweaksLoaded();
    DeltaDNAAnalytics::OnSdkInitDDNA.Add(this, &TweaksSystem::SyncWithConfiguration);
}

void TweaksSystem::LoadVariant() {
    Engine::Log::Info("[TweaksSystem] Loading internal AB test");
    if (!Engine::Settings::Has("starsVariant")) {
        const float drawn = Engine::Random::Float(0, 1);
        Engine::Settings::SetFloat("starsVariant", drawn);
        Engine::Settings::Flush();
        Engine::Log::Info(Engine::Format("[TweaksSystem] No player prefs found, storing new one: {0}", drawn));
    }
    const float variant = Engine::Settings::GetFloat("starsVariant");
    Engine::Log::Info(Engine::Format("[TweaksSystem] Stored player prefs value: {0}", variant));
    if (variant >= 0.5f) return;
    Engine::Log::Info(Engine::Format("[TweaksSystem] Conditions met, loading variant stars: {0}", variant));
    LoadTweaks("tweaks_variant_stars", ContentOf("Data/tweaks_variant_stars"), false);
}

void TweaksSystem::Sync(Engine::Callback<bool> onDone, bool forced) {
    const double sinceLast = double(Engine::Clock::Utc() - lastSync) / Engine::Clock::TicksPerSecond;
    const bool isDue = forced || sinceLast >= SecondsBetweenTweaksSync;
    AnalyticsClient& client = AnalyticsClient::Current();
    if (!isDue || isDownloading || ignoreRemoteTweaks || !client.HasStarted()) {
        Engine::Log::Info("[TweaksSystem] Skipping tweaks sync");
        return;
    }
    // The service may name another table for this player. A name that comes later than now is of no use.
    const auto fileName = std::make_shared<std::string>(remoteTweaksDefaultFileName);
    client.RecordEvent(dDNAInitEventName, Analytics::PlayerParameters(),
                       [fileName, parameter = dDNAParameterNameTweaksFile](const Engine::Json& gameParameters) {
                           const auto named = gameParameters.find(parameter);
                           if (named == gameParameters.end() || !named->is_string()) {
                               Engine::Log::Info("[TweaksSystem] No DDNA remote file name received, using default one");
                               return;
                           }
                           *fileName = named->get<std::string>();
                           Engine::Log::Info("[TweaksSystem] DDNA remote file name received: " + *fileName);
                       });
    DownloadRemoteTweaksFile(*fileName, std::move(onDone));
}

void TweaksSystem::DownloadRemoteTweaksFile(const std::string& fileName, Engine::Callback<bool> onDone) {
    const bool isPlain = IsPlainFileName(fileName);
    if (!isPlain) Engine::Log::Error("[TweaksSystem] \"" + fileName + "\" is no name of a table");
    isDownloading = true;
    Engine::StartRoutine(this, Download(isPlain ? fileName : remoteTweaksDefaultFileName, std::move(onDone)));
}

void TweaksSystem::DebugSync(const std::string& fileName) {
    if (Engine::IsDebugBuild()) {
        DownloadRemoteTweaksFile(fileName);
    } else {
        Engine::Log::Warning("[Tweaks System] Debug Sync call is forbidden outside a debug build");
    }
}

Engine::Routine TweaksSystem::Download(std::string fileName, Engine::Callback<bool> onDone) {
    const std::string address = Engine::Files::Join(remoteFileBaseURLPattern, fileName);
    Engine::Log::Info("[TweaksSystem] Downloading tweaks: " + address);
    const auto request = Engine::WebRequest::Get(address);
    request->SetTimeout(downloadTimeout);
    const auto hasEnded = std::make_shared<bool>(false);
    request->Send([hasEnded](Engine::WebRequest&) { *hasEnded = true; });
    co_await Engine::Until([hasEnded] { return *hasEnded; });

    // Whatever is no table, such as the error page of a server or the log-in page of a network, changes nothing.
    std::string_view body = request->Body();
    if (body.starts_with(byteOrderMark)) body.remove_prefix(byteOrderMark.size());
    const bool succeeded = !request->HasFailed() && ColumnsOf(body.substr(0, body.find('\n')));
    if (succeeded) {
        Engine::Log::Info("[TweaksSystem] Successfully downloaded tweaks: " + address);
        Engine::Files::Write(RemoteTweaksFilePath(), body);
    } else {
        Engine::Log::Error("[TweaksSystem] Error downloading tweaks: " + address);
    }
    isDownloading = false;
    lastSync = succeeded ? Engine::Clock::Utc() : 0;

    // One that was fetched for an earlier version of the game no longer counts.
    const auto cached = Engine::Files::ReadText(RemoteTweaksFilePath());
    const bool isUsed = cached && LocalTweaksDate() <= RemoteTweaksDate();
    Engine::Log::Info(
        Engine::Format("[TweaksSystem] Download success?: {0}, use remote file?: {1}", succeeded, isUsed));
    if (isUsed) {
        Engine::Log::Info("[TweaksSystem] Reloading tweaks with tweaks remote file contents");
        LoadTweaks(fileName, *cached, false);
        OnRemoteTweaksLoaded();
    }
    onDone(succeeded);
}

std::int64_t TweaksSystem::LocalTweaksDate() const {
    const std::string stored = Engine::Settings::GetText(LocalTweaksPlayerPrefsDate);
    const std::size_t underscore = stored.find('_');
    if (underscore == std::string::npos) return 0;
    return Engine::ParseInt64(std::string_view(stored).substr(underscore + 1)).value_or(0);
}

std::int64_t TweaksSystem::RemoteTweaksDate() const {
    const auto written = Engine::Files::LastWriteTime(RemoteTweaksFilePath());
    return written ? *written + Engine::Clock::Local() - Engine::Clock::Utc() : 0;
}

std::string TweaksSystem::PersistentDataPath() const {
    return Engine::Files::Join(Engine::Files::PersistentFolder(), "tweaks");
}

std::string TweaksSystem::RemoteTweaksFilePath() const {
    return Engine::Files::Join(PersistentDataPath(), remoteTweaksDefaultFileName);
}

int TweaksSystemPellwynExtensions::GetLoadedLevelIntValue(const TweaksSystem* tweaks, const std::string& property,
                                                          int byDefault) {
    if (!tweaks) return byDefault;
    const int level = PellwynBlackboard::Instance()->NextLevelRealIndex();
    return tweaks->TryGetIntValue(Engine::Format("Level{0}{1}", level, property), byDefault);
}

void TweaksOverride::OnCreate() {
    Engine::Destroy(this);
}

void TweaksOverride::OverrideTweaks() {
    TweaksSystem* system = TweaksSystem::Instance();
    for (const auto& [name, value] : tweaks) {
        if (const auto whole = Engine::ParseInt(value)) {
            system->intValues[name] = *whole;
        } else if (const auto fraction = Engine::ParseFloat(value)) {
            system->floatValues[name] = *fraction;
        } else {
            system->stringValues[name] = value;
        }
    }
    Engine::Log::Info(Engine::Format("[TweaksOverride] Tweaks keys overriden ({0} keys)", tweaks.Size()));
}
