#pragma once

#include "elements/DefaultTile.h"

namespace Gemvale::Core::BoardElement {

// A tile that has to be brought out of the board.
class RescueTile : public DefaultTile {
public:
    bool IsSelfRemoved = false;  // it has reached its exit; nobody destroyed it

    BOOST_DESCRIBE_CLASS(RescueTile, (DefaultTile), (), (), ())
};

}  // namespace Gemvale::Core::BoardElement
