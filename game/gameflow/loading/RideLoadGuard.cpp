#include "game/gameflow/loading/RideLoadGuard.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/RideEvents.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/settings/SettingsSaveData.h"

#include <algorithm>
#include <map>

using namespace engine;

namespace gameflow {

namespace {

constexpr const char* pending = "ride_load_pending";
constexpr const char* safeLevel = "ride_load_safe_level";
constexpr const char* successes = "ride_load_safe_successes";
constexpr const char* lastPhase = "ride_load_last_phase";
constexpr const char* lastPhaseMs = "ride_load_last_phase_ms";

constexpr int highestLevel = 2;
constexpr int loadsToLower = 3; // that ended well, in a row

double startedAt = -1.0; // real seconds; below 0 while no load is measured
std::map<std::string, int, std::less<>> marks;

int GetMilliseconds() { return static_cast<int>((Time::GetRealNow() - startedAt) * 1000.0); }

void Persist(std::string_view phase, int milliseconds) {
    StoredSettings::SetText(lastPhase, phase);
    StoredSettings::SetInt(lastPhaseMs, milliseconds);
    StoredSettings::Save();
}

// "mid"
std::string GetDeviceCategory() { return ToLower(ToText(foundation::DeviceTierManager::GetRecommendedCategory())); }

// "high"
std::string GetQualityPreset() {
    return ToLower(ToText(foundation::SettingsSaveData::Instance()->graphicsSaveData.Preset));
}

void ReportIssue(int level) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::RideLoadIssueEventArgs{.reason = "previous_load_incomplete",
                                          .safeLevel = level,
                                          .loadSec = -1,
                                          .qualityPreset = GetQualityPreset(),
                                          .deviceCategory = GetDeviceCategory(),
                                          .lastPhase = RideLoadTiming::GetPreviousLastPhase(),
                                          .lastPhaseMs = RideLoadTiming::GetPreviousLastPhaseMs()});
}

} // namespace

// --- Guard ---

int RideLoadGuard::GetSafeLevel() { return std::clamp(StoredSettings::GetInt(safeLevel), 0, highestLevel); }

void RideLoadGuard::Begin() {
    if (StoredSettings::GetInt(pending) == 1) {
        const int level = std::min(GetSafeLevel() + 1, highestLevel);
        StoredSettings::SetInt(safeLevel, level);
        StoredSettings::SetInt(successes, 0);
        Log::Error(Format("[RideLoadGuard] The last ride never finished loading — safe level {0}.", level));
        ReportIssue(level);
    }
    StoredSettings::SetInt(pending, 1);
    StoredSettings::Save();
    RideLoadTiming::Begin();
}

void RideLoadGuard::End() {
    if (StoredSettings::GetInt(pending) == 0) {
        return;
    }
    StoredSettings::SetInt(pending, 0);
    if (const int level = GetSafeLevel(); level > 0) {
        const int count = StoredSettings::GetInt(successes) + 1;
        const bool isEnough = count >= loadsToLower;
        StoredSettings::SetInt(safeLevel, isEnough ? level - 1 : level);
        StoredSettings::SetInt(successes, isEnough ? 0 : count);
    }
    StoredSettings::Save();
}

void RideLoadGuard::Leave() {
    StoredSettings::SetInt(pending, 0);
    StoredSettings::Save();
}

// --- Timing ---

void RideLoadTiming::Begin() {
    startedAt = Time::GetRealNow();
    marks.clear();
    Persist(ridePhase::loadStarted, 0);
}

void RideLoadTiming::Mark(std::string_view phase) {
    if (startedAt < 0.0 || marks.contains(phase)) {
        return;
    }
    const int milliseconds = GetMilliseconds();
    marks.emplace(phase, milliseconds);
    Persist(phase, milliseconds);
}

int RideLoadTiming::Get(std::string_view phase) {
    const auto found = marks.find(phase);
    return found != marks.end() ? found->second : -1;
}

void RideLoadTiming::Report(bool isTutorial, int rideNumber) {
    if (startedAt < 0.0) {
        return;
    }
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::RideLoadTimingEventArgs{.isTutorial = isTutorial,
                                           .rideNum = rideNumber,
                                           .qualityPreset = GetQualityPreset(),
                                           .deviceCategory = GetDeviceCategory(),
                                           .sceneLoadedMs = Get(ridePhase::sceneLoaded),
                                           .bootStartMs = Get(ridePhase::bootStart),
                                           .busSpawnedMs = Get(ridePhase::busSpawned),
                                           .busReadyMs = Get(ridePhase::busReady),
                                           .firstTerrainMs = Get(ridePhase::firstTerrain),
                                           .screenMinMs = Get(ridePhase::screenMinTime),
                                           .weatherMs = Get(ridePhase::weather),
                                           .busOnRoadMs = Get(ridePhase::busOnRoad),
                                           .splinesMs = Get(ridePhase::splines),
                                           .totalMs = GetMilliseconds()});
    startedAt = -1.0;
    marks.clear();
    StoredSettings::DeleteKey(lastPhase);
    StoredSettings::DeleteKey(lastPhaseMs);
    StoredSettings::Save();
}

std::string RideLoadTiming::GetPreviousLastPhase() { return StoredSettings::GetText(lastPhase); }

int RideLoadTiming::GetPreviousLastPhaseMs() { return StoredSettings::GetInt(lastPhaseMs, -1); }

} // namespace gameflow
