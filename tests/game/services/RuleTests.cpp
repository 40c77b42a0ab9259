/*
 * Tests how rules written as JSON are parsed and decided, how segments are chosen from such rules,
 * and how tables of counts are kept and merged. The rules get their facts from ReadFact, which
 * knows a handful of fixed ones. RuleSet and SegmentConfig are filled by a TryParse that returns
 * false and gives a message on bad text, and are then asked for outcomes. The tables work on
 * vectors that belong to the test, so the results can be read there directly.
 */
#include "game/services/rules/RuleSet.h"
#include "game/services/rules/SegmentConfig.h"
#include "game/services/rules/StatTable.h"
#include "game/services/rules/UserStats.h"

#include <gtest/gtest.h>

namespace services {

// Tells two kinds of absence apart: an unknown name gives nullopt, which a rule reports as an
// Error, while "lost" is known but holds an empty FactValue, which leads to NoValue.
static std::optional<FactValue> ReadFact(const std::string& name) {
    static const std::map<std::string, FactValue> facts = {{"level", std::int64_t{5}},
                                                           {"platform", std::string("other")},
                                                           {"is_new", true},
                                                           {"share", 0.5},
                                                           {"lost", FactValue()}};
    const auto found = facts.find(name);
    return found == facts.end() ? std::nullopt : std::optional(found->second);
}

TEST(RuleSets, DecideByFactsAndTellMistakes) {
    struct Case {
        std::string conditions;
        RuleOutcome outcome;
        std::string error;
    };
    // The conditions are put into the "all" array of rule 'a', and an empty array passes. Spaces
    // around fact names and ops are ignored, but text is compared with its case, so "Other" isn't
    // "other". A condition that fails outweighs one without a value: "lost" with level == 5 gives
    // NoValue, with level == 6 it gives Fail. An unknown fact is an Error even after a condition
    // that has already failed.
    const Case cases[] = {
        {"", RuleOutcome::Pass, ""},
        {R"({"fact":" level ","op":" >= ","value":5})", RuleOutcome::Pass, ""},
        {R"({"fact":"level","op":"<","value":5})", RuleOutcome::Fail, ""},
        {R"({"fact":"share","op":">","value":0.4},{"fact":"is_new","op":"!=","value":false})", RuleOutcome::Pass, ""},
        {R"({"fact":"platform","op":"==","value":"Other"})", RuleOutcome::Fail, ""},
        {R"({"fact":"lost","op":"==","value":1},{"fact":"level","op":"==","value":5})", RuleOutcome::NoValue, ""},
        {R"({"fact":"lost","op":"==","value":1},{"fact":"level","op":"==","value":6})", RuleOutcome::Fail, ""},
        {R"({"fact":"level","op":"==","value":6},{"fact":"nobody","op":"==","value":6})", RuleOutcome::Error,
         "unknown fact 'nobody' in rule 'a'"},
        {R"({"fact":"platform","op":">","value":1})", RuleOutcome::Error, "rule 'a': fact 'platform' is not a number"},
    };
    for (const Case& c : cases) {
        RuleSet rules;
        std::string error;
        // Parsing must succeed in every row, even for unknown facts and for numbers compared with
        // text: those mistakes show only when the rule is evaluated.
        ASSERT_TRUE(RuleSet::TryParse(R"({"a":{"all":[)" + c.conditions + "]}}", rules, error)) << error;
        const RuleResult result = rules.Evaluate("a", ReadFact);
        EXPECT_EQ(result.outcome, c.outcome) << c.conditions;
        EXPECT_EQ(result.error, c.error);
        EXPECT_EQ(rules.Evaluate("b", ReadFact).outcome, RuleOutcome::NotDefined);
    }
}

TEST(RuleSets, SayWhatIsWrongWithADocument) {
    // The second text is how the message must begin, and an empty one means that parsing succeeds.
    // Blank text counts as a document without rules. Conditions are numbered from 0, and a fact
    // name of spaces only is taken as missing.
    const std::pair<std::string, std::string> cases[] = {
        {"  ", ""},
        {"{}", ""},
        {"[]", "root must be an object of rules"},
        {"{", "malformed json: "},
        {R"({"a":{}})", "rule 'a' needs an \"all\" array"},
        {R"({"a":{"all":[{"fact":"x","op":"==","value":1},{"fact":"x","op":"=>","value":1}]}})",
         "rule 'a' condition 1: unknown op '=>' (use == != > >= < <=)"},
        {R"({"a":{"all":[{"fact":"x","op":">","value":"1"}]}})", "rule 'a' condition 0: op '>' needs a number"},
        {R"({"a":{"all":[{"fact":"x","op":"==","value":null}]}})",
         "rule 'a' condition 0: \"value\" must be a number, string or bool"},
        {R"({"a":{"all":[{"fact":" ","op":"=="}]}})", "rule 'a' condition 0: missing \"fact\""},
    };
    for (const auto& [text, expected] : cases) {
        RuleSet rules;
        std::string error;
        EXPECT_EQ(RuleSet::TryParse(text, rules, error), expected.empty()) << text;
        // Compares only the beginning, so what follows "malformed json: " is left open. For
        // documents that parse, this holds for whatever the error says.
        EXPECT_TRUE(error.starts_with(expected)) << error;
        // A bad document leaves no rules at all, not even the good condition before the bad one.
        EXPECT_EQ(rules.GetCount(), 0u);
    }
}

TEST(Segments, ReplaceSingleAxes) {
    SegmentConfig shipped;
    SegmentConfig remote;
    std::string error;
    ASSERT_TRUE(SegmentConfig::TryParse(R"({"holdout_pct": 5, "axes": {
        "career": {"confirm": 2, "rules": [{"label": "old", "all": [{"fact": "level", "op": ">", "value": 9}]},
                                           {"label": "new", "all": []}]},
        "risk": {"rules": [{"label": "none", "all": []}]}}})",
                                        shipped, error))
        << error;
    ASSERT_TRUE(SegmentConfig::TryParse(R"({"axes": {"risk": {"rules": [
        {"label": "lost", "all": [{"fact": "lost", "op": "==", "value": 1}]}]}}})",
                                        remote, error));
    // An axis that the remote config has replaces the shipped one as a whole; what it doesn't
    // mention stays as shipped.
    const SegmentConfig both = shipped.OverriddenBy(remote);
    // Rules are tried in order: level is 5, so "old" with level > 9 fails, and "new" without
    // conditions matches.
    EXPECT_EQ(both.Classify("career", ReadFact).label, "new");
    // The shipped "none" would have matched anything, so Fail shows that its rules are gone and
    // not merely placed behind the remote ones. A fact without a value leaves the axis without a
    // label.
    EXPECT_EQ(both.Classify("risk", ReadFact).outcome, RuleOutcome::Fail);
    EXPECT_EQ(both.GetHoldoutPct(), 5);
    EXPECT_EQ(both.GetConfirm("career"), 2);
    // Rejected here are a holdout of 51, a rule without content under an axis with a capital
    // letter, an empty list of rules, a label with a space and a confirm of 0.
    for (const char* broken :
         {R"({"holdout_pct": 51})", R"({"axes": {"Risk": {"rules": [{}]}}})", R"({"axes": {"a": {"rules": []}}})",
          R"({"axes": {"a": {"rules": [{"label": "a b", "all": []}]}}})",
          R"({"axes": {"a": {"confirm": 0, "rules": [{"label": "a", "all": []}]}}})"}) {
        EXPECT_FALSE(SegmentConfig::TryParse(broken, remote, error)) << broken;
    }
}

