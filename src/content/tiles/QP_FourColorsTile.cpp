#include "content/tiles/QP_FourColorsTile.h"

#include <algorithm>

#include "board/grid/VZ3Utils.h"
#include "content/effects/QP_ColorElementEffects.h"
#include "content/effects/QP_ObjectiveDestroyerElementEffect.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_FourColorsTile)

namespace {

bool IsPowerUp(const Engine::Object* source) {
    return dynamic_cast<const AbstractPowerUp*>(source);
}

bool IsEffectOrPowerUp(const Engine::Object* source) {
    return dynamic_cast<const AbstractDestroyElementEffect*>(source) || IsPowerUp(source);
}

}  // namespace

void QP_FourColorsTile::InitComponent(bool forceInit) {
    SizedTile::InitComponent(forceInit);
    SetHealth(int(colors.size()));
}

SizedTileSlave* QP_FourColorsTile::CreateSlave(Match3BoardPiece* piece, int index) {
    SizedTileSlave* slave = SizedTile::CreateSlave(piece, index);
    if (!slave) return nullptr;
    slave->excludeEffectsFromType = excludeEffectsFromType;
    if (slave->Index() < int(colors.size())) slave->SetTileColor(colors[slave->Index()]);
    slave->OnNearMatchDestroyedAffected.Add(this, &QP_FourColorsTile::HandleOnNearMatchDestroyedAffected);
    slave->OnPreDestroyAffected.Add(this, &QP_FourColorsTile::HandleOnPreDestroyAffected);
    slave->OnSlaveRetained.Add(this, &QP_FourColorsTile::HandleOnSlaveRetained);
    slave->OnNearTileDestroyedAffected.Add(this, &QP_FourColorsTile::HandleOnNearTileDestroyedAffected);
    return slave;
}

// The cells that it covers are free again, and count for no goal.
void QP_FourColorsTile::OnDestroy() {
    SizedTile::OnDestroy();
    for (const auto& slave : slaves) {
        if (!slave) continue;
        slave->SetTileType(Types::TileType::Count);
        slave->OnNearMatchDestroyedAffected.Remove(this, &QP_FourColorsTile::HandleOnNearMatchDestroyedAffected);
        slave->OnPreDestroyAffected.Remove(this, &QP_FourColorsTile::HandleOnPreDestroyAffected);
        slave->OnSlaveRetained.Remove(this, &QP_FourColorsTile::HandleOnSlaveRetained);
        slave->OnNearTileDestroyedAffected.Remove(this, &QP_FourColorsTile::HandleOnNearTileDestroyedAffected);
        slave->SetHealth(1);
        slave->Destroy(this);
    }
}

// Which colour a hit takes

bool QP_FourColorsTile::ContainsColor(TileColorType color) const {
    if (std::find(colors.begin(), colors.end(), color) == colors.end()) return false;
    matchColor = color;
    return true;
}

bool QP_FourColorsTile::CanBeDestroyed(Engine::Object* source) const {
    if (!source || colors.empty()) return false;
    matchColor = TileColorType::None;
    if (const auto* tile = dynamic_cast<const DefaultTile*>(source)) {
        if (!ContainsColor(tile->TileColor())) return false;
    } else if (const auto* rays = dynamic_cast<const QP_DestroyByColorElementEffect*>(source)) {
        if (!ContainsColor(rays->destroyColor)) return false;
    } else if (IsEffectOrPowerUp(source)) {
        matchColor = VZ3Utils::GetRandomElement(colors);
    } else {
        return false;
    }
    return SizedTile::CanBeDestroyed(source);
}

bool QP_FourColorsTile::PreDestroy() {
    CheckDestroyColor();
    return SizedTile::PreDestroy();
}

void QP_FourColorsTile::CheckDestroyColor() {
    const auto found = std::find(colors.begin(), colors.end(), matchColor);
    if (found == colors.end()) return;
    const TileColorType taken = matchColor;
    colors.erase(found);
    pendingTargets = std::max(pendingTargets - 1, 0);
    // Nothing that looks for this colour finds the cell any more.
    const auto cell = std::find_if(slaves.begin(), slaves.end(),
                                   [taken](const auto& slave) { return slave && slave->TileColor() == taken; });
    if (cell != slaves.end()) (*cell)->SetTileColor(TileColorType::None);
    OnColorDestroyed(taken);
    OnColorDestroyedStatic(this, taken);
}

// What reaches several of its cells at once takes one colour only. Butterflies and power-ups take one each time.
void QP_FourColorsTile::DestroyTile(Engine::Object* destroyer) {
    if (!destroyer) return;
    const bool afterButterfly = dynamic_cast<const QP_ObjectiveDestroyerElementEffect*>(lastDestroyer.Readable());
    const bool isNew = afterButterfly || lastDestroyer != destroyer || IsPowerUp(destroyer);
    lastDestroyer = destroyer;
    if (isNew) Destroy(destroyer);
}

// What happens to its cells

void QP_FourColorsTile::HandleOnNearMatchDestroyedAffected(DefaultTile* tile, DefaultTile* nearTile) {
    if (nearTile && std::find(slaves.begin(), slaves.end(), tile) != slaves.end()) DestroyTile(nearTile);
}

void QP_FourColorsTile::HandleOnPreDestroyAffected(SizedTileSlave* slave) {
    Engine::Object* source = slave->sourceDestroy;
    if (IsEffectOrPowerUp(source)) DestroyTile(source);
}

void QP_FourColorsTile::HandleOnNearTileDestroyedAffected(DefaultTile* /*tile*/, DefaultTile* nearTile) {
    if (nearTile) DestroyTile(nearTile->sourceDestroy);
}

// Effects that sweep over the tile claim more of its cells than they take colours: what they leave over is void once
// nobody holds a cell any more.
bool QP_FourColorsTile::IsClaimed() const {
    return std::any_of(slaves.begin(), slaves.end(), [](const auto& slave) { return slave && slave->IsRetained(); });
}

void QP_FourColorsTile::HandleOnSlaveRetained(SizedTileSlave* /*slave*/) {
    if (!IsClaimed()) pendingTargets = 0;
    pendingTargets++;
}

bool QP_FourColorsTile::CanBeTargeted(Engine::Object* source) const {
    return SizedTile::CanBeTargeted(source) && Health() > (IsClaimed() ? pendingTargets : 0);
}
