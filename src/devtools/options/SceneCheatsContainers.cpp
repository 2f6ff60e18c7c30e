#include "devtools/options/SceneCheatsContainers.h"

#include "board/grid/MoveDefinition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "devtools/overlay/GameCheatsController.h"
#include "engine/Time.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"
#include "matching/ControllerManager.h"
#include "matching/MoveController.h"
#include "matching/moves/BoardShuffleController.h"
#include "services/state/LocalizationManager.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/items/CustomizableItem.h"
#include "story/items/CustomizableItemData.h"
#include "story/map/MapFSM.h"

REGISTER_ENUM(GameCheatsContainer::GravityCurve)

namespace {

using Option = Engine::DebugOption;

void FinishLevel(bool win) {
    if (auto* logic = Match3BoardGameLogic::Existing()) logic->FinishGame(win);
}

void Reshuffle() {
    if (auto* shuffler = ControllerManager::Find<BoardShuffleController>()) shuffler->ForceReshuffle({});
}

std::string Language() {
    return LocalizationManager::Instance()->GetLanguageLoaded();
}

void SetLanguage(const std::string& name) {
    const auto language = Engine::ParseEnum<SystemLanguage>(name);
    // A number would be parsed too.
    if (!language || Engine::NameOf(*language) != name || name == Language()) return;
    LocalizationManager::Instance()->LoadLanguage(*language, false);
}

}  // namespace

std::vector<Option> HomeCheatsContainer::Options() {
    return {Option::Of("Home cheats", "Language", Language, SetLanguage)};
}

std::vector<Option> GameCheatsContainer::Options() {
    const auto gravity = [this](const char* name, float MoveDefinition::*field) {
        return Notifying(Option::Of(
            "Match-3/Gravity", name, [this, field] { return Movement() ? Movement()->*field : 0.0f; },
            [this, field](float value) {
                if (Movement()) Movement()->*field = value;
            }));
    };
    return {
        Notifying(Option::Member("Match-3", "IsBoardStable", isBoardStable)),
        Option::Of(
            "Match-3", "ShowTilesCheats", [this] { return _showTilesCheats; },
            [this](bool value) { SetShowTilesCheats(value); }),
        Option::Action("Match-3", "WinLevel", [] { FinishLevel(true); }),
        Option::Action("Match-3", "LoseLevel", [] { FinishLevel(false); }),
        Option::Action("Match-3", "Reshuffle", Reshuffle),
        gravity("MaxSpeed", &MoveDefinition::maxSpeed),
        gravity("AccelerationMax", &MoveDefinition::accelerationMax),
        gravity("AccelerationCurveTime", &MoveDefinition::accelerationCurveTime),
        Notifying(Option::Of(
            "Match-3/Gravity", "AccelerationCurve", [this] { return gravityCurve; },
            [this](GravityCurve value) { SetAccelerationCurve(value); })),
    };
}

void GameCheatsContainer::SetShowTilesCheats(bool value) {
    const auto* logic = Engine::FindFirst<Match3BoardGameLogic>();
    if (!logic) return;
    _showTilesCheats = value;
    OnPropertyChanged("ShowTilesCheats");
    if (value) {
        GameCheatsController::Show()->SetCheckStabilityChecker(true);
    } else if (auto* overlay = logic->Get<GameCheatsController>()) {
        Engine::Destroy(overlay);
    }
}

MoveDefinition* GameCheatsContainer::Movement() {
    if (moveDefinition) return moveDefinition;
    if (const auto* moves = ControllerManager::Find<MoveController>()) moveDefinition = moves->DefaultMoveDefinition();
    return moveDefinition;
}

void GameCheatsContainer::SetAccelerationCurve(GravityCurve value) {
    using Engine::Curve;
    gravityCurve = value;
    if (!Movement()) return;
    Movement()->accelerationCurve = value == GravityCurve::EaseInOut ? Curve::EaseInOut(0, 0, 1, 1)
                                    : value == GravityCurve::Linear  ? Curve::Linear(0, 0, 1, 1)
                                                                     : Curve::Linear(0, 1, 1, 1);
}

std::vector<Option> MapCheatsContainer::Options() {
    const auto set = [](const char* name, int setIdx) {
        return Option::Action("Map customization", name, [setIdx] { SetCustomizationSet(setIdx); });
    };
    return {Notifying(Option::Member("Map cheats", "CurrentNode", currentNode)),
            Notifying(Option::Member("Map cheats", "CurrentNodeAnim", currentNodeAnim)),
            set("SetRandom", -1),
            set("Set1", 0),
            set("Set2", 1),
            set("Set3", 2)};
}

void MapCheatsContainer::Update() {
    if (lastNodeUpdate >= UPDATE_NODES_SECONDS) {
        lastNodeUpdate = 0;
        const MapFSM* map = MapFSM::Instance();
        currentNode = map ? GetCurrentNodes(map->chapterSequencePlayer) : "";
        OnPropertyChanged("CurrentNode");
        currentNodeAnim = map ? GetCurrentNodes(map->animationsSequencePlayer) : "";
        OnPropertyChanged("CurrentNodeAnim");
    }
    lastNodeUpdate += Engine::Time::Delta();
}

std::string MapCheatsContainer::GetCurrentNodes(const SequencePlayer* seqPlayer) {
    if (!MapFSM::Instance() || !seqPlayer || !seqPlayer->CurrentGraph()) return "";
    const auto& all = static_cast<const Engine::NodeGraph*>(seqPlayer->CurrentGraph())->Nodes();
    std::string text;
    for (const SequenceBaseNode* open : seqPlayer->OpenNodes()) {
        const auto found = std::ranges::find_if(all, [open](const auto& node) { return node.get() == open; });
        text += (text.empty() ? "" : ", ") + std::to_string(found - all.begin());
    }
    return text;
}

void MapCheatsContainer::SetCustomizationSet(int setIdx) {
    for (CustomizableItem* item : Engine::FindAll<CustomizableItem>()) {
        const CustomizableItemData* data = item->Data();
        if (!data || !data->IsRepaired() || !data->HasMultipleSkins()) continue;
        const int count = int(data->variants.size());
        item->SelectSkin(setIdx < 0 ? Engine::Random::Int(0, count) : std::min(setIdx, count - 1), false, {}, true);
    }
}
