/*
 * Chooses an index from 0 to 3 on first need, from an override, the player's preset or the device,
 * and hands that tier to the drivers that are quality receivers. After that, Tick weighs slow
 * pictures against quick ones and steps the index down. SetTier, Initialize and StepDown all go
 * through ApplyCurrent, so drivers and listeners learn of a new tier by one path. The index stays
 * once chosen: a later change of tierSource alone does nothing.
 */
#include "game/sky/QualityController.h"

#include "engine/core/FrameTimer.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/maths/Maths.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>
#include <cctype>
#include <span>
#include <string>

namespace sky {

using engine::Clamp;
using engine::Ref;

namespace {

// What a family of graphics cards is worth by the number of its model, from that number on.
struct Step {
    int from;
    int score;
};

// Steps must rise by number, since the last one reached wins; a number of -1 reaches none and
// leaves withoutNumber.
int ScoreModel(int number, int withoutNumber, std::span<const Step> steps) {
    int score = withoutNumber;
    for (const Step& step : steps) {
        score = number >= step.from ? step.score : score;
    }
    return score;
}

constexpr Step adreno[] = {{0, 0}, {618, 1}, {640, 2}, {730, 3}};
// Numbers here don't grow with worth: 78 scores 2, 310 falls back to 0 and 610 scores 2 again, so
// the step at 100 must stay.
constexpr Step mali[] = {{0, 0}, {57, 1}, {76, 2}, {100, 0}, {500, 1}, {600, 2}, {700, 3}};
constexpr Step apple[] = {{0, 0}, {10, 1}, {12, 2}, {15, 3}};

} // namespace

Ref<QualityTier> QualityController::GetTierAt(int index) const {
    const int wanted = Clamp(index, 0, TierCount - 1);
    for (int i = wanted; i >= 0; --i) {
        if (tiers[static_cast<std::size_t>(i)]) {
            return tiers[static_cast<std::size_t>(i)];
        }
    }
    // Reached when the wanted one and those below it are empty; null comes back only if the ones
    // above are empty too.
    const auto above = std::find_if(tiers.begin() + wanted, tiers.end(), [](const auto& tier) { return bool(tier); });
    return above == tiers.end() ? nullptr : *above;
}

int QualityController::GetCurrentTierIndex() {
    if (_index < 0) {
        const int preset = static_cast<int>(foundation::SettingsSaveData::Instance()->graphicsSaveData.Preset);
        const int chosen = tierSource == TierSource::Override             ? overrideTier
                           : tierSource == TierSource::EngineQualityLevel ? MapEngineQualityLevel(preset, TierCount)
                                                                          : DetectTierIndex(allowUltraOnMobile);
        _index = Clamp(chosen, 0, TierCount - 1);
    }
    return _index;
}

void QualityController::SetTier(int index) {
    _over = 0;
    tierSource = TierSource::Override;
    overrideTier = _index = Clamp(index, 0, TierCount - 1);
    ApplyCurrent();
}

void QualityController::ApplyCurrent() {
    const Ref<QualityTier> tier = GetCurrent();
    if (_system && tier) {
        for (ISkyWeatherModule* driver : _system->GetDrivers()) {
            if (auto* receiver = dynamic_cast<ISkyWeatherQualityReceiver*>(driver)) {
                receiver->OnQualityTierApplied(*tier, _index);
            }
        }
    }
    // Raised even with no tier at all or before Initialize, so a listener must be ready for null.
    OnTierChanged.Raise(tier, _index);
}

void QualityController::Initialize(SkyWeatherSystem& system) {
    _system = &system;
    _over = 0;
    _startTime = _nextDegradeTime = engine::Time::GetRealNow();
    GetCurrentTierIndex();
    ApplyCurrent();
}

// A whole frame also waits for the screen, which may be a slow one: it counts only where the card doesn't tell.
float QualityController::GetPictureMilliseconds() const {
    const std::optional<engine::FrameTimings> timings = engine::FrameTimer::GetNewest();
    if (timings && timings->graphicsCard > 0.0) {
        return static_cast<float>(timings->graphicsCard);
    }
    return cpuTimingFallback ? engine::Time::GetUnscaledDelta() * 1000.0f : 0.0f;
}

void QualityController::Tick(float /*deltaTime*/) {
    if (!_system || !budgetDegrade) {
        return;
    }
    const float milliseconds = GetPictureMilliseconds();
    const double now = engine::Time::GetRealNow();
    if (milliseconds <= 0.0f) {
        return;
    }
    // No frame counts during warm-up or cooldown, and what was counted before is dropped.
    if (now - _startTime < warmupSeconds || now < _nextDegradeTime) {
        _over = 0;
    } else if (milliseconds <= gpuFrameBudgetMs) {
        // A good frame takes back one slow one: 200 slow and 80 good reach 120, unless the count
        // touched 0 on the way.
        _over = std::max(_over - 1, 0);
    } else if (++_over >= framesOverBudget) {
        StepDown(milliseconds);
    }
}

void QualityController::StepDown(float milliseconds) {
    _over = 0;
    // The cooldown starts even at the lowest tier allowed, so the count begins anew instead of
    // coming back here each frame.
    _nextDegradeTime = engine::Time::GetRealNow() + cooldownSeconds;
    if (_index > minimumTier) {
        --_index;
        ApplyCurrent();
        OnBudgetDegraded.Raise(_index + 1, _index, milliseconds);
    }
}

int QualityController::MapEngineQualityLevel(int level, int levelCount) {
    // With six levels, level 4 gives 2.4, thus 2; with four, each level is its own tier. Values
    // out of range are left to the caller's Clamp.
    return levelCount < 2 ? 2 : engine::RoundToInt(static_cast<double>(level) / (levelCount - 1) * 3.0);
}

int QualityController::ScoreBySystemMemory() {
    const int megabytes = engine::Device::Get().memoryMegabytes;
    return megabytes >= 8192 ? 2 : megabytes >= 4096 ? 1 : 0;
}

int QualityController::DetectTierIndex(bool allowUltra) {
    const engine::DeviceFacts& device = engine::Device::Get();
    if (device.shaderLevel < 30) {
        return 0;
    }
    if (!device.isHandheld) {
        const bool isStrong = device.shaderLevel >= 50 && device.graphicsMemoryMegabytes >= 4096;
        return isStrong && device.hasComputeShaders ? 3 : 2;
    }
    int score = ScoreMobileGpu(device.graphicsName);
    score = score < 0 ? ScoreBySystemMemory() : score;
    // Memory of 0 is taken as unknown and costs nothing. A score of 0 may become -1 here, which
    // the clamp below lifts back.
    score -= device.memoryMegabytes > 0 && device.memoryMegabytes < 3072 ? 1 : 0;
    const bool isModern = device.shaderLevel >= 35 && device.hasComputeShaders;
    return Clamp(score, 0, !isModern ? 1 : allowUltra ? 3 : 2);
}

int QualityController::ScoreMobileGpu(std::string_view name) {
    std::string lower(name);
    // tolower is undefined for most negative values, so a char goes in as unsigned.
    std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    const auto has = [&lower](std::string_view part) { return lower.find(part) != std::string::npos; };
    if (has("adreno")) {
        return ScoreModel(ParseModelNumber(lower, "adreno"), 1, adreno);
    }
    // Asked before mali, so that a name with both words scores 3.
    if (has("immortalis") || has("xclipse")) {
        return 3;
    }
    if (has("mali")) {
        return has("mali-t") || has("mali t") ? 0 : ScoreModel(ParseModelNumber(lower, "mali"), 0, mali);
    }
    if (has("apple")) {
        return has("apple m") ? 3 : ScoreModel(ParseModelNumber(lower, "apple a"), 2, apple);
    }
    if (has("powervr") || has("img ")) {
        return has("bxm") || has("bxs") || has("cxt") || has("dxt") ? 1 : 0;
    }
    return has("nvidia") || has("tegra") || has("intel") ? 1 : -1;
}

int QualityController::ParseModelNumber(std::string_view lowerName, std::string_view token) {
    const std::size_t found = lowerName.find(token);
    if (found == std::string_view::npos) {
        return -1;
    }
    // The first digits anywhere after the token count, four at most: "adreno (tm) 740" gives 740.
    const std::size_t first = lowerName.find_first_of("0123456789", found + token.size());
    if (first == std::string_view::npos) {
        return -1;
    }
    int number = 0;
    for (std::size_t i = first; i < std::min(first + 4, lowerName.size()) && std::isdigit(lowerName[i]); ++i) {
        number = number * 10 + (lowerName[i] - '0');
    }
    return number;
}

} // namespace sky
