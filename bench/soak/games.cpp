// Plays every level over and over: bench_games [FIRST] [LAST] [SEEDS]. Some games begin with boosters, some are paused
// or left in the middle, tools are used, Escape is pressed at any moment of levels, tutorials and popups, somebody
// swipes before the board is there, and between two levels somebody taps on whatever they see. It ends with 1 when a
// level or a tutorial got stuck or couldn't be left, a tile isn't where it belongs, time ran under a popup, something
// was logged as an error, or memory kept growing.
#include <cstdio>

#include "../Processes.h"
#include "board/conditions/TimeLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/ui/Canvas.h"
#include "flow/economy/LivesSystem.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/GamePausePopup.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/scenes/level/GamePowerupButton.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "flow/tutorials/PellwynTutorialSteps.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "matching/moves/PossibleMatchesController.h"
#include "players/PlayedGame.h"
#include "services/SceneLoader.h"
#include "services/state/PellwynBlackboard.h"

namespace {

constexpr double LargestGrowth = 8;  // MB, from the third round to the last one

void PressEscape() {
    Engine::Input::SimulateKey(Engine::Key::Escape);
    Engine::Game::Frames(3);
}

bool IsLevelRunning() {
    const GameFSM* game = Engine::ActiveScene()->Name() == "Game" ? GameFSM::Instance() : nullptr;
    return game && game->fsm->currentState == &game->stateRunning;
}

// Of a cell, or of an element of the interface.
Engine::Vector2 PlaceOf(const Engine::SceneObject* object) {
    const auto* canvas = object->GetInParents<Engine::Canvas>();
    const Engine::Camera* camera =
        canvas ? canvas->RootCanvas().Camera() : Engine::FindByTag("GameCamera")->Get<Engine::Camera>();
    return camera ? Engine::Vector2(camera->WorldToScreen(object->Position())) : Engine::Vector2(0, 0);
}

// Does what a tutorial shows, but presses Escape and pauses whenever they like, also in the middle of a swipe.
class Pupil {
public:
    explicit Pupil(Engine::RandomStream& chance) : chance(chance) {}

    void Learn() {
        const Engine::Ref<PellwynTutorialManager> tutorial = PellwynTutorialManager::Instance();
        for (int tries = 0; tutorial && tries < 200; tries++) {
            Fidget(chance.Int(1, 60));
            if (!tutorial) break;
            if (PopupManager::Front()) {
                PressEscape();
            } else if (chance.Int(0, 6) == 0 && IsLevelRunning()) {
                GameFSM::Instance()->stateRunning.UIButtonClick_onAnyButtonClick("BtnPause", nullptr);
            } else if (tutorial->actionIdx > 0) {
                DoAsShown(tutorial->actions[tutorial->actionIdx - 1]);
            }
        }
        if (tutorial) Engine::Log::Error("The tutorial stands at step " + std::to_string(tutorial->actionIdx));
        for (int presses = 0; presses < 100 && IsLevelRunning() && PopupManager::Front(); presses++) {
            Engine::Game::Frames(30);
            if (PopupManager::Front()) PressEscape();
        }
    }

private:
    void Fidget(int frames) {
        for (int frame = 0; frame < frames; frame++) {
            if (chance.Int(0, 25) == 0) Engine::Input::SimulateKey(Engine::Key::Escape);
            Engine::Game::Frames(1);
        }
    }
    void Touch(const Engine::SceneObject* from, const Engine::SceneObject* to) {
        if (!from || !to) return;
        const Engine::Vector2 begin = PlaceOf(from), end = PlaceOf(to);
        Engine::Input::SimulatePress(begin);
        for (int i = 1; i <= 5; i++) {
            Fidget(1);
            Engine::Input::SimulateMove(Engine::Lerp(begin, end, float(i) / 5));
        }
        Engine::Input::SimulateRelease(end);
        Fidget(3);
    }
    void DoAsShown(Engine::Ref<PellwynTutorialBase> step) {
        const auto tap = [this](const Engine::SceneObject* object) { Touch(object, object); };
        if (auto* move = Engine::As<PellwynTutorialMovePiece>(step)) {
            Touch(move->pieceToMove.gameObject(), move->pieceToMoveDestination.gameObject());
        } else if (auto* twice = Engine::As<PellwynTutorialDobleTap>(step)) {
            for (int taps = 0; taps < 2 && step; taps++) tap(twice->pieceToDobleTap.gameObject());
        } else if (auto* button = Engine::As<PellwynTutorialTapButton>(step)) {
            tap(button->button.GetItem());
        } else if (step->highlightObjects.empty()) {
            Engine::Input::SimulateTap({1, 1});
        } else {
            tap(step->highlightObjects.front().GetItem());
        }
    }

