#include "devtools/options/DebugPanelOptions.h"

#include "devtools/popups/UICheatsTweaksPopup.h"
#include "engine/Time.h"
#include "engine/debug/OptionPanel.h"
#include "engine/drawing/Screen.h"
#include "flow/economy/LivesSystem.h"
#include "services/bundles/AssetBundleManager.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

namespace {

using Option = Engine::DebugOption;

PellwynBlackboard& Board() {
    return *PellwynBlackboard::Instance();
}

TweaksSystem& Tweaks() {
    return *TweaksSystem::Instance();
}

// For a field of something that may not be there yet when the options are listed: the function finds it.
template <class Find>
Option Field(const char* category, const char* name, Find find) {
    return Option::Of(
        category, name, [find] { return *find(); }, [find](auto value) { *find() = value; });
}

}  // namespace

DebugPanelOptions* DebugPanelOptions::Current() {
    static Engine::Ref<DebugPanelOptions> current;
    if (!current) {
        auto options = std::make_shared<DebugPanelOptions>();
        current = options.get();
        Engine::OptionPanel::Add(std::move(options));
    }
    return current;
}

std::vector<Option> DebugPanelOptions::Options() {
    return {
        Notifying(Option::Of("General", "TimeScale", Engine::Time::Scale, Engine::Time::SetScale)),
        Notifying(Option::Of(
            "General", "DisableTutorials", [] { return Board().DisableTutorials(); },
            [](bool value) { Board().SetDisableTutorials(value); })),
        Option::Of("General", "QualityLevel", Engine::Screen::QualityLevel, Engine::Screen::SetQualityLevel),
        Notifying(Option::Of(
            "General", "Lives", [] { return LivesSystem::Instance().Lives(); },
            [](int value) { LivesSystem::Instance().SetLives(value); })),
        Notifying(Field("General", "Coins", [] { return &Board().savegame.coins; })),
        Notifying(Field("General", "Stars", [] { return &Board().savegame.starsCount; })),

        Option::Of("Tweaks", "LatestDownloadedFile", [] { return Tweaks().CurrentConfigName(); }),
        Field("Tweaks", "SecondsBetweenTweaksSync", [] { return &Tweaks().SecondsBetweenTweaksSync; }),
        Option::Member("Tweaks", "ForcedTweaksFile", forcedTweaksFile),
        Option::Action("Tweaks", "DebugSync", [this] { Tweaks().DebugSync(forcedTweaksFile); }),
        Option::Action("Tweaks", "Sync", [] { Tweaks().Sync(); }),
        Option::Action("Tweaks", "ViewTweaksValues", [] { UICheatsTweaksPopup::Show(); }),

        Field("Asset Bundles", "ConcurrentDownloads",
              [] { return &Board().assetBundleManager->maxConcurrentDownloads; }),
    };
}
