#pragma once

#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "services/bundles/BundleAssets.h"

// A conversation as notes, for whoever writes one by hand. It plays nothing: that is done by the story's nodes.
struct DialogInfo {
    // Who takes part.
    struct DialogSetup {
        AssetBundleAssetReference speaker0, speaker1, speaker2, speaker3;
        std::string dialogId;

        BOOST_DESCRIBE_CLASS(DialogSetup, (), (speaker0, speaker1, speaker2, speaker3, dialogId), (), ())
    };
    // Who says the next line, and with which faces the others listen.
    struct DialogLines {
        DialogSetup dialogSetup;
        int speakerIdx = 0;
        AssetBundleAssetReference expression0, expression1, expression2, expression3;

        // The name of a slot's face; "default" where none is given.
        std::string GetExpression(int i) const;

        BOOST_DESCRIBE_CLASS(DialogLines, (),
                             (dialogSetup, speakerIdx, expression0, expression1, expression2, expression3), (), ())
    };

    DialogSetup setup;
    std::vector<DialogLines> lines;
    int currentLineIdx = 0;
    std::vector<std::string> speakerIdentifiers;

    void Play(const Engine::Action& /*onDone*/) {}
    void SayNextLine(const Engine::Action& /*onDone*/) {}

    BOOST_DESCRIBE_CLASS(DialogInfo, (), (setup, lines, currentLineIdx, speakerIdentifiers), (), ())
};
