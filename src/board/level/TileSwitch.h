#pragma once

#include "core/Framework.h"

namespace Gemvale::Core {

// A swap of the player, from the first step until both tiles lie still. It knows which tile comes from which cell:
// either may be lost on the way, and another come to its cell.
class TileSwitch {
public:
    // Marks both tiles as a part of it.
    TileSwitch(Match3BoardPiece* src, Match3BoardPiece* dst);

    // The tile that the player has moved, and the one that it meets. Once they have arrived, those that are still
    // there.
    DefaultTile* Source() const { return source; }
    DefaultTile* Destination() const { return destination; }
    TileList Tiles() const;
    bool AreBothSpecial() const;
    // A special tile needs no match.
    bool GoesOff() const;

    // Until here only the pictures have moved. The grid follows them, unless a tile has gone on the way.
    void Arrive(BoardData* board);
    // They stay, and then are tiles like any other.
    void Land() const;
    void Forget() const;

    // They were of no use to each other, and go back: to their cells, unless somebody else has come there.
    void TurnBack();
    Match3BoardPiece* SourceCell() const { return src; }
    Match3BoardPiece* DestinationCell() const { return dst; }
    void ArriveBack(BoardData* board);

private:
    // Whose place the cell is at the moment.
    const Engine::Ref<DefaultTile>& OwnTile(const Engine::Ref<Match3BoardPiece>& cell) const;
    bool HasNewcomer(const Engine::Ref<Match3BoardPiece>& cell) const;
    bool IsIntact(const Engine::Ref<Match3BoardPiece>& cell) const;

    Engine::Ref<Match3BoardPiece> src;
    Engine::Ref<Match3BoardPiece> dst;
    Engine::Ref<DefaultTile> source;
    Engine::Ref<DefaultTile> destination;
    bool isInGrid = false;  // the tiles have each other's cell
};

}  // namespace Gemvale::Core
