#pragma once

#include "core/LockCounter.h"
#include "core/UseFramework.h"
#include "matching/moves/HintsController.h"

// Lights up the tiles of a possible move. Power-ups and tutorials hold the hints back while they need the player.
class QP_HintsController : public HintsController {
public:
    Engine::Ref<Engine::SceneObject> hintEffectPrefab;
    Match3Engine::LockCounter blockHintLock;

    Engine::Routine ShowVisualHintLogic(std::shared_ptr<MatchData> match) override;
    void PlayVisualHint(const std::shared_ptr<MatchData>& match) override;
    void StopVisualHint(const std::shared_ptr<MatchData>& match) override;

    void InstanceHintEffect(Match3BoardPiece* piece);
    void HideLastFoundHint();

protected:
    std::vector<Engine::Ref<Engine::SceneObject>> hintEffects;

private:
    BOOST_DESCRIBE_CLASS(QP_HintsController, (HintsController), (hintEffectPrefab), (), ())
};
