#pragma once

#include "engine/objects/Routine.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// Leads through the boards of a level. A level of one board is its simplest case.
class MultiboardController : public AbstractController {
public:
    bool applyExtraActionWhenChangeBoard = false;
    float timeToChangeBoard = 2;

    virtual void Configure(LevelData* level);
    virtual void ShowPreview(Engine::Action OnFinish);
    virtual Engine::Routine WaitForStopBoard();
    virtual Engine::Routine StartFirstBoardView(Engine::Ref<BoardData> boardData);
    virtual Engine::Routine ChangeBoardView(Engine::Ref<BoardData> lastBoardData,
                                            Engine::Ref<BoardData> currentBoardData);

    void ShowNextBoard(Engine::Callback<BoardData*> OnFinish);
    int CurrentBoardCount() const { return currentBoardIndex + 1; }
    bool HasNextBoard() const;
    BoardData* GetNextBoardData();  // and makes it the current one
    bool IsFirstBoard() const;
    void DisabledUnusedBoards();

protected:
    Engine::Routine Preview(Engine::Action OnFinish);
    Engine::Routine NextBoard(Engine::Callback<BoardData*> OnFinish);
    Engine::Routine StopCurrentBoard();

    Engine::Ref<LevelData> levelData;
    Engine::Ref<BoardData> currentBoardData;
    Engine::Ref<Match3BoardGameLogic> gameLogic;
    int currentBoardIndex = -1;

private:
    BOOST_DESCRIBE_CLASS(MultiboardController, (AbstractController),
                         (applyExtraActionWhenChangeBoard, timeToChangeBoard), (), ())
};

}  // namespace Gemvale::Core::Controller
