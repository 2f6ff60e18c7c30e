#pragma once

#include "elements/powerups/AbstractTouchablePowerUp.h"

namespace Gemvale::Core::PowerUps {

// A tool that needs no controller: once started it waits for a tap, does its work there and removes itself.
class BasicPowerUp : public AbstractTouchablePowerUp {
public:
    static inline Engine::Event<BasicPowerUp*> OnStartUsingAnyPowerUp;
    static inline Engine::Event<BasicPowerUp*> OnUsingPowerUp;
    static inline Engine::Event<BasicPowerUp*> OnUsingAnyPowerUp;
    static inline Engine::Event<BasicPowerUp*> OnFinishUsingPowerUp;
    static inline Engine::Event<BasicPowerUp*> OnCancelUsingAnyPowerUp;

    void ActivatePowerUp();
    void Cancel() override;
    void OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) override;

protected:
    void UseAndFinish();
    virtual void Work() = 0;  // on the selected cell
    // Those tiles of the board that can be hit and for whose cell this holds.
    template <class Condition>
    void DestroyTiles(Condition isReached);

private:
    BOOST_DESCRIBE_CLASS(BasicPowerUp, (AbstractTouchablePowerUp), (ActivatePowerUp), (), ())
};

class SingleTileDestroyPowerUp : public BasicPowerUp {
protected:
    void Work() override;

private:
    BOOST_DESCRIBE_CLASS(SingleTileDestroyPowerUp, (BasicPowerUp), (), (), ())
};

class LineDestroyPowerUp : public BasicPowerUp {
public:
    bool DestroyRow = false;  // else the column

protected:
    void Work() override;

private:
    BOOST_DESCRIBE_CLASS(LineDestroyPowerUp, (BasicPowerUp), (DestroyRow), (), ())
};

// Clears so many cells to each side; never the lowest row in play.
class SquareDestroyPowerUp : public BasicPowerUp {
public:
    int squareLevels = 1;

protected:
    void Work() override;

private:
    BOOST_DESCRIBE_CLASS(SquareDestroyPowerUp, (BasicPowerUp), (squareLevels), (), ())
};

// Clears the ordinary tiles that have the tapped one's colour. Starts by itself.
class DestroyTilesByColorPowerUp : public BasicPowerUp {
public:
    void OnCreate() override;

protected:
    void Work() override;

private:
    BOOST_DESCRIBE_CLASS(DestroyTilesByColorPowerUp, (BasicPowerUp), (), (), ())
};

// Gives the tapped tile the colour that the player then picks. Starts by itself.
class ChangeTileColorPowerUp : public BasicPowerUp {
public:
    Engine::Ref<Engine::SceneObject> colorSelector;  // its buttons call PickColor

    void OnCreate() override;
    void OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) override;
    void PickColor(TileColorType color);

protected:
    void Work() override;

private:
    TileColorType picked = TileColorType::None;

    BOOST_DESCRIBE_CLASS(ChangeTileColorPowerUp, (BasicPowerUp), (colorSelector, PickColor), (), ())
};

}  // namespace Gemvale::Core::PowerUps
