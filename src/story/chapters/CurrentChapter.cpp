/*
 * Answers where the player is in the story, from the save game. Index and Part both ask
 * IsBehindItsDays, so together they name the start of the next chapter once the saved one is used
 * up.
 */
#include "story/chapters/CurrentChapter.h"

#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "engine/ui/Image.h"
#include "services/GameObjectExtensions2.h"
#include "services/state/LocalizationManager.h"
#include "services/state/Savegame.h"

namespace CurrentChapter {

namespace {

// The save game then stays in the last chapter, at the place of a day that doesn't exist yet.
bool IsBehindItsDays() {
    const Savegame& saved = Savegame::Current();
    const ChapterData* chapter = saved.currentChapterPart > 0 ? ChapterData::Load(saved.currentChapter) : nullptr;
    // Saved as chapter 4, part 6, with six days: Index gives 5 and Part gives 0. If the chapter
    // can't be loaded, the saved numbers stand.
    return chapter && saved.currentChapterPart >= chapter->PartsCount();
}

}  // namespace

int Index() {
    return Savegame::Current().currentChapter + (IsBehindItsDays() ? 1 : 0);
}

int Part() {
    return IsBehindItsDays() ? 0 : Savegame::Current().currentChapterPart;
}

ChapterData* Data() {
    return ChapterData::Load(Index());
}

bool IsLastPart() {
    const ChapterData* chapter = Data();
    return chapter && chapter->IsLastPart(Part());
}

std::string Title() {
    return ChapterData::GetChapterTitle(Index());
}

std::string Label() {
    return Engine::Format(LocalizationManager::Instance()->GetText("CHAPTER_IDX"), Index());
}

void ShowPicture(const ChapterData::ImageData& picture, Engine::Image* image) {
    Engine::Sprite* sprite = picture.Sprite();
    image->SetSprite(sprite);
    // Without a sprite the image is hidden, and a template, if there is one, is copied beneath its
    // object and given its layer.
    image->SetEnabled(sprite != nullptr);
    if (const Engine::SceneObject* source = sprite ? nullptr : picture.Obj()) {
        Engine::SceneObject* copy = Engine::Instantiate(source, image->Host());
        GameObjectExtensions2::ChangeLayerRecursively(copy, image->Host()->Layer());
    }
}

}  // namespace CurrentChapter
