#include "flow/uikit/UIHelpShiftButton.h"

#include <nlohmann/json.hpp>

#include "engine/system/Log.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesSystem.h"
#include "services/state/Savegame.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(UIHelpShiftButton)
REGISTER_CLASS(PellwynHelpShiftManager)

void UIHelpShiftButton::OnCreate() {
    if (goAlert) goAlert->SetActive(false);
    ShowIfDue();
}

void UIHelpShiftButton::ShowIfDue() {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    const int firstChapter = tweaks ? tweaks->TryGetIntValue("HelpshiftMinChapter", 3) : 3;
    Host()->SetActive(Savegame::Current().currentChapter >= firstChapter);
}

void UIHelpShiftButton::OnStart() {
    HelpShiftManager* manager = HelpShiftManager::Instance();
    if (!manager) return;
    manager->OnReceiveNotificationCount.Add(this, &UIHelpShiftButton::ShowUnread);
    Engine::Log::Info("UIHelpShiftButton - Start - unread messages: " +
                      std::to_string(manager->CurrentUnreadMesssages()));
    manager->RequestUnreadMessagesCount(true);
}

void UIHelpShiftButton::ShowUnread(int count) {
    if (!goAlert) return;
    goAlert->SetActive(count > 0);
    if (auto* text = goAlert->GetInChildren<Engine::Text>(true)) text->SetContent(std::to_string(count));
}

void PellwynHelpShiftManager::UpdateMetaData() {
    Savegame& player = Savegame::Current();
    HelpDeskClient::Current().Login("", "");
    HelpDeskClient::Current().UpdateMetaData(
        {{"Lives", LivesSystem::Instance().Lives()},
         {"Coins", player.coins},
         {"Stars", player.starsCount},
         {"Level", std::to_string(player.GetNextLevel())},
         {"CurrentChapter", player.currentChapter},
         {"CurrentChapterPart", player.currentChapterPart},
         {"OpenNodes", player.OpenNodesIDs().value_or(std::vector<std::string>())}});
}
