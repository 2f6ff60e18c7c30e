#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Shows its object in some chapters only.
class ActivateOnChapter : public Engine::Component {
public:
    void OnCreate() override;

private:
    void Apply();

    int fromChapter = 0;
    int toChapter = -1;  // the last one; -1: for ever

    BOOST_DESCRIBE_CLASS(ActivateOnChapter, (Engine::Component), (), (), (fromChapter, toChapter))
};
