#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine {

// Makes all that is drawn on its object and below it one thing, which stands where the object stands: a jointed figure
// is wholly before a tree or wholly behind it. Within it orders count, then the hierarchy. What names a sorting layer
// of its own, such as a shadow on the ground, stays outside.
class SortingGroup : public Component {
public:
    DrawPlace Place(const Camera& camera) const;

private:
    std::string sortingLayer = "Default";
    int sortingOrder = 0;

    BOOST_DESCRIBE_CLASS(SortingGroup, (Component), (), (), (sortingLayer, sortingOrder))
};

}  // namespace Engine
