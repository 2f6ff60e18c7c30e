/*
 * Ties a component to the element it serves: Init records the element and its view, and OnStart
 * looks for a parent element only if no owner was given.
 */
#include "elements/BoardElementComponent.h"

#include "elements/Match3BoardElement.h"
#include "elements/View.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(BoardElementComponent)

void BoardElementComponent::OnStart() {
    if (!owner) owner = GetInParents<Match3BoardElement>();
}

void BoardElementComponent::Init(Engine::Object* element, bool forceInit) {
    if (initialized && !forceInit) return;
    owner = element;
    // An owner that is no board element leaves ownerView as it was.
    if (auto* boardElement = dynamic_cast<Match3BoardElement*>(element)) ownerView = boardElement->view;
    initialized = true;
    IsActive = true;
}

void BoardElementComponent::Enable(bool enable) {
    Host()->SetActive(enable);
}

Engine::Object* BoardElementComponent::Owner() const {
    return owner;
}

}  // namespace Gemvale::Core::BoardComponent
