#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// One small piece of a board's outline.
class Match3ElementBorder : public Engine::Component {
public:
    BorderType match3BorderType = BorderType::None_Empty;

    BorderType Match3BorderType() const { return match3BorderType; }
    void SetMatch3BorderType(BorderType value) { match3BorderType = value; }
    Match3BoardPiece* BoardPiece() const;
    void SetBoardPiece(Match3BoardPiece* value);
    // From the cell's centre to its place.
    virtual void Init(BorderQuadrant quadrant, bool isInnerBorder);

protected:
    Engine::Ref<Match3BoardPiece> boardPiece;

private:
    BOOST_DESCRIBE_CLASS(Match3ElementBorder, (Engine::Component), (match3BorderType), (boardPiece), ())
};

// Draws the outline of a board: four pieces to a cell, chosen by the neighbours at each corner.
class BorderManager : public Engine::Component {
public:
    bool selfDestroy = false;

    BoardData* Board() const;
    void SetBoard(BoardData* value);
    void Init();
    // The cells that touch a corner of a cell; none beyond the grid.
    struct Neighbours {
        Match3BoardPiece* vertical;
        Match3BoardPiece* horizontal;
        Match3BoardPiece* diagonal;
    };
    static Neighbours GetNeighbours(const Match3BoardPiece* boardPiece, BorderQuadrant quadrant);

    virtual void CalculateBorder(Match3BoardPiece* boardPiece);
    virtual bool IsInnerPiece(Match3BoardPiece* boarPiece);
    virtual void GetPrefabFromBorderSet(Match3BoardPiece* boardPiece, BorderQuadrant quadrant, bool isInnerPiece);
    virtual void InstantiateInnerBorderType(Match3BoardPiece* boardPiece, BorderQuadrant quadrant,
                                            Match3BoardPiece* vertical, Match3BoardPiece* horizontal,
                                            Match3BoardPiece* diagonal);
    virtual void InstantiateOutterBordersType(Match3BoardPiece* boardPiece, BorderQuadrant quadrant,
                                              Match3BoardPiece* vertical, Match3BoardPiece* horizontal,
                                              Match3BoardPiece* diagonal);
    virtual Match3ElementBorder* GetPrefab(Match3BoardPiece* boardPiece, BorderType type, BorderQuadrant quadrant,
                                           bool isInnerPiece);

protected:
    Engine::Ref<Data::BorderSet> borderSet;
    Engine::Ref<Engine::SceneObject> borderParent;
    mutable Engine::Ref<BoardData> boardData;

private:
    BOOST_DESCRIBE_CLASS(BorderManager, (Engine::Component), (selfDestroy), (borderSet), ())
};

}  // namespace Gemvale::Core::Data
