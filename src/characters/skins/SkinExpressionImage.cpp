#include "characters/skins/SkinExpressionImage.h"

#include "characters/skins/SkinData.h"
#include "engine/ui/Image.h"

REGISTER_CLASS(SkinExpressionImage, .Requires<Engine::Image>())

void SkinExpressionImage::OnStart() {
    if (refreshOnStart) Refresh();
}

void SkinExpressionImage::Refresh() {
    if (characterRef.assetGUID.empty() || expressionRef.assetGUID.empty()) return;
    Refresh(LoadReferenced<CharacterData>(characterRef), LoadReferenced<ExpressionIdentifier>(expressionRef));
}

void SkinExpressionImage::Refresh(const CharacterData* characterData,
                                  const ExpressionIdentifier* expressionIdentifier) {
    const SkinData* skin = characterData ? characterData->GetCurrentSkinData() : nullptr;
    if (skin) Get<Engine::Image>()->SetSprite(skin->GetExpression(expressionIdentifier));
}

void SkinExpressionImage::Refresh(const CharacterData* characterData, const std::string& expressionName) {
    const SkinData* usual = characterData ? characterData->GetDefaultSkinData() : nullptr;
    if (usual) Refresh(characterData, usual->FindExpressionId(expressionName));
}
