#include "flow/dialogs/DialogSpeaker.h"

#include "engine/ui/Rect.h"
#include "services/GameObjectExtensions2.h"

REGISTER_CLASS(ExpressionIdentifier)

Engine::SceneObject* DialogSpeaker::ShowPortrait(const ExpressionIdentifier* expression,
                                                 Engine::SceneObject* holder) const {
    Engine::SceneObject* portrait = InstantiateExpression(expression);
    if (!portrait) return nullptr;
    TransformExtensions::PositionOnParent(portrait, holder, true);
    if (auto* rect = portrait->Get<Engine::Rect>()) {
        rect->SetAnchorMin({0, 0});
        rect->SetAnchorMax({1, 1});
        rect->SetOffsetMin({0, 0});
        rect->SetOffsetMax({0, 0});
    }
    return portrait;
}
