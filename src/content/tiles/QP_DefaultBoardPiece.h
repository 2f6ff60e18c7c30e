#pragma once

#include <vector>

#include "core/UseFramework.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"

// An ordinary cell. It can be an exit for items that are brought down, and announces the special tiles that may come
// out of it.
class QP_DefaultBoardPiece : public Match3BoardPiece {
public:
    // A kind of tile that a spawning cell announces with its sign.
    struct TileTypeIndicator {
        TileType type = TileType::NORMAL;
        bool checkProbability = true;  // only while the board may really spawn it

        BOOST_DESCRIBE_CLASS(TileTypeIndicator, (), (type, checkProbability), (), ())
    };

    bool DropperActive = false;
    std::vector<TileTypeIndicator> typesToShowSpawnIndicator;

    void InitComponent(bool forceInit) override;

    bool ContainsSpecialSpawnType(TileType tileType, bool checkProbability) const;
    // Whether a tile of this class may come out of the cell.
    template <class T>
    bool ContainsSpecialSpawnType() const {
        return ContainsSpecialSpawnClass(Engine::ClassOf<T>());
    }

private:
    const std::vector<TileType>* SpecialSpawnTypes() const;
    bool ContainsSpecialSpawnClass(const Engine::ClassInfo& tileClass) const;

    BOOST_DESCRIBE_CLASS(QP_DefaultBoardPiece, (Match3BoardPiece), (DropperActive, typesToShowSpawnIndicator), (), ())
};
