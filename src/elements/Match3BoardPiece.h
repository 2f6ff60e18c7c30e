#pragma once

#include <array>

#include "board/spawning/TileSpawnRule.h"
#include "core/LockCounter.h"
#include "elements/Match3BoardElement.h"

namespace Gemvale::Core::BoardElement {

// A cell's view that can show that the player still has to clear the cell.
class IObjectiveMarker {
public:
    virtual ~IObjectiveMarker() = default;
    virtual void TurnOnObjective() = 0;
    virtual void TurnOffObjective() = 0;
    virtual void TurnTileDestroyed() = 0;  // a tile has just been destroyed here
};

// A cell of the board. It holds at most one tile, knows the cells around it, and in which direction tiles fall out of
// it.
class Match3BoardPiece : public Match3BoardElement {
public:
    using LinkType = BoardElement::LinkType;

    static inline Engine::Event<Match3BoardPiece*, DefaultTile*> OnTileDetached;
    static inline Engine::Event<Match3BoardPiece*, DefaultTile*> OnTileHitted;
    // Row and column to each neighbour, by LinkType.
    static constexpr std::array<Data::BoardCoord, 8> linkOffsets{
        {{-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}}};

    Match3BoardPiece();

    Engine::Event<DefaultTile*> OnTileDestroy;  // its tile has taken the last hit; the neighbours listen
    Engine::Event<DefaultTile*> OnTileHit;
    Engine::Event<Match3BoardPiece*, DefaultTile*> OnTileChanged;
    Engine::Event<> OnBoardPieceUpdated;

    BoardPieceType boardPieceType = BoardPieceType::DEFAULT;
    std::array<Engine::Ref<Data::Match3ElementBorder>, 4> border;
    // Makes the cell's first tile. Never none.
    std::shared_ptr<Data::TileSpawnRule> initialTileSpawnRule;
    TileMoveDirection GravityDirection = TileMoveDirection::Bottom;
    int GravityIndex = 0;  // tiles of cells with a higher number move first
    Engine::Ref<Data::TileSpawnerBehaviour> tileSpawner;
    bool autoDetermineLinks = true;
    bool IsFloor = false;
    bool AvoidRaiseTileChangedEvent = false;
    // The four neighbours whose tiles' destruction this cell hears of.
    Engine::Ref<Match3BoardPiece> LeftPiece, RightPiece, TopPiece, BottomPiece;

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDestroy() override;
    void InitComponent(bool forceInit) override;
    void Lock(Engine::Object* locker) override;
    void Unlock(Engine::Object* locker) override;
    void ElementAffectedBy(Effect::AbstractDestroyElementEffect* effect) override;
    void Highlight(bool illuminate, bool temporal) override;

    // The tile that stands here, or none. Setting one tells the tile which cell and board it has; the old tile is not
    // touched.
    virtual DefaultTile* Tile() const;
    virtual void Tile(DefaultTile* value);
    // The same, unheard by those who listen to the cell: a trial swap that is taken back must not wake spawners.
    void SetTile(DefaultTile* value);
    // The bare field, for a board that is being built.
    DefaultTile* TileRef() const;
    void SetTileRef(DefaultTile* value);
    virtual void RemoveTile(DefaultTile* destroyedTile);
    void MoveTileTo(Match3BoardPiece* dstBoardPiece);
    void ResetTilePosition();

    virtual bool IsEmpty() const { return isEmpty; }  // a hole, which never holds a tile
    virtual void SetIsEmpty(bool value);
    bool IsTileSpawner() const { return isTileSpawner; }
    void SetIsTileSpawner(bool value);
    bool HasPendingTileToSpawn() const;
    bool AllowTileFalling() const { return allowTileFalling && fallLock.IsUnlocked(); }
    void SetAllowTileFalling(bool value) { allowTileFalling = value; }
    // Nothing falls in or is swapped with it as long as this lives, whatever the cell itself allows.
    Match3Engine::LockHold HoldFalls() { return Match3Engine::LockHold(fallLock); }
    bool AllowTileDestroy() const { return allowTileDestroy; }
    void SetAllowTileDestroy(bool value) { allowTileDestroy = value; }
    bool HasBorder() const { return hasBorder; }
    void SetHasBorder(bool value) { hasBorder = value; }
    bool IsOrphan() const { return isOrphan; }
    void SetIsOrphan(bool value) { isOrphan = value; }
    bool IsTemporaryOrphan() const { return isTemporaryOrphan; }
    void SetIsTemporaryOrphan(bool value) { isTemporaryOrphan = value; }
    Data::BorderSet* BorderSet() const;
    void SetBorderSet(Data::BorderSet* value);
    Data::Match3BoardRenderer* BoardRenderer() const;
    void SetBoardRenderer(Data::Match3BoardRenderer* value);
    Engine::Vector3 LocalPosition() const;
    void SetLocalPosition(Engine::Vector3 value);  // moves the tile along

    virtual bool CanSwitch(DefaultTile* tile) const;
    virtual bool CanReceiveSwitch() const;
    virtual bool CanBeFallen() const;
    virtual bool CanContainTile() const;
    virtual bool CanMoveFrom(Match3BoardPiece* source) const;
    virtual bool CanBeLink() const;
    virtual bool AllowSpawnTile() const;

    virtual void RaiseTileChangedEvent(DefaultTile* newTile);
    virtual void RaiseEventTileDestroyed(DefaultTile* destroyedTile);
    virtual void RaiseEventTileHitted(DefaultTile* hittedTile);
    virtual void RaiseEventTileDetached(DefaultTile* detachedTile);
    void RaiseOnBoardPieceUpdated();
    virtual void CalculateBorder();
    virtual void InitWith(Match3BoardPiece* other);
    virtual void OnNearTileDestoy(DefaultTile* nearTile);

