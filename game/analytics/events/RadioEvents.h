/*
 * Carries what is reported about the radio: steps towards using it, changes to the saved stations,
 * and the sums of one ride. EventCatalogue::Describe finds the fields by the names given in
 * RECORD.
 */
#pragma once
// Reports about the radio.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct RadioFunnelEventArgs {
    std::string step = {};
    std::string entry = {};
    bool featureOn = false;
    // Stays in the record: the catalogue leaves it out of the report, while featureOn goes out as
    // "true" or "false".
    std::string featureSource = {};
    int stationsSaved = 0;

    RECORD(RadioFunnelEventArgs, step, entry, featureOn, featureSource, stationsSaved)
};

struct RadioStationChangeEventArgs {
    std::string action = {};
    std::string result = {};
    std::string failReason = {};
    std::string urlKind = {};
    std::string host = {};
    int stationsSaved = 0;

    RECORD(RadioStationChangeEventArgs, action, result, failReason, urlKind, host, stationsSaved)
};

// Has no entry among the catalogue's differences, so counters that stayed at 0 are reported too.
struct RadioRideSummaryEventArgs {
    std::string outcome = {};
    int rideNum = 0;
    int listenSec = 0;
    int plays = 0;
    int pauses = 0;
    int stationSwitches = 0;
    int stationsPlayed = 0;
    int stationsSaved = 0;
    int playErrors = 0;
    int avgBufferMs = 0;
    int volumePct = 0;
    bool volumeChanged = false;
    int barOpens = 0;
    int playlistOpens = 0;

    RECORD(RadioRideSummaryEventArgs, outcome, rideNum, listenSec, plays, pauses, stationSwitches, stationsPlayed,
           stationsSaved, playErrors, avgBufferMs, volumePct, volumeChanged, barOpens, playlistOpens)
};

} // namespace analytics
