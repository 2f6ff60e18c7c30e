#pragma once

#include "core/Framework.h"

// Names a cell by its place, in level files and in everything that lists cells.
class BoardCoordRef {
public:
    BoardCoordRef() = default;
    BoardCoordRef(int row, int col) : row(row), col(col) {}
    explicit BoardCoordRef(const Gemvale::Core::BoardElement::Match3BoardPiece* piece);

    int row = 0;
    int col = 0;

    // None outside the grid.
    Gemvale::Core::BoardElement::Match3BoardPiece* GetMatch3BoardPiece(
        const Gemvale::Core::Data::BoardData* boardData) const;
    Gemvale::Core::BoardElement::DefaultTile* GetTile(const Gemvale::Core::Data::BoardData* boardData) const;

    BOOST_DESCRIBE_CLASS(BoardCoordRef, (), (row, col), (), ())
};

// A cell that is aimed at before those with a higher number.
class BoardCoordRefPriority : public BoardCoordRef {
public:
    using BoardCoordRef::BoardCoordRef;

    int priority = 1;

    BOOST_DESCRIBE_CLASS(BoardCoordRefPriority, (BoardCoordRef), (priority), (), ())
};
