/*
 * Watches the events that pass through the analytics logger and reports the player's properties as
 * events of their own. From the first SessionStartContextEventArgs on, each event from outside
 * makes Report read the whole table, and Send logs the values that differ from those sent last.
 * Create has to be called for each game: it registers the one instance and makes it forget what
 * was sent.
 */
#include "game/liveops/stats/UserProperties.h"

#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/LiveOpsEvents.h"
#include "game/analytics/events/RideEvents.h"
#include "game/analytics/events/SessionEvents.h"
#include "game/analytics/reports/StandardParameters.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/foundation/AppVersion.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/garage/record/GarageSaveData.h"

#include <concepts>

using career::PlayerData;
using company::HeadQuartersSaveData;
using engine::StoredSettings;
using engine::ToLower;
using engine::ToText;
using foundation::SettingsSaveData;
using garage::GarageSaveData;

namespace liveops {

namespace {

// Needed beside the template below, which would take a bool as well and write "1" or "0". For a
// bool the plain function wins; for the other integers the template is the closer match.
std::string Get(bool isTrue) { return isTrue ? "true" : "false"; }
std::string Get(std::integral auto number) { return std::to_string(number); }

// As it was when the game ran here for the first time.
std::string KeepFirst(const char* setting, const std::string& now) {
    // Asks for the key and not for the text, so that even an empty first value is kept. It is
    // saved at once: if it were lost, a later value would pass for the first.
    if (!StoredSettings::HasKey(setting)) {
        StoredSettings::SetText(setting, now);
        StoredSettings::Save();
    }
    return StoredSettings::GetText(setting);
}

// Of all that he ever had.
std::string GetHighestBusClass() {
    constexpr const char* orderSetting = "zel_highest_bus_class_order";
    constexpr const char* nameSetting = "zel_highest_bus_class";
    const int known = StoredSettings::GetInt(orderSetting);
    // Goes from the highest type down to just above the best one known, so the first type found is
    // the new best, and a bus that is gone doesn't lower it. With Luxury stored, the loop has
    // nothing left to ask. A type added after Luxury would need another starting point here.
    for (int order = static_cast<int>(garage::BusType::Luxury); order > known; --order) {
        const auto type = static_cast<garage::BusType>(order);
        if (GarageSaveData::IsTruckTypeBought(type)) {
            StoredSettings::SetInt(orderSetting, order);
            StoredSettings::SetText(nameSetting, ToLower(ToText(type)));
            StoredSettings::Save();
            break;
        }
    }
    return StoredSettings::GetText(nameSetting);
}

// Empty in the first one.
std::string GetDaysSinceLastSession() {
    const int days = PlayerData::GetDaysSinceLastSession();
    // A negative number means that there was no earlier session. Send doesn't report the empty
    // text as long as nothing else was sent before.
    return days < 0 ? "" : Get(days);
}

// The name becomes a key in _sentUserProperties without being copied, so its text must outlive the
// map, as a literal does. The function is a plain pointer, so the lambdas in the table can't
// capture anything.
struct Property {
    std::string_view name;
    std::string (*read)();
};

// The functions ask for the records when they are called, not when the table is built, so the
// table can exist before any record is loaded. They run again at each reported event and should
// stay quick.
const Property properties[] = {
    {"master_level", [] { return Get(PlayerData::Instance()->gameLevel); }},
    {"onboarding_complete", [] { return Get(PlayerData::Instance()->isFirstTutorialFinished); }},
    {"bus_count", [] { return Get(GarageSaveData::Instance()->truckSaveDatas.size()); }},
    {"cities_unlocked", [] { return Get(HeadQuartersSaveData::GetBoughtBranchOfficeCount()); }},
    {"hq_level", [] { return Get(HeadQuartersSaveData::Instance()->currentLevel); }},
    {"bus_slots_owned", [] { return Get(GarageSaveData::GetNumberOfSlots()); }},
    {"drivers_owned", [] { return Get(company::EmployeeSaveData::GetNoOfEmployeesBought()); }},
    {"device_tier", [] { return KeepFirst("zel_device_tier", analytics::AnalyticsHelper::GetDeviceTier()); }},
    {"install_build", [] { return KeepFirst("zel_install_build", std::string(foundation::appVersion)); }},
    {"total_ride_count", [] { return Get(PlayerData::Instance()->noOfTripFinishCount); }},
    {"notifications_enabled", [] { return Get(SettingsSaveData::Instance()->notifications); }},
    {"highest_bus_class_owned", GetHighestBusClass},
    {"rewarded_ads_watched", [] { return Get(PlayerData::Instance()->lifeTimeAdWatched); }},
    {"interstitials_shown", [] { return Get(StoredSettings::GetInt("zel_cumul_interstitial_count")); }},
    {"cohort_week", analytics::StandardParameters::GetCohortWeek},
    {"days_since_last_session", GetDaysSinceLastSession},
    {"graphic_tier", [] { return ToLower(ToText(SettingsSaveData::Instance()->graphicsSaveData.Preset)); }},
    {"cinematic_setting", [] { return std::string(SettingsSaveData::Instance()->cinematicCamera ? "on" : "off"); }},
    {"steer_type", [] { return ToLower(ToText(SettingsSaveData::Instance()->controllerType)); }},
};

} // namespace

void UserProperties::Create() {
    // Static, because the logger goes on using it after Create has returned. Within this function
    // the name hides the table above.
    static UserProperties properties;
    analytics::AnalyticsLogger& logger = analytics::AnalyticsManagerWrapper::GetLogger();
    // Taken out before it is added again, so that a second game doesn't have it listening twice.
    // The assignment in between clears the sent values and the flags, so the new game waits for
    // its own records and reports everything afresh.
    logger.RemoveLogger(properties);
    properties = {};
    logger.AddLogger(properties);
}

void UserProperties::LogEvent(const analytics::AnyEvent& event) {
    // Types are told apart by the address of their record info. Once set, the flag stays until
    // Create; before that, the table would read records that aren't there yet.
    _hasRecords = _hasRecords || &event.type == &analytics::SessionStartContextEventArgs::GetRecordInfo();
    if (_hasRecords && !_isReporting) {
        _isReporting = true; // its own reports are events as well
        if (&event.type == &analytics::RideStartEventArgs::GetRecordInfo()) {
            // Not in the table, since the mode is known from this event alone. The cast relies on
            // the type check just above.
            Send("game_mode", static_cast<const analytics::RideStartEventArgs*>(event.record)->gameMode);
        }
        Report();
        _isReporting = false;
    }
}

void UserProperties::Report() {
    for (const Property& property : properties) {
        Send(property.name, property.read());
    }
}

void UserProperties::Send(std::string_view name, const std::string& value) {
    std::string& sent = _sentUserProperties[name]; // what he doesn't have isn't told before he has had it
    if (sent != value) {
        // Remembered before the event goes out, so the map is up to date while others handle it. A
        // value that becomes empty after "3" was sent is reported, as the empty text differs from
        // "3".
        sent = value;
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::UserPropertyEventArgs{.name = std::string(name), .value = value});
    }
}

} // namespace liveops
