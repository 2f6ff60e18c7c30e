#pragma once

#include <string>

#include "engine/Math.h"
#include "engine/register/Register.h"
#include "services/state/PersistentDataObject.h"

// Names a face that everybody can make: happy, sad, surprised.
class ExpressionIdentifier : public PersistentDataObject {
    BOOST_DESCRIBE_CLASS(ExpressionIdentifier, (PersistentDataObject), (), (), ())
};

// What the dialog screen knows of somebody who talks. Answered by a component.
class DialogSpeaker {
public:
    virtual ~DialogSpeaker() = default;

    virtual std::string SpeakerId() const = 0;    // names the sound with which they step forward
    virtual std::string SpeakerName() const = 0;  // as the player reads it
    virtual Engine::Colour SpeakerColour() const = 0;
    // A new object that shows them with this face, or with their usual one; none when they have no picture.
    virtual Engine::SceneObject* InstantiateExpression(const ExpressionIdentifier* expression) const = 0;
    // Whoever also stands on the map makes the same face there, from one phrase to the next, and until they calm down.
    virtual void TakeExpression(const ExpressionIdentifier*) {}
    virtual void CalmDown() {}

    // That object, made to fill an element of the interface.
    Engine::SceneObject* ShowPortrait(const ExpressionIdentifier* expression, Engine::SceneObject* holder) const;
};
