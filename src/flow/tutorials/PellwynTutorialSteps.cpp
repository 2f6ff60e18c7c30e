#include "flow/tutorials/PellwynTutorialSteps.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/play/PowerUpsUIEffects.h"
#include "content/play/QP_StrikingPowerUps.h"
#include "content/tiles/QP_SpecialTiles.h"
#include "elements/Match3BoardPiece.h"
#include "elements/powerups/PowerUpsController.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogManagerSelector.h"
#include "flow/popups/PopupManager.h"
#include "flow/scenes/level/GamePowerupButton.h"
#include "flow/tutorials/PellwynTutorialPanel.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "matching/ControllerManager.h"
#include "matching/TileSwitchInput.h"
#include "matching/finder/MatchesFinderByTiles.h"
#include "services/CorvidGestureRecognizer.h"

REGISTER_ENUM(PellwynTutorialMovePiece::SwipeDirection, .As("PellwynTutorialMovePiece+SwipeDirection"))
REGISTER_CLASS(PellwynTutorialJustTap)
REGISTER_CLASS(PellwynTutorialDobleTap)
REGISTER_CLASS(PellwynTutorialMovePiece)
REGISTER_CLASS(PellwynTutorialTapButton)
REGISTER_CLASS(PellwynTutorialUseHammerPowerUp)
REGISTER_CLASS(PellwynTutorialSetButterflyObjective)

namespace {

bool WasPressedOn(const Match3BoardPiece* cell, const Engine::Pointer& pointer) {
    const auto* input = dynamic_cast<const TileSwitchInput*>(AbstractTileInput::Instance());
    return input && cell && input->GetBoardPieceAt({pointer->pressPosition.x, pointer->pressPosition.y, 0}) == cell;
}

TileMoveDirection Opposite(TileMoveDirection direction) {
    return TileMoveDirection((int(direction) + 2) % 4);
}

}  // namespace

// Something to read.

void PellwynTutorialJustTap::Go(PellwynTutorialManager*, Engine::Action done) {
    if (auto* panel = Engine::FindFirst<PellwynTutorialPanel>()) panel->continueText->Host()->SetActive(true);
    onDone = std::move(done);
}

void PellwynTutorialJustTap::OnUpdate() {
    const auto* popups = PopupManager::Instance();
    if (!onDone || !Engine::Input::PointerPressed() || (popups && popups->IsScreenCovered())) return;
    std::exchange(onDone, {})();
}

// Two taps.

void PellwynTutorialDobleTap::Go(PellwynTutorialManager* manager, Engine::Action done) {
    Engine::SceneObject* cell = pieceToDobleTap.gameObject();
    Highlight(manager, cell, false);
    SetArrowIndicator(cell, "MovetileIndicatorDoubleTap", 0);
    onDone = std::move(done);
    Match3BoardElement::OnStartElementDestroy.Add(this, &PellwynTutorialDobleTap::HandleOnStartElementDestroy);
}

bool PellwynTutorialDobleTap::IsPossible() const {
    const Match3BoardPiece* cell = pieceToDobleTap.Piece();
    const auto* special = cell ? dynamic_cast<const ComboTileBase*>(cell->Tile()) : nullptr;
    return special && special->destroyOnTap;
}

bool PellwynTutorialDobleTap::Allows(DefaultTile* tile, DefaultTile* destination, TileMoveDirection direction) const {
    const bool isTap = direction == TileMoveDirection::Count && (!destination || destination == tile);
    return isTap && tile->BoardPiece() == pieceToDobleTap.Piece();
}

void PellwynTutorialDobleTap::HandleOnStartElementDestroy(Match3BoardElement* element) {
    if (element != pieceToDobleTap.Piece()->Tile()) return;
    Match3BoardElement::OnStartElementDestroy.Remove(this, &PellwynTutorialDobleTap::HandleOnStartElementDestroy);
    std::exchange(onDone, {})();
}

// One swipe.

