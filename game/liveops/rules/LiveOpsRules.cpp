#include "game/liveops/rules/LiveOpsRules.h"

#include "engine/core/Log.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/LiveOpsEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/liveops/stats/PlayerStats.h"
#include "game/services/remote/ABTestingManager.h"

#include <set>

using foundation::GameDebug;
using services::ABTestingManager;
using services::RuleOutcome;
using services::RuleSet;

namespace liveops {

namespace {

struct Parsed {
    std::string text;
    RuleSet rules;
    std::string error;
};

// A text is parsed once, as long as it stays the same.
const Parsed& Load(const std::string& rcKey) {
    static std::map<std::string, Parsed> all;
    std::string text;
    ABTestingManager::Instance().TryGetValue(rcKey, text, "");
    Parsed& parsed = all[rcKey];
    if (parsed.text != text) {
        parsed.text = text;
        RuleSet::TryParse(text, parsed.rules, parsed.error);
    }
    return parsed;
}

template <class T>
T GetValue(const std::string& key, T otherwise) {
    T value;
    ABTestingManager::Instance().TryGetValue(key, value, otherwise);
    return value;
}

} // namespace

bool LiveOpsRules::Evaluate(const std::string& rcKey, const std::string& ruleName, RequirementFacts& facts,
                            bool defaultValue) {
    const Parsed& parsed = Load(rcKey);
    if (!parsed.error.empty()) {
        ReportConfigError(rcKey, ruleName, parsed.error);
        return defaultValue;
    }
    const services::RuleResult result = parsed.rules.Evaluate(ruleName, facts.AsFacts());
    if (result.outcome == RuleOutcome::Error) {
        ReportConfigError(rcKey, ruleName, result.error);
    }
    return result.outcome == RuleOutcome::Pass || (result.outcome != RuleOutcome::Fail && defaultValue);
}

void LiveOpsRules::ReportConfigError(const std::string& rcKey, const std::string& ruleName, const std::string& error) {
    static std::set<std::string> reported;
    if (!reported.insert(rcKey + "|" + error).second) {
        return;
    }
    GameDebug::LogWarning("[LiveOpsRules] " + rcKey + "/" + ruleName + ": " + error +
                          " — using the compiled-in default.");
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::RcRuleErrorEventArgs{.rcKey = rcKey, .rule = ruleName, .error = error});
}

std::string InterstitialGate::GetReasonToSuppress(const std::string& placement) {
    try {
        if (GetValue("zel_ff_interstitials_off", false)) {
            return "disabled";
        }
        if (career::PlayerData::GetSessionNumber() <= GetValue("zel_cfg_interstitial_grace_sessions", 0)) {
            return "grace";
        }
        const int gap = GetValue("zel_cfg_interstitial_min_gap_sec", 0);
        if (PlayerStats::SecondsSince(UserStatKind::LastInterstitial).value_or(gap) < gap) {
            return "gap";
        }
        RequirementFacts facts;
        facts.Set("placement", placement);
        return LiveOpsRules::Evaluate("zel_cfg_interstitial_rules", "interstitial_allowed", facts, true) ? "" : "rule";
    } catch (...) {
        engine::Log::Error("[InterstitialGate/ShouldSuppress]: " + engine::Log::GetReason(std::current_exception()));
        return {};
    }
}

} // namespace liveops
