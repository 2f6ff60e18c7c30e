#pragma once

#include "core/Framework.h"
#include "engine/objects/Object.h"

namespace Gemvale::Core::Input {

// Keeps the player's hands off the board for as long as it lives. Whoever has a reason keeps one of its own, so that
// nobody has to know who else has one:
//
//     inputHold = TileInputHold();  // a std::optional<TileInputHold>
//     inputHold.reset();
//
// A component that is destroyed keeps its members for a while, and so gives it back in OnDestroy.
class TileInputHold {
public:
    TileInputHold();
    TileInputHold(TileInputHold&& other) noexcept;
    TileInputHold& operator=(TileInputHold&& other) noexcept;
    ~TileInputHold();

private:
    Engine::Ref<AbstractTileInput> input;
};

}  // namespace Gemvale::Core::Input
