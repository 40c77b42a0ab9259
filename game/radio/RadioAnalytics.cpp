/*
 * Measures how the radio is used and sends it to analytics. Bind feeds playback states and station
 * changes of the controller into one record of the ride, and the Count methods add what the player
 * does. BeginRide clears that record, and LogRideSummary sends it at most once until the next
 * BeginRide. Funnel steps are separate: they are remembered in the stored settings, across rides
 * and restarts. All of this state is shared by the whole program, as the class has only static
 * methods.
 */
#include "game/radio/RadioAnalytics.h"

#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/RadioEvents.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/radio/RadioController.h"

#include <cmath>
#include <optional>
#include <set>

using engine::StoredSettings;

namespace radio {

namespace {

struct RideUse {
    bool isLogged = false;
    int plays = 0;
    int pauses = 0;
    int stationSwitches = 0;
    int playErrors = 0;
    int barOpens = 0;
    int playlistOpens = 0;
    bool volumeChanged = false;
    double listenSec = 0.0;
    double bufferSec = 0.0;
    int bufferSamples = 0;
    std::string lastStation = {};
    std::set<std::string> stationsPlayed = {};

    // Listening for half a second or more counts as use, so a radio that merely plays on from
    // before the ride is still reported. Buffering alone isn't.
    bool IsUntouched() const {
        return plays + pauses + stationSwitches + playErrors + barOpens + playlistOpens == 0 && !volumeChanged &&
               stationsPlayed.empty() && listenSec < 0.5;
    }
};

RideUse ride;
// Set exactly while a stretch of listening is open; its time reaches `listenSec` only when
// StopListening closes it.
std::optional<double> playingSince; // real seconds
std::optional<double> bufferingSince;

double GetNow() { return engine::Time::GetRealNow(); }

int CountStations() {
    const engine::Ref<RadioController> radio = RadioController::GetInstance();
    return radio ? static_cast<int>(radio->GetStations().size()) : 0;
}

template <class Event>
void Log(Event event) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(event);
}

// Without a leading "www.".
std::string GetHost(const std::string& url) {
    const std::size_t start = url.find("://");
    if (start == std::string::npos) {
        return {};
    }
    const std::string page = engine::ToLower(url.substr(start + 3));
    const std::string host = page.substr(0, page.find_first_of("/:?#"));
    // Cut to 100 characters. When no port, path or query follows, the search finds nothing and the
    // whole rest is the host.
    return host.substr(host.starts_with("www.") ? 4 : 0, 100);
}

std::string GetKind(const std::string& url) {
    // The query goes first, so that "list.pls?id=5" still counts as "pls". An address without a
    // host is "invalid", whatever it ends with.
    const std::string path = engine::ToLower(url.substr(0, url.find_first_of("?#")));
    return GetHost(url).empty()      ? "invalid"
           : path.ends_with(".pls")  ? "pls"
           : path.ends_with(".m3u8") ? "m3u8"
           : path.ends_with(".m3u")  ? "m3u"
                                     : "stream";
}

void StopListening() {
    if (playingSince) {
        ride.listenSec += GetNow() - *playingSince;
        playingSince.reset();
    }
}

} // namespace

void RadioAnalytics::LogFunnelStepOnce(const std::string& step, const std::string& entry) {
    // The step's name is part of the stored key, so a renamed step is logged anew on installations
    // that have already had it.
    const std::string setting = "zel_radio_funnel_" + step;
    if (StoredSettings::GetInt(setting) == 1) {
        return;
    }
    // Noted and saved before it is sent, so that a game that ends in between doesn't send the step
    // twice.
    StoredSettings::SetInt(setting, 1);
    StoredSettings::Save();
    Log(analytics::RadioFunnelEventArgs{
        .step = step, .entry = entry, .featureOn = true, .stationsSaved = CountStations()});
}

void RadioAnalytics::LogStationChange(const std::string& action, const std::string& url,
                                      const std::string& failReason) {
    // Success is told by the empty reason alone, so a caller that fails must always pass one.
    const bool isOk = failReason.empty();
    Log(analytics::RadioStationChangeEventArgs{.action = action,
                                               .result = isOk ? "ok" : "fail",
                                               .failReason = failReason,
                                               .urlKind = GetKind(url),
                                               .host = GetHost(url),
                                               .stationsSaved = CountStations()});
    if (isOk && action == "add") {
        LogFunnelStepOnce("station_added");
    }
}

