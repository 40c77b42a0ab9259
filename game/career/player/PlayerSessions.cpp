// When the game was installed, and how often it has been started: stored settings of this device.

#include "game/career/player/PlayerData.h"

#include "engine/core/ReadNumber.h"
#include "engine/core/StoredSettings.h"

#include <optional>

using engine::StoredSettings;
using engine::TimeSpan;
using engine::WallClock;

namespace career {

static constexpr std::string_view installDateKey = "zel_install_date_ticks";
static constexpr std::string_view lastSessionKey = "zel_last_session_date";
static constexpr std::string_view currentVersionKey = "zel_version_current";
static constexpr std::string_view previousVersionKey = "zel_version_previous";
static constexpr std::string_view sessionsInVersionKey = "zel_sessions_in_version";
static constexpr std::string_view sessionCountKey = "zel_session_count";

static constexpr std::int64_t ticksOf2024 = 638'396'640'000'000'000; // no game was installed before
static constexpr std::int64_t ticksOfYear10000 = 3'155'378'976'000'000'000;

static std::optional<std::int64_t> GetTicks(std::string_view key) {
    return engine::ParseNumber<std::int64_t>(StoredSettings::GetText(key));
}

static void StoreNow(std::string_view key) {
    StoredSettings::SetText(key, std::to_string(WallClock::GetUtcNow().ticks));
    StoredSettings::Save();
}

static bool IsOnTheCalendar(std::int64_t ticks) { return ticks >= 0 && ticks < ticksOfYear10000; }

// Whole days. The difference of any two moments on the calendar fits.
static int GetDaysSince(std::int64_t ticks) {
    return static_cast<int>((WallClock::GetUtcNow().ticks - ticks) / TimeSpan::ticksPerDay);
}

void PlayerData::RecordInstallDateIfFirstLaunch() {
    if (!StoredSettings::HasKey(installDateKey)) {
        StoreNow(installDateKey);
    }
}

int PlayerData::GetDaysSinceInstall() {
    const auto ticks = GetTicks(installDateKey);
    return ticks && IsOnTheCalendar(*ticks) ? GetDaysSince(*ticks) : 0;
}

int PlayerData::GetSecondsSinceInstall() {
    const auto ticks = GetTicks(installDateKey);
    const double seconds = ticks ? TimeSpan{WallClock::GetUtcNow().ticks - *ticks}.GetTotalSeconds() : 0.0;
    return static_cast<int>(std::clamp(seconds, 0.0, double(std::numeric_limits<int>::max())));
}

int PlayerData::GetDaysSinceInstallForAnalytics() {
    const auto ticks = GetTicks(installDateKey);
    const bool isPlausible = ticks && *ticks >= ticksOf2024 && *ticks <= WallClock::GetUtcNow().ticks;
    return isPlausible ? GetDaysSince(*ticks) : -1;
}

// The answer stays the same after the date of this session was stored.
static std::optional<int> daysSinceLastSession;

static int FindDaysSinceLastSession() {
    const auto ticks = GetTicks(lastSessionKey);
    if (!ticks) {
        return 0;
    }
    if (!IsOnTheCalendar(*ticks)) {
        return -1;
    }
    const int days = GetDaysSince(*ticks);
    const int sinceInstall = PlayerData::GetDaysSinceInstallForAnalytics();
    const bool isBeforeInstall = sinceInstall >= 0 && days > sinceInstall + 1;
    return days < 0 || isBeforeInstall ? -1 : days;
}

int PlayerData::GetDaysSinceLastSession() {
    if (!daysSinceLastSession) {
        daysSinceLastSession = FindDaysSinceLastSession();
    }
    return *daysSinceLastSession;
}

void PlayerData::RecordSessionDate() {
    GetDaysSinceLastSession();
    StoreNow(lastSessionKey);
}

void PlayerData::RecordVersionSession(std::string_view version) {
    const std::string before = StoredSettings::GetText(currentVersionKey);
    if (before != version) {
        if (!before.empty()) {
            StoredSettings::SetText(previousVersionKey, before);
        }
        StoredSettings::SetText(currentVersionKey, version);
        StoredSettings::SetInt(sessionsInVersionKey, 0);
    }
    StoredSettings::SetInt(sessionsInVersionKey, GetSessionsInVersion() + 1);
    StoredSettings::Save();
}

int PlayerData::GetSessionsInVersion() { return StoredSettings::GetInt(sessionsInVersionKey); }

std::string PlayerData::GetPreviousVersion() { return StoredSettings::GetText(previousVersionKey); }

int PlayerData::IncrementAndGetSessionNumber() {
    const int number = GetSessionNumber() + 1;
    StoredSettings::SetInt(sessionCountKey, number);
    StoredSettings::Save();
    return number;
}

int PlayerData::GetSessionNumber() { return StoredSettings::GetInt(sessionCountKey, 1); }

void PlayerData::CountThisStart() {
    daysSinceLastSession.reset();
    RecordInstallDateIfFirstLaunch();
    IncrementAndGetSessionNumber();
    RecordVersionSession();
}

} // namespace career
