#include "flow/uikit/UIStoryPictures.h"

#include "engine/drawing/Sprite.h"
#include "engine/ui/Image.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(UIChapterLayeredPhoto)
REGISTER_CLASS(UIChapterLayeredPhoto::LayerInfo, .As("UIChapterLayeredPhoto+LayerInfo"))
REGISTER_CLASS(UIImageGiftSetter)

std::function<bool()> UIImageGiftSetter::isLastPartOfChapter;

void UIChapterLayeredPhoto::OnStart() {
    const auto& items = PellwynBlackboard::Instance()->savegame.customizedItems;
    for (const LayerInfo& layer : layers) {
        const auto item = items.find(layer.customizableItemData);
        const std::string look = std::to_string(item == items.end() ? -1 : item->second.selectedSkinIdx);
        if (!layer.layerPivot) continue;
        for (Engine::SceneObject* child : layer.layerPivot->Children()) child->SetActive(child->NameText() == look);
    }
}

void UIImageGiftSetter::OnStart() {
    if (giftImage) giftImage->SetSprite(isLastPartOfChapter && isLastPartOfChapter() ? chapterGift : partGift);
}
