#include "game/facilities/StopEvents.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/world/ids/MapItemTypes.h"
#include "tests/game/StoredRecords.h"
#include "tests/game/career/CareerTest.h"

#include <gtest/gtest.h>

namespace gameflow {
namespace {

using world::TerrainID;

TEST(GameData, ARideBeginsWithoutWhatTheLastOneLeft) {
    GameData& data = *GameData::Load();
    data.BeginRide();
    data.playableRouteData.source = TerrainID::Chennai;
    data.passengerCount = 12;
    data.rideDuration = 600;
    data.HandOver();

    // What the ride does to it.
    data.levelRewardData.extraIncome = 500;
    data.rideDuration += 120;
    data.playableRouteData.source = TerrainID::Salem;
    data.playableRouteData.needToVisitRestStop = false;
    data.vehicleSpawnData.spawnFrom = SpawnFrom::GameDataAndCheckPointSaveData;

    data.RestartRide();
    EXPECT_EQ(data.levelRewardData.extraIncome, 0);
    EXPECT_EQ(data.rideDuration, 600);
    EXPECT_EQ(data.playableRouteData.source, TerrainID::Chennai);
    EXPECT_EQ(data.passengerCount, 12);
    EXPECT_TRUE(data.HasRestStop());

    data.BeginRide();
    EXPECT_FALSE(data.playableRouteData.IsSourceSet());
    EXPECT_EQ(data.passengerCount, 0);
    EXPECT_EQ(data.vehicleSpawnData.spawnFrom, SpawnFrom::GameData);
    EXPECT_EQ(data.liveryType, garage::CustomizationType::None);
    EXPECT_EQ(data.curatedSOIndex, -1);
}

using CheckPoint = career::CareerTest;

TEST_F(CheckPoint, OfTheFirstVersionStillLeadsBackToItsRide) {
    tests::PutStoredRecord("CheckPointSaveData2024");
    Restart();
    const auto& ride = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    ASSERT_TRUE(ride);
    EXPECT_TRUE(ride->isSaveDataAvailable);
    EXPECT_EQ(ride->destinationTerrain, TerrainID::Bengaluru);
    EXPECT_GT(ride->passengerCount, 0);
    ASSERT_TRUE(ride->job);
    EXPECT_EQ(ride->job->quickJobContractorName, "Peacock Lines");
}

} // namespace
} // namespace gameflow
