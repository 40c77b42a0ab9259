/*
 * Sorts the player into a label on each axis once a start and remembers the labels in
 * StoredSettings, which is where the getters read them. SnapshotForSession calls TakeSnapshot,
 * which lays the remote definitions over the shipped ones and classifies one axis after the other,
 * with the labels themselves among the facts. Each result goes through the stored SegmentState,
 * whose Next decides whether it takes the old label's place. Until the snapshot has run, the
 * getters answer with what an earlier start has stored.
 */
#include "game/liveops/segments/PlayerSegments.h"

#include "engine/core/Log.h"
#include "engine/core/StableHash.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/Device.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/LiveOpsEvents.h"
#include "game/liveops/facts/Requirements.h"
#include "game/liveops/rules/LiveOpsRules.h"
#include "game/services/remote/ABTestingManager.h"

#include <utility>

using analytics::AnalyticsManagerWrapper;
using engine::Log;
using engine::StoredSettings;
using services::RuleOutcome;
using services::SegmentConfig;
using services::SegmentState;

namespace liveops {

namespace {

constexpr const char* remoteKey = "zel_cfg_segments";
// Runs parallel to PlayerSegments::axes: index 3 is the axis "risk", which rules know as the fact
// "risk_state". Whoever reorders one array must reorder the other.
constexpr std::array<const char*, 4> factNames = {"lifecycle_stage", "engagement_tier", "monetization_segment",
                                                  "risk_state"};

// The rules of an axis overlap, so their order matters: master_level 2 fits "new", "early" and
// "mid" alike. The conditions within one rule belong together, and an "or" is written as two rules
// with the same label, as for "ad_whale". "non_payer" and "healthy" ask for nothing and therefore
// stand last.
constexpr const char* shippedDefinitions = R"({
  "holdout_pct": 5,
  "axes": {
    "lifecycle": {"rules": [
      {"label": "new", "all": [{"fact": "master_level", "op": "<=", "value": 2}]},
      {"label": "early", "all": [{"fact": "master_level", "op": "<=", "value": 5}]},
      {"label": "mid", "all": [{"fact": "master_level", "op": "<=", "value": 15}]},
      {"label": "elder", "all": [{"fact": "master_level", "op": ">=", "value": 16}]}]},
    "engagement": {"confirm": 2, "rules": [
      {"label": "hardcore", "all": [{"fact": "activity_pct", "op": ">=", "value": 45}]},
      {"label": "engaged", "all": [{"fact": "activity_pct", "op": ">=", "value": 20}]},
      {"label": "regular", "all": [{"fact": "activity_pct", "op": ">=", "value": 10}]},
      {"label": "casual", "all": [{"fact": "activity_pct", "op": ">=", "value": 0}]}]},
    "monetization": {"rules": [
      {"label": "ad_whale", "all": [{"fact": "ad_value_tier", "op": "==", "value": "ad_whale"}]},
      {"label": "ad_whale", "all": [{"fact": "total_rewarded_ads", "op": ">=", "value": 100}]},
      {"label": "ad_watcher", "all": [{"fact": "total_rewarded_ads", "op": ">=", "value": 10}]},
      {"label": "non_payer", "all": []}]},
    "risk": {"rules": [
      {"label": "returning", "all": [{"fact": "days_since_return", "op": "<=", "value": 3}]},
      {"label": "at_risk", "all": [{"fact": "session_velocity", "op": "<=", "value": 50}]},
      {"label": "stuck", "all": [{"fact": "hours_since_level_up", "op": ">=", "value": 168},
                                 {"fact": "active_days_7d", "op": ">=", "value": 3}]},
      {"label": "cooling", "all": [{"fact": "session_velocity", "op": "<=", "value": 80}]},
      {"label": "healthy", "all": []}]}
  }
})";

bool isSnapshotTaken = false;

// The names under which players' labels are stored. For "risk" they are zel_seg_risk,
// zel_seg_risk_pending and zel_seg_risk_pending_n; another prefix would lose what has been stored.
std::string GetSetting(const std::string& axis) { return "zel_seg_" + axis; }

SegmentState LoadState(const std::string& axis) {
    return {.current = StoredSettings::GetText(GetSetting(axis)),
            .pending = StoredSettings::GetText(GetSetting(axis) + "_pending"),
            .pendingCount = StoredSettings::GetInt(GetSetting(axis) + "_pending_n")};
}

// Sets the values without saving them. TakeSnapshot calls StoredSettings::Save once, after the
// last axis.
void SaveState(const std::string& axis, const SegmentState& state) {
    StoredSettings::SetText(GetSetting(axis), state.current);
    StoredSettings::SetText(GetSetting(axis) + "_pending", state.pending);
    StoredSettings::SetInt(GetSetting(axis) + "_pending_n", state.pendingCount);
}

SegmentConfig GetDefaults() {
    SegmentConfig config;
    std::string error;
    if (!SegmentConfig::TryParse(shippedDefinitions, config, error)) {
        Log::Error("[PlayerSegments] The shipped segment definitions don't parse: " + error);
    }
    return config;
}

SegmentConfig GetRemote() {
    std::string text;
    services::ABTestingManager::Instance().TryGetValue(remoteKey, text, "");
    SegmentConfig config;
    std::string error;
    if (!SegmentConfig::TryParse(text, config, error)) {
        // The rule name is empty because the mistake concerns the whole value and not one axis.
        LiveOpsRules::ReportConfigError(remoteKey, "", error);
    }
    return config;
}

