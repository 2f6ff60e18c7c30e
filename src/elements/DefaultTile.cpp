/*
 * Runs a tile's life on the board: its tie to a cell, its locks, its destruction and the questions
 * that matching, swapping and falling ask of it. PreDestroy tells the cell of a destruction and
 * BoardElementDestroy takes the tile out; a combining tile gets that second step from
 * CombineTileFinish. The answers rest on shared state: the cell, the movement component,
 * activeForMatch and the switching and combining flags.
 */
#include "elements/DefaultTile.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/StabilityHold.h"
#include "elements/Match3BoardPiece.h"
#include "elements/Move.h"
#include "elements/View.h"
#include "elements/camera/CameraSize.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "engine/physics/Collider.h"
#include "matching/ControllerManager.h"
#include "matching/finder/MatchData.h"
#include "matching/moves/BoardShuffleController.h"
#include "matching/rules/ComboMatchRuleTilesCombined.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(DefaultTile, .OlderName("tileType", "_TileType"))
REGISTER_CLASS(DefaultTile::NearTileDestructionData,
               .As("Gemvale.Core.BoardElement.DefaultTile+NearTileDestructionData"))
REGISTER_CLASS(DefaultTile::NearTileDestructionInfo,
               .As("Gemvale.Core.BoardElement.DefaultTile+NearTileDestructionInfo"))

// Life.

void DefaultTile::OnCreate() {
    Match3BoardElement::OnCreate();
    view = GetInChildren<BoardComponent::View>();
}

// Clean is the counterpart. Both events belong to classes, not to one board, so without it they
// would go on calling a tile that has left the board.
void DefaultTile::OnEnable() {
    BoardData::OnBottomRowChanged.Add(this, &DefaultTile::HandleOnBottomRowChanged);
    Utils::CameraSize::OnFinishCameraScroll.Add(this, &DefaultTile::HandleOnFinishCameraScroll);
}

void DefaultTile::OnDisable() {
    Clean();
}

void DefaultTile::OnDestroy() {
    cellHold.Release();
    Match3BoardElement::OnDestroy();
    Clean();
}

void DefaultTile::Clean() {
    BoardData::OnBottomRowChanged.Remove(this, &DefaultTile::HandleOnBottomRowChanged);
    Utils::CameraSize::OnFinishCameraScroll.Remove(this, &DefaultTile::HandleOnFinishCameraScroll);
}

void DefaultTile::InitComponent(bool forceInit) {
    if (initialized && !forceInit) return;
    ResetMatchCountDirections();
    matchesFromTile.clear();
    Match3BoardElement::InitComponent(forceInit);
    movedByInput = false;
    if (propertiesData) InitPropertiesData(*propertiesData);
}

void DefaultTile::InitPropertiesData(const Data::PropertiesData&) {}

// Its part of a destruction.

bool DefaultTile::CanBeManaged() const {
    // A tile being swapped away or joined with others can't fall, be switched or be affected by
    // effects either, since those checks ask here.
    return Match3BoardElement::CanBeManaged() && !isTileSwitchingFrom && !isTileCombining;
}

void DefaultTile::Lock(Engine::Object* locker) {
    Match3BoardElement::Lock(locker);
    // The cell is frozen along with the tile. If the tile has changed cells, the new one is locked
    // first, and the old one is let go when the assignment's temporary dies. Without a cell, an
    // empty hold already counts as being on it.
    if (!cellHold.IsOn(boardPiece)) cellHold = ElementHold(boardPiece, this);
}

void DefaultTile::Unlock(Engine::Object* locker) {
    Match3BoardElement::Unlock(locker);
    cellHold.Release();
}

bool DefaultTile::PreDestroy() {
    if (!Match3BoardElement::PreDestroy()) return false;
    DeactivateCollider();
    // The flag lets the cell hear of the destruction once, even if PreDestroy runs again. It is
    // set for a tile without a cell too, because the exchange is evaluated before boardPiece.
    if (!std::exchange(raiseEventTileDestroyed, true) && boardPiece) boardPiece->RaiseEventTileDestroyed(this);
    return true;
}

void DefaultTile::Hit() {
    Match3BoardElement::Hit();
    if (boardPiece) boardPiece->RaiseEventTileHitted(this);
}

void DefaultTile::BoardElementDestroy(bool destroyGO) {
    Match3BoardElement::BoardElementDestroy(destroyGO);
    if (boardPiece) boardPiece->RemoveTile(this);
}

void DefaultTile::RemoveComponents() {
    if (movement) movement->RemoveComponent();
}

