#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Finder {

// Breaks the matches that lie ready on a new board, by giving some of their tiles another colour.
class MatchesUndoer : public Engine::Component {
public:
    bool active = true;
    int maxIterations = 2;
    bool respectLevelDesignConfig = true;
    bool checkPossibleMatches = true;
    bool activateLogging = false;  // set by hand, to see why a board came out as it did

    void UndoMatches(BoardData* boardData);
    // For a board that will be seen before it is played; the finder stays with the one that it has.
    void UndoMatchesAhead(BoardData* board);
    virtual bool IsCandidateTileToUndoMatch(DefaultTile* tile);
    virtual TileList SelectTilesToUndoMatch(const TileList& matchTiles);
    virtual TileColorType SelectColorToUndoMatch(DefaultTile* tileInMatch);

protected:
    Engine::Ref<BoardData> boardData;

private:
    using Colors = std::vector<TileColorType>;

    bool UndoFoundMatches();
    void UndoMatch(const BoardPieceList& boardPieces);
    Colors GetPossibleColorsForChanging(DefaultTile* tile) const;
    DefaultTile* SelectTileForUndo(const TileList& tiles) const;
    void ChangeTile(DefaultTile* tile);
    void CheckPossibleMatch();

    BOOST_DESCRIBE_CLASS(MatchesUndoer, (Engine::Component),
                         (active, maxIterations, respectLevelDesignConfig, checkPossibleMatches), (), ())
};

}  // namespace Gemvale::Core::Finder
