/*
 * Picks a picture for the loading screen and puts it up with its caption. Choose decides by
 * chance, except that a chapter just completed brings its end image; UnlockedImages gathers
 * candidates by walking the graphs of the days played. Sprites go into one of two holders that
 * start switched off, while a template is copied into the scene. If the choice can't be shown, one
 * of defaultImages takes its place, and if that has nothing to show either, the screen stays
 * without a picture.
 */
#include "story/popups/LoadingStoryPicture.h"

#include <algorithm>
#include <set>

#include "engine/animation/ClipPlayer.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "sequences/SequencePlayer.h"
#include "services/GameObjectExtensions2.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/LocalizationManager.h"
#include "services/state/Savegame.h"
#include "story/chapters/CurrentChapter.h"
#include "story/chapters/SequenceLoaderNode.h"
#include "story/nodes/CueNodes.h"

REGISTER_CLASS(LoadingStoryPicture)

namespace {

using Images = std::vector<ChapterData::ImageData>;

// Both ends included.
int AnyOf(int first, int last) {
    return Engine::Random::Cosmetic().Int(first, last + 1);
}

ChapterData::ImageData AnyOf(const Images& images) {
    // An empty list has no valid index to draw, so it gives an empty picture, which OnStart copes
    // with.
    return images.empty() ? ChapterData::ImageData() : images[AnyOf(0, int(images.size()) - 1)];
}

const std::optional<std::vector<std::string>>& OpenNodes() {
    return Savegame::Current().OpenNodesIDs();
}

void AddImagesOf(SequenceBaseNode* node, Images& images) {
    const auto* loader = dynamic_cast<SequenceLoaderNode*>(node);
    if (!loader || !loader->sequenceGraph) return;
    for (const auto* unlock : loader->sequenceGraph->NodesOf<NodeUnlockImage>()) images.push_back(unlock->loadingImage);
}

// Of what lies between the day's start nodes and its open ones.
void AddImagesBefore(const std::vector<std::string>& openIds, const DayGraph& day, Images& images) {
    // Used by both walks. The first marks the open nodes and what comes after them; the second
    // goes from the start nodes and takes the marked ones as its limit. In A, B, C, D with C open,
    // B can be collected but C and D can't. Collected nodes are marked too, so one that two paths
    // lead to isn't taken twice.
    std::set<SequenceBaseNode*> marked;
    const auto mark = [&](SequenceBaseNode* node) {
        marked.insert(node);
        return true;
    };
    for (SequenceBaseNode* node : day.NodesOf()) {
        if (std::ranges::find(openIds, node->NodeGuid()) == openIds.end()) continue;
        mark(node);
        node->RecursivelyIterateOutputs(mark);
    }
    const auto collect = [&](SequenceBaseNode* node) {
        AddImagesOf(node, images);
        return mark(node);
    };
    for (SequenceBaseNode* start : SequencePlayer::GetStartNodes(&day)) {
        start->RecursivelyIterateOutputs(collect, [&](SequenceBaseNode* node) { return marked.contains(node); });
    }
}

}  // namespace

Images LoadingStoryPicture::UnlockedImages(int chapterIdx) {
    Images images;
    const ChapterData* chapter = ChapterData::Load(chapterIdx);
    if (!chapter) return images;
    // Parts below this number are taken whole, the one at it just up to its open nodes. An earlier
    // chapter of 4 parts thus gives 0 to 3 in full.
    const int currentPart = chapterIdx < CurrentChapter::Index() ? chapter->PartsCount() : CurrentChapter::Part();
    for (int part = 0; part <= currentPart; part++) {
        const DayGraph* day = chapter->GetPartGraph(part);
        if (!day) break;
        if (part < currentPart) {
            for (SequenceBaseNode* node : day->NodesOf()) AddImagesOf(node, images);
        } else if (OpenNodes()) {
            AddImagesBefore(*OpenNodes(), *day, images);
        }
    }
    return images;
}

LoadingStoryPicture::Choice LoadingStoryPicture::Choose() const {
    using enum ImageTypeToLoad;
    // An empty list means that nothing of the day is left open; a missing list doesn't count as
    // that.
    if (OpenNodes() && OpenNodes()->empty() && CurrentChapter::IsLastPart()) {
        return {Selfie, CurrentChapter::Data()->endImage};
    }
    // After the story's end the current chapter is one that doesn't exist.
    const ChaptersDB* chapters = ChaptersDB::Load();
    // With the player in chapter 2 this draws from -1 to 2, where -1 is no chapter and leads to
    // the default pictures. Without a database both bounds are -1.
    const int chapterIdx =
        AnyOf(-1, std::clamp(CurrentChapter::Index(), -1, chapters ? chapters->ChaptersCount() - 1 : -1));
    const ChapterData* chapter = ChapterData::Load(chapterIdx);
    if (!chapter) return {DefaultImages, AnyOf(defaultImages)};

    const bool isOver = chapterIdx < CurrentChapter::Index();
    // Relies on the order of the enum: Selfie comes last, so a chapter still being played leaves
    // it out and doesn't give its end image away.
    auto type = ImageTypeToLoad(AnyOf(int(StartPicture), int(isOver ? Selfie : GraphUnlockedImage)));
    if (type == GraphUnlockedImage) {
        if (const Images unlocked = UnlockedImages(chapterIdx); !unlocked.empty()) return {type, AnyOf(unlocked)};
        // With no picture unlocked, a past chapter tosses a coin between its two ends; the current
        // one falls back to its start.
        type = isOver && AnyOf(0, 1) == 1 ? Selfie : StartPicture;
    }
    return {type, type == Selfie ? chapter->endImage : chapter->startImage};
}

void LoadingStoryPicture::OnCreate() {
    // Both stay off unless OnStart has a sprite for them or a selfie to show.
    selfiePivot->SetActive(false);
    startPicturePivot->SetActive(false);
}

void LoadingStoryPicture::OnStart() {
    Choice choice = Choose();
    // Its bundle may not be there yet.
    if (!choice.image.Sprite() && !choice.image.Obj()) choice = {ImageTypeToLoad::DefaultImages, AnyOf(defaultImages)};
    const auto& [type, image] = choice;
    if (type == ImageTypeToLoad::Selfie) {
        selfiePivot->SetActive(true);
        CurrentChapter::ShowPicture(image, selfieImage);
    } else if (Engine::Sprite* sprite = image.Sprite()) {
        startPicturePivot->SetActive(true);
        startPictureImage->SetSprite(sprite);
    } else if (const Engine::SceneObject* source = image.Obj()) {
        ShowCopyOf(source);
    } else {
        // No picture, so no caption either.
        return;
    }
    photoDescription->SetContent(LocalizationManager::Instance()->GetText(image.textKey));
}

void LoadingStoryPicture::ShowCopyOf(const Engine::SceneObject* source) {
    // Put beside the pivot and not in it, because the pivot stays off when a template is shown.
    Engine::SceneObject* copy = Engine::Instantiate(source, startPicturePivot->Parent());
    GameObjectExtensions2::ChangeLayerRecursively(copy, startPicturePivot->Layer());
    copy->SetActive(false);
    const auto show = [copy] {
        copy->SetActive(true);
        auto* clips = copy->Get<Engine::ClipPlayer>();
        // A player that starts by itself is left alone, so that its clip isn't started twice.
        if (clips && !clips->PlaysAutomatically()) clips->Play();
    };
    MonoBehaviorExtensions::DoOnNextFrame(this, {copy, show});
}
