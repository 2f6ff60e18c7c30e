/*
 * Lets the board start a movement of tiles and carry on at once, while private routines see it
 * through. Those who start a movement pass a callback; others can listen to the events for its
 * start and finish. Durations and easings are described members, so they can be filled in as data.
 */
#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "engine/tween/Curve.h"
#include "engine/tween/Ease.h"

namespace Gemvale::Core {

// Moves the pictures of tiles that are swapped or joined. The grid itself is changed by the caller, when it hears that
// the movement has ended.
class BoardAnimations : public Engine::Component {
public:
    using AnimFinished = Engine::Callback<BoardAnimations*, Match3BoardPiece*, Match3BoardPiece*, bool>;

    // The first argument is the sender. Either tile may be null, when its cell is empty or
    // missing.
    Engine::Event<BoardAnimations*, DefaultTile*, DefaultTile*, bool> onSwitchAnimationStarted;
    Engine::Event<BoardAnimations*, DefaultTile*, DefaultTile*, bool> onSwitchAnimationFinished;
    // The list can hold nulls, since CombineTiles puts in one entry for each of its two cells.
    Engine::Event<BoardAnimations*, const TileList&, Match3BoardPiece*> onCombineTilesForComboStarted;
    Engine::Event<BoardAnimations*, const TileList&, Match3BoardPiece*> onCombineTilesForComboFinished;

    Engine::Ref<Engine::SceneObject> pivot;
    // In seconds. It times both kinds of swap and also the move in CombineTiles, in spite of
    // combineAnimationDuration, which belongs to CombineTilesForComboInPiece.
    float switchAnimationDuration = 0.3f;
    float delayToSpawnSpecial = 0.3f;
    float combineAnimationDuration = 0.3f;
    float delayBetweenCombineAndUnlockSources = 0.3f;
    Engine::Ease switchTilesEasetype = Engine::Ease::InSine;
    Engine::Ease combineTilesEasetype = Engine::Ease::InSine;
    Engine::Ease combineTilesForComboEasetype = Engine::Ease::InOutSine;
    // Times both the flight and the shrinking of a tile in MoveTileForCombo.
    float moveTimeForCombineTile = 0.25f;
    Engine::Ease CombineEaseCurve = Engine::Ease::Linear;

    // The callback comes with the cells as they were passed, even if no tile could move, so it is
    // no proof that the tiles changed places.
    virtual void SwitchTiles(Match3BoardPiece* src, Match3BoardPiece* dst, bool userFired, AnimFinished onAnimFinished);
    // A plain swap, for which the board doesn't count as busy. A tile that may not go stays.
    void SwitchTiles(Match3BoardPiece* src, Match3BoardPiece* dst, Engine::Action OnTilesSwitched);
    void SwitchTile(DefaultTile* tile, Match3BoardPiece* piece, Engine::Action OnSwitched);
    void CombineTiles(Match3BoardPiece* src, Match3BoardPiece* dst, bool userFired, AnimFinished onAnimFinished);
    // Gathers tiles on a cell; the caller waits combineAnimationDuration itself.
    virtual void CombineTilesForComboInPiece(const TileList& tiles, Match3BoardPiece* dstBoardPiece,
                                             Engine::Action onAnimFinished);
    virtual void MoveTileForCombo(DefaultTile* tile, Match3BoardPiece* resultPiece, Engine::Action OnComplete);
    // Accepts any list, even an empty one, unless a derived class narrows it.
    virtual bool CanCombineTiles(const TileList& /*tiles*/) { return true; }

    // The routines raise the event through this method, so a derived class can add to it or hold
    // it back.
    virtual void RaiseOnSwitchAnimationStarted(DefaultTile* src, DefaultTile* dst, bool userFired);
    virtual void RaiseOnSwitchAnimationFinished(DefaultTile* src, DefaultTile* dst, bool userFired);
    void RaiseOnCombineTilesForComboStarted(const TileList& tiles, Match3BoardPiece* target);
    void RaiseOnCombineTilesForComboFinished(const TileList& tiles, Match3BoardPiece* target);

private:
    using Cell = Engine::Ref<Match3BoardPiece>;

    // Cells and tiles are passed as references by value, so the routine owns its copies across the
    // waits.
    Engine::Routine Switch(Cell src, Cell dst, bool userFired, AnimFinished onAnimFinished);
    Engine::Routine SlideTile(Engine::Ref<DefaultTile> tile, Cell piece, Engine::Action OnSwitched);
    Engine::Routine Combine(Cell src, Cell dst, bool userFired, AnimFinished onAnimFinished);
    Engine::Routine GatherTile(Engine::Ref<DefaultTile> tile, Cell resultPiece, Engine::Action OnComplete);

    BOOST_DESCRIBE_CLASS(BoardAnimations, (Engine::Component),
                         (pivot, switchAnimationDuration, delayToSpawnSpecial, combineAnimationDuration,
                          delayBetweenCombineAndUnlockSources, switchTilesEasetype, combineTilesEasetype,
                          combineTilesForComboEasetype, moveTimeForCombineTile, CombineEaseCurve),
                         (), ())
};

}  // namespace Gemvale::Core
