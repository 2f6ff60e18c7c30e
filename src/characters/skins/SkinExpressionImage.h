#pragma once

#include <string>

#include "characters/CharacterData.h"

// Shows somebody's portrait, in the outfit that they wear, in the image on its object.
class SkinExpressionImage : public Engine::Component {
public:
    AssetBundleAssetReference characterRef;
    AssetBundleAssetReference expressionRef;
    bool refreshOnStart = true;

    void Refresh();
    void Refresh(const CharacterData* characterData, const ExpressionIdentifier* expressionIdentifier);
    // By the expression's persistent id.
    void Refresh(const CharacterData* characterData, const std::string& expressionName);

    void OnStart() override;

    BOOST_DESCRIBE_CLASS(SkinExpressionImage, (Engine::Component), (characterRef, expressionRef, refreshOnStart), (),
                         ())
};
