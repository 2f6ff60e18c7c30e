/*
 * Runs the map while the player is free to act. Entering brings up the display, listens for clicks
 * and long presses and may open a popup unasked; leaving hides the display and stops listening.
 * Clicks arrive as tags and lead to popups, a level or the way home, while a long press on an item
 * hands over to the edit state. What opens by itself depends on how far the story players have
 * come and on a flag kept in MapFSM.
 */
#include "story/map/MapFSMStateIdle.h"

#include <utility>

#include "characters/skins/SetOdalieSkinPopup.h"
#include "engine/input/Input.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/economy/DailyReward.h"
#include "flow/economy/LivesPopup.h"
#include "flow/economy/LivesSystem.h"
#include "flow/economy/RewardPopup.h"
#include "flow/economy/StorePopup.h"
#include "flow/popups/MainUIAnimations.h"
#include "flow/popups/NoMoreContentPopups.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/SavegameNotice.h"
#include "flow/popups/level/GameLoopPopup.h"
#include "flow/popups/level/GamePausePopup.h"
#include "flow/popups/level/LevelInfoPopup.h"
#include "flow/uikit/PositionTransfer.h"
#include "flow/uikit/UIStars.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "flow/uikit/buttons/UILongPress.h"
#include "services/PellwynTools.h"
#include "services/outside/HelpShiftManager.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"
#include "story/camera/MapCamera.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/freewill/FreeWill.h"
#include "story/hud/UITasksBadge.h"
#include "story/items/CustomizableItem.h"
#include "story/map/MapFSM.h"
#include "story/popups/AlbumPopup.h"
#include "story/popups/EndContentChallengePopup.h"
#include "story/popups/TasksPopup.h"
#include "story/tasks/TaskNode.h"

REGISTER_CLASS(MapCheatsButton)
REGISTER_CLASS(MapFSMStateIdle)

namespace {

// The scene is searched afresh at each call, so a component that joins it later keeps its own
// state until the next call.
template <class T>
void EnableAll(bool enable) {
    for (T* component : PellwynTools::FindObjectsOfTypeInScene<T>()) component->SetEnabled(enable);
}

void ShowWardrobe() {
    using View = SetOdalieSkinPopup::SetSkinPopupOptionView;
    // Chapters count from 0: with a value of 4 the wardrobe opens in the fifth one, and in chapter
    // 3 the player still gets the info view.
    const bool unlocked = Savegame::Current().currentChapter >=
                          TweaksSystem::Instance()->TryGetIntValue("SkinSelectionUnlockedMinChapter", 4);
    SetOdalieSkinPopup::Show(unlocked ? View::SetSkinView : View::InfoView);
}

void LookAtSpeaker(const UIButtonClick* bubble) {
    // The place to look at hangs on a parent of the bubble. Without a bubble, a transfer, a pivot
    // or a camera the view stays where it is.
    const auto* transfer = bubble ? bubble->GetInParents<PositionTransfer>() : nullptr;
    auto* camera = MapCamera::Main();
    if (!transfer || !transfer->pivot || !camera) return;
    camera->MoveToTarget(transfer->pivot->Position(), 1.5f, -1, Engine::Ease::InOutQuad, {});
}

}  // namespace

void MapFSMStateIdle::Enter() {
    Engine::Input::SetMultiTouch(true);
    MainUIAnimations* display = fsm->Get<MapFSM>()->mainUIAnimations;
    display->SetTrigger(PellwynPopup::UITrigger::ShowAll);
    if (auto* stars = display->GetInChildren<UIStars>()) stars->UpdateStarsWithSaveGame();
    if (auto* badge = display->GetInChildren<UITasksBadge>()) badge->UpdateBadge();
    if (cheatsButton) cheatsButton->ShowCheats();
    // Not before the next frame: between two cut-scenes the map passes through here within one call.
    enableFreeWillPending = true;
    // Both subscriptions are taken back in Exit; otherwise clicks would go on opening popups after
    // the state has been left.
    UIButtonClick::onAnyButtonClick.Add(fsm, this, &MapFSMStateIdle::UIButtonClick_onAnyButtonClick);
    UILongPress::OnAnyLongPressFinished.Add(fsm, this, &MapFSMStateIdle::OnLongPress);
    EnableAll<UILongPress>(true);
    // Comes last because it may open a popup at once, and by then the display and the
    // subscriptions are in place.
    CheckAutoshowPopups();
}

