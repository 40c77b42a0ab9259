#pragma once
// CheckPointSaveData: where the last ride was left, so that it can be gone on with.

#include "game/foundation/saving/SaveRecord.h"
#include "game/gameflow/RideTypes.h"
#include "game/gameflow/ride/RoadEventPlan.h"
#include "game/gameflow/score/RideSoFar.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/world/ids/WorldIds.h"

#include <memory>
#include <optional>
#include <string>

namespace gameflow {

struct CheckPointSaveDataItem {
    static constexpr int currentVersion = 1;

    world::TerrainID destinationTerrain = world::TerrainID::None;
    world::ResourceID destinationResource = world::ResourceID::None;
    world::TerrainID currentTerrain = world::TerrainID::None;
    world::TerrainID sourceTerrain = world::TerrainID::None;
    std::string currentGeneratedTerrainID;
    std::string currentLayout;           // how that tile lay; empty in records from before it was kept
    int currentLaneCheckPointIndex = -1; // in records from before there were poses
    int checkPointWaypointLocalId = -1;  // the kind of waypoint in bits 24 and up, and its index on the tile
    bool hasCheckPointPose = false;
    float checkPointPosX = 0.0f;
    float checkPointPosY = 0.0f;
    float checkPointPosZ = 0.0f;
    float checkPointForwardX = 0.0f;
    float checkPointForwardY = 0.0f;
    float checkPointForwardZ = 0.0f;
    int saveVersion = 0;
    bool isSaveDataAvailable = false; // there is a ride to go on with
    std::string jobID;
    GameType gameType = GameType::Job;
    std::shared_ptr<jobs::JobLevelData> job; // none in records from before it could be gone on with
    std::string busID;                       // the player's own; empty for one that is lent
    int ticketPrice = 0;                     // of a contract; 0 is the best one, as in records from before it was kept
    float levelEndReward = 0.0f;             // what that was agreed to pay; 0 in records from before it was kept
    int passengerCount = 0;                  // on board
    float extraIncome = 0.0f;                // earned so far
    int moneySpentedInToll = 0;
    int moneySpentedInWeightCheck = 0;
    bool isTollPaid = false; // and the boom not passed yet
    RideSoFar soFar;
    std::optional<RoadEventPlan> roadEvents; // none in records from before there were any

    // Whether a bus at this place was on the tile with this middle: the next one is noticed a moment after its edge.
    static bool IsOnTile(engine::Vector3 place, engine::Vector3 middle);

    engine::Vector3 GetPosition() const { return {checkPointPosX, checkPointPosY, checkPointPosZ}; }
    engine::Quaternion GetRotation() const {
        return engine::Quaternion::LookRotation({checkPointForwardX, 0.0f, checkPointForwardZ});
    }

    RECORD(CheckPointSaveDataItem, destinationTerrain, destinationResource, currentTerrain, sourceTerrain,
           currentGeneratedTerrainID, currentLayout, currentLaneCheckPointIndex, checkPointWaypointLocalId,
           hasCheckPointPose, checkPointPosX, checkPointPosY, checkPointPosZ, checkPointForwardX, checkPointForwardY,
           checkPointForwardZ, saveVersion, isSaveDataAvailable, jobID, gameType, job, busID, ticketPrice,
           levelEndReward, passengerCount, extraIncome, moneySpentedInToll, moneySpentedInWeightCheck, isTollPaid,
           soFar, roadEvents)
};

struct CheckPointSaveData : foundation::SaveRecord<CheckPointSaveData> {
    static constexpr RecordFile file{Slot::CheckPointSaveData, 2024, "no ride to go on with"};

    std::shared_ptr<CheckPointSaveDataItem> checkPointSaveDataItem; // none before the first ride
    RECORD(CheckPointSaveData, checkPointSaveDataItem)

    void Check(foundation::RecordCheck& check);
};

} // namespace gameflow
