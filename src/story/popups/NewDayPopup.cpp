/*
 * Shows a card with the current chapter's picture, name, label and part for a set time, then calls
 * back and closes. Show puts the part and the callback on the popup before PopupManager gets it,
 * because OnStart and BeginDay read them later. Two timers drive the rest: OnStart starts the one
 * that leads to BeginDay, and BeginDay the one that closes.
 */
#include "story/popups/NewDayPopup.h"

#include "engine/objects/Routine.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "services/state/LocalizationManager.h"
#include "story/chapters/CurrentChapter.h"

REGISTER_CLASS(NewDayPopup)

namespace {

// A title may be made of several texts, one over the other.
void WriteTitle(Engine::Text* title, const std::string& words) {
    if (!title) return;
    for (auto* layer : title->GetAllInChildren<Engine::Text>(true)) layer->SetContent(Engine::ToUpper(words));
}

}  // namespace

void NewDayPopup::Show(int currentChapterPart, Engine::Action onDone) {
    const char* name = currentChapterPart == 0 ? "Map/NewDayPopup" : "Map/NewDayPopup_ChapterPart";
    auto* popup = PopupManager::Create<NewDayPopup>(name);
    // Without a popup the callback runs at once, so the caller still goes on.
    if (!popup) return onDone();
    popup->currentChapterPart = currentChapterPart;
    popup->onDone = std::move(onDone);
    PopupManager::Instance()->Show(popup);
}

Engine::Sprite* NewDayPopup::CurrentChapterPicture() {
    return Engine::Load<Engine::Sprite>(Engine::Format("StartPictures/Day_{0:D4}", CurrentChapter::Index()));
}

void NewDayPopup::OnStart() {
    const ChapterData* chapter = CurrentChapter::Data();
    if (chapter) CurrentChapter::ShowPicture(chapter->startImage, picture);
    WriteTitle(chapterNameText, CurrentChapter::Title());
    WriteTitle(chapterIdxLabel, CurrentChapter::Label());
    if (chapterPartText) {
        const std::string part = LocalizationManager::Instance()->GetText("PART_IDX");
        // Parts count from 0 but are shown from 1: part 0 reads as 1.
        chapterPartText->SetContent(Engine::Format(part, currentChapterPart + 1));
        chapterPartText->Host()->SetActive(chapter && chapter->PartsCount() > 1);
    }
    Engine::After(this, timeToDisplay, [this] { BeginDay(); });
}

// With the default times, the callback runs 3 seconds after OnStart and the card closes at 3.3.
void NewDayPopup::BeginDay() {
    // No routine: the day may open a popup that covers this one.
    Engine::After(this, delayForHide, [this] { Close(); });
    onDone();
}
