/*
 * Defines a rating whose order of steps is fixed in the base class, while subclasses supply the
 * range test, the interpolation and the log texts. The parameter travels as std::any, so each
 * subclass has to cast it to the type it expects and cope with a mismatch.
 */
#pragma once

#include <any>
#include <string>

#include "engine/objects/Event.h"

namespace Gemvale::Core::Data {

// Turns something that is known about the player into a severity: by how much the level is eased.
class DynamicDifficultyConfigurationAbstract {
public:
    // Lies below the severities that CalculateBestColorCandidates can use, which start at 0, so
    // callers compare with it to tell "no easing" from a severity of 0.
    static constexpr float NotInRange = -1;

    virtual ~DynamicDifficultyConfigurationAbstract() = default;

    // Raised by CalculateSeverity before the new severity is stored; a listener still reads the
    // previous CalculatedSeverity.
    Engine::Event<> OnIsInRange;
    int priority = 0;
    float minSeverity = 0;
    float maxSeverity = 0;
    float swingSeverity = 0;
    float CalculatedSeverity = 0;

    void CalculateSeverity(const std::any& parameter);

    virtual const char* TypeName() const = 0;
    virtual bool IsInRange(const std::any& parameter) const = 0;
    virtual float GetInterpolatedSeverity(const std::any& parameter) const = 0;
    virtual std::string InRangeLog(const std::any& parameter) const = 0;
    virtual std::string NotInRangeLog(const std::any& parameter) const = 0;
    virtual std::string CalculatedSeverityLog() const = 0;
};

// Its parameter is an int: how often the level was started again.
class DynamicDifficultyConfigurationByRetries : public DynamicDifficultyConfigurationAbstract {
public:
    DynamicDifficultyConfigurationByRetries() = default;
    DynamicDifficultyConfigurationByRetries(int minRetriesThreshold, float minSeverity, int maxRetriesThreshold,
                                            float maxSeverity, float swingSeverity);

    int minRetriesThreshold = 0;
    int maxRetriesThreshold = 0;

    const char* TypeName() const override { return "DynamicDifficultyConfigurationByRetries"; }
    bool IsInRange(const std::any& parameter) const override;
    float GetInterpolatedSeverity(const std::any& parameter) const override;
    std::string InRangeLog(const std::any& parameter) const override;
    std::string NotInRangeLog(const std::any& parameter) const override;
    std::string CalculatedSeverityLog() const override;

private:
    // Doesn't test the range itself: the caller picks the verdict that fits.
    std::string ThresholdLog(const char* verdict, const std::any& parameter) const;
};

}  // namespace Gemvale::Core::Data
