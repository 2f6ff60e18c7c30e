#pragma once

#include <array>
#include <optional>

#include "board/spawning/PropertiesData.h"
#include "elements/ElementHold.h"
#include "elements/Match3BoardElement.h"

namespace Gemvale::Core::BoardElement {

// A tile: what the player swaps, what falls and matches. Special tiles derive from it.
class DefaultTile : public Match3BoardElement {
public:
    // By which destroyed neighbours a tile is destroyed too. Count means any kind, but a rule without a destructor
    // never applies.
    struct NearTileDestructionData {
        Types::TileType destroyedTileType = Types::TileType::Count;
        bool destroyedCheckColor = false;
        Types::TileType destructorTileType = Types::TileType::Count;

        BOOST_DESCRIBE_CLASS(NearTileDestructionData, (), (destroyedTileType, destroyedCheckColor, destructorTileType),
                             (), ())
    };
    struct NearTileDestructionInfo {
        std::vector<NearTileDestructionData> destructionInfos;

        BOOST_DESCRIBE_CLASS(NearTileDestructionInfo, (), (destructionInfos), (), ())
    };

    static inline Engine::Event<DefaultTile*> OnTileTap;
    static inline Engine::Event<DefaultTile*> OnTileMovingChanged;
    static inline Engine::Event<DefaultTile*> OnTileMovingStopped;
    static inline Engine::Event<DefaultTile*> OnAnyTileAttachedToBoard;
    static inline Engine::Event<DefaultTile*> OnTileTapFail;

    Engine::Event<DefaultTile*> OnBoardPieceChanged;
    Engine::Event<DefaultTile*> OnBoardPieceWillChange;
    Engine::Event<DefaultTile*> OnNearTileDestroyed;
    Engine::Event<DefaultTile*, DefaultTile*> OnNearTileDestroyedAffected;  // this tile, the near one
    Engine::Event<DefaultTile*> OnNearMatchDestroyed;
    Engine::Event<DefaultTile*, DefaultTile*> OnNearMatchDestroyedAffected;

    int typeID = -1;  // its row in the board's tile catalogue
    // How many tiles of the match that is being built lie on each side, by TileMoveDirection.
    std::array<int, 4> matchCount{};
    std::shared_ptr<Finder::MatchData> destroyMatch;
    std::vector<std::shared_ptr<Finder::PossibleMatchData>> matchesFromTile;
    bool movedByInput = false;     // part of a swap that is under way
    bool tileMovedByUser = false;  // the one of the two that the player moved
    bool canBeMovedToEmptyTileBoardPiece = true;
    std::vector<Types::TileType> excludeEffectsFromType;
    NearTileDestructionInfo destructionByNearTileDestroyedInfo;
    bool destructionByNearMatchDestroyed = false;
    bool CheckColorOnDestroyedMatch = false;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void InitComponent(bool forceInit) override;
    bool CanBeManaged() const override;
    void Lock(Engine::Object* locker) override;
    void Unlock(Engine::Object* locker) override;
    bool PreDestroy() override;
    void Hit() override;
    void BoardElementDestroy(bool destroyGO) override;
    void Highlight(bool illuminate, bool temporal) override;
    void RemoveComponents() override;

    // Below and in heirs the enumeration is written Types::TileType where a type is declared.
    Types::TileType TileType() const { return tileType; }
    void SetTileType(Types::TileType value) { tileType = value; }
    virtual TileColorType TileColor() const { return color; }
    virtual void SetTileColor(TileColorType value) { color = value; }
    bool IsUserMoveable() const;  // also while the board is being reshuffled
    void SetIsUserMoveable(bool value) { isUserMoveable = value; }
    Match3BoardPiece* BoardPiece() const;
    void SetBoardPiece(Match3BoardPiece* value);
    Match3BoardPiece* DetachedBoardPiece() const;
    const std::optional<Data::PropertiesData>& PropertiesData() const { return propertiesData; }
    void SetPropertiesData(std::optional<Data::PropertiesData> value) { propertiesData = std::move(value); }
    bool CanBeSquareMatched() const { return canBeSquareMatched; }
    void SetCanBeSquareMatched(bool value) { canBeSquareMatched = value; }
    bool CanBeMovedOnReshuffle() const { return canBeMovedOnReshuffle; }
    void SetCanBeMovedOnReshuffle(bool value) { canBeMovedOnReshuffle = value; }
    bool SwitchBackOnMatchFail() const { return switchBackOnMatchFail; }
    void SetSwitchBackOnMatchFail(bool value) { switchBackOnMatchFail = value; }
    bool IsJustSpawned() const { return isJustSpawned; }
    void SetIsJustSpawned(bool value);  // a new tile counts as falling
    bool IsTileCombining() const { return isTileCombining; }
    void SetIsTileCombining(bool value) { isTileCombining = value; }
    bool IsTileSwitchingBack() const { return isTileSwitchingBack; }
    void SetIsTileSwitchingBack(bool value) { isTileSwitchingBack = value; }
    bool IsTileSwitchingFrom() const { return isTileSwitchingFrom; }
    void SetIsTileSwitchingFrom(bool value);  // like IsMoving, it decides whether matches may use the tile
    bool IsSwitching() const { return isTileSwitchingFrom || isTileSwitchingBack; }
    bool IsMoving() const;
    void SetIsMoving(bool value);
    bool IsFalling() const;
    bool MoveEnabled() const;
    void SetMoveEnabled(bool value);
    Engine::Vector3 WorldPosition() const;
    void SetWorldPosition(Engine::Vector3 value);
    Engine::Vector3 LocalPosition() const;
    void SetLocalPosition(Engine::Vector3 value);

