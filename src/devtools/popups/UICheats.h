#pragma once

#include "story/map/MapFSMStateIdle.h"

// The buttons that open the cheats popup. No scene names them: in a debug build the title and the map are given theirs
// when they are loaded.

// That of the map, which is there while the player is free.
class UICheats : public MapCheatsButton {
public:
    void ShowCheats() override { ShowButton(true); }
    void HideCheats() override { ShowButton(false); }

    void OnCreate() override;
    void OnStart() override;

private:
    void ShowButton(bool show);

    Engine::Ref<Engine::SceneObject> btnCheats;  // not this object, which has to stay active

    BOOST_DESCRIBE_CLASS(UICheats, (MapCheatsButton), (), (), (btnCheats))
};

// That of the title, which grows out of nothing when the title has come in.
class UICheatsHome : public Engine::Component {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    Engine::Ref<Engine::SceneObject> btnCheats;

    BOOST_DESCRIBE_CLASS(UICheatsHome, (Engine::Component), (), (), (btnCheats))
};