// The same id falls into the same one of 100 buckets at each start, so nobody changes sides while
// the percentage stays. Raising it from 5 to 10 keeps buckets 0 to 4 held out and adds 5 to 9.
// Devices without a real id are left out, since they would all share one bucket.
bool IsHeldOut(int percent) {
    const std::string id = engine::Device::GetUniqueId();
    return !id.empty() && id != "n/a" && static_cast<int>(engine::StableHash(id + ":segment_holdout") % 100) < percent;
}

// Whether another label took the place of an older one.
bool Classify(const std::string& axis, const SegmentConfig& config, const SegmentConfig& defaults,
              const services::Facts& facts) {
    services::SegmentResult result = config.Classify(axis, facts);
    const bool isBroken = result.outcome == RuleOutcome::Error;
    // A mistake in the rules of one axis sends just this axis back to the shipped rules. Its
    // confirm count below then comes from the shipped definitions, too, so that rules and count
    // belong together.
    if (isBroken) {
        LiveOpsRules::ReportConfigError(remoteKey, axis, result.error);
        result = defaults.Classify(axis, facts);
    }
    const std::string candidate = result.outcome == RuleOutcome::Pass ? result.label : "";
    const SegmentState old = LoadState(axis);
    bool hasChanged = false;
    SaveState(axis, old.Next(candidate, (isBroken ? defaults : config).GetConfirm(axis), hasChanged));
    // The first label that an axis gets is stored, but it is no change: no event is logged, and
    // TakeSnapshot doesn't list the axis.
    if (!hasChanged || old.current.empty()) {
        return false;
    }
    AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::SegmentChangedEventArgs{.axis = axis, .fromLabel = old.current, .toLabel = candidate});
    return true;
}

std::string OrUnknown(std::string label) { return label.empty() ? "unknown" : label; }

void TakeSnapshot() {
    const SegmentConfig defaults = GetDefaults();
    const SegmentConfig config = defaults.OverriddenBy(GetRemote());
    // Stored before the axes are classified, so that IsHoldout needs no definitions. Without a
    // percentage nobody is held out. Whoever is held out is classified like the others; the
    // difference shows in Targetable.
    StoredSettings::SetInt("zel_seg_holdout", IsHeldOut(config.GetHoldoutPct().value_or(0)));
    RequirementFacts facts;
    const auto tellFacts = [&facts](std::size_t axis) { // rules may ask for labels, too
        const std::string label = PlayerSegments::Current(PlayerSegments::axes[axis]);
        facts.Set(factNames[axis], label.empty() ? FactValue() : FactValue(label));
    };
    // The stored labels of all axes must be known before the first axis is classified. A rule for
    // "lifecycle" can then ask for "risk_state" and gets the label of an earlier start.
    for (std::size_t i = 0; i < PlayerSegments::axes.size(); ++i) {
        tellFacts(i);
    }
    std::string changed;
    for (std::size_t i = 0; i < PlayerSegments::axes.size(); ++i) {
        const std::string axis = PlayerSegments::axes[i];
        if (Classify(axis, config, defaults, facts.AsFacts())) {
            changed += (changed.empty() ? "" : ",") + axis;
        }
        // Replaces the old label by the one that now counts, so that the axes after this one see
        // it.
        tellFacts(i);
    }
    StoredSettings::Save();
    const FactValue activity = facts.TryGetValue("activity_pct").value_or(FactValue());
    // Null when the activity is unknown or no integer; the event then carries -1, which can't be
    // mistaken for 0 percent.
    const auto* percent = std::get_if<std::int64_t>(&activity);
    AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::SegmentSnapshotEventArgs{.lifecycleStage = OrUnknown(PlayerSegments::Current("lifecycle")),
                                            .engagementTier = OrUnknown(PlayerSegments::Current("engagement")),
                                            .monetizationSegment = OrUnknown(PlayerSegments::Current("monetization")),
                                            .riskState = OrUnknown(PlayerSegments::Current("risk")),
                                            .holdout = PlayerSegments::IsHoldout(),
                                            .changedAxes = changed,
                                            .activityPct = percent ? static_cast<int>(*percent) : -1});
}

} // namespace

// Lets the next SnapshotForSession work again. The stored labels stay.
void PlayerSegments::ResetStatics() { isSnapshotTaken = false; }

void PlayerSegments::SnapshotForSession() {
    // The flag is set before the work begins, so a snapshot that fails isn't tried again until
    // ResetStatics.
    if (std::exchange(isSnapshotTaken, true)) {
        return;
    }
    try {
        TakeSnapshot();
    } catch (...) {
        Log::Error("[PlayerSegments/SnapshotForSession]: " + Log::GetReason(std::current_exception()));
    }
}

std::string PlayerSegments::Current(const std::string& axis) { return StoredSettings::GetText(GetSetting(axis)); }

bool PlayerSegments::IsHoldout() { return StoredSettings::GetInt("zel_seg_holdout") == 1; }

// Hides the real label of a held-out player, so that what is aimed at "casual" passes him by. An
// axis without a label stays empty for him, too.
std::string PlayerSegments::Targetable(const std::string& axis) {
    const std::string label = Current(axis);
    return !label.empty() && IsHoldout() ? "holdout" : label;
}

// Takes the real labels from Current, even for a held-out player, whom the last part gives away.
// Empty labels become "unknown", so the text keeps its five parts, in the order of the axes.
std::string PlayerSegments::AnalyticsCompact() {
    std::string text;
    for (const char* axis : axes) {
        text += OrUnknown(Current(axis)) + "|";
    }
    return text + (IsHoldout() ? "holdout" : "treated");
}

} // namespace liveops