TileMoveDirection PellwynTutorialMovePiece::Direction() const {
    switch (swipeDirection) {
        case SwipeDirection::Up:
            return TileMoveDirection::Top;
        case SwipeDirection::Left:
            return TileMoveDirection::Left;
        case SwipeDirection::Down:
            return TileMoveDirection::Bottom;
        case SwipeDirection::Right:
            return TileMoveDirection::Right;
    }
    return TileMoveDirection::Count;
}

PellwynTutorialBase::BoardPieceRef PellwynTutorialMovePiece::GetPieceToMoveDestination() const {
    const BoardCoord step = Match3BoardGameLogic::tilesMoveDirections[int(Direction())];
    return {pieceToMove.pos + Engine::Vector2(step.col, step.row)};
}

void PellwynTutorialMovePiece::Go(PellwynTutorialManager* manager, Engine::Action done) {
    pieceToMoveDestination = GetPieceToMoveDestination();
    Highlight(manager, pieceToMove.gameObject(), false);
    Highlight(manager, pieceToMoveDestination.gameObject(), false);
    // The hand comes from the side of the tile that is to be moved.
    const float angles[] = {0, 270, 180, 90};
    SetArrowIndicator(pieceToMoveDestination.gameObject(), "MovetileIndicator", angles[int(Direction())]);
    onDone = std::move(done);
    Match3BoardGameLogic::Instance()->OnUserStartedTilesSwitch.Add(
        this, &PellwynTutorialMovePiece::HandleOnUserStartedTilesSwitch);
}

// A special tile needs no match.
bool PellwynTutorialMovePiece::IsPossible() const {
    const Match3BoardPiece* from = pieceToMove.Piece();
    Match3BoardPiece* to = GetPieceToMoveDestination().Piece();
    if (!from || !to || !from->Tile() || !to->Tile()) return false;
    if (!Match3BoardGameLogic::Instance()->CanMoveTile(from->Tile(), to)) return false;
    if (dynamic_cast<ComboTileBase*>(from->Tile()) || dynamic_cast<ComboTileBase*>(to->Tile())) return true;
    const auto& finder = Match3BoardGameLogic::Instance()->MatchesFinder;
    if (auto* byTiles = Engine::As<MatchesFinderByTiles>(finder)) byTiles->FindPossibleMatches();
    const auto matchesBy = [](const DefaultTile* tile, TileMoveDirection direction) {
        return std::ranges::any_of(tile->matchesFromTile,
                                   [direction](const auto& move) { return move->tileMovement == direction; });
    };
    return matchesBy(from->Tile(), Direction()) || matchesBy(to->Tile(), Opposite(Direction()));
}

bool PellwynTutorialMovePiece::Allows(DefaultTile* tile, DefaultTile* destination, TileMoveDirection direction) const {
    const Match3BoardPiece *first = pieceToMove.Piece(), *second = pieceToMoveDestination.Piece();
    const Match3BoardPiece* cell = tile->BoardPiece();
    // While tiles still fall, the swap could lead to something else.
    if (!IsBoardAtRest() || (cell != first && cell != second)) return false;
    if (destination) return destination->BoardPiece() == (cell == first ? second : first);
    return direction == TileMoveDirection::Count || direction == (cell == first ? Direction() : Opposite(Direction()));
}

void PellwynTutorialMovePiece::HandleOnUserStartedTilesSwitch(DefaultTile*, DefaultTile*) {
    Match3BoardGameLogic::Instance()->OnUserStartedTilesSwitch.Remove(
        this, &PellwynTutorialMovePiece::HandleOnUserStartedTilesSwitch);
    std::exchange(onDone, {})();
}

// A button.

