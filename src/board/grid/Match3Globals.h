#pragma once

#include "engine/drawing/Layers.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::Data {

// What is looked up once and then the same for every board.
class Match3Globals {
public:
    static Match3Globals& Instance() {
        static Match3Globals instance;
        return instance;
    }

    Engine::EndOfFrame waitEndFrame;
    int layerBoardTile = Engine::LayerIndex("BoardTile");
};

}  // namespace Gemvale::Core::Data
