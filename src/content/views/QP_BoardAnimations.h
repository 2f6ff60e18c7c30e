#pragma once

#include "board/level/BoardAnimations.h"
#include "core/UseFramework.h"

// Also lets the floor flash under large matches.
class QP_BoardAnimations : public BoardAnimations {
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    void HandleOnMatchRuleRaised(MatchRuleBase* rule, const TileList& tiles);

    BOOST_DESCRIBE_CLASS(QP_BoardAnimations, (BoardAnimations), (), (), ())
};
