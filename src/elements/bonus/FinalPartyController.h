#pragma once

#include "engine/objects/Routine.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// The show after a victory: every move that the player has left becomes a special tile, and all of them go off.
class FinalPartyController : public AbstractController {
public:
    Engine::Event<> OnFinalPartyStarted;
    Engine::Event<> OnFinalPartyFinished;
    Engine::Event<> OnFinalPartySkipped;

    bool isRunning = false;
    bool destroyRemainingCombosBefore = true;
    Engine::Ref<Engine::SceneObject> comboInitPos;  // where the travellers start
    Engine::Ref<Engine::SceneObject> traveller;
    std::vector<Types::TileType> allowedTileTypesToSpawn;  // empty: all
    float delayToStart = 0;
    float timeDisableCombos = 3;  // 0: never
    float timeBetweenTilesDestruction = 1;
    float timeBetweenSpawnedTilesDestruction = 1;
    float timeBetweenTilesSpawning = 1;
    float maxPendingActionsTimeout = 5;
    float timeAfterFinish = 1;

    void InitializeController() override;
    void OnDestroy() override;

    virtual void Play(bool spawnComboTiles, const std::vector<Types::TileType>& spawnComboTypeFilterList);
    virtual void Skip();
    virtual void ComboTileDestroyed(Match3BoardElement* /*tile*/) {}
    virtual void SubscribeEvents();
    virtual void UnsubscribeEvents();
    virtual TileList GetAvailableComboTilesToSpawn();
    virtual bool IsAllowedToPlayFinalParty();
    virtual int GetRemainingMoves();
    virtual Engine::Routine DestroyRemainingCombos(float timeBetweenDestroy);
    virtual Engine::Routine DestroySpawnedCombos();
    virtual Engine::Routine SpawnCombosPerMove();
    virtual BoardPieceList GetBoardPieceCandidates();
    virtual Engine::Routine BeforeFinalPartyActions();
    virtual Engine::Routine SkipAction();
    virtual void ClearAll();

    bool DestroyingCombos() const { return destroyingCombos; }
    TileList GetRemainingCombos() const;

protected:
    // Takes one out of the list; none when it is empty.
    static Match3BoardPiece* GetRandomBoardPiece(BoardPieceList& boardPieces);
    // Count when there is none to choose from.
    Types::TileType GetRandomComboTile() const;
    void LaunchTraveller(Match3BoardPiece* target);
    void UseUpMove();
    void EndMoveUnderWay();
    void AttachToBoardNewComboTile(Match3BoardPiece* boardPiece, FinalPartySpawnComboTraveller* sender);

    int remainingMoves = 0;
    TileList availableCombos;
    TileList newCombosAdded;  // and those that were left at the victory: the player has earned them
    int currentSpawners = 0;  // moves on their way to becoming a special tile
    bool destroyingCombos = false;

private:
    Engine::Routine PlayFinalParty();
    Engine::Routine SkipFinalParty();
    Engine::Routine DisableCombos();
    Engine::Routine WaitForBoard();
    void SpawnCombo(BoardCoord place, Types::TileType type);

    Engine::RoutineHandle skipping;

    BOOST_DESCRIBE_CLASS(FinalPartyController, (AbstractController),
                         (destroyRemainingCombosBefore, comboInitPos, traveller, allowedTileTypesToSpawn, delayToStart,
                          timeDisableCombos, timeBetweenTilesDestruction, timeBetweenSpawnedTilesDestruction,
                          timeBetweenTilesSpawning, maxPendingActionsTimeout, timeAfterFinish),
                         (), ())
};

}  // namespace Gemvale::Core::Controller
