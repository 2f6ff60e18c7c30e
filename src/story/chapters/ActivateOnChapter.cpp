#include "story/chapters/ActivateOnChapter.h"

#include "services/state/PellwynBlackboard.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(ActivateOnChapter)

void ActivateOnChapter::OnCreate() {
    // The map is made before it moves on to the next chapter.
    MapFSM::OnChapterSettled.Add(this, &ActivateOnChapter::Apply);
    Apply();
}

void ActivateOnChapter::Apply() {
    const int chapter = PellwynBlackboard::Instance()->savegame.currentChapter;
    Host()->SetActive(chapter >= fromChapter && (toChapter == -1 || chapter <= toChapter));
}
