#pragma once
// RadioAnalytics: how the radio is found and used: the first time of each step, each change to the list, and what was
// heard on a ride.

#include "game/radio/playback/StreamPlayer.h"

#include <string>

namespace radio {

struct Station;
class RadioController;

class RadioAnalytics {
public:
    // Once for each installation.
    static void LogFunnelStepOnce(const std::string& step, const std::string& entry = {});
    // Without a reason it went well.
    static void LogStationChange(const std::string& action, const std::string& url, const std::string& failReason);

    static void Bind(RadioController& controller); // listens to it from now on

    // --- On a ride ---

    static void BeginRide();
    static void CountPlay();
    static void CountPause();
    static void CountPlaylistOpen();
    static void CountBarOpen();
    static void MarkVolumeChanged();
    // Once a ride, and only when the radio was touched.
    static void LogRideSummary(const std::string& outcome, int rideNum);

private:
    static void HandleState(PlaybackState state);
    static void HandleStation(const Station& station);
};

} // namespace radio
