#include "game/services/rules/SegmentConfig.h"

#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"

#include <algorithm>

using engine::Format;
using engine::Json;

namespace services {

static bool IsSnakeCase(const std::string& name) {
    const auto isLetter = [](char c) { return c >= 'a' && c <= 'z'; };
    return !name.empty() && isLetter(name[0]) &&
           std::ranges::all_of(name, [&](char c) { return isLetter(c) || c == '_' || (c >= '0' && c <= '9'); });
}

static bool IsWholeIn(const Json& json, int low, int high) {
    return json.IsInteger() && json.AsInteger() >= low && json.AsInteger() <= high;
}

// What is wrong with it; nothing when it is right.
static std::string ParseRule(const std::string& axis, std::size_t index, const Json& json, SegmentConfig::Rule& rule) {
    if (!json.IsObject()) {
        return Format("axis '{0}' rule {1} must be an object", axis, index);
    }
    rule.label = json["label"].AsText();
    if (rule.label.size() > SegmentConfig::longestLabel || !IsSnakeCase(rule.label)) {
        return Format("axis '{0}' rule {1}: \"label\" must be snake_case, 1–{2} characters", axis, index,
                      SegmentConfig::longestLabel);
    }
    if (!json["all"].IsList()) {
        return Format("axis '{0}' rule {1} ('{2}') needs an \"all\" array", axis, index, rule.label);
    }
    std::size_t condition = 0;
    std::string error;
    if (!RuleSet::TryParseConditions(json["all"], rule.conditions, condition, error)) {
        return Format("axis '{0}' rule {1} ('{2}') condition {3}: {4}", axis, index, rule.label, condition, error);
    }
    return {};
}

static std::string ParseAxis(const std::string& name, const Json& json, SegmentConfig::Axis& axis) {
    if (!IsSnakeCase(name)) {
        return "axis '" + name + "' must be snake_case";
    }
    const Json::List& rules = json["rules"].AsList();
    if (rules.empty()) {
        return "axis '" + name + "' needs a non-empty \"rules\" array";
    }
    if (json.Has("confirm") && !IsWholeIn(json["confirm"], 1, SegmentConfig::mostConfirms)) {
        return Format("axis '{0}': \"confirm\" must be a whole number 1–{1}", name, SegmentConfig::mostConfirms);
    }
    axis.confirm = static_cast<int>(json["confirm"].AsInteger(1));
    std::string error;
    for (std::size_t i = 0; i < rules.size() && error.empty(); ++i) {
        error = ParseRule(name, i, rules[i], axis.rules.emplace_back());
    }
    return error;
}

bool SegmentConfig::TryParse(const std::string& json, SegmentConfig& config, std::string& error) {
    config = {};
    error.clear();
    if (engine::IsBlank(json)) {
        return true;
    }
    Json root;
    if (!Json::TryParse(json, root, error)) {
        error = "malformed json: " + error;
        return false;
    }
    SegmentConfig parsed;
    if (!root.IsObject()) {
        error = "root must be an object";
    } else if (root.Has("holdout_pct") && !root["holdout_pct"].IsInteger()) {
        error = "\"holdout_pct\" must be a whole number";
    } else if (root.Has("holdout_pct") && !IsWholeIn(root["holdout_pct"], 0, mostHeldOut)) {
        error = Format("\"holdout_pct\" must be 0–{0}", mostHeldOut);
    } else if (root.Has("axes") && !root["axes"].IsObject()) {
        error = "\"axes\" must be an object";
    }
    for (const auto& [name, axis] : root["axes"].AsMembers()) {
        if (error.empty()) {
            parsed._axes[name] = {};
            error = ParseAxis(name, axis, parsed._axes[name]);
        }
    }
    if (!error.empty()) {
        return false;
    }
    if (root.Has("holdout_pct")) {
        parsed._holdoutPct = static_cast<int>(root["holdout_pct"].AsInteger());
    }
    config = std::move(parsed);
    return true;
}

int SegmentConfig::GetConfirm(const std::string& axis) const {
    const auto found = _axes.find(axis);
    return found == _axes.end() ? 1 : found->second.confirm;
}

SegmentResult SegmentConfig::Classify(const std::string& axis, const Facts& facts) const {
    const auto found = _axes.find(axis);
    if (found == _axes.end()) {
        return {};
    }
    for (std::size_t i = 0; i < found->second.rules.size(); ++i) {
        const Rule& rule = found->second.rules[i];
        const RuleResult result =
            RuleSet::EvaluateConditions(rule.conditions, facts, Format("{0}[{1}]:{2}", axis, i, rule.label));
        if (result.outcome == RuleOutcome::Error) {
            return {.outcome = RuleOutcome::Error, .error = result.error};
        }
        if (result.outcome == RuleOutcome::Pass) {
            return {.outcome = RuleOutcome::Pass, .label = rule.label};
        }
    }
    return {.outcome = RuleOutcome::Fail};
}

SegmentConfig SegmentConfig::OverriddenBy(const SegmentConfig& other) const {
    SegmentConfig config = *this;
    for (const auto& [name, axis] : other._axes) {
        config._axes[name] = axis;
    }
    config._holdoutPct = other._holdoutPct ? other._holdoutPct : _holdoutPct;
    return config;
}

SegmentState SegmentState::Next(const std::string& candidate, int confirm, bool& hasChanged) const {
    hasChanged = false;
    if (candidate.empty() || candidate == current) {
        return {.current = current};
    }
    const int count = candidate == pending ? pendingCount + 1 : 1;
    if (!current.empty() && count < confirm) {
        return {current, candidate, count};
    }
    hasChanged = true;
    return {.current = candidate};
}

} // namespace services