bool DefaultTile::CombineTile(Engine::Object* combiner) {
    // On a tile that is combining already, CanBeCombined is false, so it isn't destroyed again and
    // the call just returns true. The tile is its own lock owner here, and through Lock its cell
    // is held too.
    if (CanBeCombined() && Destroy(combiner, false, false)) {
        combineHold = ElementHold(this, this);
        isTileCombining = true;
    }
    return isTileCombining;
}

void DefaultTile::CombineTileFinish(bool destroyGO) {
    if (!isTileCombining) return;
    // Hold and flag go before the destruction is completed, so the tile no longer holds its cell
    // when it leaves it. A second call stops at the flag.
    combineHold.Release();
    isTileCombining = false;
    BoardElementDestroy(destroyGO);
}

void DefaultTile::DetachFromBoard() {
    StabilityHold busy(this);
    Clean();
    if (boardPiece) {
        // The old cell is remembered and told while the tile still points to it. Only then is the
        // link cut, which raises the two cell-change events.
        detachedBoardPiece = boardPiece;
        boardPiece->RaiseEventTileDetached(this);
        boardPiece->RemoveTile(this);
        SetBoardPiece(nullptr);
    }
    PutAheadOfMask();
    SetMoveEnabled(false);
    RaiseOnStartElementDetach();
    busy.Release();
}

// What destroyed neighbours do to it.

namespace {
// Two special tiles that were joined go off; they are no match to the tiles beside them.
bool IsMatch(const Finder::MatchData* match) {
    return match && !match->tiles.empty() &&
           !dynamic_cast<Finder::ComboMatchRuleTilesCombined*>(match->rule.Readable());
}
}  // namespace

// Works in two rounds: the first for any destroyed neighbour, the second only if a match took it.
// Each round tells its listeners before it tests whether this tile goes too.
void DefaultTile::NearTileDestruction(DefaultTile* nearTile) {
    if (!nearTile) return;
    OnNearTileDestroyed(nearTile);
    NearTileDestroyed(nearTile);

    if (!IsMatch(nearTile->destroyMatch.get())) return;
    OnNearMatchDestroyed(nearTile);
    NearMatchDestroyed(nearTile);
}

void DefaultTile::NearTileDestroyed(DefaultTile* nearTile) {
    if (!AffectNearTileDestruction(nearTile)) return;
    OnNearTileDestroyedAffected(this, nearTile);
    Destroy(nearTile);
}

void DefaultTile::NearMatchDestroyed(DefaultTile* nearTile) {
    if (!AffectNearMatchDestruction(nearTile)) return;
    OnNearMatchDestroyedAffected(this, nearTile);
    Destroy(nearTile);
}

bool DefaultTile::AffectNearTileDestruction(DefaultTile* nearTile) const {
    const auto& rules = destructionByNearTileDestroyedInfo.destructionInfos;
    if (!nearTile || rules.empty()) return false;
    // What destroyed the neighbour: a special tile, or the effect of one.
    auto destructor = Types::TileType::Count;
    // An effect stands for the type of the tile it came from. A neighbour without a source, or
    // with one of another class, leaves Count.
    if (Engine::Object* source = nearTile->sourceDestroy.Readable()) {
        if (const auto* effect = dynamic_cast<Effect::AbstractDestroyElementEffect*>(source)) {
            destructor = effect->originTileType;
        } else if (const auto* tile = dynamic_cast<DefaultTile*>(source)) {
            destructor = tile->TileType();
        }
    }
    // Without this an unset rule would apply after all: its destructor Count would equal the
    // unknown one.
    if (destructor == Types::TileType::Count) return false;

    // One fitting rule is enough. With destroyedTileType Count, the colour check on and a
    // destructor D, a neighbour of whatever type fits if it shares this tile's colour and D
    // destroyed it.
    return std::any_of(rules.begin(), rules.end(), [&](const NearTileDestructionData& rule) {
        return (rule.destroyedTileType == Types::TileType::Count || rule.destroyedTileType == nearTile->TileType()) &&
               (!rule.destroyedCheckColor || TileColor() == nearTile->TileColor()) &&
               rule.destructorTileType == destructor;
    });
}

bool DefaultTile::AffectNearMatchDestruction(DefaultTile* nearTile) const {
    return nearTile && destructionByNearMatchDestroyed &&
           (!CheckColorOnDestroyedMatch || TileColor() == nearTile->TileColor());
}

// Where it stands, and how it moves.

