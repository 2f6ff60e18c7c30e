/*
 * Three components that choose pictures from the player's progress. Each reads that progress once,
 * in OnStart, so later changes don't show until a new one starts. They share no state: one
 * switches child objects on and off, one picks a gift sprite, and one fills in a companion's
 * portrait.
 */
#include "story/popups/UIStoryPictures.h"

#include "characters/CharacterData.h"
#include "characters/skins/SkinExpressionImage.h"
#include "engine/ui/Image.h"
#include "services/state/Savegame.h"
#include "story/chapters/CurrentChapter.h"
#include "story/items/CustomizableItemData.h"

REGISTER_CLASS(UIChapterLayeredPhoto)
REGISTER_CLASS(UIChapterLayeredPhoto::LayerInfo, .As("UIChapterLayeredPhoto+LayerInfo"))
REGISTER_CLASS(UIImageGiftSetter)
REGISTER_CLASS(GameCompanionImageSetter, .Requires<SkinExpressionImage>())
REGISTER_ENUM(GameCompanionImageSetter::CompanionType, .As("GameCompanionImageSetter+CompanionType"))

void UIChapterLayeredPhoto::OnStart() {
    for (const LayerInfo& layer : layers) {
        if (!layer.layerPivot) continue;
        const auto* item = LoadReferenced<CustomizableItemData>(layer.customizableItemData);
        // With look 1 only the child named "1" stays active. An item that can't be loaded gives
        // "-1", which matches none of the looks, so the layer shows nothing.
        const std::string look = std::to_string(item ? item->SelectedSkinIdx() : -1);
        for (Engine::SceneObject* child : layer.layerPivot->Children()) child->SetActive(child->NameText() == look);
    }
}

void UIImageGiftSetter::OnStart() {
    if (giftImage) giftImage->SetSprite(CurrentChapter::IsLastPart() ? chapterGift : partGift);
}

void GameCompanionImageSetter::OnStart() {
    const Savegame& savegame = Savegame::Current();
    const Savegame::GameCompanion& record = companionType == CompanionType::Secondary
                                                ? savegame.storyProgressSecondaryCompanion
                                                : savegame.storyProgressMainCompanion;
    const std::string id = record.characterPersistentId.value_or("");
    // A missing id, controller or cast each leaves a null here, which the next steps pass on until
    // Refresh is skipped.
    const CharactersDBController* controller = id.empty() ? nullptr : CharactersDBController::Instance();
    const CharactersDB* cast = controller ? controller->CharacterDB() : nullptr;
    if (CharacterData* character = cast ? cast->FindCharacterDataByPersistendId(id) : nullptr) {
        Get<SkinExpressionImage>()->Refresh(character, record.expressionPersistentId.value_or(""));
    }
    auto* image = Get<Engine::Image>();
    // Comes after Refresh, which may have changed the sprite; without an id or a sprite the image
    // is switched off.
    image->SetEnabled(!id.empty() && image->Sprite());
}
