#pragma once

#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "flow/scenes/level/GameCongratulationPanel.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/uikit/buttons/UIButtonClick.h"

// For tests of the map, to which a level is only something that happens in between.
namespace LevelOnTheWay {

// Declares the level that is open won, and collects its prizes; the map is loaded a few seconds later.
inline bool Win() {
    GameFSM* game = GameFSM::Instance();
    if (!game) return false;
    Engine::Game::RunFor(4);
    game->fsm->ChangeState(&game->stateWin);
    Engine::Game::RunFor(3);
    auto* collect = game->congratulationsPanel->GetInChildren<UIButtonClick>();
    if (collect) UIButtonClick::onAnyButtonClick("close", collect);
    return collect != nullptr;
}

}  // namespace LevelOnTheWay
