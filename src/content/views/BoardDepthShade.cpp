#include "content/views/BoardDepthShade.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Time.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

REGISTER_CLASS(BoardDepthShade)

namespace {

constexpr float FadeTime = 0.5f;

}  // namespace

// It comes with the board's floor.
void BoardDepthShade::OnEnable() {
    shade->SetColour({1, 1, 1, 0});
    Engine::Fade(shade, 1, FadeTime);
}

void BoardDepthShade::OnUpdate() {
    const auto* board = GetInParents<BoardData>();
    const Match3BoardPiece* corner = board ? board->At(board->NumRows() - 1, 0) : nullptr;
    if (!corner) return;
    // Not by the board's bottom row: that is its last one until the board has first come to rest.
    const int rowsBelow = std::max(board->NumRows() - (board->FirstEmptyRow + 1) - board->NumVisibleRows, 0);
    coveredRows = std::max(coveredRows - speed * Engine::Time::Delta(), float(rowsBelow));
    shade->SetEnabled(coveredRows > 0);
    shade->SetSize({float(board->NumColumns()), coveredRows});
    shade->Host()->SetLocalPosition(corner->LocalPosition() - Engine::Vector3(0.5f, 0.5f, 0));
}