    // Whether a wall stands between, or on this side.
    virtual bool HasBlockerTo(Match3BoardPiece* targetPiece, bool deepSearch, bool includeDiagonals,
                              bool inverseSourceTarget) const;
    virtual bool HasBlockerIn(LinkType direction) const;

    // The cells that tiles reach from here; a link passes over holes that let tiles fall through.
    Match3BoardPiece* GetLink(LinkType linkType) const;
    void SetLink(LinkType linkType, Match3BoardPiece* newLink);
    Match3BoardPiece* Top() const { return GetLink(LinkType::Top); }
    Match3BoardPiece* TopRight() const { return GetLink(LinkType::TopRight); }
    Match3BoardPiece* Right() const { return GetLink(LinkType::Right); }
    Match3BoardPiece* BottomRight() const { return GetLink(LinkType::BottomRight); }
    Match3BoardPiece* Bottom() const { return GetLink(LinkType::Bottom); }
    Match3BoardPiece* BottomLeft() const { return GetLink(LinkType::BottomLeft); }
    Match3BoardPiece* Left() const { return GetLink(LinkType::Left); }
    Match3BoardPiece* TopLeft() const { return GetLink(LinkType::TopLeft); }
    void SetTop(Match3BoardPiece* value) { SetLink(LinkType::Top, value); }
    void SetTopRight(Match3BoardPiece* value) { SetLink(LinkType::TopRight, value); }
    void SetRight(Match3BoardPiece* value) { SetLink(LinkType::Right, value); }
    void SetBottomRight(Match3BoardPiece* value) { SetLink(LinkType::BottomRight, value); }
    void SetBottom(Match3BoardPiece* value) { SetLink(LinkType::Bottom, value); }
    void SetBottomLeft(Match3BoardPiece* value) { SetLink(LinkType::BottomLeft, value); }
    void SetLeft(Match3BoardPiece* value) { SetLink(LinkType::Left, value); }
    void SetTopLeft(Match3BoardPiece* value) { SetLink(LinkType::TopLeft, value); }
    void CopyLinksTo(Match3BoardPiece* target) const;
    void UpdateLinks();
    Match3BoardPiece* GetLinkPiece(LinkType linkType, bool applyFilter) const;
    // The next cell of the grid, whatever it is; none outside.
    Match3BoardPiece* GetNeighbour(LinkType link) const;

    // Where a tile falls to: straight, else to one side.
    Match3BoardPiece* GetDirectionNatural() const;
    Match3BoardPiece* GetDirectionAuxLeft() const;
    Match3BoardPiece* GetDirectionAuxRight() const;
    LinkType GetDirectionBetween(const Match3BoardPiece* pieceB) const;
    static LinkType InverseDirection(LinkType direction);
    static TileMoveDirection LinkToDirection(LinkType linkType);
    static LinkType DirectionToLink(TileMoveDirection direction);

    bool IsAdjacentTo(const Match3BoardPiece* targetBoardPiece) const;      // beside, above or below
    bool IsAreaAdjacentTo(const Match3BoardPiece* targetBoardPiece) const;  // diagonal neighbours too
    bool IsCollinearWith(const Match3BoardPiece* other) const;
    bool InInLimit() const;  // on the grid's outer ring

    // Its object's name begins with its place: "[2,5] DefaultBoardPiece".
    std::string GetFormattedName(int row, int col) const;
    std::string FormattedName() const;
    std::string UnformattedName() const;
    Data::BoardCoord BoardCoord() const;

    void ExecuteInitialSpawnRule();
    void TurnOnObjective();
    void TurnOffObjective();
    void TurnTileDestroyedBackground();

protected:
    Engine::Ref<DefaultTile> tile;
    Engine::Ref<Data::BorderSet> borderSet;
    Engine::Ref<Data::Match3BoardRenderer> boardRenderer;
    bool isEmpty = false;
    bool hasBorder = true;
    bool isOrphan = false;
    bool isTemporaryOrphan = false;
    bool allowTileFalling = true;
    bool allowTileDestroy = true;
    bool isTileSpawner = false;
    BoardPieceList links;  // by LinkType; a template may give fewer

private:
    void HandleOnBoardFinishedSetup(Data::Match3BoardRenderer* renderer);
    void ListenToNeighbours();
    void ListenTo(Engine::Ref<Match3BoardPiece>& known, Match3BoardPiece* neighbour);
    void LinkStraight(LinkType direction);
    // The link so many eighths of a turn, clockwise, from the way in which tiles leave.
    Match3BoardPiece* GetFallTarget(int eighths) const;
    IObjectiveMarker* ObjectiveMarker() const;

    Match3Engine::LockCounter fallLock;

    BOOST_DESCRIBE_CLASS(Match3BoardPiece, (Match3BoardElement),
                         (IsEmpty, SetIsEmpty, IsTileSpawner, SetIsTileSpawner, AllowTileFalling, SetAllowTileFalling,
                          AllowTileDestroy, SetAllowTileDestroy, HasBorder, SetHasBorder, IsOrphan, SetIsOrphan,
                          IsTemporaryOrphan, SetIsTemporaryOrphan, boardPieceType, initialTileSpawnRule,
                          GravityDirection, GravityIndex, tileSpawner, autoDetermineLinks, IsFloor),
                         (tile, borderSet, isEmpty, hasBorder, isOrphan, isTemporaryOrphan, allowTileFalling,
                          allowTileDestroy, isTileSpawner, links),
                         ())
};

}  // namespace Gemvale::Core::BoardElement
