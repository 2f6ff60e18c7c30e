/*
 * Counts down the hits a wall can still take and passes each change on to its view. When the last
 * hit lands, the view removes the wall's object, or DestroyWall does so itself if there is no
 * view.
 */
#include "elements/Match3BoardPieceWall.h"

#include "board/grid/WallData.h"
#include "elements/Match3BoardPieceWallView.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(Match3BoardPieceWall)

bool Match3BoardPieceWall::CanDestroyWith(Engine::Object* source) const {
    return CanDestroy() && (TypeOfWall == WallType::STRONG) == (source != nullptr);
}

void Match3BoardPieceWall::Init(std::shared_ptr<Data::WallData> data) {
    wallData = std::move(data);
    Health = wallData->Health;
    if (!view) {
        if (const auto* source = Engine::Load<Match3BoardPieceWallView>(ViewPath))
            view = Engine::Instantiate(source, Host());
    }
    if (view) view->Init(this, true);
}

void Match3BoardPieceWall::Hit(Engine::Action onFinish) {
    if (!CanDestroy()) return;
    Health--;
    if (IsDestroyed()) {
        DestroyWall(onFinish);
    } else if (view) {
        view->HitWall();
    }
    // Also reached after the breaking hit: the view drops the action it is handed, so this is the
    // only call.
    onFinish();
}

void Match3BoardPieceWall::DestroyWall(Engine::Action onFinish) {
    if (view) {
        view->DestroyView(this, std::move(onFinish));
    } else {
        Engine::Destroy(Host());
    }
}

}  // namespace Gemvale::Core::BoardComponent
