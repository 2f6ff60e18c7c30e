/*
 * Ties a second effect to the base class's flight. Init settles from the joined tiles which kind
 * is carried and which way it points, and Execute hands the flight to the base class's Run with
 * Finish as its last step. Finish then starts a routine that waits, picks a source for the carried
 * effect and starts a copy of it on the target's cell. The flag dropped holds IsOver back until
 * that routine is through.
 */
#include "content/effects/QP_ObjectiveDropperElementEffect.h"

#include "board/grid/VZ3Utils.h"
#include "content/effects/QP_DirectionalDestroyElementEffect.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/EffectLines.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_ObjectiveDropperElementEffect)

namespace {

constexpr float TimeToDrop = 0.5f;

int ColumnOf(const Engine::Ref<DefaultTile>& tile) {
    return tile.Readable()->BoardPiece()->BoardPosition().col;  // the joined tiles are on their way out
}

}  // namespace

void QP_ObjectiveDropperElementEffect::Init(const TileList& tilesList) {
    if (initialized) return;
    QP_ObjectiveDestroyerElementEffect::Init(tilesList);
    affectedTilesList = tilesList;
    // Exactly two tiles in one column count as joined from above or below. Columns 3 and 3 give
    // false, 3 and 4 give true, and so does any number of tiles other than two. The size is tested
    // first, so the indexes 0 and 1 exist when they are read.
    wasJoinedAcross = tilesList.size() != 2 || ColumnOf(tilesList[0]) != ColumnOf(tilesList[1]);
    for (const auto& tile : tilesList) {
        const Types::TileType type = tile.Readable()->TileType();
        if (type == Types::TileType::SPECIAL_BOMB) {
            combineWithTrigger = TRIGGER_ID_BOMBTILE;
        } else if (type == Types::TileType::SPECIAL_ROW || type == Types::TileType::SPECIAL_COLUMN) {
            combineWithTrigger = TRIGGER_ID_DIRECTIONAL;
        } else {
            continue;
        }
        // The first bomb or line tile in the list decides, and later ones are not looked at. If
        // there is none, combineWithTrigger stays empty and the butterflies show nothing extra.
        effectCandidate.Choose(effectsToSpawn, {tile});
        return;
    }
}

void QP_ObjectiveDropperElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    Engine::StartRoutine(
        this, Run(elementPosition, std::move(onFinish), SoundEvents::TILE_ACTIVATION_OBJECTIVE_DESTROYER_INIT,
                  {this, &QP_ObjectiveDropperElementEffect::Finish}));
}

void QP_ObjectiveDropperElementEffect::GetNeighboursElements() {
    Lines::AddNeighbours(AffectedElements, BoardElement, NeigbourElements);
}

void QP_ObjectiveDropperElementEffect::CombineWithTrigger(Engine::SceneObject* flying) {
    if (combineWithTrigger.empty() || !flying) return;
    if (Engine::SceneObject* carried = TransformExtensions::FindRecursively(flying, combineWithTrigger))
        carried->SetActive(true);
}

void QP_ObjectiveDropperElementEffect::Finish() {
    // InstanceEffect waits before it drops anything, so the end is raised about half a second
    // ahead of the drop.
    Engine::StartRoutine(this, InstanceEffect());
    RaiseOnEffectEnd();
}

Engine::Routine QP_ObjectiveDropperElementEffect::InstanceEffect() {
    co_await Engine::Seconds(TimeToDrop);
    Drop();
    // Set even when Drop found no target or no effect, because IsOver would otherwise stay false
    // for good.
    dropped = true;
}

void QP_ObjectiveDropperElementEffect::Drop() {
    // Nothing was left to fly to, or the target has gone without a trace.
    Match3BoardElement* target = objectiveTiles.empty() ? nullptr : objectiveTiles.front().Readable();
    Match3BoardPiece* cell = target ? VZ3Utils::GetBoardPiece(target) : nullptr;
    if (!cell) return;
    AbstractDestroyElementEffect* effect = GetEffectForCombo();
    if (!effect) return;
    effect->Host()->SetPosition(cell->Host()->Position() + Engine::Vector3(0, 0, -0.3f));
    // Init gets no tiles and Execute an empty callback, so nothing here waits for the dropped
    // effect to end.
    effect->Init({});
    effect->Execute(cell, {});
}

AbstractDestroyElementEffect* QP_ObjectiveDropperElementEffect::GetEffectForCombo() {
    const Engine::SceneObject* source = SelectEffectToSpawn();
    return source ? Engine::Instantiate(source)->Get<AbstractDestroyElementEffect>() : nullptr;
}

const Engine::SceneObject* QP_ObjectiveDropperElementEffect::SelectEffectToSpawn() {
    const auto& sources = effectCandidate.effectsRandomToSpawn;
    if (combineWithTrigger == TRIGGER_ID_DIRECTIONAL) {
        for (const auto& source : sources) {
            const auto* line = source.Readable()->Get<QP_DirectionalDestroyElementEffect>();
            // Two tiles joined in one column make wasJoinedAcross false, which picks the source
            // whose destroyRow is false. If no source matches, the choice falls through to the
            // random one below, as it does for a bomb.
            if (line && line->destroyRow == wasJoinedAcross) return source.Readable();
        }
    }
    return VZ3Utils::GetRandomElement(sources).Readable();
}
