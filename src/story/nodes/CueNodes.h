#pragma once

#include <algorithm>
#include <string>

#include "sequences/SequenceBaseNode.h"
#include "story/chapters/ChapterData.h"

// Steps of a cut-scene that leave nothing behind on the map.

// A pause.
class NodeWaitForSeconds : public SequenceBaseNode {
public:
    float seconds = 3;  // of game time

    float ImmediateDuration() override { return std::max(seconds, 0.0f); }

private:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(NodeWaitForSeconds, (SequenceBaseNode), (seconds), (), ())
};

// Starts a sound or a piece of music, and doesn't wait for it.
class NodePlaySound : public SequenceBaseNode {
public:
    std::string eventSound;

private:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(NodePlaySound, (SequenceBaseNode), (eventSound), (), ())
};

// Tells the analytics that a new player has come this far.
class FTUENode : public SequenceBaseNode {
public:
    std::string ftueAnalyticsID;

private:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(FTUENode, (SequenceBaseNode), (ftueAnalyticsID), (), ())
};

// A picture that the loading screen may show once this cut-scene lies behind the player.
class NodeUnlockImage : public SequenceBaseNode {
public:
    ChapterData::ImageData loadingImage;

private:
    void PlayImp(Engine::Action onComplete) override { onComplete(); }

    BOOST_DESCRIBE_CLASS(NodeUnlockImage, (SequenceBaseNode), (loadingImage), (), ())
};
