#pragma once
// SegmentConfig: by what kinds of players are told apart, on several axes. On each the first rule that holds gives the
// label. What comes from afar replaces single axes of the definitions that the game came with.

#include "game/services/rules/RuleSet.h"

namespace services {

struct SegmentResult {
    RuleOutcome outcome = RuleOutcome::NotDefined;
    std::string label = {}; // for Pass
    std::string error = {}; // for Error
};

class SegmentConfig {
public:
    static constexpr int mostHeldOut = 50; // percent
    static constexpr int mostConfirms = 10;
    static constexpr std::size_t longestLabel = 20;

    struct Rule {
        std::string label;
        RuleSet::Conditions conditions;
    };
    struct Axis {
        int confirm = 1; // starts of the game in a row that a new label must win
        std::vector<Rule> rules;
    };

    // An empty text defines nothing.
    static bool TryParse(const std::string& json, SegmentConfig& config, std::string& error);

    bool Defines(const std::string& axis) const { return _axes.contains(axis); }
    int GetConfirm(const std::string& axis) const;
    SegmentResult Classify(const std::string& axis, const Facts& facts) const;
    SegmentConfig OverriddenBy(const SegmentConfig& other) const;
    std::optional<int> GetHoldoutPct() const { return _holdoutPct; } // players in a hundred who are only watched

private:
    std::map<std::string, Axis> _axes;
    std::optional<int> _holdoutPct;
};

// The label of an axis, and the one that may take its place.
struct SegmentState {
    std::string current = {};
    std::string pending = {};
    int pendingCount = 0; // starts in a row

    bool operator==(const SegmentState&) const = default;

    // After one more start, in which `candidate` won; none when no rule held.
    SegmentState Next(const std::string& candidate, int confirm, bool& hasChanged) const;
};

} // namespace services