    Engine::RandomStream& chance;
};

// Makes moves as fast as the hand allows, whether the board can be seen or not, leaves it alone then, and looks at
// every cell.
class Hasty {
public:
    explicit Hasty(Engine::RandomStream& chance) : chance(chance) {}

    void Rush() {
        // Nobody explains anything in the challenge.
        if (auto* tutorial = PellwynTutorialManager::Instance()) Engine::DestroyNow(tutorial->Host());
        for (int frames = chance.Int(60, 400); frames > 0 && logic && !logic->IsGameOver(); frames--) {
            if (chance.Int(0, 10) == 0) Move();
            Engine::Game::Frames(1);
        }
        if (ComesToRest()) LookAtBoard();
    }

private:
    void Move() {
        auto* moves = ControllerManager::Find<PossibleMatchesController>();
        const auto move = moves ? moves->GetRandomPossibleMatch() : nullptr;
        const Match3BoardPiece* from = move && move->tile ? move->tile->BoardPiece() : nullptr;
        if (!from) return;
        const bool isTap = move->tileMovement == TileMoveDirection::Count;
        const BoardCoord way =
            isTap ? BoardCoord{0, 0} : Match3BoardGameLogic::tilesMoveDirections[int(move->tileMovement)];
        const auto* to = from->Board()->At(from->BoardPosition() + way);
        if (!to) return;
        const Engine::Vector2 begin = PlaceOf(from->Host()), end = PlaceOf(to->Host());
        for (int times = isTap ? 2 : 1; times > 0; times--) {
            Engine::Input::SimulatePress(begin);
            Engine::Game::Frames(1);
            Engine::Input::SimulateMove(end);
            Engine::Game::Frames(1);
            Engine::Input::SimulateRelease(end);
            Engine::Game::Frames(1);
        }
    }

    // False when the level has ended.
    bool ComesToRest() const {
        constexpr int patience = 60 * 30;
        for (int frame = 0, quiet = 0; quiet < 60; frame++) {
            Engine::Game::Frames(1);
            if (!logic || logic->IsGameOver() || (logic->IsReady() && !IsLevelRunning())) return false;
            quiet = logic->IsReady() && !logic->IsReshuffling() && logic->CanFinishBoard() ? quiet + 1 : 0;
            if (frame < patience) continue;
            Engine::Log::Error("The board doesn't come to rest:\n" + logic->DumpLocks());
            return false;
        }
        return true;
    }

    void LookAtBoard() const {
        logic->CurrentBoardData()->ApplyActionToAll([](const Match3BoardPiece* cell) {
            const DefaultTile* tile = cell ? cell->Tile() : nullptr;
            if (!tile) return;
            const float distance =
                glm::distance(Engine::Vector2(tile->Host()->Position()), Engine::Vector2(cell->Host()->Position()));
            if (tile->BoardPiece() != cell || distance > 0.02f || !tile->Host()->ActiveInHierarchy())
                Engine::Log::Error(tile->ToText() + " isn't where it belongs: " + cell->ToText());
        });
        if (const std::string held = logic->DumpLocks(); !held.empty()) Engine::Log::Error("Held at rest:\n" + held);
    }

    Engine::RandomStream& chance;
    Engine::Ref<Match3BoardGameLogic> logic = Match3BoardGameLogic::Instance();
};

// What players do besides playing.
class Restless {
public:
    explicit Restless(std::uint64_t seed) : chance(seed) {
        const int kind = chance.Int(0, 10);
        if (kind < 3) pauseAt = chance.Int(200, 1500);
        leaves = kind == 0;
        if (kind == 3) breaksOffAt = chance.Int(3, 2500);
        if (kind > 3 && kind < 7) awayAt = chance.Int(3, 2500);
        isHasty = kind > 7;
    }

    void ChooseBoosters() {
        auto& chosen = PellwynBlackboard::Instance()->boostersToExecuteInGame;
        chosen.clear();
        for (const PowerupType booster :
             {PowerupType::ExtraRockets, PowerupType::ExtraBombs, PowerupType::ExtraColorBombs}) {
            if (chance.Int(0, 4) > 0) continue;
            Savegame::Current().powerUps[booster].amount = 1;
            chosen.push_back(booster);
        }
    }

