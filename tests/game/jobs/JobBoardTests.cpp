// What a player does on the job board.

#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/JobHandOver.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/services/ads/AdController.h"
#include "tests/game/career/CareerTest.h"
#include "tests/game/ui/Player.h"

#include <set>

using namespace player;
using gameflow::BundleSceneLoader;
using gameflow::GameData;
using world::TerrainID;

namespace jobs {
namespace {

class JobBoard : public career::CareerTest {
protected:
    JobBoard() {
        career::PreparePlayer();
        GameData::Load()->BeginRide();
        OpenMenu();
    }
    ~JobBoard() override {
        services::AdController::Instance()->hasAds = true;
        Time::SetScale(1.0f);
    }

    static void OpenMenu() {
        Scenes::Load("menu");
        World::Step();
        BundleSceneLoader::Create();
        Wait();
    }

    static const std::vector<JobLevelData>& GetBoard() { return JobSaveData::Instance()->quickJobsData; }
    static bool IsRideLoading() { return BundleSceneLoader::GetInstance()->IsLoadingScreenOpen(); }
};

} // namespace

TEST_F(JobBoard, OffersFourRidesAndTakesThePlayerToOne) {
    Tap("Jobs");
    const auto cards = Scenes::FindAll<menus::NewJobCard>();
    ASSERT_EQ(cards.size(), 4u);
    std::set<TerrainID> cities;
    float lastPay = 0.0f;
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const JobLevelData& job = GetBoard()[i];
        EXPECT_EQ(job.distanceType, static_cast<DistanceType>(i));
        EXPECT_GT(job.reward, lastPay);
        lastPay = job.reward;
        cities.insert({job.sourceID, job.destinationID});
        EXPECT_TRUE(Sees(menus::NewJobCard::GetRoute(job)));
        EXPECT_TRUE(Sees(foundation::CashFormatUtility::ToCashFormat(job.reward)));
        const garage::VehicleSeatsSO* seats = nullptr;
        ASSERT_TRUE(garage::GarageInfo::Get().vehicleSeatsInfo->TryGetVehicleSeatsSO(job.quickJobTruck, seats));
        EXPECT_GE(job.GetPassengerCount(), 4);
        EXPECT_LE(job.GetPassengerCount(), seats->GetTotalSeats());
    }
    EXPECT_GE(cities.size(), 6u);

    const JobLevelData job = GetBoard()[2];
    Tap(menus::NewJobCard::GetRoute(job));
    EXPECT_TRUE(Sees(Format("{0} passengers", job.GetPassengerCount())));
    EXPECT_TRUE(Sees(job.quickJobContractorName));
    Tap("Take Job");
    EXPECT_TRUE(IsRideLoading());
    const GameData& ride = *GameData::Load();
    EXPECT_EQ(ride.jobID, job.id);
    EXPECT_EQ(ride.playableRouteData.destination, job.destinationID);
    EXPECT_EQ(ride.passengerCount, job.GetPassengerCount());
    EXPECT_EQ(ride.rideDuration, job.durationInSeconds);
    EXPECT_EQ(ride.levelRewardData.baseCash, job.reward);
}

} // namespace jobs
