/*
 * Switches its object by the current chapter and day, at creation and whenever a chapter has
 * settled.
 */
#include "story/chapters/ActivateOnChapter.h"

#include "story/chapters/CurrentChapter.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(ActivateOnChapter)

void ActivateOnChapter::OnCreate() {
    // The map is made before it moves on to the next chapter.
    MapFSM::OnChapterSettled.Add(this, &ActivateOnChapter::Apply);
    Apply();
}

void ActivateOnChapter::Apply() {
    const int chapter = CurrentChapter::Index(), part = CurrentChapter::Part();
    const bool hasBegun = chapter == fromChapter ? part >= fromPart : chapter > fromChapter;
    // With an end of chapter 3, day 2, the object still shows on 3/2 and is gone on 3/3.
    const bool isOver = chapter == toChapter ? toPart != -1 && part > toPart : toChapter != -1 && chapter > toChapter;
    Host()->SetActive(hasBegun && !isOver);
}
