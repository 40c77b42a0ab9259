#pragma once
// JobHandOver: turns a job into the description of its ride. Every way from a job into the ride goes through here, so
// that none forgets a part of it.
//
//   if (JobHandOver::DescribeQuickJob(job, *GameData::Load())) {
//       MainMenuController::GetInstance()->LoadGameScene();
//   }

#include "game/gameflow/GameData.h"
#include "game/jobs/records/JobOrder.h"

namespace gameflow {

struct CheckPointSaveDataItem;

class JobHandOver {
public:
    // With the bus that the job lends. When that isn't in the catalogue it is logged, and the description stays as it
    // was.
    static bool DescribeQuickJob(const jobs::JobLevelData& job, GameData& ride);

    // A newcomer's first ride, which is made by hand.
    static bool DescribeTutorial(GameData& ride);

    // What it earns depends on the bus and on the price of its tickets: see Fares. False for a bus that isn't there.
    static bool DescribeContract(const jobs::JobOrder& order, GameData& ride, GameType type = GameType::Job);

    // A ride that was left after its passengers had got in can be gone on with, as long as its bus is there: from where
    // it was left, for the same pay.
    static const CheckPointSaveDataItem* TryGetLeftRide();
    static bool DescribeLeftRide(GameData& ride);

    // The part that all kinds of jobs share: bus, cities, stands, weather and clock. After BeginRide.
    static void OnJobStart(const jobs::JobLevelData& job, const garage::VehicleBuildSaveData& build, GameData& ride);

    // The ride leads over the tiles of this curated level, between its own cities if it has some. False, and nothing
    // changes, when the level can't be ridden any more.
    static bool TrySetCuratedRoute(int indexData, GameData& ride);

private:
    static void SetStands(const jobs::JobLevelData& job, PlayableRouteData& route);
    static void BindEnvironment(const jobs::JobLevelData& job, GameData& ride);
    static void Report(const jobs::JobLevelData& job, const GameData& ride);
};

} // namespace gameflow
