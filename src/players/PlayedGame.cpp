#include "players/PlayedGame.h"

#include <algorithm>

#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "board/spawning/DynamicDifficultyController.h"
#include "devtools/players/Match3IAPlayer.h"
#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "engine/system/Random.h"
#include "engine/system/Settings.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "matching/AbstractTileInput.h"
#include "matching/moves/BoardShuffleController.h"
#include "players/GoalPlayer.h"
#include "services/SceneLoader.h"
#include "services/state/Savegame.h"

using Gemvale::Core::Utils::Match3IAPlayer;

namespace {

constexpr double SeenByCasual = 0.3;
// Between two moves against the clock, where a player still has to look.
constexpr int FramesToLook = 90;
constexpr int FramesToLookForCasual = 240;

struct Listener {
    Engine::Ref<Engine::SceneObject> object = Engine::NewObject("Listener");
    ~Listener() { Engine::DestroyNow(object); }
};

bool CanMove(Match3BoardGameLogic* logic) {
    // A board counts as stable while a colour bomb sweeps it or a butterfly is on its way; nobody spends a move then.
    if (logic->CanWinLoseChecked() > 0) return false;
    return !logic->IsGameOver() && !logic->IsLevelWon() && StabilityChecker::Instance()->IsStable() &&
           AbstractTileInput::IsInstanceValid() && AbstractTileInput::Instance()->IsEnabled();
}

// How many things are still to be destroyed, dropped or filled.
int CountOpen(AbstractWinCondition* goal) {
    auto* combined = dynamic_cast<CombinedWinCondition*>(goal);
    if (!combined) return goal ? std::max(0, goal->GetObjectivesLeft()) : 0;
    int open = 0;
    for (const auto& part : combined->Conditions()) open += CountOpen(part);
    return open;
}

}  // namespace

void PlayedGame::Play(int level, std::uint64_t seed) {
    // The way out of the last game may still lead to the map.
    for (int frame = 0; SceneLoader::IsLoading() && frame < 1200; frame++) Engine::Game::Frames(1);
    Engine::Random::Seed(seed);
    Savegame::Current().SetNextLevel(level);
    Engine::Settings::Delete(Engine::Format(DynamicDifficultyController::RETRIES_LEVEL_INFO_KEY, 0));
    for (int start = 0; start < retries; start++) DynamicDifficultyController::AddLevelRetry();
    Engine::LoadScene("Game");
    Engine::Game::Frames(2);
    Engine::Ref<Match3BoardGameLogic> logic = Match3BoardGameLogic::Instance();
    bool isOver = false;
    // The level may live on, but nobody listens to it any more then.
    const Listener listener;
    // What is left is paid out before the level is over.
    logic->OnWinPending.Add(listener.object, [&] {
        if (AbstractLoseCondition* own = logic->CurrentLoseCondition()) left = own->GetLoseCondLeft();
        if (!waitsForBonus) isOver = true, result = Won;
    });
    logic->OnWinFinished.Add(listener.object, [&] { isOver = true, result = Won; });
    const AbstractWinCondition* begun = nullptr;  // each board has its own
    int asked = 0;                                // at its beginning
    logic->OnLoseFinished.Add(listener.object, [&] {
        isOver = true, result = Lost;
        isLostNarrowly = logic->CurrentBoardCount() == logic->TotalBoardCount() &&
                         CountOpen(logic->CurrentWinCondition()) <= std::max(1, asked / 10);
    });
    BoardShuffleController::OnBoardShuffleDetected.Add(listener.object, [&] { mixes++; });
    GoalPlayer player(logic);
    if (isCasual) player.SeesOnly(SeenByCasual, seed);
    constexpr int patience = 60 * 60;
    const AbstractLoseCondition* limited = nullptr;  // each board has its own
    int quiet = 0;                                   // frames since the last move
    int still = 0;                                   // frames in which nothing has changed
    std::string board;
    for (int frame = 0; !isOver && still < patience; frame++, quiet++, still++) {
        Engine::Game::Frames(1);
        if (frame % 60 == 0 && logic && logic->CurrentBoardData()) {
            if (std::string now = logic->CurrentBoardData()->ToString(); now != board) board = now, still = 0;
        }
        seconds = float(frame) / 60;
        if (between && !between()) return;
        if (!logic || isOver || !logic->IsReady()) continue;
        // It would wait for a player's finger.
        if (auto* tutorial = PellwynTutorialManager::Instance()) Engine::DestroyNow(tutorial->Host());
        if (!CanMove(logic)) continue;
        if (AbstractLoseCondition* own = logic->CurrentLoseCondition(); limit && own != limited) {
            own->UpdateCondition(limit);
            limited = own;
        }
        if (AbstractWinCondition* goal = logic->CurrentWinCondition(); goal != begun) {
            begun = goal;
            asked = CountOpen(goal);
        }
        if (isPlain) {
            if (!listener.object->Get<Match3IAPlayer>()) listener.object->AddComponent<Match3IAPlayer>();
            continue;
        }
        const int pause = isCasual ? FramesToLookForCasual : FramesToLook;
        if (!dynamic_cast<MoveLoseCondition*>(logic->CurrentLoseCondition()) && quiet < pause) continue;
        if (!player.Move()) continue;
        moves++;
        quiet = 0;
    }
    if (logic && !isOver) locks = logic->DumpLocks() + "\n" + logic->CurrentBoardData()->ToString();
}