    virtual bool CanBeTargeted(Engine::Object* source) const;
    virtual bool CanBeSwitched() const;
    virtual bool CanSwitchTo(Match3BoardPiece* piece) const;
    virtual bool CanMoveAt(Match3BoardPiece* targetBoardPiece) const;
    virtual bool CanBeMatched() const;
    void SetCanBeMatched(bool value) { canBeMatched = value; }
    virtual bool CanMatchWith(DefaultTile* tile) const;
    virtual bool IsMatchWith(DefaultTile* otherTile) const;
    virtual bool CanCombineWith(DefaultTile* otherTile) const;
    virtual bool CanBeCombined() const;
    virtual bool CanBeAffectedByEffect(Effect::AbstractDestroyElementEffect* effect) const;
    virtual bool CanFall() const;
    virtual bool CanNaturalFall() const;
    virtual bool CanRightFall() const;
    virtual bool CanLeftFall() const;
    // Asking a tile that can fall makes it fall.
    virtual bool HasPendingAction();
    virtual bool HasPossibleMovement() const { return true; }
    // Whether a copy of it flies to the display of the goal that has counted it.
    virtual bool FliesToObjective() const { return true; }
    virtual bool HasComponentActive(BoardComponent::BoardElementComponent* component) const;
    void ResetMatchCountDirections() { matchCount = {}; }
    bool HasMatchCount() const;

    // Destroyed, but kept on the board until the animation that joins it with others has ended.
    virtual bool CombineTile(Engine::Object* combiner);
    virtual void CombineTileFinish(bool destroyGO);
    // Off the board without being destroyed.
    virtual void DetachFromBoard();

    virtual void RaiseEventTileTap();
    virtual void TapFail();
    virtual void RaiseEventTileMovingChanged();
    virtual void RaiseEventTileMovingStopped();
    virtual void RaiseOnBoardPieceWillChange();
    virtual void RaiseOnBoardPieceChanged();
    virtual void RaiseOnAnyTileAttachedToBoard();
    virtual void RaiseEventSwitchBackOnFail(DefaultTile* neighborTile);
    virtual void RaiseEventSwitchSuccess(DefaultTile* neighborTile);
    virtual void InitPropertiesData(const Data::PropertiesData& propertiesData);
    virtual void DeactivateCollider();
    virtual void ActivateCollider();
    virtual void DeactivateRenderer();
    virtual void PutBehindMask();
    virtual void PutAheadOfMask();
    virtual void StopHighlight();
    virtual void HighlightPowerup();
    virtual void Clean();

    void NearTileDestruction(DefaultTile* nearTile);
    virtual void NearTileDestroyed(DefaultTile* nearTile);
    virtual void NearMatchDestroyed(DefaultTile* nearTile);
    bool AffectNearTileDestruction(DefaultTile* nearTile) const;
    bool AffectNearMatchDestruction(DefaultTile* nearTile) const;

    // Tiles below the visible rows of a tall board are not drawn.
    void HandleOnBottomRowChanged();
    void HandleOnFinishCameraScroll();

protected:
    TileColorType color = TileColorType::None;
    bool isUserMoveable = true;
    bool canBeMatched = true;
    bool canBeSquareMatched = true;
    bool switchBackOnMatchFail = true;
    bool canBeMovedOnReshuffle = true;
    bool isTileSwitchingFrom = false;
    bool isTileSwitchingBack = false;
    bool isTileCombining = false;
    bool isJustSpawned = false;
    bool raiseEventTileDestroyed = false;
    Engine::Ref<Match3BoardPiece> boardPiece;
    Engine::Ref<Match3BoardPiece> detachedBoardPiece;
    std::optional<Data::PropertiesData> propertiesData;

private:
    Types::TileType tileType = Types::TileType::NORMAL;
    ElementHold cellHold;  // while it is locked itself; in mid-swap that cell is no longer its own
    ElementHold combineHold;

    // The last visible row, and so many below it.
    void ShowAbove(int rowsBelowBottom);

    BOOST_DESCRIBE_CLASS(DefaultTile, (Match3BoardElement),
                         (TileType, SetTileType, TileColor, SetTileColor, IsUserMoveable, SetIsUserMoveable,
                          CanBeMatched, SetCanBeMatched, CanBeSquareMatched, SetCanBeSquareMatched,
                          CanBeMovedOnReshuffle, SetCanBeMovedOnReshuffle, SwitchBackOnMatchFail,
                          SetSwitchBackOnMatchFail, typeID, canBeMovedToEmptyTileBoardPiece, excludeEffectsFromType,
                          destructionByNearTileDestroyedInfo, destructionByNearMatchDestroyed,
                          CheckColorOnDestroyedMatch),
                         (color, isUserMoveable, canBeMatched, canBeSquareMatched, switchBackOnMatchFail,
                          canBeMovedOnReshuffle, boardPiece, propertiesData),
                         (tileType))
};

}  // namespace Gemvale::Core::BoardElement
