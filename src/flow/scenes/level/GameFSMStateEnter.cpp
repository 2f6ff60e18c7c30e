/*
 * Loads the level and leads from its goals to the running board. Enter loads first, because the
 * goals and their displays are read from the loaded level, and goes to the quit state if there is
 * no data. After the goals' animation it listens for the first board and starts the game. That
 * board's handler puts the handlers for later boards in its own place and changes to the running
 * state. The interface around the board follows on a delay of its own.
 */
#include "flow/scenes/level/GameFSMStateEnter.h"

#include "board/grid/BoardData.h"
#include "board/level/LevelData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/views/QP_BorderManager.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/uikit/ObjectiveDisplayer.h"
#include "flow/uikit/UIAnimations.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(GameFSMStateEnter)

namespace {

void FadeIn(BoardData* board) {
    if (auto* border = board->GetInChildren<QP_BorderManager>(true)) border->EnableBorder(true, 1);
}

// A later board is announced just before it wakes up.
Engine::Routine FadeInWhenAwake(Engine::Ref<BoardData> board) {
    co_await Engine::NextFrame();
    // The board may have gone during the wait, so the reference is asked once more.
    if (board) FadeIn(board);
}

}  // namespace

void GameFSMStateEnter::Enter() {
    GameFSM* game = GameFSM::Instance();
    auto* sounds = SoundManager::Instance();
    // Only this kind of sound manager has banks to load; another one just plays the music.
    if (auto* banks = sounds ? Engine::As<WWiseSoundManager>(sounds) : nullptr) {
        banks->LoadBankAsync(SoundEvents::BANK_GAME);
    }
    if (sounds) sounds->PlayMusic(SoundEvents::MUSIC_SCENE_GAME);

    Savegame& savegame = Savegame::Current();
    const bool isProgression = savegame.CurrentGameContext() == Savegame::GameContext::NormalProgression;
    const int level = savegame.GetNextLevel();
    game->objectivePanel->SetActive(true);
    auto* logic = Match3BoardGameLogic::Instance();
    logic->LoadLevel();
    if (!logic->LevelData) {
        // Said in the log. Better back to the map than before an empty board.
        fsm->ChangeState(&game->stateQuit, GameFSMStateQuitExitType::Map);
        return;
    }
    if (isProgression) {
        // A tutorial is optional and found by the level's number: level 7 looks for
        // "Levels/Tutorials/Tutorial_Level_7". Outside normal progression none is loaded, as the
        // number says nothing about the level being played.
        if (const auto* tutorial = Engine::LoadTemplate("Levels/Tutorials/Tutorial_Level_" + std::to_string(level))) {
            Engine::Instantiate(tutorial);
        }
    }

    game->objectivePanel->GetInChildren<ObjectiveDisplayer>(true)->SetWinCondition(logic->GetWinCondition());
    SoundManager::Play(SoundEvents::GAME_INTRO);
    game->objectivePanel->Get<UIAnimations>()->PlayShowAnimation(
        {game, [this, logic] {
             // Subscribed before StartGame, so that a board shown during that call isn't missed.
             logic->OnShowBoard.Add(fsm, this, &GameFSMStateEnter::HandleOnShowBoard);
             logic->StartGame();
             if (!logic->showMultiboardPreview) return;
             // The preview fades in the borders of all the level's boards now, not each one when
             // its turn comes.
             for (const auto& board : logic->LevelData->BoardDatas()) HandleOnShowLaterBoard(board);
         }});
    game->gameUI->GetInChildren<ObjectiveDisplayer>(true)->SetWinCondition(logic->GetWinCondition());
    game->pauseButton = TransformExtensions::FindRecursively(game->gameUI, "BtnPause");
    // The first level of normal progression offers no pause.
    if (isProgression && level == 1) game->pauseButton->SetActive(false);
    Engine::StartRoutine(fsm, ShowGameUI(showGameUIDelay));
}

Engine::Routine GameFSMStateEnter::ShowGameUI(float delay) {
    co_await Engine::Seconds(delay);
    // Looked up after the wait and not carried across it.
    GameFSM* game = GameFSM::Instance();
    game->gameUI->SetActive(true);
    game->ShowBoardUI();
}

void GameFSMStateEnter::HandleOnShowBoard(BoardData* board) {
    auto* logic = Match3BoardGameLogic::Instance();
    // The first board alone starts play. This handler takes itself off, and a later board only
    // fades in its border without another change of state.
    logic->OnShowBoard.Remove(this, &GameFSMStateEnter::HandleOnShowBoard);
    logic->OnShowBoard.Add(fsm, this, &GameFSMStateEnter::HandleOnShowLaterBoard);
    logic->OnChangeBoard.Add(fsm, this, &GameFSMStateEnter::HandleOnChangeBoard);
    SoundManager::Play(SoundEvents::GAME_BOARD_APPEARS);
    FadeIn(board);
    // Comes last, since it leaves this state, and Exit then hides the goals.
    fsm->ChangeState(&GameFSM::Instance()->stateRunning);
}

void GameFSMStateEnter::HandleOnShowLaterBoard(BoardData* board) {
    Engine::StartRoutine(fsm, FadeInWhenAwake(board));
}

void GameFSMStateEnter::HandleOnChangeBoard(BoardData* /*previous*/, BoardData* current) {
    auto* display = GameFSM::Instance()->gameUI->GetInChildren<ObjectiveDisplayer>(true);
    // Boards may share one goal. The display is set anew only when the goal is another one.
    if (display->WinCondition() != current->WinCondition()) display->SetWinCondition(current->WinCondition());
}

void GameFSMStateEnter::Exit() {
    if (auto* game = GameFSM::Instance()) game->objectivePanel->SetActive(false);
}