    // Every frame. False when the level has been left.
    bool operator()() {
        frame++;
        if (frame == breaksOffAt) return false;
        if (isHasty && (frame == 1 || (IsLevelRunning() && chance.Int(0, 400) == 0))) Hasty(chance).Rush();
        if (frame == 1 && PellwynTutorialManager::Instance() && chance.Int(0, 4) > 0) Pupil(chance).Learn();
        if (frame == awayAt) {
            Engine::Game::Pause(true);
            Engine::Game::Pause(false);
        }
        if (pauseAt == 0 && IsLevelRunning()) {
            if (chance.Int(0, 400) == 0) EscapeAndComeBack();
            if (chance.Int(0, 200) == 0) UseATool();
        }
        if (frame < pauseAt || pauseAt == 0 || (frame - pauseAt) % 40) return true;
        if (leaves && Engine::ActiveScene()->Name() != "Game") return false;
        Popup* front = PopupManager::Front();
        if (frame == pauseAt) {
            GameFSM::Instance()->stateRunning.UIButtonClick_onAnyButtonClick("BtnPause", nullptr);
        } else if (front && !leaves) {
            front->OnPopupPanelButtonClick("close");
            pauseAt = 0;
        } else if (front) {
            // Yes, really; and no, not once more.
            front->OnPopupPanelButtonClick(presses++ < 2 ? "exit" : "close");
        } else if (frame > pauseAt + 1200) {
            pauseAt = 0;  // the level can't be left now
        }
        return true;
    }

private:
    void EscapeAndComeBack() {
        PressEscape();
        ComeBack();
    }
    // Out of all popups, by the key alone.
    void ComeBack() {
        auto* limit = Match3BoardGameLogic::Instance()->CurrentLoseCondition();
        const bool isTimed = Engine::As<TimeLoseCondition>(limit);
        const auto isHeld = [] { return IsLevelRunning() && PopupManager::Front(); };
        for (int presses = 0; presses < 100 && isHeld(); presses++) {
            const int left = isTimed ? limit->GetLoseCondLeft() : 0;
            Engine::Game::Frames(chance.Int(1, 90));
            if (!isHeld()) break;
            if (isTimed && limit->GetLoseCondLeft() < left) Engine::Log::Error("Time runs under a popup");
            PressEscape();
        }
        if (isHeld()) Engine::Log::Error("Escape doesn't close " + PopupManager::Front()->ToText());
    }

    // On any cell, whether it can work there or not.
    void UseATool() {
        const auto tools = Engine::FindAll<GamePowerupButton>();
        if (tools.empty() || !IsLevelRunning()) return;
        const Engine::Ref<GamePowerupButton> tool = tools[chance.Int(0, int(tools.size()))];
        auto* button = tool->Get<UIButtonClick>();
        if (!button || !button->Enabled()) return;
        Savegame::Current().powerUps[tool->powerupType].amount = chance.Int(0, 4);
        UIButtonClick::onAnyButtonClick("", button);
        ComeBack();  // from the offer to buy some
        if (!tool || !tool->IsUsingPowerup()) return;
        Engine::Game::Frames(chance.Int(1, 60));
        if (chance.Int(0, 3) == 0) EscapeAndComeBack();
        const BoardData* board = BoardData::Current();
        const auto* cell = board->At(chance.Int(0, board->BottomRow() + 1), chance.Int(0, board->NumColumns()));
        if (cell) Engine::Input::SimulateTap(PlaceOf(cell->Host()));
        Engine::Game::Frames(30);
        if (tool && tool->IsUsingPowerup()) tool->CancelPowerup();
    }

    Engine::RandomStream chance;
    int frame = 0, pauseAt = 0, breaksOffAt = 0, awayAt = 0, presses = 0;
    bool leaves = false, isHasty = false;
};

// Whoever has played taps on one button after the other, until they have looked around on the map.
class Curious {
public:
    explicit Curious(std::uint64_t seed) : chance(seed), visits(chance.Int(1, 12)) {}

    // Whether the way back to the map was found.
    bool WalkAbout() {
        constexpr int patience = 60 * 60 * 20;
        for (int frame = 1; frame < patience; frame++) {
            Engine::Game::Frames(1);
            // Also while popups come and go, and behind a loading screen.
            if (chance.Int(0, 150) == 0) Engine::Input::SimulateKey(Engine::Key::Escape);
            if (SceneLoader::IsLoading() || frame % 40) continue;
            const std::string scene = Engine::ActiveScene()->Name();
            // The title screen's popup would end the program.
            if (scene == "Home" || CanOnlyPlay()) return true;
            if (scene == "Map" && --visits < 0) return CanPlayOn();
            TapOnAny();
        }
        return false;
    }
    // For whoever has to find out why not.
    std::string WhereItIs() const {
        const Popup* front = PopupManager::Front();
        return Engine::ActiveScene()->Name() + (SceneLoader::IsLoading() ? ", loading" : "") + ", " +
               (front ? front->ToText() : "no popup") + ", last tap on " + last;
    }

private:
    // The first level and the tutorials can't be left.
    static bool CanOnlyPlay() {
        const GameFSM* game = GameFSM::Instance();
        return game && game->fsm->currentState == &game->stateRunning &&
               (!game->pauseButton->ActiveInHierarchy() || PellwynTutorialManager::Instance());
    }

