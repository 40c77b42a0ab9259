#include "game/services/rules/RuleSet.h"

#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <array>
#include <compare>

using engine::Format;
using engine::Json;

namespace services {

static constexpr std::array<std::string_view, 6> operatorTexts = {"==", "!=", ">", ">=", "<", "<="};
static_assert(operatorTexts.size() == engine::memberCount<RuleSet::Operator>);

static std::string_view GetOperatorText(RuleSet::Operator op) { return operatorTexts[static_cast<std::size_t>(op)]; }

static bool IsEquality(RuleSet::Operator op) {
    return op == RuleSet::Operator::Equal || op == RuleSet::Operator::NotEqual;
}

// Why it is none; nothing when it is one.
static std::string ParseCondition(const Json& json, RuleSet::Condition& condition) {
    if (!json.IsObject()) {
        return "must be an object";
    }
    condition.fact = engine::Trim(json["fact"].AsText());
    if (condition.fact.empty()) {
        return "missing \"fact\"";
    }
    const std::string text = json["op"].AsText();
    const auto op = std::ranges::find(operatorTexts, engine::Trim(text));
    if (op == operatorTexts.end()) {
        return "unknown op '" + text + "' (use == != > >= < <=)";
    }
    condition.op = static_cast<RuleSet::Operator>(op - operatorTexts.begin());
    const Json& value = json["value"];
    if (value.IsNumber()) {
        condition.value = value.AsNumber();
        return {};
    }
    if (value.IsText()) {
        condition.value = value.AsText();
    } else if (value.IsBool()) {
        condition.value = value.AsBool();
    } else {
        return "\"value\" must be a number, string or bool";
    }
    return IsEquality(condition.op) ? "" : "op '" + std::string(GetOperatorText(condition.op)) + "' needs a number";
}

bool RuleSet::TryParseConditions(const Json& list, Conditions& conditions, std::size_t& brokenIndex,
                                 std::string& error) {
    for (const Json& json : list.AsList()) {
        brokenIndex = conditions.size();
        error = ParseCondition(json, conditions.emplace_back());
        if (!error.empty()) {
            return false;
        }
    }
    return true;
}

bool RuleSet::TryParse(const std::string& json, RuleSet& ruleSet, std::string& error) {
    ruleSet = {};
    error.clear();
    if (engine::IsBlank(json)) {
        return true;
    }
    Json root;
    if (!Json::TryParse(json, root, error)) {
        error = "malformed json: " + error;
        return false;
    }
    if (!root.IsObject()) {
        error = "root must be an object of rules";
        return false;
    }
    RuleSet parsed;
    for (const auto& [name, rule] : root.AsMembers()) {
        if (!rule["all"].IsList()) {
            error = "rule '" + name + "' needs an \"all\" array";
            return false;
        }
        std::size_t index = 0;
        if (!TryParseConditions(rule["all"], parsed._rules[name], index, error)) {
            error = Format("rule '{0}' condition {1}: {2}", name, index, error);
            return false;
        }
    }
    ruleSet = std::move(parsed);
    return true;
}

template <class T>
static bool Holds(RuleSet::Operator op, const T& fact, const T& value) {
    const auto order = fact <=> value;
    switch (op) {
    case RuleSet::Operator::Equal:
        return order == 0;
    case RuleSet::Operator::NotEqual:
        return order != 0;
    case RuleSet::Operator::Greater:
        return order > 0;
    case RuleSet::Operator::GreaterOrEqual:
        return order >= 0;
    case RuleSet::Operator::Less:
        return order < 0;
    case RuleSet::Operator::LessOrEqual:
        break;
    }
    return order <= 0;
}

static bool TryCompare(const FactValue& fact, const RuleSet::Condition& condition, bool& holds, std::string& error) {
    if (const auto* number = std::get_if<double>(&condition.value)) {
        const auto* whole = std::get_if<std::int64_t>(&fact);
        const auto* real = std::get_if<double>(&fact);
        if (!whole && !real) {
            error = "fact '" + condition.fact + "' is not a number";
            return false;
        }
        holds = Holds(condition.op, whole ? static_cast<double>(*whole) : *real, *number);
        return true;
    }
    if (const auto* text = std::get_if<std::string>(&condition.value)) {
        const auto* known = std::get_if<std::string>(&fact);
        holds = known && Holds(condition.op, *known, *text);
        error = known ? "" : "fact '" + condition.fact + "' is not a string";
        return known;
    }
    const auto* flag = std::get_if<bool>(&fact);
    holds = flag && Holds(condition.op, *flag, std::get<bool>(condition.value));
    error = flag ? "" : "fact '" + condition.fact + "' is not a bool";
    return flag;
}

RuleResult RuleSet::EvaluateConditions(const Conditions& conditions, const Facts& facts, const std::string& ruleName) {
    bool isAnyMissing = false;
    bool doAllHold = true;
    for (const Condition& condition : conditions) { // to the last one: a mistake must not hide behind another condition
        const std::optional<FactValue> fact = facts(condition.fact);
        if (!fact) {
            return {RuleOutcome::Error, "unknown fact '" + condition.fact + "' in rule '" + ruleName + "'"};
        }
        if (std::holds_alternative<std::monostate>(*fact)) {
            isAnyMissing = true;
            continue;
        }
        bool holds = false;
        std::string error;
        if (!TryCompare(*fact, condition, holds, error)) {
            return {RuleOutcome::Error, "rule '" + ruleName + "': " + error};
        }
        doAllHold = doAllHold && holds;
    }
    return {!doAllHold ? RuleOutcome::Fail : isAnyMissing ? RuleOutcome::NoValue : RuleOutcome::Pass};
}

RuleResult RuleSet::Evaluate(const std::string& ruleName, const Facts& facts) const {
    const auto rule = _rules.find(ruleName);
    return rule == _rules.end() ? RuleResult{} : EvaluateConditions(rule->second, facts, ruleName);
}

} // namespace services