Match3BoardPiece* DefaultTile::BoardPiece() const {
    return boardPiece;
}
Match3BoardPiece* DefaultTile::DetachedBoardPiece() const {
    return detachedBoardPiece;
}

void DefaultTile::SetBoardPiece(Match3BoardPiece* value) {
    if (boardPiece == value) return;
    // Listeners here still read the old cell from BoardPiece, those of the second event the new
    // one. Setting the same cell again raises neither.
    RaiseOnBoardPieceWillChange();
    boardPiece = value;
    RaiseOnBoardPieceChanged();
}

Engine::Vector3 DefaultTile::WorldPosition() const {
    return Host()->Position();
}
void DefaultTile::SetWorldPosition(Engine::Vector3 value) {
    Host()->SetPosition(value);
}
Engine::Vector3 DefaultTile::LocalPosition() const {
    return Host()->LocalPosition();
}
void DefaultTile::SetLocalPosition(Engine::Vector3 value) {
    Host()->SetLocalPosition(value);
}

void DefaultTile::SetIsJustSpawned(bool value) {
    isJustSpawned = value;
    if (value && movement) movement->SetIsFalling(true);
}

void DefaultTile::SetIsTileSwitchingFrom(bool value) {
    isTileSwitchingFrom = value;
    // SetIsMoving writes the same flag, so the later of the two calls decides it.
    activeForMatch = !value;
}

bool DefaultTile::IsMoving() const {
    return movement && movement->IsMoving();
}

void DefaultTile::SetIsMoving(bool value) {
    if (movement) movement->SetIsMoving(value);
    activeForMatch = !value;
}

bool DefaultTile::IsFalling() const {
    return movement && movement->IsFalling();
}
bool DefaultTile::MoveEnabled() const {
    return HasComponentActive(movement);
}

void DefaultTile::SetMoveEnabled(bool value) {
    if (movement) movement->EnableMove(value);
}

bool DefaultTile::HasComponentActive(BoardComponent::BoardElementComponent* component) const {
    if (!component) return false;
    const auto* move = dynamic_cast<BoardComponent::Move*>(component);
    return move ? move->Actived : component->IsActive;
}

bool DefaultTile::CanFall() const {
    // The three directional checks rely on this to rule out a missing cell before they ask it for
    // a neighbour.
    return MoveEnabled() && CanBeManaged() && boardPiece && boardPiece->CanBeManaged();
}

namespace {
bool IsOpen(const Match3BoardPiece* from, Match3BoardPiece* to) {
    return to && !from->HasBlockerTo(to, false, false, false);
}

// The lower rows of a tall board are not, until the view has sunk to them.
bool IsInPlay(const Match3BoardPiece* cell) {
    // Rows are counted downwards: with BottomRow 8, row 8 is in play and row 9 is not. A cell
    // without a board is in play.
    return !cell->Board() || cell->BoardPosition().row <= cell->Board()->BottomRow();
}
}  // namespace

bool DefaultTile::CanNaturalFall() const {
    return CanFall() && IsOpen(boardPiece, boardPiece->GetDirectionNatural());
}
bool DefaultTile::CanRightFall() const {
    return CanFall() && IsOpen(boardPiece, boardPiece->GetDirectionAuxRight());
}
bool DefaultTile::CanLeftFall() const {
    return CanFall() && IsOpen(boardPiece, boardPiece->GetDirectionAuxLeft());
}

bool DefaultTile::HasPendingAction() {
    // MustMove has to stay last: asking can set the tile moving, and the tests before it keep the
    // question from tiles that are busy, locked or being destroyed.
    return IsMoving() || IsFalling() || isDestroying || IsRetained() || IsLocked() || IsSwitching() ||
           isTileCombining || (movement && movement->MustMove());
}

// What the player and others may do with it.

bool DefaultTile::IsUserMoveable() const {
    if (!isUserMoveable) return false;
    // While the board is reshuffled, a disabled tile still counts as moveable; one with its own
    // flag off never does.
    if (Enabled()) return true;
    const auto* shuffle = Controller::ControllerManager::Find<Finder::BoardShuffleController>();
    return shuffle && shuffle->IsBoardReshuffling();
}

bool DefaultTile::CanBeTargeted(Engine::Object* source) const {
    return !IsRetained() && CanBeDestroyed(source);
}
bool DefaultTile::CanBeSwitched() const {
    return CanBeManaged() && isUserMoveable;
}
bool DefaultTile::CanSwitchTo(Match3BoardPiece* piece) const {
    return CanBeSwitched() && CanMoveAt(piece);
}