void MapFSMStateIdle::Execute() {
    // Reads and clears the flag in one step, so the scene is searched in the first frame of a
    // visit and not in the later ones.
    if (std::exchange(enableFreeWillPending, false)) EnableFreeWill(true);
    // While a popup is up, Escape isn't taken here, so the pause popup can't land on top of it.
    if (PopupManager::Instance()->IsShowingPopups()) return;
    // The notice is held back while the story is about to move on, so that it doesn't cut into a
    // scene.
    if (Savegame::Current().HasFailedToSave() && IsStoryWaiting() && SavegameNotice::ShowIfDue()) return;
    if (!Engine::Input::KeyReleased(Engine::Key::Escape)) return;
    // Below a lesson no finger could reach the popup.
    if (!Engine::FindFirst<DialogManager>()) UIButtonClick_onAnyButtonClick("BtnPause", nullptr);
}

void MapFSMStateIdle::Exit() {
    Engine::Input::SetMultiTouch(false);
    UIButtonClick::onAnyButtonClick.Remove(this, &MapFSMStateIdle::UIButtonClick_onAnyButtonClick);
    UILongPress::OnAnyLongPressFinished.Remove(this, &MapFSMStateIdle::OnLongPress);
    EnableAll<UILongPress>(false);
    fsm->Get<MapFSM>()->mainUIAnimations->SetTrigger(PellwynPopup::UITrigger::ShowNothing);
    // A flag still set means that no frame has passed since Enter: free will was not switched on
    // in this visit, and the search can be spared.
    if (!enableFreeWillPending) EnableFreeWill(false);
    if (cheatsButton) cheatsButton->HideCheats();
}

void MapFSMStateIdle::EnableFreeWill(bool enable) {
    EnableAll<FreeWill>(enable);
}

bool MapFSMStateIdle::NoMoreDays() const {
    // The enter state comes here without running a graph when it finds no day to play.
    return !fsm->Get<MapFSM>()->chapterSequencePlayer->CurrentGraph();
}

// Whether nothing happens until the player does something. A cut-scene that is about to begin, a level that is about to
// be asked for and the end of the day all lead through this state too.
bool MapFSMStateIdle::IsStoryWaiting() const {
    const MapFSM* map = fsm->Get<MapFSM>();
    if (map->animationsSequencePlayer->CurrentGraph()) return false;
    const std::size_t tasks = map->chapterSequencePlayer->GetOpenTasks().size();
    // Tasks wait for the player, other open nodes go on by themselves. Two tasks among two open
    // nodes give true; one task beside another kind of node gives false. With no open node at all
    // the day is ending, which is why zero tasks don't count as waiting.
    return NoMoreDays() || (tasks > 0 && tasks == map->chapterSequencePlayer->OpenNodes().size());
}

bool MapFSMStateIdle::ShouldAutoshowTasks() const {
    const ChapterSequencePlayer* day = fsm->Get<MapFSM>()->chapterSequencePlayer;
    return Savegame::Current().currentChapter == 0 && day->GetCompletedTasksCount() > 0 && !day->GetOpenTasks().empty();
}

