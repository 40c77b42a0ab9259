#include "game/analytics/breadcrumbs/BootBreadcrumbs.h"

#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/SessionEvents.h"
#include "game/foundation/AppVersion.h"

#include <cstdint>
#include <utility>
#include <vector>

using engine::Log;
using engine::StoredSettings;

namespace analytics {

namespace {

constexpr const char* lastStepSetting = "zel_boot_last_step";
constexpr int recordedLaunches = 3; // of each version
constexpr std::size_t mostPending = 64;
constexpr std::size_t longestDetail = 100;

struct Pending {
    std::string step;
    std::string detail;
    std::int64_t tMs = 0; // since the start
    bool ok = true;
};

struct Launch {
    std::vector<Pending> pending;
    bool hasStarted = false;
    bool isRecorded = false;
    int number = 0; // of this version
};

Launch launch;
bool isBackendReady = false;

std::string GetVersionMark() { return std::string(foundation::appVersion) + "|"; }

void Buffer(const std::string& step, const std::string& detail, bool ok) {
    if (launch.pending.size() < mostPending) {
        const auto milliseconds = static_cast<std::int64_t>(engine::Time::GetRealNow() * 1000.0);
        launch.pending.push_back({step, detail.substr(0, longestDetail), milliseconds, ok});
    }
}

// What the start before this one began and never ended.
void ReportUnfinishedStep() {
    const std::string last = StoredSettings::GetText(lastStepSetting);
    if (!last.starts_with(GetVersionMark())) {
        return;
    }
    const std::string step = last.substr(GetVersionMark().size());
    if (step.substr(0, step.find(':')).ends_with("_start")) {
        Buffer("prev_incomplete", step, false);
    }
}

void BeginLaunch() {
    launch.hasStarted = true;
    const std::string countSetting = "zel_boot_launches_" + std::string(foundation::appVersion);
    launch.number = StoredSettings::GetInt(countSetting) + 1;
    launch.isRecorded = launch.number <= recordedLaunches;
    if (launch.number <= recordedLaunches + 1) {
        StoredSettings::SetInt(countSetting, launch.number);
    }
    if (launch.isRecorded) {
        ReportUnfinishedStep();
    }
}

} // namespace

void BootBreadcrumbs::ResetStatics() {
    launch = {};
    isBackendReady = false;
}

void BootBreadcrumbs::SetBackendReady(bool isReady) {
    isBackendReady = isReady;
    Flush();
}

void BootBreadcrumbs::Mark(const std::string& step, const std::string& detail, bool ok) {
    try {
        if (!launch.hasStarted) {
            BeginLaunch();
        }
        if (!launch.isRecorded) {
            return;
        }
        StoredSettings::SetText(lastStepSetting, GetVersionMark() + step + ":" + detail);
        StoredSettings::Save(); // the next moment may be the last
        Buffer(step, detail, ok);
        Flush();
    } catch (...) {
        Log::Warning("[BootBreadcrumbs]: " + step + " not recorded - " + Log::GetReason(std::current_exception()));
    }
}

void BootBreadcrumbs::Flush() {
    if (!isBackendReady) {
        return;
    }
    try {
        for (const Pending& step : std::exchange(launch.pending, {})) {
            AnalyticsManagerWrapper::GetInstance().LogEvent(BootStepEventArgs{
                .step = step.step, .detail = step.detail, .tMs = step.tMs, .ok = step.ok, .launch = launch.number});
        }
    } catch (...) {
        Log::Warning("[BootBreadcrumbs]: flush failed - " + Log::GetReason(std::current_exception()));
    }
}

} // namespace analytics
