#pragma once

#include <string>
#include <vector>

#include "engine/input/Pointer.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {
class ClipPlayer;
class Text;
}  // namespace Engine
class DialogManagerSelector;

// Lies behind the balloons and hears of every press that nothing else takes.
class DialogBG : public Engine::Component, public Engine::PointerDownHandler {
public:
    Engine::Action onPointerDown;

    void OnPointerDown(const Engine::Pointer&) override { onPointerDown(); }

    BOOST_DESCRIBE_CLASS(DialogBG, (Engine::Component), (), (), ())
};

// Says things to the player, phrase by phrase: the words are written into a balloon, and a tap leads on. A phrase can
// point at something, which then has to be tapped. Without speakers it is the small balloon of the tutorials.
class DialogManager : public Engine::Component {
public:
    struct BallonAndText {
        Engine::Ref<Engine::ClipPlayer> balloon;  // comes in with "DialogIn"
        Engine::Ref<Engine::Text> text;

        BOOST_DESCRIBE_CLASS(BallonAndText, (), (balloon, text), (), ())
    };

    Engine::Event<> OnPhraseTextEnded;      // all of it can be read
    Engine::Event<bool> OnPhraseDisplayed;  // it has ended; whether it was skipped

    // The scene's, also while it is hidden. None, and an error, in a scene without one.
    static DialogManager* Instance();

    // Calls back when the first phrase can be shown.
    void Setup(Engine::Action onComplete);
    // Calls back when the player has read it.
    void ShowPhrase(const std::string& phrase, Engine::SceneObject* target, bool skippable,
                    Engine::Callback<bool> whenRead);
    void Hide(Engine::Action whenHidden);
    void Finish(bool skipped);
    void Skip() { Finish(true); }  // what the button does
    bool DoneWriting() const;
    // Where the balloon of the tutorials stands, from the middle of the screen.
    void SetTutorialPosition(Engine::Vector2 position, bool showArrow);
    // To the first object from here downward that listens; whether there was one.
    static bool SendOnPointerUpFirstChild(Engine::SceneObject* object, const Engine::Pointer& pointer);

    void OnCreate() override;
    void OnUpdate() override;

private:
    void OnBackgroundTapped();
    void OnSelectorClicked(const Engine::Pointer& pointer);
    void Selector_OnSelectorAdjusted();
    void OnTextFinished();

    Engine::Ref<DialogManagerSelector> selector;
    Engine::Ref<DialogBG> bg;
    Engine::Ref<Engine::SceneObject> skipButton;
    Engine::Ref<Engine::SceneObject> tapToContinue;
    std::vector<BallonAndText> balloons;  // the last is that of the tutorials
    float textStartDelay = 1;
    float textSpeed = 1;  // letters a second
    float tapToContinueDelay = 0.5f;

    Engine::Ref<Engine::ClipPlayer> balloon;  // in use
    Engine::Ref<Engine::Text> text;
    std::string str;
    Engine::Callback<bool> onDone;
    float currentChar = 0;  // how much is written; below 0 the seconds until it begins

    BOOST_DESCRIBE_CLASS(DialogManager, (Engine::Component), (Skip), (),
                         (selector, bg, skipButton, tapToContinue, balloons, textStartDelay, textSpeed,
                          tapToContinueDelay))
};
