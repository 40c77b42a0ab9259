#include "game/analytics/reports/StandardParameters.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "game/foundation/AppVersion.h"

using engine::DateTime;
using engine::StoredSettings;

namespace analytics {

static constexpr const char* cohortWeekSetting = "zel_cohort_week";

engine::Json::Members StandardParameters::Get() {
    const PlayerStanding player = askPlayer();
    engine::Json::Members parameters = {{"session_number", player.sessionNumber},
                                        {"master_level", player.level},
                                        {"build_version", foundation::appVersion},
                                        {"cohort_week", GetCohortWeek()}};
    if (player.daysSinceInstall >= 0) {
        parameters.emplace_back("days_since_install", player.daysSinceInstall);
    }
    return parameters;
}

static int GetWeek(DateTime date) {
    const int day = date.GetDayOfYear() - 1;
    const int weekday = (static_cast<int>(date.GetDayOfWeek()) + 6) % 7; // from Monday
    const int firstWeekday = ((weekday - day) % 7 + 7) % 7;              // of the 1st of January
    const int sinceFirstMonday = day + firstWeekday - (firstWeekday > 3 ? 7 : 0);
    return sinceFirstMonday >= 0 ? sinceFirstMonday / 7 + 1 : GetWeek(date.AddDays(-day - 1));
}

std::string StandardParameters::GetWeekText(DateTime date) {
    return engine::Format("{0}-W{1:D2}", date.GetYear(), GetWeek(date));
}

std::string StandardParameters::GetCohortWeek() { return StoredSettings::GetText(cohortWeekSetting); }

void StandardParameters::KeepCohortWeek() {
    if (GetCohortWeek().empty()) {
        StoredSettings::SetText(cohortWeekSetting, GetWeekText(engine::WallClock::GetUtcNow()));
        StoredSettings::Save();
    }
}

} // namespace analytics