void PellwynTutorialTapButton::Go(PellwynTutorialManager* manager, Engine::Action onDone) {
    Engine::SceneObject* target = button.GetItem();
    auto* frame = Highlight(manager, target, true, alternteHighlightEffect.Readable());
    if (!frame) return onDone();
    SetArrowIndicator(target, "MovetileIndicatorTap", 0);
    if (auto* tool = target->Get<GamePowerupButton>()) tool->Lend();
    frame->onClick.Add(this, [this, frame, onDone](const Engine::Pointer& pointer) {
        if (button.type == HighlightType::BoardPiece && !WasPressedOn(button.boardPiece.Piece(), pointer)) return;
        CorvidGestureRecognizer::Instance()->OnPointerClick(pointer);
        // Buttons tell of a click a moment later, and the pause after this step would keep tools from being taken.
        auto* click = frame->Target()->Get<UIButtonClick>();
        if (click) {
            click->onClick.RemoveAll(this);
            click->onClick.Add(this, [this, click, onDone](const std::string&, UIButtonClick*) {
                click->onClick.RemoveAll(this);
                onDone();
            });
        }
        Engine::Deliver<Engine::PointerUpHandler>(frame->Target(), pointer);
        if (!click) onDone();
    });
}

// The hammer.

void PellwynTutorialUseHammerPowerUp::Go(PellwynTutorialManager*, Engine::Action done) {
    const auto target = std::ranges::find(highlightObjects, HighlightType::BoardPiece, &HighlightItem::type);
    if (target == highlightObjects.end()) {
        Engine::Log::Error("Select the tutorial piece");
        return done();
    }
    auto* powerUps = ControllerManager::Instance()->GetController<PowerUpsController>();
    hammer = powerUps ? powerUps->GetActivePowerUp<QP_PowerUp_Hammer>("Hammer") : nullptr;
    // The player may have put it back.
    if (!hammer) return done();
    // This step darkens the screen itself.
    if (auto* toolShade = Engine::FindFirst<QP_PowerUpOverlay>()) toolShade->DeactivateOverlay({});
    SetArrowIndicator(target->GetItem(), "MovetileIndicatorTap", 0);
    hammer->forcedTarget = target->boardPiece.Piece();
    onDone = std::move(done);
    powerUps->OnPowerUpUsed.Add(this, &PellwynTutorialUseHammerPowerUp::OnOnPowerUpUsed);
    AbstractTileInput::OnTapGestureRecognized.Add(this, &PellwynTutorialUseHammerPowerUp::OnTapGestureRecognized);
}

// The hammer takes only the first cell that was tapped, though it refuses all but one.
void PellwynTutorialUseHammerPowerUp::OnTapGestureRecognized(const Engine::Pointer&) {
    if (hammer) hammer->selectedBoardPiece = nullptr;
}

void PellwynTutorialUseHammerPowerUp::OnOnPowerUpUsed(const std::string& powerupId) {
    if (AbstractPowerUp::PowerUpIdToType(powerupId) != PowerupType::Hammer) {
        if (hammer) hammer->selectedBoardPiece = nullptr;
        return;
    }
    Unsubscribe();
    std::exchange(onDone, {})();
}

void PellwynTutorialUseHammerPowerUp::Unsubscribe() {
    AbstractTileInput::OnTapGestureRecognized.Remove(this, &PellwynTutorialUseHammerPowerUp::OnTapGestureRecognized);
    if (auto* powerUps = ControllerManager::Find<PowerUpsController>()) {
        powerUps->OnPowerUpUsed.Remove(this, &PellwynTutorialUseHammerPowerUp::OnOnPowerUpUsed);
    }
}

void PellwynTutorialUseHammerPowerUp::OnDestroy() {
    Unsubscribe();
    PellwynTutorialBase::OnDestroy();
}

// The butterfly.

void PellwynTutorialSetButterflyObjective::Go(PellwynTutorialManager*, Engine::Action onDone) {
    BoardData* board = BoardData::Current();
    const TileList butterflies = board->GetTilesByTileType(TileType::SPECIAL_AIRPLANE);
    DefaultTile* first = butterflies.empty() ? nullptr : static_cast<DefaultTile*>(butterflies.front());
    if (!first || !Engine::As<QP_ObjectiveDestroyerTile>(first)) {
        Engine::Log::Error("[PellwynTutorialSetButterflyObjective] SPECIAL_AIRPLANE tile not found");
    } else if (!board->At(rowToGo, colToGo)) {
        Engine::Log::Error("[PellwynTutorialSetButterflyObjective] Target board piece null");
    }
    onDone();
}
