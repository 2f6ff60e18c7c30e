/*
 * Lets one large tile occupy several cells. When it is initiated, it creates a slave for each
 * existing cell in its area, and each slave attaches itself to its cell as that cell's tile. From
 * then on a slave announces retaining and coming destruction through events before the base
 * handles them, and asks its owner whether it can be targeted.
 */
#include "elements/tiles/SizedTile.h"

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(SizedTile)
REGISTER_CLASS(SizedTileSlave)

void SizedTile::Initiated() {
    DefaultTile::Initiated();
    const Match3BoardPiece* cell = BoardPiece();
    const BoardData* board = cell ? cell->Board() : nullptr;
    if (!board || !slavePrefab) return;
    const BoardCoord corner = cell->BoardCoord();
    int index = 0;
    // The tile's own cell is the corner with the lowest row and column. At row 3, column 4, a size
    // of 2 by 2 covers rows 3 and 4, columns 4 and 5, with indexes 0 to 3 row by row.
    for (int row = 0; float(row) < size.y; row++) {
        for (int column = 0; float(column) < size.x; column++) {
            Match3BoardPiece* covered = board->At(corner.row + row, corner.col + column);
            // Places outside the board use up no index.
            if (!covered) continue;
            if (SizedTileSlave* slave = CreateSlave(covered, index)) slaves.push_back(slave);
            index++;
        }
    }
}

SizedTileSlave* SizedTile::CreateSlave(Match3BoardPiece* piece, int index) {
    if (!slavePrefab) return nullptr;
    Engine::SceneObject* made = Engine::Instantiate(slavePrefab, Host());
    const BoardCoord place = piece->BoardCoord();
    made->SetName("Slave_[" + std::to_string(place.row) + "," + std::to_string(place.col) + "]");
    auto* slave = made->Get<SizedTileSlave>();
    if (slave) slave->Init(this, piece, index);
    return slave;
}

void SizedTileSlave::Init(SizedTile* newOwner, Match3BoardPiece* newPiece, int newIndex) {
    owner = newOwner;
    piece = newPiece;
    if (!owner || !piece) return;
    // A tile that the board's set-up has put below the larger one would never be seen again.
    DefaultTile* covered = piece->Tile();
    // The old tile is read before this call, which puts the slave in its place. The owner's own
    // cell gets a slave too, hence the check that spares the owner below.
    piece->BoardRenderer()->AttachTileToBoardAt(piece, this);
    if (covered && covered != newOwner) Engine::DestroyNow(covered->Host());
    SetWorldPosition(piece->Host()->Position());
    index = newIndex;
}

void SizedTileSlave::Retain(Engine::Object* retainer, bool forceRetain) {
    OnSlaveRetained(this);
    DefaultTile::Retain(retainer, forceRetain);
}

bool SizedTileSlave::PreDestroy() {
    OnPreDestroyAffected(this);
    return DefaultTile::PreDestroy();
}

bool SizedTileSlave::CanBeTargeted(Engine::Object* source) const {
    // A slave without an owner can't be targeted.
    return !IsRetained() && owner && owner->CanBeTargeted(source);
}

}  // namespace Gemvale::Core::BoardElement