bool DefaultTile::CanMoveAt(Match3BoardPiece* targetBoardPiece) const {
    // boardPiece is tested before the calls that use it. The tile's own cell must let tiles fall,
    // so a closed jail also keeps its tile from being swapped out.
    return targetBoardPiece && boardPiece && !targetBoardPiece->IsRetained() && activeForMatch && IsUserMoveable() &&
           targetBoardPiece->IsAdjacentTo(boardPiece) && !IsRetained() && boardPiece->AllowTileFalling() &&
           IsOpen(boardPiece, targetBoardPiece) && IsInPlay(targetBoardPiece);
}

bool DefaultTile::CanBeMatched() const {
    return canBeMatched && CanBeDestroyed(nullptr);
}

bool DefaultTile::CanMatchWith(DefaultTile* tile) const {
    // None equals None: tiles without a colour match each other unless CanBeMatched rules one out.
    return tile && CanBeMatched() && tile->CanBeMatched() && TileColor() == tile->TileColor();
}

bool DefaultTile::IsMatchWith(DefaultTile* otherTile) const {
    return otherTile && otherTile->CanBeMatched() && CanBeMatched() && TileColor() == otherTile->TileColor();
}

bool DefaultTile::CanCombineWith(DefaultTile*) const {
    return false;
}
bool DefaultTile::CanBeCombined() const {
    return CanBeDestroyed(nullptr) && !isTileCombining;
}

bool DefaultTile::CanBeAffectedByEffect(Effect::AbstractDestroyElementEffect* effect) const {
    return effect && CanBeManaged() &&
           std::find(excludeEffectsFromType.begin(), excludeEffectsFromType.end(), effect->originTileType) ==
               excludeEffectsFromType.end();
}

bool DefaultTile::HasMatchCount() const {
    return std::any_of(matchCount.begin(), matchCount.end(), [](int count) { return count > 0; });
}

// What others hear of it.

void DefaultTile::RaiseEventTileTap() {
    // Listeners run before the selection flips, and see the state from before the tap.
    OnTileTap(this);
    Select(!isSelected, false);
}

void DefaultTile::TapFail() {
    OnTileTapFail(this);
}
void DefaultTile::RaiseEventTileMovingChanged() {
    OnTileMovingChanged(this);
}
void DefaultTile::RaiseEventTileMovingStopped() {
    OnTileMovingStopped(this);
}
void DefaultTile::RaiseOnBoardPieceWillChange() {
    OnBoardPieceWillChange(this);
}
void DefaultTile::RaiseOnBoardPieceChanged() {
    OnBoardPieceChanged(this);
}
void DefaultTile::RaiseOnAnyTileAttachedToBoard() {
    OnAnyTileAttachedToBoard(this);
}
void DefaultTile::RaiseEventSwitchBackOnFail(DefaultTile*) {
    Select(false, false);
}
void DefaultTile::RaiseEventSwitchSuccess(DefaultTile*) {
    Select(false, false);
}

// How it looks.

void DefaultTile::Highlight(bool /*illuminate*/, bool /*temporal*/) {
    if (view) view->Hightlight();
}

void DefaultTile::StopHighlight() {
    if (view) view->StopHighlight();
}

void DefaultTile::HighlightPowerup() {
    if (view) view->HighlightPowerup();
}

void DefaultTile::PutBehindMask() {
    if (view) view->PutBehindMask();
}

void DefaultTile::PutAheadOfMask() {
    if (view) view->PutAheadOfMask();
}

void DefaultTile::DeactivateRenderer() {
    if (view) view->Enable(false);
}

void DefaultTile::DeactivateCollider() {
    if (cachedCollider) cachedCollider->SetEnabled(false);
}

void DefaultTile::ActivateCollider() {
    if (cachedCollider) cachedCollider->SetEnabled(true);
}

// With BottomRow 8, rows up to 9 are drawn when it changes, and rows up to 10 once the scroll has
// ended.
void DefaultTile::HandleOnBottomRowChanged() {
    ShowAbove(1);
}
void DefaultTile::HandleOnFinishCameraScroll() {
    ShowAbove(2);
}

void DefaultTile::ShowAbove(int rowsBelowBottom) {
    if (!view) return;
    const BoardData* board = boardPiece ? boardPiece->Board() : nullptr;
    // Without a cell or a board the view is switched on; testing board first also keeps a null
    // boardPiece from being read.
    view->Enable(!board || boardPiece->BoardPosition().row <= board->BottomRow() + rowsBelowBottom);
}

}  // namespace Gemvale::Core::BoardElement
