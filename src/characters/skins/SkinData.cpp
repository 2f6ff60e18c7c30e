#include "characters/skins/SkinData.h"

#include "engine/drawing/Layers.h"
#include "engine/objects/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "flow/dialogs/DialogPortrait.h"
#include "services/GameObjectExtensions2.h"

REGISTER_CLASS(SkinData)
REGISTER_CLASS(SkinData::ExpressionData, .As("SkinData+ExpressionData"))

namespace {

constexpr Engine::Vector2 PortraitSize{300, 300};

void AddPortrait(Engine::SceneObject& object, Engine::Sprite* sprite) {
    auto* rect = object.GetOrAdd<Engine::Rect>();
    if (sprite) rect->SetPivot(sprite->Pivot());
    rect->SetSize(PortraitSize);
    auto* image = object.AddComponent<Engine::Image>();
    image->SetSprite(sprite);
    image->SetKeepAspect(true);
    image->SetCatchesPointer(false);
}

}  // namespace

Engine::Sprite* SkinData::ExpressionData::ExpresionSprite() const {
    return LoadReferenced<Engine::Sprite>(expressionRef);
}

Engine::Object* SkinData::ExpressionData::ExpressionObj() const {
    if (auto* source = LoadReferenced<Engine::SceneObject>(expressionRef)) return source;
    return ExpresionSprite();
}

Engine::SceneObject* SkinData::ExpressionData::InstantiateExpression() const {
    Engine::SceneObject* object = Engine::NewObject(identifier ? identifier->Name() : std::string());
    if (const auto* source = dynamic_cast<Engine::SceneObject*>(ExpressionObj())) {
        Engine::Instantiate(source, object);
        GameObjectExtensions2::ChangeLayerRecursively(object, Engine::LayerIndex("Dialog"));
    } else {
        AddPortrait(*object, ExpresionSprite());
        object->AddComponent<DialogPortrait>()->SetPictures(LoadReferenced<Engine::Sprite>(eyesShutRef),
                                                            LoadReferenced<Engine::Sprite>(mouthOpenRef));
    }
    return object;
}

Engine::SceneObject* SkinData::SkinPrefab() const {
    return LoadReferenced<Engine::SceneObject>(skinPrefabRef);
}

Engine::Sprite* SkinData::GetExpression(const ExpressionIdentifier* id) const {
    Engine::Sprite* first = nullptr;
    for (const ExpressionData& expression : expressionsData) {
        Engine::Sprite* sprite = expression.ExpresionSprite();
        if (sprite && expression.identifier == id) return sprite;
        if (!first) first = sprite;
    }
    return first;
}

Engine::SceneObject* SkinData::InstantiateExpression(const ExpressionIdentifier* id) const {
    for (const ExpressionData& expression : expressionsData) {
        if (expression.identifier == id) return expression.InstantiateExpression();
    }
    return InstantiateDefaultExpression();
}

Engine::SceneObject* SkinData::InstantiateDefaultExpression() const {
    return expressionsData.empty() ? nullptr : expressionsData.front().InstantiateExpression();
}

ExpressionIdentifier* SkinData::FindExpressionId(const std::string& persistendId) const {
    for (const ExpressionData& expression : expressionsData) {
        ExpressionIdentifier* id = expression.identifier;
        if (id && id->PersistentId() == persistendId) return id;
    }
    return nullptr;
}
