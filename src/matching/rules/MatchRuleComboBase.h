#pragma once

#include "matching/rules/MatchRulePoints.h"

namespace Gemvale::Core::Finder {

// A match that is worth a special tile: its tiles gather on one cell, where that tile appears.
class MatchRuleComboBase : public MatchRulePoints {
public:
    static inline Engine::Event<MatchRuleComboBase*> OnMatchComboCreated;
    static inline Engine::Event<DefaultTile*> OnMatchComboAttached;

    bool SpawnSpecialInmediate = false;
    bool WaitForCombineAnimWithTargetTiles = false;
    bool ShouldSpawnNewTile = false;

    void Init(bool forceInit) override;
    bool CheckRuleEnabled() override;
    void RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList) override;

    virtual bool CanBeCombined(DefaultTile* TileA, DefaultTile* TileB);
    virtual Engine::Routine CombineAndSpawnSpecial(TileList tileList, Engine::Ref<Match3BoardPiece> resultPiece);
    virtual Engine::Routine DestroyAndSpawnSpecial(TileList tileList, Engine::Ref<Match3BoardPiece> resultPiece);
    virtual void CombineTilesIn(const TileList& tileList, Match3BoardPiece* resultPiece);
    virtual void DestroyTiles(const TileList& tileList, bool useEffect);
    virtual DefaultTile* SpawnNewTileIn(const TileList& tileList, Match3BoardPiece* resultPiece);
    virtual DefaultTile* GetTileForCombo(const TileList& tileList);
    virtual Match3BoardPiece* GetBoardPieceForAction(const TileList& tileList);
    virtual DefaultTile* GetLastTile(const TileList& tilesList);
    virtual Match3BoardPiece* GetBoardPieceDefaultForAction(const TileList& tileList);
    virtual Match3BoardPiece* GetBoardPieceMovedByInput(const TileList& tileList);
    static bool CheckTileAvailability(DefaultTile* tile);

protected:
    // A normal tile on a cell like any other, which nobody holds.
    static bool IsOnPlainPiece(DefaultTile* tile);

private:
    // It has found no cell for its special tile yet.
    struct WaitingMatch {
        TileList tiles;
        int rounds;
    };

    int TakeRoundsWaited(const TileList& tileList);

    std::vector<WaitingMatch> waitingMatches;

    BOOST_DESCRIBE_CLASS(MatchRuleComboBase, (MatchRulePoints),
                         (SpawnSpecialInmediate, WaitForCombineAnimWithTargetTiles, ShouldSpawnNewTile), (), ())
};

}  // namespace Gemvale::Core::Finder
