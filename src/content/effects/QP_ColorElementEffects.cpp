/*
 * Gathers and holds all tiles of one colour, sends a ray to each and then bursts them cell by
 * cell. GetAffectedElements settles the colour and ReachTiles fills the lists, which DoEffect
 * later works through as one long timed sequence. Between the rays and the bursts, DoEffect offers
 * each cell to SpawnComboInPosition; the base class changes nothing there, while the joined
 * version puts a special tile in place of a normal one.
 */
#include "content/effects/QP_ColorElementEffects.h"

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "content/effects/QP_Utils.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/drawing/Trail.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/PellwynTools.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_DestroyByColorElementEffect)
REGISTER_CLASS(QP_SpawnByColorElementEffect)

namespace {

constexpr float TimeToLight = 0.5f;
// Longer than TimeToSpawn, so the first cells are handled 0.2 s before the rays reach their ends.
constexpr float RayTime = 0.6f;
constexpr float TimeToSpawn = 0.4f;  // after the rays have left
constexpr float TileHitLife = 2;

}  // namespace

void QP_DestroyByColorElementEffect::Init(const TileList& tilesList) {
    if (initialized) return;
    AreaEffect = 0;
    AbstractDestroyElementEffect::Init(tilesList);
}

void QP_DestroyByColorElementEffect::SetDestroyColor(TileColorType color, bool random) {
    randomColor = random;
    // The given colour counts only when random is false.
    destroyColor =
        random ? VZ3Utils::GetRandomElement(BoardData::Current()->Provider()->GetAvailableColors(true)) : color;
}

void QP_DestroyByColorElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    SoundManager::Play(SoundEvents::TILE_ACTIVATION_COLOR_BOMB);
    AbstractDestroyElementEffect::Execute(elementPosition, std::move(onFinish));
    // Must be set before DoEffect starts, since the opening burst and the rays take their place
    // from it.
    colorBombPosition = elementPosition->Host()->Position();
    Engine::StartRoutine(this, DoEffect({this, [this] { RaiseOnEffectEnd(); }}));
}

void QP_DestroyByColorElementEffect::GetAffectedElements() {
    // A colour set beforehand stands; None means that one has to be drawn now.
    if (destroyColor == TileColorType::None) SetDestroyColor(TileColorType::None, true);
    ReachTiles();
}

void QP_DestroyByColorElementEffect::ReachTiles() {
    if (destroyColor == TileColorType::None) return;  // a board without colours
    BoardData::Current()->ApplyActionToAll([this](Match3BoardPiece* cell) {
        DefaultTile* tile = cell ? cell->Tile() : nullptr;
        if (!tile || tile->TileColor() != destroyColor || !tile->CanBeAffectedByEffect(this)) return;
        AffectedElements.push_back(cell);
        AffectedTiles.push_back(tile);
        elementHolds.emplace_back(cell, this);
        // DestroyOn gives this hold back when the turn of the cell comes.
        tile->Retain(this, false);
    });
}

Engine::Routine QP_DestroyByColorElementEffect::DoEffect(Engine::Action onFinish) {
    co_await Engine::Until([] { return !Match3BoardGameLogic::Instance()->IsReshuffling(); });
    QP_Utils::ShowFor(combineEffect, colorBombPosition, combineEffectDestroyTime);
    co_await Engine::Seconds(TimeToLight);

    // A list of its own, which stays the same while AffectedTiles grows below. With the default
    // delay, the first cell is handled about 1.6 s after the start: 0.5 to light, 0.7 to the rays
    // and 0.4 more.
    const BoardPieceList cells = VZ3Utils::GetBoardPieces(AffectedElements);
    for (const auto& cell : cells) cell->TurnOnObjective();
    co_await Engine::Seconds(delayTimeForTrail);

    for (const auto& tile : AffectedTiles) {
        if (tile && trailEffect) SendRay(tile);
    }
    co_await Engine::Seconds(TimeToSpawn);

    // All cells are changed before the first one bursts, so a new special tile that goes off finds
    // the others already in place. One cell a frame: 12 cells take 12 frames here and 12 more to
    // burst.
    for (const auto& cell : cells) {
        if (DefaultTile* tile = SpawnComboInPosition(cell)) {
            // DestroyOn releases whatever tile it finds on the cell, so a new tile needs the same
            // hold as the one it replaces.
            tile->Retain(this, false);
            AffectedTiles.push_back(tile);
        }
        co_await Engine::NextFrame();
    }
    for (const auto& cell : cells) {
        DestroyOn(cell);
        co_await Engine::NextFrame();
    }
    UnlockAffectedElements();
    for (const auto& cell : cells) cell->TurnOffObjective();
    co_await Engine::NextFrame();
    onFinish();
}

