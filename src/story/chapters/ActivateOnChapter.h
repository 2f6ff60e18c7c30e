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
    int fromPart = 0;    // its day
    int toChapter = -1;  // the last one; -1: for ever
    int toPart = -1;     // its last day; -1: to its end

    BOOST_DESCRIBE_CLASS(ActivateOnChapter, (Engine::Component), (), (), (fromChapter, fromPart, toChapter, toPart))
};
