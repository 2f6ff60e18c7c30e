#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/objects/Routine.h"
#include "sequences/SequenceBaseNode.h"
#include "services/bundles/BundleAssets.h"

class Character;
class ExpressionIdentifier;

// Begins a conversation: names who takes part, and brings the dialog screen in. Its lines follow, with any other nodes
// between them. Without speakers it is a lesson in the tutorials' balloon.
class DialogSetup : public SequenceBaseNode {
public:
    // Each a CharacterData. 0 stands on the left, 3 on the right; 1 and 2 behind them.
    AssetBundleAssetReference speaker0Ref, speaker1Ref, speaker2Ref, speaker3Ref;
    std::string dialogId;  // begins the keys of its texts

    // None for an empty slot, and for one that doesn't exist.
    const AssetBundleAssetReference* GetSpeakerDataRef(int idx) const;
    std::array<const AssetBundleAssetReference*, 4> GetSpeakersDataRefs() const;
    // Is put on the map, if need be.
    Character* Speaker(int idx) const;

protected:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(DialogSetup, (SequenceBaseNode),
                         (speaker0Ref, speaker1Ref, speaker2Ref, speaker3Ref, dialogId), (), ())
};

// Something that one of a conversation's speakers does.
class DialogBaseNode : public SequenceBaseNode {
public:
    int speakerIdx = -1;  // nobody
    Engine::Ref<DialogSetup> dialogSetup;

    const AssetBundleAssetReference* SpeakerRef() const;

protected:
    Character* Speaker() const;
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(DialogBaseNode, (SequenceBaseNode), (speakerIdx, dialogSetup), (), ())
};

// One line. After a conversation's last the screen goes; a skip passes over all up to there.
class DialogSayLine : public DialogBaseNode {
public:
    int lineIdx = 0;
    bool skippable = true;
    std::string target;  // the unique id of what has to be tapped; the line waits until it exists
    AssetBundleAssetReference animIdentifierRef;                // none: the speaker's usual way of talking
    std::vector<AssetBundleAssetReference> expressionsIdsRefs;  // by slot; an empty one leaves the face as it is

    std::string TextId() const;
    const ExpressionIdentifier* Expression(int slot) const;
    // None when the conversation has no more, or another begins first.
    static DialogSayLine* FindNextLine(SequenceBaseNode* node, const DialogSetup* dialogSetup);

protected:
    void PlayImp(Engine::Action onComplete) override;
    virtual void OnDialogShown() {}

private:
    static Engine::Routine WaitUntilNodeIsAvailable(Engine::Ref<DialogSayLine> line, Engine::Ref<Character> speaker,
                                                    Engine::Action onComplete);
    void Show(Engine::Ref<Character> speaker, Engine::Action onComplete);
    void OnPhraseEnded(bool skipped, Character* speaker, Engine::Action onComplete);
    void SkipRest();
    void ReportConversation(bool skipped) const;

    BOOST_DESCRIBE_CLASS(DialogSayLine, (DialogBaseNode),
                         (lineIdx, skippable, target, animIdentifierRef, expressionsIdsRefs), (), ())
};

// A line of a lesson: it places the balloon, and an arrow points at its target.
class DialogSayLineTutorial : public DialogSayLine {
public:
    Engine::Vector2 tutorialBalloonPos{0, 0};  // from the middle of the screen

protected:
    void OnDialogShown() override;

    BOOST_DESCRIBE_CLASS(DialogSayLineTutorial, (DialogSayLine), (tutorialBalloonPos), (), ())
};
