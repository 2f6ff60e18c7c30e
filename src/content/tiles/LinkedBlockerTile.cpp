/*
 * Makes chains of blockers break together. Each tile announces itself once on its first
 * initialisation, and the controller of its board files it under its group. The chains are sorted
 * when the game starts, since the collapse relies on their order. When one link starts to be
 * destroyed, two routines run outward from it, one to each end of the chain.
 */
#include "content/tiles/LinkedBlockerTile.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/views/LinkedBlockerRenderer.h"
#include "engine/register/Register.h"

REGISTER_CLASS(LinkedBlockerTile)
REGISTER_CLASS(LinkedBlockerController)

void LinkedBlockerTile::InitComponent(bool forceInit) {
    QP_LayeredBlockerTile::InitComponent(forceInit);
    // Initialisation can run again, but a second announcement would put the same link into its
    // chain twice.
    if (std::exchange(isInitialized, true)) return;
    OnInitLinkedBlockerTile(this);
    _linkedBlockerRenderer = view ? Engine::As<LinkedBlockerRenderer>(view) : nullptr;
    if (!isBlocked) return;
    // Ordinary hits can't destroy it now; DestroyLinkedBlockerTile lifts this when the chain goes.
    SetIsDestructible(false);
    if (_linkedBlockerRenderer) _linkedBlockerRenderer->BlockedViewAspect();
}

void LinkedBlockerTile::Initiated() {
    if (_linkedBlockerRenderer) _linkedBlockerRenderer->SetupLinkedGroupRenderer();
}

LinkedBlockerRenderer* LinkedBlockerTile::Renderer() const {
    return _linkedBlockerRenderer;
}

// The chains of a board

void LinkedBlockerController::OnCreate() {
    BoardPiecesBoardController::OnCreate();
    allLinkedBlockers.clear();
    LinkedBlockerTile::OnInitLinkedBlockerTile.Add(this, &LinkedBlockerController::HandleOnInitLinkedBlockerTile);
    Match3BoardElement::OnStartElementDestroy.Add(this, &LinkedBlockerController::HandleOnStartElementDestroy);
    if (auto* logic = Match3BoardGameLogic::Existing())
        logic->OnStartGame.Add(this, &LinkedBlockerController::HandleOnStartGame);
}

void LinkedBlockerController::OnDestroy() {
    BoardPiecesBoardController::OnDestroy();
    LinkedBlockerTile::OnInitLinkedBlockerTile.Remove(this, &LinkedBlockerController::HandleOnInitLinkedBlockerTile);
    Match3BoardElement::OnStartElementDestroy.Remove(this, &LinkedBlockerController::HandleOnStartElementDestroy);
    if (auto* logic = Match3BoardGameLogic::Existing())
        logic->OnStartGame.Remove(this, &LinkedBlockerController::HandleOnStartGame);
}

// Chains of other boards may have the same numbers.
void LinkedBlockerController::HandleOnInitLinkedBlockerTile(LinkedBlockerTile* linked) {
    if (linked->Board() == GetInParents<BoardData>()) allLinkedBlockers[linked->group].push_back(linked);
}

void LinkedBlockerController::HandleOnStartGame() {
    for (auto& [group, links] : allLinkedBlockers) {
        // Links register in whatever order they are initialised. Those with equal orderInGroup
        // keep that order.
        std::stable_sort(links.begin(), links.end(), [](const auto& first, const auto& second) {
            return first.Readable()->orderInGroup < second.Readable()->orderInGroup;
        });
    }
}

void LinkedBlockerController::HandleOnStartElementDestroy(Match3BoardElement* element) {
    auto* broken = Engine::As<LinkedBlockerTile>(element);
    // The links that Collapse destroys raise this same event. The flag, set on the whole chain at
    // the first break, keeps them from starting further collapses.
    if (!broken || broken->mustBeDestroyed) return;
    const auto chain = allLinkedBlockers.find(broken->group);
    if (chain == allLinkedBlockers.end()) return;
    const auto& links = chain->second;
    const auto place = std::find(links.begin(), links.end(), Engine::Ref(broken));
    if (place == links.end()) return;

    for (const auto& link : links) {
        if (link) link->mustBeDestroyed = true;
    }
    // If the third of five links breaks, this routine takes the second and then the first, and the
    // next one takes the fourth and then the fifth. Each gets its own copy of the references.
    Engine::StartRoutine(this, Collapse({std::make_reverse_iterator(place), links.rend()}));
    Engine::StartRoutine(this, Collapse({place + 1, links.end()}));
}

Engine::Routine LinkedBlockerController::Collapse(std::vector<Engine::Ref<LinkedBlockerTile>> links) {
    for (const auto& link : links) {
        // The link is checked again after the wait, as it may have gone meanwhile. One without a
        // renderer breaks with no delay.
        if (link && link->Renderer()) co_await Engine::Seconds(link->Renderer()->destroyDelay);
        if (link) DestroyLinkedBlockerTile(link);
    }
}

void LinkedBlockerController::DestroyLinkedBlockerTile(LinkedBlockerTile* linked) {
    if (linked->IsDestroying()) return;
    if (linked->isBlocked) linked->SetIsDestructible(true);
    // Whatever layers are left are skipped: a link with health 3 goes down to 1, so that a single
    // Destroy finishes it.
    linked->SetHealth(1);
    linked->Destroy(this);
}
