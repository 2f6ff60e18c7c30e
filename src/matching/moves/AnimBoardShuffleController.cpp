#include "matching/moves/AnimBoardShuffleController.h"

#include "core/FlyToTarget.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/animation/StateMachine.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "matching/ControllerManager.h"
#include "matching/MoveController.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(AnimBoardShuffleController)

namespace {

// Its animation would have the last word on the view's size.
void SetAnimated(const View* view, bool animated) {
    if (view && view->animator) view->animator->SetEnabled(animated);
}

}  // namespace

Engine::Routine AnimBoardShuffleController::WaitForReshuffle() {
    co_await Engine::NextFrame();
}

Engine::Routine AnimBoardShuffleController::InCoroutine(ShuffleList changed) {
    co_await Engine::EndOfFrame();
    for (const auto& info : changed) {
        if (!info->tile) continue;
        SetAnimated(info->tile->view, false);
        info->tile->Host()->SetLocalScale(1);
        if (info->tile->view) Engine::ScaleTo(info->tile->view->Host(), 0, 0.15f);
    }
    co_await Engine::Seconds(0.3f);
}

Engine::Routine AnimBoardShuffleController::OutCoroutine(ShuffleList changed) {
    co_await Engine::Seconds(1);
    for (const auto& info : changed) {
        if (!info->tile) continue;
        if (info->finalBoardPiece) info->tile->SetLocalPosition(info->finalBoardPiece->LocalPosition());
        if (!info->tile->view) continue;
        const Engine::Ref<View> view = info->tile->view;
        view->Host()->SetLocalScale(0);
        Engine::StartSequence(view)
            .Append(Engine::ScaleTo(view->Host(), 1, 0.15f))
            .Append(Engine::PunchScale(view->Host(), {0.1f, 0.1f, 0.1f}, 0.2f, 1, 0.5f))
            .OnComplete([view] { SetAnimated(view, true); });
    }
    co_await Engine::NextFrame();
}

}  // namespace Gemvale::Core::Finder

namespace Gemvale::Core::Controller {

REGISTER_CLASS(AnimatedBoardShuffleController)

void AnimatedBoardShuffleController::ExecuteChangeAnimation(const ShuffleList& changed) {
    Engine::StartRoutine(this, FlyTiles(changed));
}

namespace {
// Nothing falls as long as it lives.
class FallsHold {
public:
    FallsHold() : falling(ControllerManager::Instance()->GetController<MoveController>()) { Allow(false); }
    ~FallsHold() { Allow(true); }
    FallsHold(const FallsHold&) = delete;
    FallsHold& operator=(const FallsHold&) = delete;

private:
    void Allow(bool falls) const {
        if (falling) falling->SetEnabled(falls);
    }

    Engine::Ref<MoveController> falling;
};
}  // namespace

Engine::Routine AnimatedBoardShuffleController::FlyTiles(ShuffleList changed) {
    const FallsHold hold;
    for (const auto& info : changed) {
        if (info->tile && info->tile->CanBeMovedOnReshuffle() && toPosition) {
            Travel(info->tile, toPosition->Position(), {});
        }
        co_await Engine::NextFrame();
    }
    co_await Engine::Seconds(delayBetweenTravels);
    for (const auto& info : changed) {
        const Match3BoardPiece* cell = info->finalBoardPiece;
        if (!cell && info->tile) cell = info->tile->BoardPiece();
        if (cell && info->tile && info->tile->CanBeMovedOnReshuffle()) Travel(info->tile, cell->Host()->Position(), {});
        co_await Engine::NextFrame();
    }
}

void AnimatedBoardShuffleController::Travel(DefaultTile* tile, Engine::Vector3 destination, Engine::Action onFinish) {
    GemvaleTools::MoveTweenActionWithPath(tile->Host(), destination, timeTravel, 0.5f, 0.5f, onFinish)
        .SetEase(Engine::Ease::InOutQuad);
}

}  // namespace Gemvale::Core::Controller
