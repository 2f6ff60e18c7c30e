#include "flow/popups/level/LevelInfoPopup.h"

#include <nlohmann/json.hpp>

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/LevelData.h"
#include "engine/animation/StateMachine.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesDestroyer.h"
#include "flow/economy/LivesSystem.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/BoostersDisplayer.h"
#include "flow/uikit/ObjectiveDisplayer.h"
#include "levelio/LevelGameObjectSerializer.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/outside/Analytics.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(LevelInfoPopup)

using Gemvale::Core::Data::BoardData;
using Gemvale::Core::Data::LevelData;

namespace {

// One that the map brings along, or that an earlier popup has built.
Engine::SceneObject* FindLevelOnMap(const std::string& name) {
    if (Engine::ActiveScene()->Name().find("Map") == std::string::npos) return nullptr;
    for (const LevelData* level : Engine::FindAll<LevelData>(true)) {
        if (level->Name() == name) return level->Host();
    }
    return nullptr;
}

Engine::SceneObject* BuildLevel(PellwynBlackboard& blackboard) {
    const auto* file = Engine::Load<Engine::TextAsset>(blackboard.PathForNextLevel());
    if (!file) return nullptr;
    using Serializer = Gemvale::Serialization::LevelGameObjectSerializer;
    Engine::SceneObject* level = Serializer::DeserializeLevelDataInfoToGameObjectFromStringText(file->text, nullptr);
    if (!level) return nullptr;
    MonoBehaviorExtensions::DoOnNextFrame(&blackboard, {level, [level] { level->SetActive(false); }});
    return level;
}

}  // namespace

LevelInfoPopup* LevelInfoPopup::Show(bool fromGame, Engine::Action onPlay, Engine::Action onClose) {
    auto* popup = PopupManager::Create<LevelInfoPopup>("Map/LevelInfoPopup");
    if (!popup) {
        onClose();
        return nullptr;
    }
    popup->fromGame = fromGame;
    popup->onPlay = std::move(onPlay);
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
    return popup;
}

void LevelInfoPopup::OnCreate() {
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    Engine::SceneObject* level = FindLevelOnMap(Engine::Format("Level_{0}", blackboard->NextLevelRealIndex()));
    if (!level) level = BuildLevel(*blackboard);
    if (level) levelData = level->GetInChildren<BoardData>(true);
    ReportOpened();
}

void LevelInfoPopup::ReportOpened() const {
    auto* winCondition = levelData ? levelData->WinCondition() : nullptr;
    Savegame& savegame = Savegame::Current();
    const auto context = savegame.CurrentGameContext();
    const std::string tutorial = Engine::Format("Levels/Tutorials/Tutorial_Level_{0}", savegame.GetNextLevel());
    Analytics::LogEvent(
        "missionOpened",
        {{"context", Engine::NameOf(context)},
         {"missionName", Analytics::NextLevelAnalyticsName()},
         {"realMissionName", Analytics::NextRealLevelAnalyticsName()},
         {"feature", "tbd"},
         {"winCondition", winCondition ? winCondition->GetLevelType(levelData->LoseCondition()) : ""},
         {"isTutorial", context == Savegame::GameContext::NormalProgression && Engine::Resources::Exists(tutorial)}});
}

void LevelInfoPopup::OnStart() {
    const int number = Savegame::Current().GetNextLevel();
    const std::string title = Engine::Format(LocalizationManager::Instance()->GetText("GAME_LEVEL_IDX"), number);
    if (auto* titleLabel = GetInChildren<Engine::Text>()) titleLabel->SetContent(Engine::ToUpper(title));

    if (auto* goals = GetInChildren<ObjectiveDisplayer>(); goals && levelData) {
        goals->SetWinCondition(levelData->WinCondition());
    }

    if (!fromGame) {
        ShowPart(goCharacter, false);
        ShowPart(goTextRetry, false);
        return;
    }
    ShowPart(goTextPlay, false);
    ShowPart(goNormalLives, LivesDestroyer::IsLifeAtStake());
    ShowPart(goInfiniteLives, !LivesDestroyer::IsLifeAtStake() && LivesSystem::InfiniteLives());
    if (baloonAnimator) baloonAnimator->SetTrigger("Entry");
}

void LevelInfoPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
    if (buttonTag == "play") {
        if (boostersDisplayer) {
            PellwynBlackboard::Instance()->boostersToExecuteInGame = boostersDisplayer->GetSelectedBoosters();
        }
        Close(onPlay);
    }
    const std::string_view booster = BoostersDisplayerItem::POPUP_BUTTON_ID;
    if (boostersDisplayer && buttonTag.starts_with(booster)) {
        boostersDisplayer->SelectItem(std::atoi(buttonTag.c_str() + booster.size()));
    }
}
