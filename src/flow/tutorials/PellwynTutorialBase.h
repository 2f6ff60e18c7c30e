#pragma once

#include <string>
#include <vector>

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

class DialogManagerSelector;
class PellwynTutorialManager;

// One step of a level's tutorial: something is shown and said, and the player does one thing. The board takes nothing
// else meanwhile, and a step that has lost what it is about ends the whole tutorial.
class PellwynTutorialBase : public Engine::Component {
public:
    enum class HighlightType { BoardPiece, SceneComponentRef };
    BOOST_DESCRIBE_NESTED_ENUM(HighlightType, BoardPiece, SceneComponentRef)

    // A cell of the current board.
    struct BoardPieceRef {
        Engine::Vector2 pos{0, 0};  // column, row

        Match3BoardPiece* Piece() const;
        Engine::SceneObject* gameObject() const;

        BOOST_DESCRIBE_CLASS(BoardPieceRef, (), (pos), (), ())
    };

    // What a lesson points at: a cell of the board, or something else in the scene.
    struct HighlightItem {
        HighlightType type = HighlightType::BoardPiece;
        BoardPieceRef boardPiece;
        std::string sceneRef;  // a unique id

        Engine::SceneObject* GetItem() const;

        BOOST_DESCRIBE_CLASS(HighlightItem, (), (type, boardPiece, sceneRef), (), ())
    };

    bool showHighlightEffect = true;
    std::vector<HighlightItem> highlightObjects;
    Engine::Vector3 messagePosition{0, 0, 0};
    std::string messageKey;  // says nothing without one
    float nextTutorialDelay = 1;

    void GoBase(PellwynTutorialManager* manager, Engine::Action onDone);
    // Frames the target. Only when it takes touches do they go through the frame.
    DialogManagerSelector* Highlight(PellwynTutorialManager* manager, Engine::SceneObject* target, bool raycastTarget,
                                     const Engine::SceneObject* alternateHighlightEffect = nullptr);
    // The hand that shows what to do.
    void SetArrowIndicator(Engine::SceneObject* target, const std::string& clipName, float angle);

    // Whether the player may take this tool in hand now. As long as they hold one, they can't swap tiles.
    virtual bool AllowsTool(const Engine::SceneObject* /*button*/) const { return false; }

    void OnLateUpdate() override { FitArrow(); }
    void OnDestroy() override;

protected:
    // Calls back when the player has done it.
    virtual void Go(PellwynTutorialManager* manager, Engine::Action onDone) = 0;
    // Nothing falls, waits for its turn or is on its way.
    static bool IsBoardAtRest();
    // Whether the board, which is at rest, still has what this is about.
    virtual bool IsPossible() const { return true; }
    // What the board takes from the player; see AbstractTileInput::InputFilter.
    virtual bool Allows(DefaultTile* /*tile*/, DefaultTile* /*destination*/, TileMoveDirection) const { return false; }

    std::vector<Engine::Ref<Engine::SceneObject>> effectsObjs;
    Engine::Ref<Engine::SceneObject> moveArrow;

private:
    void End(PellwynTutorialManager* manager, const Engine::Action& onDone);
    Engine::Routine Pause(bool untilRest, Engine::Action onDone);
    // False when the tutorial is over by it.
    bool CheckPossible();
    void HandleOnStableBoard() { CheckPossible(); }
    void RemoveMarks();
    void FitArrow();

    BOOST_DESCRIBE_CLASS(PellwynTutorialBase, (Engine::Component),
                         (showHighlightEffect, highlightObjects, messagePosition, messageKey, nextTutorialDelay), (),
                         ())
};