    // Whatever was opened on the map, some taps and the back key lead out of it, and the next level is offered.
    bool CanPlayOn() {
        for (int tries = 0; tries < 100 && Engine::ActiveScene()->Name() == "Map"; tries++) {
            const bool hadPopup = PopupManager::Front();
            if (hadPopup) {
                Engine::Input::SimulateTap({1, 1});  // reads what somebody says
                Engine::Game::Frames(30);
                if (PopupManager::Front()) PressEscape();
                if (PopupManager::Front()) TapOnAny();  // a lesson waits for its booster
            } else {
                const auto buttons = Engine::FindAll<UIButtonClick>();
                const auto play = std::ranges::find(buttons, "BtnPlay", &ClickableControl::Name);
                if (play != buttons.end()) Engine::Input::SimulateTap(PlaceOf((*play)->Host()));
            }
            Engine::Game::Frames(60);
            if (!hadPopup && PopupManager::Front()) return true;
        }
        return Engine::ActiveScene()->Name() != "Map";
    }

    void TapOnAny() {
        const Popup* front = PopupManager::Front();
        std::vector<ClickableControl*> buttons;
        if (front) {
            for (auto* button : front->GetAllInChildren<PopupButton>()) buttons.push_back(button);
        } else {
            for (auto* button : Engine::FindAll<UIButtonClick>()) buttons.push_back(button);
        }
        if (buttons.empty()) return;
        ClickableControl* button = buttons[chance.Int(0, int(buttons.size()))];
        // Who has seen enough of the store closes it.
        const auto close = std::ranges::find(buttons, "ButtonClose", &ClickableControl::Name);
        if (close != buttons.end() && chance.Int(0, 3) == 0) button = *close;
        last.clear();
        TapOn(button);
        // Some click on two or three at once, before the first has answered.
        const std::vector<Engine::Ref<ClickableControl>> seen(buttons.begin(), buttons.end());
        for (int more = chance.Int(-2, 3); more > 0; more--) {
            Engine::Game::Frames(chance.Int(1, 15));
            if (const auto& next = seen[chance.Int(0, int(seen.size()))]) TapOn(next);
        }
    }
    void TapOn(const ClickableControl* button) {
        if (!button->GetInParents<Engine::Canvas>()) return;
        last += button->ToText() + " ";
        Engine::Input::SimulateTap(PlaceOf(button->Host()));
    }

    Engine::RandomStream chance;
    int visits;
    std::string last;
};

bool PlayAll(int number, int first, int last, int seeds) {
    bool isSound = true;
    double before = 0;
    int games[3] = {}, left = 0;
    for (int seed = 1; seed <= seeds; seed++) {
        for (int level = first + number; level <= last; level += Processes) {
            Engine::Log::Capture log;
            PlayedGame game;
            bool hasLeft = false;
            Restless restless(std::uint64_t(seed * 100 + level));
            restless.ChooseBoosters();
            game.between = [&] { return !(hasLeft = !restless()); };
            // Beyond the story, where the map only leads to levels.
            Savegame::Current().currentChapter = 99;
            // A tap after the last level may have begun the challenge.
            Savegame::Current().SetCurrentGameContext(Savegame::GameContext::NormalProgression);
            game.Play(level, std::uint64_t(seed));
            const bool isStuck = game.result == PlayedGame::Stuck && !hasLeft;
            hasLeft ? left++ : games[game.result]++;
            Curious player(std::uint64_t(seed * 100 + level));
            const bool isBack = isStuck || player.WalkAbout();
            LivesSystem::Instance().Fill();
            if (!isStuck && isBack && !log.Errors()) continue;
            isSound = false;
            std::printf("Level %d, seed %d: %s%d errors\n%s", level, seed, isStuck ? "stuck, " : "", log.Errors(),
                        game.locks.c_str());
            if (!isBack) std::printf("    no way back to the map: %s\n", player.WhereItIs().c_str());
            for (const Engine::Log::Line& line : log.Lines()) {
                if (line.level == Engine::Log::Level::Error) std::printf("    %s\n", line.text.c_str());
            }
        }
        // At first content is loaded, and stays.
        if (seed == 3) before = Memory();
    }
    const double growth = before ? Memory() - before : 0;
    std::printf("%d: %d won, %d lost, %d left; %.1f MB, %.1f more than after three rounds\n", number,
                games[PlayedGame::Won], games[PlayedGame::Lost], left, Memory(), growth);
    return isSound && growth < LargestGrowth;
}

}  // namespace

int main(int count, char** words) {
    const int first = count > 1 ? std::atoi(words[1]) : 1;
    const int last = count > 2 ? std::atoi(words[2]) : 30;
    const int seeds = count > 3 ? std::atoi(words[3]) : 100;
    return InProcesses([=](int number) { return PlayAll(number, first, last, seeds); }) ? 0 : 1;
}
