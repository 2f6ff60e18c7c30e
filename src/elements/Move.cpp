/*
 * Moves a tile's object from cell to cell until it can fall no further. ExecuteMove does one step:
 * CheckMovement picks the next cell, MoveTile hands the tile over to it at once, and
 * MoveToDestination brings the object after it. During a leg the tile's BoardPiece is therefore
 * already the destination, and the arrival tests measure against it. RaiseOnStartMove and
 * RaiseOnFinishMove bracket the whole chain of legs, and a StabilityHold is kept from one to the
 * other.
 */
#include "elements/Move.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/MoveDefinition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/Time.h"
#include "engine/objects/Scene.h"
#include "engine/physics/KinematicBody.h"
#include "matching/ControllerManager.h"
#include "matching/MoveController.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(Move)
REGISTER_CLASS(MoveByController)

using Engine::Vector2;
using Engine::Vector3;

namespace {

// The board is played in one plane; cells stand at different depths only so that they are drawn in order.
Vector2 PlaceOf(const Engine::Component* thing) {
    return Vector2(thing->Host()->Position());
}

Vector2 Normalised(Vector2 way) {
    return Vector2(Engine::Normalised({way, 0}));
}

// Falls back to a fresh asset, because GetDisplacement uses the definition without a check.
MoveDefinition* DefaultDefinition() {
    if (const auto* controller = ControllerManager::Find<MoveController>()) {
        if (MoveDefinition* authored = controller->DefaultMoveDefinition()) return authored;
    }
    return Engine::CreateAsset<MoveDefinition>();
}

// Ways to fall can lead in a circle, as where one half of a board falls up and the other down. A gap would go round
// there for ever, so the circle's last cell in reading order keeps its tile.
bool EndsCircle(const Match3BoardPiece* piece) {
    // Only the last cell of a circle gets round to itself without meeting a later one. With [2,3]
    // and [3,3] falling into each other, [3,3] comes back to itself and ends the circle, while
    // [2,3] meets [3,3] and goes on falling. The step limit stops a walk that runs into a circle
    // to which this cell does not belong.
    const BoardCoord place = piece->BoardPosition();
    const BoardData* board = piece->Board();
    int steps = board ? board->NumRows() * board->NumColumns() : 0;
    for (const auto* next = piece->GetDirectionNatural(); next && steps > 0; next = next->GetDirectionNatural()) {
        if (next == piece) return true;
        if (next->BoardPosition() > place) return false;
        steps--;
    }
    return false;
}

// The same for two cells from which a tile could slide to and fro.
bool LeadsBackTo(const Match3BoardPiece* piece, const Match3BoardPiece* target) {
    // Only the slide from the later cell to the earlier one is refused; the opposite slide stays
    // possible.
    return target->BoardPosition() < piece->BoardPosition() &&
           (target->GetDirectionAuxRight() == piece || target->GetDirectionAuxLeft() == piece);
}

}  // namespace

void Move::Init(Engine::Object* element, bool forceInit) {
    // Set even when the rest is skipped, so a repeated Init restarts the time but keeps the other
    // state.
    deltaMoveTime = Engine::Time::Now();
    if (initialized && !forceInit) return;
    owner = element;
    tile = dynamic_cast<DefaultTile*>(element);
    if (tile) ownerView = tile->view;
    SetIsMoving(false);
    initialized = true;
    if (!moveDefinition) moveDefinition = DefaultDefinition();
    if (!rigidbody) rigidbody = Host()->GetOrAdd<Engine::KinematicBody>();
}

void Move::RemoveComponent() {
    // A tile removed in mid-movement never gets to RaiseOnFinishMove, so its hold on the board
    // ends here.
    busy.Release();
    Engine::Destroy(this);
}

void Move::SetIsMoving(bool value) {
    if (isMoving == value) return;
    isMoving = value;
    if (tile) tile->RaiseEventTileMovingChanged();
}