TEST(Segments, ChangeOnceALabelHasWonOftenEnough) {
    SegmentState state;
    std::string changes;
    // The first winner is taken at once; after that a new label must win twice in a row. "casual"
    // and the empty winner both break the run of "regular", so only its wins at places 5 and 6,
    // counted from 0, bring the change. The win after that changes nothing.
    for (const std::string winner : {"casual", "regular", "casual", "regular", "", "regular", "regular", "regular"}) {
        bool hasChanged = false;
        state = state.Next(winner, 2, hasChanged);
        // The letter is read only after a change, when current can't be the empty text of a new
        // state.
        changes += hasChanged ? state.current[0] : '-';
    }
    EXPECT_EQ(changes, "c-----r-");
}

TEST(Stats, KeepFiveWeeksAndMeetOnTheHigherCount) {
    std::vector<std::int32_t> ids, days;
    std::vector<std::int64_t> values;
    DailyTable table(ids, days, values);
    for (int day = 100; day < 150; ++day) {
        // 50 days in a row: 3 on each of the days 100 to 142, then 6 on each of the last seven,
        // 143 to 149.
        table.Add(1, day, day < 143 ? 3 : 6);
    }
    // A second Add for the same day is summed into it: day 149 now has 7, and no row is added.
    table.Add(1, 149, 1);
    // Only the newest 35 days stay, which are 115 to 149.
    EXPECT_EQ(ids.size(), 35u);
    // Both ends count: days 140 to 142 give 9, days 143 to 149 give 42, and the extra 1 makes 52.
    EXPECT_EQ(table.Sum(1, 140, 149), 3 * 3 + 7 * 6 + 1);
    EXPECT_EQ(table.CountActiveDays(1, 0, 200), 35);
    // The last seven days have 43, the seven before them 21, and 43 * 100 / 21 = 204.8 is rounded
    // to 205.
    EXPECT_EQ(table.GetVelocityPercent(1, 149, 0), 205);
    EXPECT_FALSE(table.GetVelocityPercent(1, 149, 140));

    // The other table has six values for five ids. The surplus 9 belongs to no id and must not
    // appear in the result.
    std::vector<std::int32_t> ownIds = {1, 102, 201, 107}, otherIds = {1, 102, 201, 107, 5};
    std::vector<std::int64_t> ownValues = {7, 50, 3, 900}, otherValues = {4, 60, 8, 800, 2, 9};
    StatTable own(ownIds, ownValues);
    // The merge writes into ownIds and ownValues. Ids 1, 102 and 201 keep the higher of both
    // values, such as 60 out of 50 and 60, while 107 takes the lower one, 800 out of 900 and 800.
    // Id 5 is new and is appended with its 2.
    own.MergeMax(StatTable(otherIds, otherValues), UserStats::Followers, UserStats::MinMerged);
    EXPECT_EQ(ownIds, otherIds);
    EXPECT_EQ(ownValues, (std::vector<std::int64_t>{7, 60, 8, 800, 2}));
}

} // namespace services
