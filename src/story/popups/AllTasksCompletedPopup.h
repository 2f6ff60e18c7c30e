/*
 * A popup set up in one go by Configure, with one set of objects for the end of a part and another
 * for the end of a chapter.
 */
#pragma once

#include "flow/popups/Popup.h"

class RewardItem;

// The chest for a finished day; a grander one when that ends the chapter.
class AllTasksCompletedPopup : public Popup {
public:
    // In seconds, counted from Configure; after that a click on the background closes too.
    static constexpr float TIME_TO_ACTIVATE_BUTTON = 2.5f;
    static constexpr const char* ANIM_REWARD_EXIT = "Exit";

    static void Show(Engine::Action onClose);

    void AnimateIn(Engine::Action onDone) override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    // Call it once for a popup, before it is shown: it adds the chest and queues the rewards.
    void Configure();

    Engine::Action onClose;
    Engine::Ref<Engine::SceneObject> rewardContent;
    Engine::Ref<RewardItem> rewardItemPrefab;
    Engine::Ref<Engine::SceneObject> rewardBoxPivot;
    // One of these two is copied under rewardBoxPivot.
    Engine::Ref<Engine::SceneObject> rewardBoxEndPart;
    Engine::Ref<Engine::SceneObject> rewardBoxEndChapter;
    Engine::Ref<Engine::SceneObject> goCompleteTextChapter;
    Engine::Ref<Engine::SceneObject> goCompleteTextPart;
    Engine::Ref<Engine::SceneObject> goParticlesChapter;
    Engine::Ref<Engine::SceneObject> goParticlesPart;
    // True from the first accepted click on "close" until the next AnimateIn.
    bool closing = false;

    BOOST_DESCRIBE_CLASS(AllTasksCompletedPopup, (Popup), (), (),
                         (rewardContent, rewardItemPrefab, rewardBoxPivot, rewardBoxEndPart, rewardBoxEndChapter,
                          goCompleteTextChapter, goCompleteTextPart, goParticlesChapter, goParticlesPart))
};
