#pragma once
// ReputationScoreSO: what passengers think of each thing that a driver does, and what they say about it. It is the data
// asset "Ride/Reputation".

#include "engine/assets/DataAsset.h"

#include <string>
#include <vector>

namespace gameflow {

GAME_ENUM(ReputationType, int, OverSpeed, EarlyArrivalToBusStand, LateArrivalToBusStand, CleanBusBeforeTrip,
          HarshBraking, SmoothDriviing, HarshDriving, EarlyArrivalToDestination, LateArrivalToDestination,
          RedSignalCrossed, TrafficSignalFollowed, HitAIVehicle, HitEnvironmentObject, IndicatorMissed, IndicatorWrong,
          IndicatorCorrect, SpeedMaintained, NoAICollisionAtCheckpoint, NoEnvironmentCollisionAtCheckpoint,
          NormalParking, PerfectParking)

struct ReputationScoreData {
    ReputationType reputationType = ReputationType::OverSpeed;
    float score = 0.0f;     // points of 100, each time
    int maxOccurrences = 0; // that count; 0 is all
    int displayPriority = 0;
    std::vector<std::string> passengerQuotes;
    RECORD(ReputationScoreData, reputationType, score, maxOccurrences, displayPriority, passengerQuotes)
};

class ReputationScoreSO : public engine::DataAsset {
    DATA_ASSET(ReputationScoreSO, DataAsset)

public:
    std::vector<ReputationScoreData> reputationScoreDatas;
    FIELDS(reputationScoreDatas)

    const ReputationScoreData* TryGetReputationScore(ReputationType type) const; // null when there is none
};

GAME_ENUM(DestinationType, int, BusStop, RestStop, Destiantion)

struct TimedDestinationItem {
    DestinationType destinationType = DestinationType::BusStop;
    float time = 0.0f; // seconds that the way there may take
    RECORD(TimedDestinationItem, destinationType, time)
};

// The data asset "Ride/Times".
class TimedDestinationData : public engine::DataAsset {
    DATA_ASSET(TimedDestinationData, DataAsset)

public:
    std::vector<TimedDestinationItem> destinationItems;
    FIELDS(destinationItems)

    static float GetTime(DestinationType type); // 0 when nobody counts it
};

} // namespace gameflow
