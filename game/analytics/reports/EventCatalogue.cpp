/*
 * Turns a recorded event into the reports to be sent, each a name with a list of parameters; some
 * records give none, one can give two. Describe converts the record to JSON members and uses its
 * type's name, without "EventArgs", to pick a function from ownWays or else DescribeUsual.
 * DescribeUsual applies the record's entry in differences, and some of the special functions start
 * from its result. Standard parameters are put in front last, with a few exceptions. Fields are
 * looked up by text, so renaming one in an event header means changing it here too.
 */
#include "game/analytics/reports/EventCatalogue.h"

#include "game/analytics/reports/StandardParameters.h"
#include "game/foundation/helpers/CommonExtension.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <string_view>

using engine::Json;
using foundation::CommonExtension;

namespace analytics {

namespace {

using Fields = Json::Members;

// Where a report differs from what its record says. Fields have the names of the record, parameters their own.
struct Difference {
    std::string_view name = {};      // of the event
    std::string_view nameField = {}; // or the field that holds it
    // Names of fields, not parameters: "curatedJobId", not "curated_job_id".
    std::set<std::string_view> leftOut = {};
    std::map<std::string_view, std::string_view> renamed = {};  // fields to parameters
    // Looked up by the final parameter name, after renaming and snake case, and used when the
    // value's text is empty.
    std::map<std::string_view, std::string_view> defaults = {}; // parameters without a text
    // Flags become 1 and 0 instead of "true" and "false".
    bool hasNumbersForFlags = false;
    bool hasSegments = false;
};

// By record, without "EventArgs".
const std::map<std::string_view, Difference> differences = {
    {"AdClosed", {.defaults = {{"close_path", "callback"}}}},
    {"AdDeclined", {.hasNumbersForFlags = true}},
    {"AdImpression", {.hasSegments = true}},
    {"AdJobOffered", {.defaults = {{"surface", "board"}}}},
    {"AdRewardClaimed", {.hasNumbersForFlags = true}},
    {"AmenityPurchase", {.name = "customization_purchase"}},
    {"BusPurchaseFail", {.renamed = {{"busName", "bus_id"}}}},
    {"CityUnlock", {.nameField = "eventType"}},
    {"FreelaoaderDetected", {.name = "freeloader_detected"}},
    {"InsufficientFunds", {.name = "insufficient_funds_triggered", .defaults = {{"currency_type", "cash"}}}},
    {"LevelUp", {.leftOut = {"daysSinceInstall"}}},
    {"LevelZeroCheckpoint", {.nameField = "eventName"}},
    {"MilestoneClaimed", {.defaults = {{"status", "claimed"}}}},
    {"MilestoneReached", {.defaults = {{"status", "completed"}}}},
    {"RadioFunnel", {.leftOut = {"featureSource"}}},
    {"RepairAction", {.defaults = {{"payment_method", "none"}, {"part_type", "all"}}}},
    {"RewardNodeReached", {.leftOut = {"daysSinceInstall"}}},
    {"RideCheckpoint", {.renamed = {{"checkpointType", "checkpoint"}}}},
    {"RideComplete", {.leftOut = {"startWeather", "lensRain"}, .hasSegments = true}},
    {"RideFail", {.defaults = {{"last_checkpoint", "none"}}}},
    {"RideStart",
     {.leftOut = {"loopType", "weather", "curatedJobId"},
      .defaults = {{"band_variant", "control"},
                   {"leg_variant", "rest:control|depot:control"},
                   {"start_weather", "none"}}}},
    {"SegmentChanged",
     {.renamed = {{"axis", "segment_axis"}, {"fromLabel", "from_segment"}, {"toLabel", "to_segment"}}}},
    {"SegmentSnapshot", {.renamed = {{"holdout", "segment_holdout"}}}},
    {"SessionEnd", {.defaults = {{"exit_reason", "unknown"}, {"last_screen", "unknown"}}}},
    {"SinkPromptShown", {.defaults = {{"sink_type", "repair"}}}},
};

// Values other than flags pass unchanged. A true flag becomes the text "true", or the number 1 for
// records that ask for numbers.
Json ToParameter(const Json& value, bool hasNumbersForFlags) {
    if (!value.IsBool()) {
        return value;
    }
    return hasNumbersForFlags ? Json(value.AsBool() ? 1 : 0) : Json(value.AsBool() ? "true" : "false");
}

// Searches in order and returns a reference into fields, so the result must not outlive them. A
// missing name gives an empty value that is static, which keeps that reference valid as well.
const Json& Find(const Fields& fields, std::string_view name) {
    static const Json none;
    const auto found =
        std::ranges::find(fields, name, [](const auto& field) -> std::string_view { return field.first; });
    return found == fields.end() ? none : found->second;
}

// Follows the order of the fields. For RideCheckpoint, checkpointType becomes "checkpoint" through
// renamed, levelId becomes "level_id" through snake case, and masterLevel would be dropped.
Report DescribeUsual(std::string_view record, const Fields& fields) {
    const auto found = differences.find(record);
    const Difference difference = found == differences.end() ? Difference() : found->second;
    Report report{.name =
                      difference.name.empty() ? CommonExtension::ToSnakeCase(record) : std::string(difference.name)};
    for (const auto& [field, value] : fields) {
        if (field == difference.nameField) {
            // The value is taken as the event's name without conversion to snake case, and does
            // not appear among the parameters.
            report.name = value.AsText();
            continue;
        }
        if (field == "masterLevel" || difference.leftOut.contains(field)) { // every report has the level already
            continue;
        }
        const auto renamed = difference.renamed.find(field);
        const std::string name =
            renamed == difference.renamed.end() ? CommonExtension::ToSnakeCase(field) : std::string(renamed->second);
        // Must come after the name is settled, because defaults are keyed by parameter: an empty
        // lastCheckpoint is found as "last_checkpoint" and reported as "none".
        const auto otherwise = difference.defaults.find(name);
        const bool isMissing = otherwise != difference.defaults.end() && value.AsText().empty();
        report.parameters.emplace_back(name, isMissing ? Json(otherwise->second)
                                                       : ToParameter(value, difference.hasNumbersForFlags));
    }
    if (difference.hasSegments) {
        report.parameters.emplace_back("segments", EventCatalogue::askSegments());
    }
    return report;
}

// --- Those that go their own way ---

// Its parts are numbered. What has a report of its own by now isn't told twice.
std::vector<Report> DescribeCustom(const Fields& fields) {
    static const std::set<std::string_view> toldOtherwise = {
        "level_zero",      "mm_open",      "bus_preview", "milestone", "game_mode", "onboarding",
        "ride_end_screen", "daily_reward", "brand",       "level_up",  "btn_click", "in_game"};
    const Json::List& parts = Find(fields, "events").AsList();
    // {"BuyItems", "BuyState", "Kerala"} gives the event "buy_items" with param1 "BuyState" and
    // param2 "Kerala"; only the first part is converted. The check below compares the converted
    // name, so its list has to be in snake case.
    Report report{.name = parts.empty() ? "" : CommonExtension::ToSnakeCase(parts[0].AsText())};
    if (report.name.empty() || toldOtherwise.contains(report.name)) {
        return {};
    }
    // Starts at 1 since part 0 is already the name, which also makes the numbering of the
    // parameters begin at param1.
    for (std::size_t index = 1; index < parts.size(); ++index) {
        report.parameters.emplace_back("param" + std::to_string(index), parts[index]);
    }
    return {report};
}

// Reports a flow of money as earned or spent. Amounts of 0 or below give nothing, and neither do
// the kinds listed here, with one exception: "JobFinish" is kept when its itemId is "Employee".
std::vector<Report> DescribeMoney(const Fields& fields) {
    static const std::set<std::string> toldOtherwise = {"JobFinish", "DoubleReward", "RefuelGame", "Tow", "BusRepair"};
    const std::string kind = Find(fields, "itemType").AsText();
    const bool isWage = kind == "JobFinish" && Find(fields, "itemId").AsText() == "Employee";
    if (Find(fields, "amount").AsNumber() <= 0.0 || (toldOtherwise.contains(kind) && !isWage)) {
        return {};
    }
    return {{.name = Find(fields, "isEarned").AsBool() ? "currency_earned" : "currency_spent",
             .parameters = {{"currency_type", Find(fields, "currencyType")},
                            {"amount", Find(fields, "amount")},
                            {"item_type", kind}}}};
}

// A step through the menus uses only the fields that mean something for it.
std::vector<Report> DescribeJourney(const Fields& fields) {
    struct Parameter {
        std::string_view name;
        std::string_view field;
        // Used when the field's text is empty; without it an empty text is reported as it is.
        std::string_view otherwise = {};
    };
    static const std::map<std::string_view, std::vector<Parameter>> steps = {
        {"screen_viewed", {{"screen_name", "screenName"}, {"owns_bus", "ownsBus"}}},
        {"home_tile_tap", {{"tile", "tile"}}},
        {"game_mode_selected", {{"mode", "mode"}}},
        {"company_jobs_blocked", {{"redirect_offered", "redirectOffered"}, {"redirect_target", "redirectTarget"}}},
        {"top_bar_tap",
         {{"target", "target"},
          {"context", "screenName", "unknown"},
          {"cash_balance", "cashBalance"},
          {"gem_balance", "gemBalance"}}},
        {"quick_category", {{"action", "target"}, {"category", "mode"}}},
        {"open_world_placeholder_tap", {}}};
    const std::string name = Find(fields, "eventName").AsText();
    const auto step = steps.find(name);
    // A name that is not in the table gives no report. "open_world_placeholder_tap" is in it with
    // an empty list, so it is still reported, with just the standard parameters.
    if (step == steps.end()) {
        return {};
    }
    Report report{.name = name};
    for (const Parameter& parameter : step->second) {
        const Json& value = Find(fields, parameter.field);
        // For top_bar_tap an empty screenName gives the context "unknown", while an empty target
        // stays empty.
        const bool isMissing = !parameter.otherwise.empty() && value.AsText().empty();
        report.parameters.emplace_back(parameter.name,
                                       isMissing ? Json(parameter.otherwise) : ToParameter(value, false));
    }
    return {report};
}

// What the driver used, and what happened on the way, if he stopped anywhere.
std::vector<Report> DescribeFeatures(const Fields& fields) {
    Report features = DescribeUsual("RideFeatureSummary", fields);
    Report route{.name = "ride_route_summary"};
    const auto isOf = [](std::string_view name) { return [name](const auto& each) { return each.first == name; }; };
    // Removed before the split, so the flag reaches neither report; the decision at the end reads
    // it from the original fields.
    std::erase_if(features.parameters, isOf("route_used"));
    // Relies on the parameters keeping the order of RECORD. Of the 35 left, the first 18 stay and
    // the 17 from intermediate_stops on move, which gives the route report 19 with the two shared
    // ones.
    const auto routeBegins = std::ranges::find_if(features.parameters, isOf("intermediate_stops"));
    for (const std::string_view shared : {"outcome", "ride_num"}) {
        route.parameters.emplace_back(shared, Find(features.parameters, shared));
    }
    // Copy first, then erase: erasing ends the life of the elements that routeBegins points at.
    route.parameters.insert(route.parameters.end(), routeBegins, features.parameters.end());
    features.parameters.erase(routeBegins, features.parameters.end());
    // Without a used route the second group of parameters is not reported at all, as it has
    // already left the first report.
    return Find(fields, "routeUsed").AsBool() ? std::vector{features, route} : std::vector{features};
}

std::vector<Report> DescribeUpsell(const Fields& fields) {
    Report report = DescribeUsual("PremiumJobUpsell", fields);
    // A premium reward of 500 against a regular one of 300 gives an extra_reward of 200. Both
    // rewards are reported as well.
    report.parameters.emplace_back("extra_reward", Find(fields, "premiumReward").AsInteger() -
                                                       Find(fields, "regularReward").AsInteger());
    return {report};
}

std::vector<Report> DescribeRuleError(const Fields& fields) {
    constexpr std::size_t longestError = 100;
    Report report = DescribeUsual("RcRuleError", fields);
    // Overwrites the last parameter, which is the error only as long as RECORD lists that field
    // last in RcRuleErrorEventArgs. Texts of up to 100 bytes stay whole, longer ones are cut
    // there.
    report.parameters.back().second = Find(fields, "error").AsText().substr(0, longestError);
    return {report};
}

// An empty list means that the event is known but sends no report. Leaving such a record out of
// the table below would instead send it through DescribeUsual.
std::vector<Report> DescribeNothing(const Fields&) { return {}; }

// An entry here replaces DescribeUsual, so whatever differences says about the same record counts
// only if the function calls DescribeUsual itself.
const std::map<std::string_view, std::vector<Report> (*)(const Fields&)> ownWays = {
    {"Ad", &DescribeNothing}, // each step of an advertisement has its own event
    {"Conversion", &DescribeNothing},
    {"CurrencyFlow", &DescribeMoney},
    {"Custom", &DescribeCustom},
    {"PostOnboardingJourney", &DescribeJourney},
    {"PremiumJobUpsell", &DescribeUpsell},
    {"Progression", &DescribeNothing},
    {"RcRuleError", &DescribeRuleError},
    {"Resource", &DescribeNothing}, // CurrencyFlow tells it
    {"RideFeatureSummary", &DescribeFeatures},
    {"SessionStartContext", &DescribeNothing}};

} // namespace

std::vector<Report> EventCatalogue::Describe(const AnyEvent& event) {
    const std::string_view type = event.type.name;
    const std::string_view record = type.substr(0, type.rfind("EventArgs"));
    // Kept in a local variable because fields may refer into it until the reports are made.
    const Json described = engine::ToJson(event.type, event.record);
    const Fields& fields = described.AsMembers();
    if (record == "ExperimentAssigned") { // has the level of when it was assigned
        // Written out by hand because DescribeUsual would drop masterLevel. Returning here also
        // keeps the standard parameters from being added.
        return {{.name = "experiment_assigned",
                 .parameters = {{"experiment_id", Find(fields, "experimentId")},
                                {"variant", Find(fields, "variant")},
                                {"flag_type", Find(fields, "flagType")},
                                {"master_level", Find(fields, "masterLevel")},
                                {"session_number", Find(fields, "sessionNumber")}}}};
    }
    const auto ownWay = ownWays.find(record);
    std::vector<Report> reports =
        ownWay == ownWays.end() ? std::vector{DescribeUsual(record, fields)} : ownWay->second(fields);
    // These two go out bare, without the standard parameters.
    if (record == "Custom" || record == "UserProperty") {
        return reports;
    }
    for (Report& report : reports) {
        // Fetched anew for each report because its members are moved out below; a ride with a used
        // route needs the set twice.
        Fields standard = StandardParameters::Get();
        report.parameters.insert(report.parameters.begin(), std::make_move_iterator(standard.begin()),
                                 std::make_move_iterator(standard.end()));
    }
    return reports;
}

} // namespace analytics
