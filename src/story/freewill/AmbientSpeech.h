#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

#include "engine/objects/Routine.h"
#include "story/tasks/Task.h"

class CustomizableItem;

// What a character remarks while nothing happens. Every character has one. Only one of them speaks at a time, and
// nobody repeats a remark before they have made all their others on that subject.
class AmbientSpeech : public Engine::Component {
public:
    // Whether something was said. The texts' keys are "ODALIE_YARD_IDLE_COMMENT_0" to "_4", and
    // "ODALIE_YARD_SIGN_IDLE_COMMENT_DAMAGED_0" and "_1", or "REPAIRED"; any of them may be missing.
    bool SayAreaComment(float duration, const Task::AreaInfo& areaInfo);
    bool SayCustomizableItemComment(float duration, const CustomizableItem* customizableItem);

    // Takes the floor, for Say. None while somebody else has it.
    std::optional<std::string> FindRandomComment(const std::string& keyPrefix, int variants);
    void Say(const std::string& comment, float duration);

    void OnDisable() override { LeaveFloor(); }

private:
    bool SayComment(const std::string& subject, int variants, float duration);
    void LeaveFloor();

    static inline Engine::Ref<AmbientSpeech> activeSpeech;

    std::map<std::string, std::deque<std::string>> availableVariants;  // not said yet, by their keys' beginning

    BOOST_DESCRIBE_CLASS(AmbientSpeech, (Engine::Component), (), (), ())
};
