#include "content/tiles/QP_TileWineBox.h"

#include <algorithm>

#include "board/level/StabilityChecker.h"
#include "content/views/QP_TileWineRenderers.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_TileWineBottle)
REGISTER_CLASS(QP_TileWineBox)
REGISTER_CLASS(QP_SpawnTilesBoxBehaviour)

void QP_TileWineBottle::BoardElementDestroy(bool destroyGO) {
    RescueTile::BoardElementDestroy(destroyGO);
    SoundManager::Play(SoundEvents::TILE_WINE_BOTTLE);
}

int QP_TileWineBox::BottlesToCome(int bottles) const {
    return std::min(initialBottles > 0 ? MAX_BOTTLES - initialBottles : bottles, MAX_BOTTLES);
}

void QP_TileWineBox::SetBottles(int bottles) {
    penddingBottles = BottlesToCome(bottles);
    SetHealth(penddingBottles);
}

void QP_TileWineBox::Activate(int bottles) {
    SetHealth(BottlesToCome(bottles));
    if (auto* box = view ? Engine::As<QP_TileWineBoxRenderer>(view) : nullptr) box->Open(Health());
}

void QP_TileWineBox::AddBottle(DefaultTile* bottle, Engine::Action onFinish) {
    auto* box = view ? Engine::As<QP_TileWineBoxRenderer>(view) : nullptr;
    if (!box) {
        onFinish();
        return;
    }
    flyingBottles++;
    if (--penddingBottles == 0) endHold = LevelEndHold(this);
    box->AddBottleAnimation(bottle, {this, [this, onFinish = std::move(onFinish)] {
                                         Engine::StartRoutine(this, TakeBottle());
                                         onFinish();
                                     }});
}

Engine::Routine QP_TileWineBox::TakeBottle() {
    SoundManager::Play(SoundEvents::TILE_WINE_CRATE);
    // A butterfly that starts beside it holds it for a moment, and the hit would be refused.
    co_await Engine::Until{[this] { return !IsRetained() && !IsLocked(); }};
    flyingBottles--;
    SetIsDestructible(true);
    Destroy(this);
    SetIsDestructible(false);
    if (auto* stability = StabilityChecker::Existing()) stability->Check();
}

void QP_TileWineBox::EndDestroy() {
    OnWineBoxTileDestroyed(this);
    endHold.Release();
    QP_DefaultTile::EndDestroy();
}

int QP_SpawnTilesBoxBehaviour::GetMaxInBoardTiles() {
    const auto* box = Get<QP_TileWineBox>();
    return box ? box->RemainingBottles() : 0;
}
