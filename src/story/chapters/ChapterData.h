#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "services/bundles/BundleAssets.h"

class DayGraph;
namespace Engine {
class Sprite;
}

// One chapter of the story: its pictures, and the graphs of its parts, the days.
class ChapterData : public Engine::Asset {
public:
    // A picture of the story with its caption.
    struct ImageData {
        AssetBundleAssetReference picture;  // a sprite, or a template that is shown in its place
        std::string textKey;                // of the caption

        // Each gives none when the picture is of the other kind.
        Engine::Sprite* Sprite() const;
        Engine::SceneObject* Obj() const;

        BOOST_DESCRIBE_CLASS(ImageData, (), (picture, textKey), (), ())
    };

    ImageData startImage;
    ImageData endImage;
    std::vector<ImageData> images;  // further ones, which no screen shows
    std::vector<AssetBundleAssetReference> partsGraphs;

    // Of the global state's chapters. None when there is no such chapter, or it can't be loaded.
    static ChapterData* Load(int chapterIdx);
    static std::string GetChapterTitle(int chapterIdx);

    int PartsCount() const { return int(partsGraphs.size()); }
    bool IsLastPart(int partGraphIdx) const { return partGraphIdx == PartsCount() - 1; }
    DayGraph* GetPartGraph(int partGraphIdx) const;
    // Up to the first that is missing.
    std::vector<DayGraph*> GetAllPartsGraphs() const;

    BOOST_DESCRIBE_CLASS(ChapterData, (Engine::Asset), (startImage, endImage, images, partsGraphs), (), ())
};

// All chapters, in order.
class ChaptersDB : public Engine::Asset {
public:
    std::vector<AssetBundleAssetReference> chaptersData;

    // The global state's; none when it can't be loaded.
    static ChaptersDB* Load();

    int ChaptersCount() const { return int(chaptersData.size()); }
    ChapterData* GetChapterData(int idx) const;

    BOOST_DESCRIBE_CLASS(ChaptersDB, (Engine::Asset), (chaptersData), (), ())
};

// Stands on the global state's object and knows where the chapters are.
class ChaptersDBController : public Engine::Component {
public:
    AssetBundleAssetReference chaptersDB{"Story/ChaptersDB"};

    ChaptersDB* ChaptersData() const { return LoadReferenced<ChaptersDB>(chaptersDB); }

    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(ChaptersDBController, (Engine::Component), (chaptersDB), (), ())
};
