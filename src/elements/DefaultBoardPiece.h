#pragma once

#include "elements/Match3BoardPiece.h"

namespace Gemvale::Core::BoardElement {

// A plain cell.
class DefaultBoardPiece : public Match3BoardPiece {
    BOOST_DESCRIBE_CLASS(DefaultBoardPiece, (Match3BoardPiece), (), (), ())
};

// A cell of the board's rim.
class BorderBoardPiece : public Match3BoardPiece {
    BOOST_DESCRIBE_CLASS(BorderBoardPiece, (Match3BoardPiece), (), (), ())
};

// A hole that tiles neither enter nor pass.
class EmptyBoardPiece : public Match3BoardPiece {
public:
    void InitComponent(bool forceInit) override;

private:
    BOOST_DESCRIBE_CLASS(EmptyBoardPiece, (Match3BoardPiece), (), (), ())
};

}  // namespace Gemvale::Core::BoardElement
