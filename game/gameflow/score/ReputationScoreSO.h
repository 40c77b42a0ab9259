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

} // namespace gameflow
