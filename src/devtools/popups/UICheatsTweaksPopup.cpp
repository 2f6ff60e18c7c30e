/*
 * Turns the current tweaks into lines of text once, on start, and shows them in slices. TurnPage
 * is the only place that moves the page and redraws the field; the buttons just pass it a step.
 */
#include "devtools/popups/UICheatsTweaksPopup.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(UICheatsTweaksPopup)

namespace {

void AddBlock(std::vector<std::string>& lines, const char* title, const auto& values) {
    const char* rule = "=================";
    // Even a block without values adds four lines, so TurnPage never divides by zero pages.
    lines.insert(lines.end(), {rule, title, rule});
    for (const auto& [name, value] : values) lines.push_back(Engine::Format("-> {0}: {1}", name, value));
    lines.emplace_back();
}

}  // namespace

void UICheatsTweaksPopup::Show(Engine::Action) {
    if (auto* popup = PopupManager::Create<UICheatsTweaksPopup>("Map/UICheatsTweaksPopup")) {
        PopupManager::Instance()->Show(popup);
    }
}

void UICheatsTweaksPopup::OnStart() {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    titleField->SetContent(tweaks->CurrentConfigName());
    AddBlock(lines, "INT VALUES", tweaks->intValues);
    AddBlock(lines, "FLOAT VALUES", tweaks->floatValues);
    AddBlock(lines, "STRING VALUES", tweaks->stringValues);
    TurnPage(0);
}

void UICheatsTweaksPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "previous") TurnPage(-1);
    if (buttonTag == "next") TurnPage(1);
    if (buttonTag == "close") Close();
}

void UICheatsTweaksPopup::TurnPage(int step) {
    const int count = int(lines.size());
    // Rounds up: 50 lines at 24 a page make 73 / 24 = 3 pages, the last with two lines.
    const int pages = (count + linesPerPage - 1) / linesPerPage;
    // Adding pages keeps the sum from going negative: back from page 0 of 3 gives (0 - 1 + 3) % 3
    // = 2, the last.
    page = (page + step + pages) % pages;
    std::string text;
    for (int i = page * linesPerPage; i < std::min((page + 1) * linesPerPage, count); i++) text += lines[i] + "\n";
    textField->SetContent(text);
}
