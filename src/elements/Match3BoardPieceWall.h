#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::BoardComponent {

// A wall that stands on one side of a cell.
class Match3BoardPieceWall : public Engine::Component {
public:
    std::string ViewPath = "Gemvale/Prefabs/Walls/BoardPieceWallsView";
    WallType TypeOfWall = WallType::SOFT;
    TileMoveDirection direction = TileMoveDirection::Top;
    int Health = 1;
    Engine::Ref<Match3BoardPieceWallView> view;
    std::shared_ptr<Data::WallData> wallData;

    bool IsDestroyed() const { return Health <= 0; }
    bool CanDestroy() const { return TypeOfWall != WallType::INDESTRUCTIBLE; }
    // A match has no source and breaks soft walls; an effect is one and breaks strong walls.
    bool CanDestroyWith(Engine::Object* source) const;

    virtual void Init(std::shared_ptr<Data::WallData> data);
    virtual void Hit(Engine::Action onFinish);
    virtual void DestroyWall(Engine::Action onFinish);

private:
    BOOST_DESCRIBE_CLASS(Match3BoardPieceWall, (Engine::Component), (ViewPath, TypeOfWall, direction, Health, view), (),
                         ())
};

}  // namespace Gemvale::Core::BoardComponent
