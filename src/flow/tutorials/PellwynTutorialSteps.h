#pragma once

#include "engine/input/Pointer.h"
#include "flow/tutorials/PellwynTutorialBase.h"

class QP_PowerUp_Hammer;

// Something to read. A tap anywhere goes on.
class PellwynTutorialJustTap : public PellwynTutorialBase {
public:
    void OnUpdate() override;

protected:
    void Go(PellwynTutorialManager* manager, Engine::Action onDone) override;

private:
    Engine::Action onDone;

    BOOST_DESCRIBE_CLASS(PellwynTutorialJustTap, (PellwynTutorialBase), (), (), ())
};

// Two taps on a special tile, which set it off.
class PellwynTutorialDobleTap : public PellwynTutorialBase {
public:
    BoardPieceRef pieceToDobleTap;

protected:
    void Go(PellwynTutorialManager* manager, Engine::Action onDone) override;
    bool IsPossible() const override;
    bool Allows(DefaultTile* tile, DefaultTile* destination, TileMoveDirection direction) const override;

private:
    void HandleOnStartElementDestroy(Match3BoardElement* element);

    Engine::Action onDone;

    BOOST_DESCRIBE_CLASS(PellwynTutorialDobleTap, (PellwynTutorialBase), (pieceToDobleTap), (), ())
};

// Two tiles that change places: by a swipe of either, or by a tap on each.
class PellwynTutorialMovePiece : public PellwynTutorialBase {
public:
    enum class SwipeDirection { Up, Left, Down, Right };
    BOOST_DESCRIBE_NESTED_ENUM(SwipeDirection, Up, Left, Down, Right)

    BoardPieceRef pieceToMove;
    BoardPieceRef pieceToMoveDestination;  // found from the direction
    SwipeDirection swipeDirection = SwipeDirection::Up;

    TileMoveDirection Direction() const;
    BoardPieceRef GetPieceToMoveDestination() const;

protected:
    void Go(PellwynTutorialManager* manager, Engine::Action onDone) override;
    bool IsPossible() const override;
    bool Allows(DefaultTile* tile, DefaultTile* destination, TileMoveDirection direction) const override;

private:
    void HandleOnUserStartedTilesSwitch(DefaultTile* source, DefaultTile* destination);

    Engine::Action onDone;

    BOOST_DESCRIBE_CLASS(PellwynTutorialMovePiece, (PellwynTutorialBase), (pieceToMove, swipeDirection), (), ())
};

// A click on a button, or a tap on a cell. A tool gets one more use, so that it can be tried out.
class PellwynTutorialTapButton : public PellwynTutorialBase {
public:
    HighlightItem button;

    bool AllowsTool(const Engine::SceneObject* tool) const override { return button.GetItem() == tool; }

protected:
    void Go(PellwynTutorialManager* manager, Engine::Action onDone) override;

private:
    Engine::Ref<Engine::SceneObject> alternteHighlightEffect;

    BOOST_DESCRIBE_CLASS(PellwynTutorialTapButton, (PellwynTutorialBase), (button), (), (alternteHighlightEffect))
};

// The hammer that the player has taken in hand falls on the highlighted cell.
class PellwynTutorialUseHammerPowerUp : public PellwynTutorialBase {
public:
    void OnTapGestureRecognized(const Engine::Pointer& pointer);
    void OnOnPowerUpUsed(const std::string& powerupId);
    void OnDestroy() override;

protected:
    void Go(PellwynTutorialManager* manager, Engine::Action onDone) override;

private:
    void Unsubscribe();

    Engine::Action onDone;
    Engine::Ref<QP_PowerUp_Hammer> hammer;

    BOOST_DESCRIBE_CLASS(PellwynTutorialUseHammerPowerUp, (PellwynTutorialBase), (), (), ())
};

// Checks that a butterfly stands on the board for the next steps.
class PellwynTutorialSetButterflyObjective : public PellwynTutorialBase {
public:
    int rowToGo = 0;
    int colToGo = 0;

protected:
    void Go(PellwynTutorialManager* manager, Engine::Action onDone) override;

private:
    BOOST_DESCRIBE_CLASS(PellwynTutorialSetButterflyObjective, (PellwynTutorialBase), (rowToGo, colToGo), (), ())
};
