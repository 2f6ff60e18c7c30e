#pragma once

#include <string>

#include "engine/objects/Event.h"
#include "engine/objects/Routine.h"
#include "flow/popups/PellwynPopup.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine
class ChapterSequencePlayer;
class FlyingObject;
class PopupButton;
class TaskView;

// The day's open tasks, each with its price. It only shows the paying: the stars are taken by whoever hears of it.
class TasksPopup : public PellwynPopup {
public:
    static void Show(Engine::Callback<const std::string&> onTaskCompleted, Engine::Action onClose = {});

    // With the id of the task that was paid for. Who has opened the popup hears it first.
    Engine::Event<const std::string&> onTaskCompleted;

    void OnCreate() override;
    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void ShowChapter();
    void AddRows();
    void OnFrontPopupChanged(Popup* front);
    TaskView* RowOf(const std::string& taskId) const;
    void Pay(const std::string& taskId);
    static Engine::Routine FlyStars(Engine::Ref<TasksPopup> self, std::string taskId, int cost);
    void SendStar(Engine::SceneObject* from, TaskView* row);
    void Finish(const std::string& taskId);

    Engine::Action onClose;
    Engine::Ref<Engine::SceneObject> taskButtonTemplate;  // an inactive row
    Engine::Ref<Engine::Image> dayImage;
    Engine::Ref<Engine::Text> dayText;
    Engine::Ref<Engine::Text> chapterPartText;
    Engine::Ref<FlyingObject> starEffect;
    Engine::Ref<Engine::SceneObject> starParticleEffect;
    float starsDelay = 0.3f;
    Engine::Ref<PopupButton> taskButton;  // the template's: the ids of all rows begin with its id
    Engine::Ref<ChapterSequencePlayer> _chapterSequencePlayer;
    bool clickBlocked = false;
    int starsToLand = 0;

    BOOST_DESCRIBE_CLASS(TasksPopup, (PellwynPopup), (), (),
                         (taskButtonTemplate, dayImage, dayText, chapterPartText, starEffect, starParticleEffect,
                          starsDelay))
};