void QP_DestroyByColorElementEffect::SendRay(DefaultTile* tile) {
    Engine::SceneObject* ray =
        Engine::Instantiate(trailEffect.Readable(), colorBombPosition, Engine::Quaternion(1, 0, 0, 0));
    if (auto* trail = ray->GetInChildren<Engine::Trail>()) trail->Clear();
    const Engine::Ref<Engine::SceneObject> arriving = ray;
    PellwynTools::MoveTweenActionWithPath(ray, tile->Host()->Position(), RayTime, 0.5f, 0.5f, [arriving] {
        Engine::Destroy(arriving, 0.6f);
    }).SetEase(Engine::Ease::InOutQuad);
}

void QP_DestroyByColorElementEffect::DestroyOn(Match3BoardPiece* cell) {
    QP_Utils::ShowFor(tileHit, cell->Host()->Position() + Engine::Vector3(0, 0, -0.3f), TileHitLife);
    SoundManager::Play(SoundEvents::TILE_DESTROY_EXPLOSION);
    // Looked up afresh, as the tile may have been replaced since it was gathered. Its hold is
    // released before it is destroyed, and the cell is told even if no tile is left.
    if (DefaultTile* tile = cell->Tile()) {
        tile->Release(this);
        tile->Destroy(this);
    }
    cell->ElementAffectedBy(this);
}

DefaultTile* QP_DestroyByColorElementEffect::SpawnComboInPosition(Match3BoardElement*) {
    return nullptr;
}

// Joined with another special tile

void QP_SpawnByColorElementEffect::Init(const TileList& tilesList) {
    // Needed here as well: the check in the parent's Init only leaves that method, and the choice
    // below would be made again.
    if (initialized) return;
    QP_DestroyByColorElementEffect::Init(tilesList);
    for (const auto& tile : tilesList) {
        effectCandidate.Choose(effectsToSpawn, {tile});
        // The first tile of the pair that yields something to spawn decides; later ones are not
        // asked.
        if (!effectCandidate.effectsRandomToSpawn.empty()) return;
    }
}

void QP_SpawnByColorElementEffect::GetAffectedElements() {
    // Overwrites a colour set earlier, so SetDestroyColor has no say in this version.
    destroyColor = BoardData::Current()->ProbabilisticBoardController()->GetPredominantColorInBoard(false);
    ReachTiles();
}

DefaultTile* QP_SpawnByColorElementEffect::SpawnComboInPosition(Match3BoardElement* element) {
    const auto* cell = element ? Engine::As<Match3BoardPiece>(element) : nullptr;
    const DefaultTile* old = cell ? cell->Tile() : nullptr;
    // A special tile of the same colour is kept and goes off as what it is.
    if (!old || old->TileType() != Types::TileType::NORMAL) return nullptr;
    // Drawn anew for each cell, so one blast can mix several kinds. The chosen object is not
    // placed itself; only its tile type is read from it.
    const Engine::SceneObject* source = VZ3Utils::GetRandomElement(effectCandidate.effectsRandomToSpawn).Readable();
    const auto* special = source ? source->Get<DefaultTile>() : nullptr;
    if (!special) return nullptr;
    return BoardData::Current()->BoardRenderer()->SpawnSpecificTileAt(cell->BoardPosition(), special->TileType(),
                                                                      TileColorType::None);
}
