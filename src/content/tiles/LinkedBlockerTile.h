#pragma once

#include <map>

#include "content/tiles/QP_BlockerTiles.h"
#include "elements/Match3BoardElement.h"
#include "engine/objects/Routine.h"
#include "matching/BoardPiecesBoardController.h"

class LinkedBlockerRenderer;

// A link of a chain. When one breaks, all of its chain do.
class LinkedBlockerTile : public QP_LayeredBlockerTile {
public:
    static inline Engine::Event<LinkedBlockerTile*> OnInitLinkedBlockerTile;

    int group = 0;           // its chain
    int orderInGroup = 0;    // its place in the chain
    bool isBlocked = false;  // nothing hits it; it goes only with its chain
    bool mustBeDestroyed = false;

    void InitComponent(bool forceInit) override;
    void Initiated() override;
    LinkedBlockerRenderer* Renderer() const;

private:
    bool isInitialized = false;
    Engine::Ref<LinkedBlockerRenderer> _linkedBlockerRenderer;

    BOOST_DESCRIBE_CLASS(LinkedBlockerTile, (QP_LayeredBlockerTile), (group, orderInGroup, isBlocked), (), ())
};

// Knows the chains of its board, and breaks them outward from the link that has gone first.
class LinkedBlockerController : public BoardPiecesBoardController {
public:
    std::map<int, std::vector<Engine::Ref<LinkedBlockerTile>>> allLinkedBlockers;

    void OnCreate() override;
    void OnDestroy() override;

    void DestroyLinkedBlockerTile(LinkedBlockerTile* linked);

private:
    void HandleOnInitLinkedBlockerTile(LinkedBlockerTile* linked);
    void HandleOnStartGame();
    void HandleOnStartElementDestroy(Match3BoardElement* element);
    Engine::Routine Collapse(std::vector<Engine::Ref<LinkedBlockerTile>> links);

    BOOST_DESCRIBE_CLASS(LinkedBlockerController, (BoardPiecesBoardController), (), (), ())
};