// Unlike SetIsMoving, this writes through at every call: activeForMatch is always set to the
// opposite of the value.
void Move::SetIsFalling(bool value) {
    isFalling = value;
    if (tile) tile->activeForMatch = !value;
}

float Move::MaxSpeed() const {
    return moveDefinition ? moveDefinition->maxSpeed : 0;
}

void Move::ExecuteMove() {
    if (Match3BoardGameLogic::IsInstanceValid() && Match3BoardGameLogic::Instance()->isPaused) return;
    if (!Actived || !tile || !tile->CanFall()) return;
    if (isMoving || CheckMovement()) MoveToDestination();

    Match3BoardPiece* piece = tile->BoardPiece();
    if (!piece || !HasArriveDestination() || (!isFalling && !isDiagonalFalling)) return;
    Match3BoardPiece* next = FindNextPiece(piece);
    // The cell ahead is free or its tile is still falling, so the movement should not end yet. If
    // CheckMovement finds another leg, the end is not raised; otherwise the tile stops here after
    // all.
    if (next && next->CanMoveFrom(piece) && (!next->Tile() || next->Tile()->IsFalling())) {
        Debug::LogError("------ TILE THAT ARRIVE DESTINATION BUT CAN'T STOP");
        if (CheckMovement()) return;
    }
    // All of it before others hear of the end: they may start the next movement at once.
    SetIsMoving(false);
    SetIsFalling(false);
    isSideMoving = false;
    isDiagonalFalling = false;
    RaiseOnFinishMove();
}

// The next leg of a fall.

bool Move::CheckMovement() {
    // Straight down the cell's own direction comes first, then the right side, then the left. The
    // last cell of a circle is ruled out before that, so its tile does not slide aside either.
    if (!tile || !tile->CanFall()) return false;
    const Match3BoardPiece* piece = tile->BoardPiece();
    if (!piece || EndsCircle(piece)) return false;
    if (CanFall()) {
        MoveTile(piece->GetDirectionNatural(), true, false, false);
    } else if (CanFallDiagonal(TileMoveDirection::Right)) {
        MoveTile(piece->GetDirectionAuxRight(), true, false, true);
    } else if (CanFallDiagonal(TileMoveDirection::Left)) {
        MoveTile(piece->GetDirectionAuxLeft(), true, false, true);
    } else {
        return false;
    }
    return true;
}

bool Move::CanFall() const {
    Match3BoardPiece* piece = tile ? tile->BoardPiece() : nullptr;
    const Match3BoardPiece* target = piece ? piece->GetDirectionNatural() : nullptr;
    // A cell with a tile still pending from its spawner is not entered, even if it could receive
    // one.
    return target && target->CanMoveFrom(piece) && tile->CanNaturalFall() && !target->HasPendingTileToSpawn();
}

bool Move::CanFallDiagonal(TileMoveDirection direction) const {
    const Match3BoardPiece* piece = tile ? tile->BoardPiece() : nullptr;
    if (!piece) return false;
    if (direction == TileMoveDirection::Right) return IsDiagonalCandidate(piece->GetDirectionAuxRight());
    if (direction == TileMoveDirection::Left) return IsDiagonalCandidate(piece->GetDirectionAuxLeft());
    return false;
}

// A tile slides aside only where no other will come straight.
bool Move::IsDiagonalCandidate(Match3BoardPiece* piece) const {
    return piece && piece->CanMoveFrom(tile->BoardPiece()) && !CanFallTile(piece) &&
           !LeadsBackTo(tile->BoardPiece(), piece);
}

