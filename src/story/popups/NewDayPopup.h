#pragma once

#include "flow/popups/Popup.h"

namespace Engine {
class Image;
class Sprite;
class Text;
}  // namespace Engine

// The title card of a new day. It calls back a moment before it leaves, so that the day's first scene is set up behind
// it.
class NewDayPopup : public Popup {
public:
    static void Show(int currentChapterPart, Engine::Action onDone);
    static Engine::Sprite* CurrentChapterPicture();

    void OnCreate() override { closeOnBackgroundClicked = false; }
    void OnStart() override;

private:
    void BeginDay();

    Engine::Ref<Engine::Image> picture;
    Engine::Ref<Engine::Text> chapterNameText;
    Engine::Ref<Engine::Text> chapterIdxLabel;
    Engine::Ref<Engine::Text> chapterPartText;
    float timeToDisplay = 3;
    float delayForHide = 0.3f;
    int currentChapterPart = 0;
    Engine::Action onDone;

    BOOST_DESCRIBE_CLASS(NewDayPopup, (Popup), (), (),
                         (picture, chapterNameText, chapterIdxLabel, chapterPartText, timeToDisplay, delayForHide))
};
