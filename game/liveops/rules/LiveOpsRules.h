#pragma once
// LiveOpsRules: asks the rules of a remote value. Whatever is wrong with them, the caller's default counts, and the
// mistake is reported once.
//
// InterstitialGate: whether an advertisement between two things that the player does is held back, and why.

#include "game/liveops/facts/Requirements.h"

namespace liveops {

class LiveOpsRules {
public:
    static bool Evaluate(const std::string& rcKey, const std::string& ruleName, RequirementFacts& facts,
                         bool defaultValue);
    static void ReportConfigError(const std::string& rcKey, const std::string& ruleName, const std::string& error);
};

class InterstitialGate {
public:
    // "disabled", "grace", "gap" or "rule"; empty when it may come.
    static std::string GetReasonToSuppress(const std::string& placement);
};

} // namespace liveops