bool Move::CanFallTile(Match3BoardPiece* piece) const {
    // Walks against the direction of fall to the first cell that holds a tile, and that tile
    // decides. If [4,2] and [3,2] are empty and the tile in [2,2] can fall, the result is true and
    // nobody slides into [4,2]. A feeder from which the cell can't receive tiles ends the walk
    // with false, which leaves the way free for a slide.
    const BoardData* board = piece->Board();
    // Cells can send their tiles in a circle.
    int steps = board ? board->NumRows() * board->NumColumns() : 0;
    for (Match3BoardPiece* feeder = FindPrevPiece(piece); feeder && steps > 0;
         feeder = FindPrevPiece(feeder), steps--) {
        if (!piece->CanMoveFrom(feeder)) return false;
        if (const DefaultTile* coming = feeder->Tile()) return coming->CanFall();
    }
    return false;
}

Match3BoardPiece* Move::FindNextPiece(Match3BoardPiece* piece) const {
    // Takes the grid neighbour and not the link, so a hole directly ahead is returned as it is.
    return piece && piece->AllowTileFalling() && !EndsCircle(piece)
               ? piece->GetNeighbour(Match3BoardPiece::DirectionToLink(piece->GravityDirection))
               : nullptr;
}

Match3BoardPiece* Move::FindPrevPiece(Match3BoardPiece* piece) const {
    if (!piece || !piece->AllowTileFalling()) return nullptr;
    for (const LinkType side : {LinkType::Left, LinkType::Top, LinkType::Right, LinkType::Bottom}) {
        Match3BoardPiece* feeder = piece->GetNeighbour(side);
        // A neighbour feeds this cell if its gravity points back here: the one at the top must
        // fall to the bottom. If several do, the first in the order of the list wins.
        if (feeder && feeder->AllowTileFalling() &&
            Match3BoardPiece::DirectionToLink(feeder->GravityDirection) == Match3BoardPiece::InverseDirection(side)) {
            return feeder;
        }
    }
    return nullptr;
}

void Move::MoveTile(Match3BoardPiece* destPiece, bool isFallMovement, bool isSideMovement, bool isDiagonalMovement) {
    Match3BoardPiece* piece = tile ? tile->BoardPiece() : nullptr;
    if (!piece || !destPiece) return;
    // Must be read before MoveTileTo, after which the tile belongs to the destination.
    lastPiecePos = PlaceOf(piece);
    fallDestination = PlaceOf(destPiece);
    // From cell to cell: tiles that fall one behind the other keep their distance.
    distMagnitude = glm::distance(*lastPiecePos, fallDestination);
    piece->MoveTileTo(destPiece);
    // The handover can leave the tile without a cell, and then no leg begins.
    if (!tile || !tile->BoardPiece()) return;

    moveDir = CalculateMoveDir(fallDestination);
    if (ownerView) ownerView->MoveChanged({moveDir, 0});
    SetIsMoving(true);
    SetIsFalling(isFallMovement);
    isSideMoving = isSideMovement;
    isDiagonalFalling = isDiagonalMovement;
    // Has an effect on the first leg only; later legs find the movement already started.
    RaiseOnStartMove(destPiece, isFallMovement, isSideMovement, isDiagonalMovement);
}

Vector2 Move::CalculateMoveDir(Vector2 destination) const {
    // Measured from the cell being left, so overshoot from the last step does not tilt the way.
    // The object's own place serves only before the first leg.
    return Normalised(destination - lastPiecePos.value_or(PlaceOf(this)));
}

Vector3 MoveByController::CalculateMoveDir(Vector3 destination) const {
    // The destination's depth is replaced by the object's own, which keeps the direction within
    // the plane.
    const Vector3 from = Host()->LocalPosition();
    return Engine::Normalised(Vector3(destination.x, destination.y, from.z) - from);
}

// A movement lasts from the first leg to the last one, and keeps the board busy once.

