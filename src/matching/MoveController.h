#pragma once

#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// Makes tiles fall: in every fixed step it moves the tile of each cell, in an order that lets a whole column slide.
class MoveController : public AbstractController {
public:
    bool isEnabled = true;
    Engine::Ref<MoveDefinition> defaultMoveDefinition;
    Engine::Ref<RendererMoveDefinition> defaultRendererMoveDefinition;

    void OnFixedUpdate() override;
    void OnDestroy() override;
    void InitializeController() override;
    void Clean() override;

    MoveDefinition* DefaultMoveDefinition() const;
    RendererMoveDefinition* DefaultRendererMoveDefinition() const;

protected:
    void HandleOnChangeBoard(BoardData* previousBoard, BoardData* currentBoard);
    void HandleOnAnyTileAttachedToBoard(DefaultTile* tile);
    void AddPiece(Match3BoardPiece* piece);
    void RemovePiece(Match3BoardPiece* piece);

    BoardPieceList sortedPiecesList;  // highest gravity index first; it grows while it is walked

private:
    BOOST_DESCRIBE_CLASS(MoveController, (AbstractController),
                         (isEnabled, defaultMoveDefinition, defaultRendererMoveDefinition), (), ())
};

}  // namespace Gemvale::Core::Controller