void MapFSMStateIdle::CheckAutoshowPopups() {
    // A reference, so the changes below reach MapFSM and last beyond this visit.
    bool& armed = fsm->Get<MapFSM>()->enableAutoShowPopups;
    if (!armed || !IsStoryWaiting()) return;
    // Disarmed before the checks and armed again at the end if none of them applied. A popup that
    // is already showing uses up the chance too.
    armed = false;
    if (PopupManager::Instance()->IsShowingPopups()) return;
    // The first case that applies wins and ends the search: tasks, then the daily reward, then
    // missing lives, then the challenge.
    if (ShouldAutoshowTasks()) return ShowTasksPopup();
    if (DailyReward::GetTimeToNextSurface() == 0) {
        return RewardPopup::ShowDaily(DailyReward::NextRewardText(), &DailyReward::OnCollected);
    }
    if (!LivesSystem::CanPlay()) return ShowLivesPopup();
    // PressPlay sets this context once the normal levels are used up, so the challenge can be
    // offered again without another press.
    if (Savegame::Current().CurrentGameContext() == Savegame::GameContext::EndLevelContent)
        return EndContentChallengePopup::Show();
    armed = true;
}

// An unknown tag does nothing. The button may be null, as when Execute passes on Escape as
// "BtnPause"; only the speech bubble makes use of it, and LookAtSpeaker checks it.
void MapFSMStateIdle::UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button) {
    if (tag == "BtnPlay") PressPlay();
    if (tag == "BtnTasks") PressTasks();
    if (tag == "BtnStars") GameLoopPopup::Show();
    if (tag == "BtnLives") ShowLivesPopup();
    if (tag == "BtnCoins") StorePopup::Show();
    if (tag == "BtnAlbum") AlbumPopup::Show();
    if (tag == "OdalieSetSkin") ShowWardrobe();
    if (tag == "SpeechBubble") LookAtSpeaker(button);
    if (tag == "HelpShiftBtn" && HelpShiftManager::Instance()) HelpShiftManager::Instance()->ShowConversation();
    if (tag == "BtnPause") {
        const auto onOption = [this](const std::string& option) {
            if (option == "exit") BackToHome();
        };
        MapPausePopup::Show({fsm, onOption}, {});
    }
}

void MapFSMStateIdle::PressPlay() {
    if (PellwynBlackboard::Instance()->EndOfNormalProgressionReached()) {
        Savegame::Current().SetCurrentGameContext(Savegame::GameContext::EndLevelContent);
        return NoMoreLevelsPopup::Show([] { EndContentChallengePopup::Show(); });
    }
    // Puts back the normal context, which an earlier press may have changed when there were no
    // more levels.
    Savegame::Current().SetCurrentGameContext(Savegame::GameContext::NormalProgression);
    CheckLivesAndShowNextLevel();
}

void MapFSMStateIdle::PressTasks() {
    // Raised before the check, so listeners hear of the press even when no day is left.
    OnTaskButtonClicked();
    if (NoMoreDays()) return NoMoreTasksPopup::Show();
    ShowTasksPopup();
}

void MapFSMStateIdle::CheckLivesAndShowNextLevel() {
    if (!LivesSystem::CanPlay()) return ShowLivesPopup();
    LevelInfoPopup::Show(false, {fsm->Get<MapFSM>(), &MapFSM::PlayNextLevel}, {});
}

void MapFSMStateIdle::ShowTasksPopup() {
    ChapterSequencePlayer* day = fsm->Get<MapFSM>()->chapterSequencePlayer;
    const auto pay = [day](const std::string& taskId) {
        // The task is looked up when the popup calls back, not when it opens; an id that is no
        // longer open by then is ignored.
        if (TaskNode* node = day->GetOpenTaskWithId(taskId)) node->task.Complete(false);
    };
    TasksPopup::Show({day, pay}, {});
}

void MapFSMStateIdle::ShowLivesPopup() {
    LivesPopup::Show();
}

void MapFSMStateIdle::BackToHome() {
    fsm->Get<MapFSM>()->Leave(MapFSMStateExitPoint::Home);
}

void MapFSMStateIdle::OnLongPress(UILongPress* press) {
    MapFSM* map = fsm->Get<MapFSM>();
    // This state goes along as the one to return to. A press outside an item changes nothing.
    if (auto* item = press->GetInParents<CustomizableItem>()) map->ChangeState(map->stateEdit, this, item);
}
