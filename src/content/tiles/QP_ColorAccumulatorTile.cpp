/*
 * Lets a sack collect tiles of its colour. Filling reserves a place at once, takes the picture off
 * the tile and flies it to the bag; when it lands, the sack receives one hit through Destroy. So
 * hits counts the places not yet promised, while Health falls only as pictures arrive. A shared
 * hold keeps the level from ending between the two.
 */
#include "content/tiles/QP_ColorAccumulatorTile.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/StabilityHold.h"
#include "board/spawning/BoardDataProvider.h"
#include "content/views/QP_ColorAccumulatorRenderer.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"

REGISTER_CLASS(QP_ColorAccumulatorTile)

namespace {

constexpr int CaughtTileOrder = 11;
constexpr float TimeToLeaveCell = 0.2f;
constexpr float TimeToTakeOff = 0.1f;

// Nothing falls onto the tile's place while its picture is still there. The cell itself sees to the end of that.
void KeepFree(Match3BoardPiece* cell) {
    // Falls and board stability are both held for 0.2 seconds. The holds are shared so that the
    // delayed call can keep them alive after this function returns.
    const auto fallHold = std::make_shared<Match3Engine::LockHold>(cell->HoldFalls());
    Engine::After(cell, TimeToLeaveCell, [fallHold, busy = std::make_shared<StabilityHold>(cell)] {
        *fallHold = {};
        busy->Release();
    });
}

}  // namespace

void QP_ColorAccumulatorTile::InitComponent(bool forceInit) {
    // Normal tiles are always accepted; the search avoids a duplicate when initialisation runs
    // again.
    if (std::find(typesAllowed.begin(), typesAllowed.end(), TileType::NORMAL) == typesAllowed.end())
        typesAllowed.push_back(TileType::NORMAL);
    QP_DefaultTile::InitComponent(forceInit);
}

void QP_ColorAccumulatorTile::InitPropertiesData(const Data::PropertiesData& data) {
    QP_DefaultTile::InitPropertiesData(data);
    // At the start no place is promised, so both counts agree.
    hits = Health();
    colorAccumRender = view ? Engine::As<QP_ColorAccumulatorRenderer>(view) : nullptr;
    if (colorAccumRender) maxElements += colorAccumRender->Places();
    if (currentColor == TileColorType::None) {
        const BoardData* board = Board();
        if (board && board->Provider()) currentColor = board->Provider()->GetRandomColorWithProbabilityInBoard();
    }
    OnInitColorAccumulator(this);
}

bool QP_ColorAccumulatorTile::CanBeDestroyed(Engine::Object* /*source*/) const {
    // The source doesn't matter. TakePlace opens the sack just for its own Destroy call and closes
    // it right after.
    return IsDestructible();
}

void QP_ColorAccumulatorTile::PlayDestructionEffect(AbstractDestroyElementEffect* destructionInstance,
                                                    Engine::Action endCallback) {
    if (!destructionInstance) return;
    destructionInstance->Init({});
    destructionInstance->Execute(BoardPiece(), [endCallback](AbstractDestroyElementEffect*) { endCallback(); });
}

bool QP_ColorAccumulatorTile::AllowTile(const DefaultTile* tile) const {
    return tile->TileColor() == currentColor &&
           std::find(typesAllowed.begin(), typesAllowed.end(), tile->TileType()) != typesAllowed.end();
}

void QP_ColorAccumulatorTile::Activate() {
    if (!colorAccumRender) return;
    colorAccumRender->AssignColor(currentColor);
    // Shows what is already inside: with maxElements 10 and hits 7, three elements appear.
    for (int filled = hits; filled < maxElements; filled++) colorAccumRender->ShowElementInBag({});
}

void QP_ColorAccumulatorTile::FillColorAccumulator(DefaultTile* normalTile) {
    if (hits == 0) return;
    // Counted before the flight, so other tiles of the same match can't claim this place. From 3
    // places, two catches leave hits at 1 while Health is still 3.
    hits--;
    const auto endHold = std::make_shared<LevelEndHold>(this);
    CatchTiles(normalTile, {this, [this, endHold] {
                                const Engine::Action takePlace(
                                    this, [this, endHold] { Engine::StartRoutine(this, TakePlace(endHold)); });
                                if (colorAccumRender) {
                                    colorAccumRender->UpdateContent(takePlace);
                                } else {
                                    takePlace();
                                }
                            }});
}

// The tile's picture leaves it; the tile itself then goes unseen.
void QP_ColorAccumulatorTile::CatchTiles(DefaultTile* normalTile, Engine::Action onDone) {
    if (normalTile->BoardPiece()) KeepFree(normalTile->BoardPiece());
    View* caught = std::exchange(normalTile->view, nullptr);
    // With no picture to fly, the place is still taken at once; otherwise the reserved place would
    // never be filled.
    if (!caught || !colorAccumRender) {
        onDone();
        return;
    }
    if (auto* picture = caught->GetInChildren<Engine::SpriteRenderer>()) picture->SetSortingOrder(CaughtTileOrder);
    if (auto* tileView = Engine::As<QP_View>(caught)) tileView->KillShockwave();
    // Detached from the tile, so that it doesn't vanish with it during the flight.
    caught->Host()->SetParent(nullptr);
    Engine::StartRoutine(this, FlyIn(caught->Host(), std::move(onDone)));
}

Engine::Routine QP_ColorAccumulatorTile::FlyIn(Engine::Ref<Engine::SceneObject> caught, Engine::Action onDone) {
    co_await Engine::Seconds(TimeToTakeOff);
    // CatchTiles starts this routine only when there is a renderer.
    colorAccumRender->FlyToBag(caught, Host()->Position(), onDone, {});
}

// An effect that holds the sack delays this hit: were it lost, the sack would never be full.
Engine::Routine QP_ColorAccumulatorTile::TakePlace(std::shared_ptr<LevelEndHold> endHold) {
    co_await Engine::Until([this] { return !IsLocked() && !sourceDestroy; });
    // Full means that all places are promised and this is the last arrival. With two pictures in
    // flight for the last two places, hits is 0 for both, but the first finds Health at 2 and only
    // the second finds 1. It has to be asked before Destroy lowers Health.
    if (hits == 0 && Health() == 1) OnDestroyColorAccumulator(this);
    SetIsDestructible(true);
    Destroy(this);
    SetIsDestructible(false);
    // Released only after the hit has been dealt, so the level can't end with this tile still
    // uncounted.
    endHold->Release();
}