void Move::RaiseOnStartMove(Match3BoardPiece* destPiece, bool, bool, bool) {
    if (raisedOnStartMovement || !tile || !destPiece) return;
    raisedOnStartMovement = true;
    raisedOnFinishMovement = false;
    deltaMoveTime = Engine::Time::Now();
    busy = StabilityHold(tile);
    fallDestination = PlaceOf(destPiece);
    // Overrides what MoveTile has just set: the first leg counts as falling whatever its kind, and
    // ExecuteMove ends only movements that fall or slide diagonally.
    SetIsFalling(true);
    SetIsMoving(true);
    moveDir = CalculateMoveDir(fallDestination);
    OnMoveStarted(this);
    if (!ownerView) return;
    ownerView->StartMove();
    ownerView->MoveChanged({moveDir, 0});
}

void Move::RaiseOnFinishMove() {
    if (raisedOnFinishMovement || !tile) return;
    raisedOnStartMovement = false;
    raisedOnFinishMovement = true;
    speed = 0;
    // The curve starts anew with the next movement, but not between the legs of one.
    accelerationFallTime = 0;
    // Start and end together tell which tile of a match came last.
    deltaMoveTime += Engine::Time::Now();
    StabilityHold ended = std::move(busy);  // whoever hears of the end may start the next movement
    SetIsMoving(false);
    SetIsFalling(false);
    // The steps are made at depth 0, so this also gives the object back its cell's depth.
    if (const Match3BoardPiece* piece = tile->BoardPiece()) rigidbody->MoveTo(piece->Host()->Position());

    OnMoveEnded(this);
    tile->RaiseEventTileMovingStopped();
    if (ownerView) ownerView->EndMove();
    // Released last, so the board stays busy until listeners and view have heard of the end.
    ended.Release();
}

// One step of the way.

void Move::MoveToDestination() {
    const Vector2 step = GetDisplacement();
    const Vector2 from = PlaceOf(tile);
    Vector2 place = from + step;
    // What is left of the step is spent on the next leg, so the tile does not halt at each cell.
    // With 0.3 to go and a step of 0.5, it gets 0.2 past the cell, along the moveDir that
    // CheckMovement has just renewed. Without a next leg it stops exactly on the cell.
    if (WillArrive(step)) {
        const Vector2 reached = PlaceOf(tile->BoardPiece());
        const float rest = glm::length(step - (reached - from));
        place = CheckMovement() ? reached + moveDir * rest : reached;
    }
    rigidbody->MoveTo({place, 0});
}

Vector2 Move::GetDisplacement() {
    const float delta = Engine::Time::Delta();
    accelerationFallTime += delta;
    const MoveDefinition& how = *moveDefinition;
    speed += how.accelerationCurve.Evaluate(accelerationFallTime / how.accelerationCurveTime) * how.accelerationMax;
    speed = std::min(speed, how.maxSpeed);
    // Never into the back of the tile ahead.
    if (const Match3BoardPiece* next = FindNextPiece(tile->BoardPiece()); next && next->Tile()) {
        const Move* ahead = next->Tile()->movement;
        // A speed of 0 means that the tile ahead has not started, and taking it over would freeze
        // this one.
        if (ahead && ahead->speed != 0) speed = std::min(speed, ahead->speed);
    }
    // Speed counts legs per second, not distance: at speed 5 and a delta of 0.02 a step covers a
    // tenth of the leg, so a diagonal takes no longer than a straight one.
    return moveDir * (speed * distMagnitude * delta);
}

bool Move::WillArrive(Vector2 displacement) const {
    const Vector2 way = PlaceOf(tile->BoardPiece()) - PlaceOf(tile);
    // Compares squared lengths; a step that lands exactly on the cell counts as arriving.
    return glm::dot(displacement, displacement) >= glm::dot(way, way);
}

bool Move::HasArriveDestination() {
    fallDestination = PlaceOf(tile->BoardPiece());
    // Zero on the cell and negative beyond it. Once a new leg has begun, the next cell lies ahead,
    // the product is positive and the movement goes on.
    return glm::dot(fallDestination - PlaceOf(tile), moveDir) <= 0;
}

}  // namespace Gemvale::Core::BoardComponent