void RadioAnalytics::Bind(RadioController& controller) {
    // The handlers capture nothing, as they write to the shared record; the controller is only
    // named as the listener's owner.
    controller.StateChanged.Add(&controller, [](PlaybackState state) { HandleState(state); });
    controller.StationChanged.Add(&controller, [](const Station& station) { HandleStation(station); });
}

void RadioAnalytics::HandleState(PlaybackState state) {
    if (state == PlaybackState::Playing) {
        // A wait counts only when it ends in playing. Buffering at 10, again at 11 and Playing at
        // 12.5 give one sample of 2.5 seconds.
        if (bufferingSince) {
            ride.bufferSec += GetNow() - *bufferingSince;
            ++ride.bufferSamples;
        }
        bufferingSince.reset();
        // Playing reported twice keeps the earlier start, so no time is lost.
        playingSince = playingSince.value_or(GetNow());
        LogFunnelStepOnce("first_play");
        return;
    }
    StopListening();
    // Adds one for an error and nothing for other states.
    ride.playErrors += state == PlaybackState::Error;
    // Repeated buffering keeps its first moment. Any other state here, such as an error, drops the
    // wait without a sample.
    bufferingSince =
        state == PlaybackState::Buffering ? std::optional(bufferingSince.value_or(GetNow())) : std::nullopt;
}

void RadioAnalytics::HandleStation(const Station& station) {
    // Compared before `lastStation` is overwritten. The first station of a ride is no switch; A,
    // B, A makes two switches but two stations played.
    ride.stationSwitches += !ride.lastStation.empty() && ride.lastStation != station.Id;
    ride.lastStation = station.Id;
    ride.stationsPlayed.insert(station.Id);
}

void RadioAnalytics::BeginRide() {
    ride = {};
    // A wait that began before the ride is left out of its average.
    bufferingSince.reset();
    // What was heard so far belongs to the ride before, so a running stretch starts again from
    // now.
    playingSince = playingSince ? std::optional(GetNow()) : std::nullopt; // it plays on
}

void RadioAnalytics::CountPlay() { ++ride.plays; }
void RadioAnalytics::CountPause() { ++ride.pauses; }
void RadioAnalytics::CountPlaylistOpen() { ++ride.playlistOpens; }
void RadioAnalytics::MarkVolumeChanged() { ride.volumeChanged = true; }

void RadioAnalytics::CountBarOpen() {
    ++ride.barOpens;
    LogFunnelStepOnce("bar_opened");
}

void RadioAnalytics::LogRideSummary(const std::string& outcome, int rideNum) {
    // Books the stretch still running, then opens a new one. This has to come before the test
    // below, which reads `listenSec`; otherwise a ride with one unbroken stretch could look
    // untouched.
    if (playingSince) {
        StopListening();
        playingSince = GetNow();
    }
    // An untouched ride isn't marked as logged, so a later call in the same ride can still send
    // it.
    if (ride.isLogged || ride.IsUntouched()) {
        return;
    }
    ride.isLogged = true;
    const auto round = [](double value) { return static_cast<int>(std::nearbyint(value)); };
    const float volume = foundation::SettingsSaveData::Instance()->radioVolume;
    // The average is in milliseconds: 0.9 seconds over two waits give 450. Without a sample it is
    // -1, to tell it from a wait of no length.
    Log(analytics::RadioRideSummaryEventArgs{
        .outcome = outcome,
        .rideNum = rideNum,
        .listenSec = round(ride.listenSec),
        .plays = ride.plays,
        .pauses = ride.pauses,
        .stationSwitches = ride.stationSwitches,
        .stationsPlayed = static_cast<int>(ride.stationsPlayed.size()),
        .stationsSaved = CountStations(),
        .playErrors = ride.playErrors,
        .avgBufferMs = ride.bufferSamples > 0 ? round(ride.bufferSec / ride.bufferSamples * 1000.0) : -1,
        .volumePct = round(volume * 100.0),
        .volumeChanged = ride.volumeChanged,
        .barOpens = ride.barOpens,
        .playlistOpens = ride.playlistOpens});
    // Uses the unrounded time of this ride alone: 59.6 seconds is sent as 60 above but doesn't
    // reach the step.
    if (ride.listenSec >= 60.0) {
        LogFunnelStepOnce("listened_60s");
    }
}

} // namespace radio
