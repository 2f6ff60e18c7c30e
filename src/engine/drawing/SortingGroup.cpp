#include "engine/drawing/SortingGroup.h"

#include "engine/register/Register.h"

REGISTER_CLASS(Engine::SortingGroup, .Single())

namespace Engine {

DrawPlace SortingGroup::Place(const Camera& camera) const {
    return PlaceOf(*Host(), camera, sortingLayer, sortingOrder);
}

}  // namespace Engine
