#pragma once
// Requirements: facts about the player, his machine and the moment, by name: "master_level", "active_days_7d",
// "device_tier". Rules that come from afar decide by them. The table in Requirements.cpp lists all.
//
//   RequirementFacts facts;                       // each fact is read when first asked for, and then stays as it was
//   facts.Set("placement", std::string("BusWash")); // what only the caller knows
//   LiveOpsRules::Evaluate("zel_cfg_interstitial_rules", "interstitial_allowed", facts, true);

#include "game/services/rules/RuleSet.h"

#include <map>
#include <string>
#include <vector>

namespace liveops {

using services::FactValue;

class Requirements {
public:
    // Nothing for what is no fact, or only a caller knows.
    static std::optional<FactValue> Read(const std::string& name);
    static std::vector<std::string> GetNames(); // of those that can be read
    // What an experiment may go by, as texts and numbers. What nobody knows is left out.
    static std::map<std::string, FactValue> CustomSignals();

    static std::string Show(const FactValue& value);
    static void AddConsoleCommands();
};

class RequirementFacts {
public:
    void Set(const std::string& name, FactValue value) { _values[name] = std::move(value); }
    std::optional<FactValue> TryGetValue(const std::string& name);
    services::Facts AsFacts() {
        return [this](const std::string& name) { return TryGetValue(name); };
    }

private:
    std::map<std::string, FactValue> _values;
};

} // namespace liveops
