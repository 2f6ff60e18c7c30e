/*
 * Turns a retry count into a severity in two steps. CalculateSeverity asks IsInRange first and
 * stores NotInRange when the answer is no; otherwise it raises OnIsInRange and stores what
 * GetInterpolatedSeverity returns. The log methods only read the parameter and the stored result,
 * so CalculatedSeverityLog means something only after CalculateSeverity has run.
 */
#include "board/spawning/DynamicDifficultyConfiguration.h"

#include <algorithm>

#include "engine/system/Format.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::Data {

void DynamicDifficultyConfigurationAbstract::CalculateSeverity(const std::any& parameter) {
    if (!IsInRange(parameter)) {
        CalculatedSeverity = NotInRange;
        return;
    }
    OnIsInRange();
    CalculatedSeverity = GetInterpolatedSeverity(parameter);
}

DynamicDifficultyConfigurationByRetries::DynamicDifficultyConfigurationByRetries(int minRetriesThreshold,
                                                                                 float minSeverity,
                                                                                 int maxRetriesThreshold,
                                                                                 float maxSeverity, float swingSeverity)
    : minRetriesThreshold(minRetriesThreshold), maxRetriesThreshold(maxRetriesThreshold) {
    this->minSeverity = minSeverity;
    this->maxSeverity = maxSeverity;
    this->swingSeverity = swingSeverity;
}

bool DynamicDifficultyConfigurationByRetries::IsInRange(const std::any& parameter) const {
    const int* retries = std::any_cast<int>(&parameter);
    // The threshold itself is still out of range: with a minimum of 2, the count 3 is the first
    // that passes. A parameter that holds any type but int gives a null pointer and counts as out
    // of range.
    return retries && *retries > minRetriesThreshold;
}

float DynamicDifficultyConfigurationByRetries::GetInterpolatedSeverity(const std::any& parameter) const {
    const int* retries = std::any_cast<int>(&parameter);
    if (!retries) return 0;
    const float span = float(maxRetriesThreshold) - float(minRetriesThreshold);
    // Equal thresholds would divide by zero, so they give a share of 0 and thus minSeverity. With
    // thresholds 2 and 12, severities 0 and 0.5 and 7 retries, the share is 5 / 10 and the
    // severity 0.25.
    const float share = span == 0 ? 0 : std::clamp((float(*retries) - float(minRetriesThreshold)) / span, 0.0f, 1.0f);
    const float severity = minSeverity + (maxSeverity - minSeverity) * share;
    // The swing may push the result below minSeverity, but the cap is applied after it, so
    // maxSeverity holds as the upper bound.
    return std::min(severity + Engine::Random::Float(-swingSeverity, swingSeverity), maxSeverity);
}

std::string DynamicDifficultyConfigurationByRetries::InRangeLog(const std::any& parameter) const {
    return ThresholdLog("Reached", parameter);
}

std::string DynamicDifficultyConfigurationByRetries::NotInRangeLog(const std::any& parameter) const {
    return ThresholdLog("Didn't reached", parameter);
}

std::string DynamicDifficultyConfigurationByRetries::ThresholdLog(const char* verdict,
                                                                  const std::any& parameter) const {
    const int* retries = std::any_cast<int>(&parameter);
    if (!retries) return Engine::Format("{0}: Type mistmach", TypeName());
    return Engine::Format("{0}: {1} level retries threshold. Actual value {2}, min threshold {3} ", TypeName(), verdict,
                          *retries, minRetriesThreshold);
}

std::string DynamicDifficultyConfigurationByRetries::CalculatedSeverityLog() const {
    return Engine::Format("{0}: Calculated severity = {1}", TypeName(), CalculatedSeverity);
}

}  // namespace Gemvale::Core::Data
