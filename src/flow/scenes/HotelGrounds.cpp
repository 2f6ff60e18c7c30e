#include "flow/scenes/HotelGrounds.h"

#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesPopup.h"
#include "flow/economy/LivesSystem.h"
#include "flow/economy/StorePopup.h"
#include "flow/popups/MainUIAnimations.h"
#include "flow/popups/NoMoreContentPopups.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/GameLoopPopup.h"
#include "flow/popups/level/GamePausePopup.h"
#include "flow/popups/level/LevelInfoPopup.h"
#include "flow/uikit/UIStars.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "services/SceneLoader.h"
#include "services/sound/SoundManager.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(HotelGrounds)

void HotelGrounds::OnStart() {
    if (SoundManager* sound = SoundManager::Instance()) sound->PlayMusic(SoundEvents::MUSIC_SCENE_MAP);
    if (auto* stars = Engine::FindFirst<UIStars>()) stars->UpdateStarsWithSaveGame();
    const int level = PellwynBlackboard::Instance()->savegame.GetNextLevel(Savegame::GameContext::NormalProgression);
    levelLabel->SetContent(Engine::Format(LocalizationManager::Instance()->GetText("GAME_LEVEL_IDX"), level));
    mainUIAnimations->SetTrigger(PellwynPopup::UITrigger::ShowAll);
    PopupManager::Instance()->OnFrontPopupchanged.Add(this, &HotelGrounds::OnFrontPopupChanged);
    UIButtonClick::onAnyButtonClick.Add(this, &HotelGrounds::OnButton);
    GameLoopPopup::pressPlay = [self = Engine::Ref(this)] {
        if (self) self->PressPlay();
    };
}

void HotelGrounds::OnUpdate() {
    if (leaving || !Engine::Input::KeyReleased(Engine::Key::Escape)) return;
    if (!PopupManager::Instance()->IsShowingPopups()) OnButton("BtnPause", nullptr);
}

void HotelGrounds::OnDestroy() {
    GameLoopPopup::pressPlay = nullptr;
}

void HotelGrounds::OnFrontPopupChanged(Popup* popup) {
    if (leaving) return;
    auto* withMode = popup ? Engine::As<PellwynPopup>(popup) : nullptr;
    mainUIAnimations->SetTrigger(withMode ? withMode->uiTrigger : PellwynPopup::UITrigger::ShowAll);
}

void HotelGrounds::OnButton(const std::string& tag, UIButtonClick*) {
    if (tag == "BtnPlay") PressPlay();
    if (tag == "BtnLives") LivesPopup::Show();
    if (tag == "BtnCoins") StorePopup::Show();
    if (tag == "BtnStars") GameLoopPopup::Show();
    if (tag == "BtnPause") {
        MapPausePopup::Show({this,
                             [this](const std::string& option) {
                                 if (option == "exit") Leave("Home", "LoadingMap");
                             }},
                            {});
    }
}

void HotelGrounds::PressPlay() {
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    if (blackboard->EndOfNormalProgressionReached()) return NoMoreLevelsPopup::Show();
    blackboard->savegame.SetCurrentGameContext(Savegame::GameContext::NormalProgression);
    CheckLivesAndShowNextLevel();
}

void HotelGrounds::CheckLivesAndShowNextLevel() {
    if (LivesSystem::Instance().Lives() <= 0) return LivesPopup::Show();
    LevelInfoPopup::Show(false, {this, [this] { Leave("Game", "LoadingGame"); }}, {});
}

void HotelGrounds::Leave(const char* scene, const char* transition) {
    leaving = true;
    UIButtonClick::onAnyButtonClick.Remove(this, &HotelGrounds::OnButton);
    mainUIAnimations->SetTrigger(PellwynPopup::UITrigger::ShowNothing);
    SceneLoader::LoadScene(scene, transition);
}
