#pragma once
// RuleSet: yes-or-no decisions by name, as a small document says. Each has conditions on facts, and all must hold:
//
//   {"interstitial_allowed": {"all": [{"fact": "session_minutes", "op": ">=", "value": 5}]}}
//
// A broken document has no rules, and says why.

#include "engine/core/Enum.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace engine {
class Json;
}

namespace services {

// None when nobody knows.
using FactValue = std::variant<std::monostate, std::int64_t, double, std::string, bool>;
// The value of a fact; no answer for a name that is no fact.
using Facts = std::function<std::optional<FactValue>(const std::string& name)>;

GAME_ENUM(RuleOutcome, int, Pass, Fail, NoValue, NotDefined, Error)

struct RuleResult {
    RuleOutcome outcome = RuleOutcome::NotDefined;
    std::string error = {}; // for Error
};

class RuleSet {
public:
    CLASS_ENUM(Operator, int, Equal, NotEqual, Greater, GreaterOrEqual, Less, LessOrEqual)

    struct Condition {
        std::string fact;
        Operator op = Operator::Equal;
        std::variant<double, std::string, bool> value;
    };
    using Conditions = std::vector<Condition>;

    // An empty text has no rules.
    static bool TryParse(const std::string& json, RuleSet& ruleSet, std::string& error);
    // The conditions of a list, with the place of the first that is broken.
    static bool TryParseConditions(const engine::Json& list, Conditions& conditions, std::size_t& brokenIndex,
                                   std::string& error);

    std::size_t GetCount() const { return _rules.size(); }
    bool Contains(const std::string& ruleName) const { return _rules.contains(ruleName); }

    RuleResult Evaluate(const std::string& ruleName, const Facts& facts) const;
    static RuleResult EvaluateConditions(const Conditions& conditions, const Facts& facts, const std::string& ruleName);

private:
    std::map<std::string, Conditions> _rules;
};

} // namespace services
