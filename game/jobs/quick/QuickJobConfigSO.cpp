/*
 * Answers what the quick jobs' asset says about counts, times and pay, with values set from afar
 * laid over it. The two Resolve operations read those values into the private _remote fields and
 * leave the asset's own fields alone; the Effective operations and GetBandTable then prefer the
 * remote value and fall back to the asset. Until a Resolve operation has run, its part of the
 * answers comes from the asset. The Roll operations draw random values and put inverted ranges
 * right before they draw.
 */
#include "game/jobs/quick/QuickJobConfigSO.h"

#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/services/remote/ABTestingManager.h"

#include <algorithm>

using engine::Format;
using engine::Random;
using engine::RoundToInt;

namespace jobs {

DATA_ASSET_CODE(QuickJobConfigSO)

int QuickJobTieredRewardSettings::RollJitter() const {
    // Picks one of the evenly spaced steps, both ends included. With -400, 400 and 100 the count
    // is 800 / 100 + 1 = 9, so the result is -400, -300 and so on up to 400. If the step doesn't
    // divide the range, the top is left out: a step of 300 gives -400, -100 or 200. A step below 1
    // counts as 1, which also keeps the division from zero.
    const int lowest = std::min(jitterMin, jitterMax);
    const int step = std::max(jitterStep, 1);
    const int count = (std::max(jitterMin, jitterMax) - lowest) / step + 1;
    return lowest + step * Random::Shared().Range(0, count);
}

int QuickJobConfigSO::GetTotalCardCount() const {
    int total = 0;
    for (const QuickJobCategorySettings& category : categories) {
        // A negative count adds nothing, so it can't eat into the others: 4, -1 and 4 make 8.
        total += std::max(category.cardCount, 0);
    }
    return total;
}

const QuickJobCategorySettings* QuickJobConfigSO::TryGetCategory(DistanceType category) const {
    const auto found = std::ranges::find(categories, category, &QuickJobCategorySettings::category);
    return found != categories.end() ? &*found : nullptr;
}

const AdJobBoostConfig& QuickJobConfigSO::GetAdRewardFor(QuickJobRewardMode mode) const {
    return mode == QuickJobRewardMode::Tiered ? tieredReward.adReward : equalReward.adReward;
}

float QuickJobConfigSO::RollFinishTimeSeconds(DistanceType category) const {
    const QuickJobCategorySettings* settings = TryGetCategory(category);
    // A category that isn't listed gets 0, without the minimum of a minute that holds for the
    // others.
    if (!settings) {
        return 0.0f;
    }
    const float buffer = std::abs(settings->finishTimeBufferMinutes);
    // With a base of 8 and a buffer of 3 this gives 5 to 11 minutes, so 300 to 660 seconds. A
    // buffer larger than the base could lead below zero, hence the floor of 60 seconds.
    return std::max(60.0f, (settings->finishTimeBaseMinutes + Random::Shared().Range(-buffer, buffer)) * 60.0f);
}

void QuickJobConfigSO::RollLoanerStartState(JobLevelData& card) const {
    card.quickJobStartCondition = RollPercent(startConditionPercent);
    card.quickJobStartCleanliness = RollPercent(startCleanlinessPercent);
}

float QuickJobConfigSO::RollPercent(const foundation::MinMax<float>& range) {
    // Both ends are kept within 1..100. The 1 matters: BackfillLoanerStartState takes 0 or less
    // for a state that was never rolled.
    const int lowest = std::clamp(RoundToInt(std::min(range.minValue, range.maxValue)), 1, 100);
    const int highest = std::clamp(RoundToInt(std::max(range.minValue, range.maxValue)), 1, 100);
    // Range leaves out its upper end, so 60..80 is drawn as Range(60, 81).
    return static_cast<float>(Random::Shared().Range(lowest, highest + 1));
}

// --- What is set from afar ---

// A text that isn't a number, or no reward that anybody would pay, counts as none.
static std::optional<float> ReadReward(const char* key) {
    constexpr float most = 1e6f;
    std::string text;
    services::ABTestingManager::Instance().TryGetValue(key, text, "");
    engine::Json value;
    std::string error;
    // The order counts: AsNumber is asked only once the text has parsed and is a number. Zero
    // passes, so a remote 0 replaces the asset's value instead of leaving it in force.
    const bool isReward = engine::Json::TryParse(text, value, error) && value.IsNumber() && value.AsNumber() >= 0.0 &&
                          value.AsNumber() <= most;
    return isReward ? std::optional(static_cast<float>(value.AsNumber())) : std::nullopt;
}

// Assigns all six each time, so a value that has since been withdrawn falls back to the asset's.
void QuickJobConfigSO::ResolveRewardOverride() {
    _remoteBaseReward = ReadReward("quick_job_base_reward");
    _remoteKmMultiplier = ReadReward("quick_job_km_multiplier");
    _remoteCategoryMultiplier = ReadReward("quick_job_category_multiplier");
    _remoteYardStartBonus = ReadReward("quick_job_yard_start_bonus");
    _remoteRestStopBonus = ReadReward("quick_job_rest_stop_bonus");
    _remoteAdsPerCategory = ReadReward("quick_job_ads_per_category");
}

// Each one builds on the table that the one before has left.
void QuickJobConfigSO::ResolveBandOverride() {
    // Cleared first, so that GetBandTable starts from the asset's table again and not from the
    // result of an earlier call.
    _remoteBandTable.reset();
    _remoteBandVariant = _remoteRestStopVariant = _remoteDepotVariant = "control";
    JobBandTable merged;
    if (QuickJobBandOverride::TryResolveFromRemote(bandTable, merged, _remoteBandVariant)) {
        _remoteBandTable = merged;
    }
    for (const auto target : engine::EnumValues<QuickJobChanceTarget>()) {
        std::string& variant = target == QuickJobChanceTarget::RestStop ? _remoteRestStopVariant : _remoteDepotVariant;
        // A target that resolves to nothing leaves _remoteBandTable as it is, so what the earlier
        // steps have merged stays in force.
        if (QuickJobChanceOverride::TryResolveFromRemote(target, GetBandTable(), merged, variant)) {
            _remoteBandTable = merged;
        }
    }
}

std::string QuickJobConfigSO::GetBandSignature() const {
    // Holds the table's contents beside the variants' names, so an edit of the asset's bands
    // changes it too, even while all variants are "control".
    return Format("arm:tiered|{0}|{1}|rest:{2}|depot:{3}|{4}", _remoteBandVariant, GetBandTable().Describe(),
                  _remoteRestStopVariant, _remoteDepotVariant, GetBandTable().DescribeChances());
}

void QuickJobConfigSO::StoreActiveVariants() const {
    QuickJobChanceOverride::StoreActiveVariant(QuickJobChanceTarget::RestStop, _remoteRestStopVariant);
    QuickJobChanceOverride::StoreActiveVariant(QuickJobChanceTarget::DepotSpawn, _remoteDepotVariant);
    QuickJobBandOverride::StoreActiveVariant(_remoteBandVariant);
    QuickJobExperiment::StoreActive(QuickJobExperimentVariant::Tiered);
}

// Goes by the band variant and not by whether a remote table exists: one that only changes chances
// keeps the asset's limits. Otherwise it is the lowest start of the bands, in whatever order they
// stand, so 6..9 and 2..5 give 2. That table must not be empty.
int QuickJobConfigSO::GetEffectiveMinTerrains() const {
    return _remoteBandVariant == "control"
               ? minTerrains
               : std::ranges::min(GetBandTable().bands, {}, &JobBandEntry::minTerrains).minTerrains;
}

int QuickJobConfigSO::GetEffectiveMaxTerrains() const {
    return _remoteBandVariant == "control"
               ? maxTerrains
               : std::ranges::max(GetBandTable().bands, {}, &JobBandEntry::maxTerrains).maxTerrains;
}

// A remote base is one number for all categories: 2500 replaces the base of the short jobs and of
// the long ones alike.
float QuickJobConfigSO::GetEffectiveBaseReward(const QuickJobCategorySettings& settings) const {
    return _remoteBaseReward.value_or(static_cast<float>(settings.tieredBaseReward));
}

float QuickJobConfigSO::GetEffectiveRatePerKm() const { return _remoteKmMultiplier.value_or(tieredReward.ratePerKm); }

float QuickJobConfigSO::GetEffectiveCategoryMultiplier(const QuickJobCategorySettings& settings) const {
    return _remoteCategoryMultiplier.value_or(settings.tieredMultiplier);
}

int QuickJobConfigSO::GetEffectiveYardStartBonus() const {
    return RoundToInt(_remoteYardStartBonus.value_or(static_cast<float>(tieredReward.yardStartBonus)));
}

int QuickJobConfigSO::GetEffectiveRestStopBonus() const {
    return RoundToInt(_remoteRestStopBonus.value_or(static_cast<float>(tieredReward.restStopBonus)));
}

// Remote values are kept as floats, so counts and bonuses are rounded on the way out: 1.6 becomes
// 2 ads.
int QuickJobConfigSO::GetEffectiveAdsPerCategory() const {
    return RoundToInt(_remoteAdsPerCategory.value_or(static_cast<float>(adsPerCategory)));
}

} // namespace jobs
