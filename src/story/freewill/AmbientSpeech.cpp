#include "story/freewill/AmbientSpeech.h"

#include <numeric>

#include "characters/Character.h"
#include "characters/speech/SpeechBubble.h"
#include "engine/system/Format.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/TimeSpanExtensions.h"
#include "services/state/LocalizationManager.h"
#include "story/items/CustomizableItem.h"

REGISTER_CLASS(AmbientSpeech)

namespace {

constexpr int AreaVariants = 5;
constexpr int ItemVariants = 2;

std::deque<std::string> ShuffledTexts(const std::string& keyPrefix, int variants) {
    std::vector<int> indices(variants);
    std::iota(indices.begin(), indices.end(), 0);
    ListExtensions::Shuffle(indices);
    const LocalizationManager& table = *LocalizationManager::Instance();
    std::deque<std::string> texts;
    for (const int index : indices) {
        const std::string key = Engine::Format("{0}_{1}", keyPrefix, index);
        if (table.HasKey(key)) texts.push_back(table.GetText(key));
    }
    return texts;
}

}  // namespace

bool AmbientSpeech::SayAreaComment(float duration, const Task::AreaInfo& areaInfo) {
    return SayComment(areaInfo.name + "_IDLE_COMMENT", AreaVariants, duration);
}

bool AmbientSpeech::SayCustomizableItemComment(float duration, const CustomizableItem* customizableItem) {
    const CustomizableItemData* data = customizableItem->Data();
    const char* state = data && data->IsRepaired() ? "REPAIRED" : "DAMAGED";
    return SayComment(customizableItem->Host()->Name() + "_IDLE_COMMENT_" + state, ItemVariants, duration);
}

bool AmbientSpeech::SayComment(const std::string& subject, int variants, float duration) {
    const std::string keyPrefix = Engine::ToUpper(Get<Character>()->Data()->friendlyId + "_" + subject);
    const std::optional<std::string> comment = FindRandomComment(keyPrefix, variants);
    if (comment) Say(*comment, duration);
    return comment.has_value();
}

std::optional<std::string> AmbientSpeech::FindRandomComment(const std::string& keyPrefix, int variants) {
    if (activeSpeech) return std::nullopt;
    std::deque<std::string>& unsaid = availableVariants[keyPrefix];
    if (unsaid.empty()) unsaid = ShuffledTexts(keyPrefix, variants);
    if (unsaid.empty()) return std::nullopt;
    std::string comment = std::move(unsaid.front());
    unsaid.pop_front();
    if (comment.empty()) return std::nullopt;
    activeSpeech = this;
    return comment;
}

void AmbientSpeech::Say(const std::string& comment, float duration) {
    if (SpeechBubble* bubble = Get<Character>()->speechBubble) {
        bubble->ShutUp(false);
        bubble->Say(comment, duration);
    }
    MonoBehaviorExtensions::DoAfterSeconds(this, duration, {this, &AmbientSpeech::LeaveFloor});
}

void AmbientSpeech::LeaveFloor() {
    if (activeSpeech == this) activeSpeech = nullptr;
}
