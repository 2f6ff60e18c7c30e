#include "matching/TileInputHold.h"

#include <utility>

#include "matching/AbstractTileInput.h"

namespace Gemvale::Core::Input {

TileInputHold::TileInputHold() {
    if (!AbstractTileInput::IsInstanceValid()) return;
    input = AbstractTileInput::Instance();
    input->DisableInput();
}

TileInputHold::TileInputHold(TileInputHold&& other) noexcept : input(std::exchange(other.input, {})) {}

// The new hold is taken before the old one goes, with the other: the input doesn't come on in between.
TileInputHold& TileInputHold::operator=(TileInputHold&& other) noexcept {
    std::swap(input, other.input);
    return *this;
}

TileInputHold::~TileInputHold() {
    if (input) input->EnableInput();
}

}  // namespace Gemvale::Core::Input
