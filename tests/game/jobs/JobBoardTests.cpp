// What a player does on the job board.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/places/CityInfo.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/contracts/ContractJobGenerationSystem.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/custom/CustomRide.h"
#include "game/jobs/economy/Fares.h"
#include "game/jobs/generation/RegionJobPoolBuilder.h"
#include "game/jobs/generation/RideForecast.h"
#include "game/jobs/quick/CuratedQuickJobs.h"
#include "game/jobs/quick/QuickJobMaker.h"
#include "game/jobs/records/JobOrder.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/jobs/JobStart.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/jobs/custom/CustomModeMenu.h"
#include "game/menus/jobs/ticket/BusSelectionCardUI.h"
#include "game/menus/jobs/ticket/CompetitorInfoCard.h"
#include "game/menus/jobs/ticket/SmallDriverCard.h"
#include "game/menus/jobs/ticket/TicketCostController.h"
#include "game/menus/showroom/TruckDetailsDisplayCard.h"
#include "game/services/ads/AdController.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/world/regions/RegionSO.h"
#include "tests/game/menus/MenuTest.h"

#include <array>
#include <functional>
#include <set>

using namespace player;
using gameflow::BundleSceneLoader;
using gameflow::GameData;
using world::TerrainID;

namespace jobs {
namespace {

// Plays the menus by tapping on texts and reads the outcome from the saved boards and GameData.
// GetBoard and GetContracts return the live lists, so a change made there is what the menus see
// next. A reference or iterator into them mustn't be used after OpenMenu, which may replace jobs;
// tests that need a job for longer copy it.
class JobBoard : public menus::MenuTest {
protected:
    static void OpenBoard() { Tap("Jobs"); }
    // A job that the player has heard of: its ticket.
    static void TakeJob(const JobLevelData& job) {
        Tap(menus::NewJobCard::GetRoute(job));
        Tap("Take Job");
    }

    // Through its ticket, at the price that it begins with, and the confirmation.
    static void TakeContract() {
        Tap("Take Job");
        Tap("Confirm");
        Tap("Start Trip");
    }

    // Several jobs may lead the same way.
    static void TapCard(const std::string& id) {
        // Finds the card by its ID instead of its route. If no card has it, nothing is tapped and
        // no error is raised here.
        for (const auto& card : Scenes::FindAll<menus::NewJobCard>()) {
            if (card->GetJob().id == id) {
                Input::InjectTap(GetMiddle(*card));
            }
        }
        Wait();
    }

    static std::vector<JobLevelData>& GetBoard() { return JobSaveData::Instance()->quickJobsData; }
    static std::vector<JobLevelData>& GetContracts() { return JobSaveData::Instance()->jobLevelDatas; }
    // Compares the whole list of classes, so a contract that allows Economy and Comfort would
    // count for neither.
    static auto CountContracts(garage::BusType type) {
        return std::ranges::count(GetContracts(), std::vector{type}, &JobLevelData::vehicleType);
    }
    // Doesn't raise the number of buses allowed. One fits from the start; a test that gives a
    // second one has to make room first.
    static std::string GiveBus(garage::VehicleID id) {
        engine::Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
        std::string uniqueID;
        EXPECT_TRUE(garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), uniqueID));
        return uniqueID;
    }
    // A ride counts as begun as soon as its loading screen is open; no test waits for the road
    // itself.
    static bool IsRideLoading() { return BundleSceneLoader::GetInstance()->IsLoadingScreenOpen(); }
};

} // namespace

TEST_F(JobBoard, OffersFourRidesOfEachLengthAndTakesThePlayerToOne) {
    OpenBoard();
    const std::vector<JobLevelData>& board = GetBoard();
    ASSERT_EQ(board.size(), 16u);
    std::set<TerrainID> cities;
    std::set<std::string> companies;
    for (std::size_t i = 0; i < board.size(); ++i) {
        const JobLevelData& job = board[i];
        // The board is sorted in blocks of four: places 0 to 3 hold the first length, 4 to 7 the
        // second, and place 9 gives 9 / 4 = 2, the third.
        EXPECT_EQ(job.distanceType, static_cast<DistanceType>(i / 4));
        // The braces are a list of two elements, so both ends go in as cities of their own and not
        // as a pair. 16 jobs have 32 ends, of which at least 15 must differ.
        cities.insert({job.sourceID, job.destinationID});
        companies.insert(job.quickJobContractorName);
        const garage::VehicleSeatsSO* seats = nullptr;
        ASSERT_TRUE(garage::GarageInfo::Get().vehicleSeatsInfo->TryGetVehicleSeatsSO(job.quickJobTruck, seats));
        EXPECT_GE(job.GetPassengerCount(), 4);
        EXPECT_LE(job.GetPassengerCount(), seats->GetTotalSeats());
        EXPECT_FALSE(job.isAdJob && i % 4 == 0) << "never the first";
        EXPECT_EQ(job.curatedSOIndex == 3, i == 0) << "one first ride, and it comes first";
    }
    for (std::size_t i = 0; i < board.size(); i += 4) {
        // Together with the check above, the one advertisement job of a block stands at its
        // second, third or fourth place.
        EXPECT_EQ(std::count_if(board.begin() + i, board.begin() + i + 4, std::mem_fn(&JobLevelData::isAdJob)), 1);
    }
    EXPECT_GE(cities.size(), 15u);
    EXPECT_EQ(companies.size(), 5u);

    EXPECT_EQ(Scenes::FindAll<menus::NewJobCard>().size(), 4u) << "those of one length";
    Tap("Long");
    // The block of long rides begins at 8. As the first of a block is never an advertisement job,
    // this finds place 8, whose ride begins without a question. It is copied, since it is still
    // compared after the ride was taken.
    const JobLevelData job = *std::find_if(board.begin() + 8, board.end(), std::not_fn(&JobLevelData::isAdJob));
    EXPECT_TRUE(Sees(foundation::CashFormatUtility::ToCashFormat(job.reward)));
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

// How long a way counts follows from the cities on it, and it is the same way back.
TEST_F(JobBoard, WaysAreAsLongAsTheCitiesBetweenTheirEnds) {
    const auto map = foundation::ContainerImpl::GetInstance()->Resolve<world::RouteInfo>();
    const JobBandTable& bands = ContractJobConfigSO::Get().bandTable;
    std::map<std::pair<world::TerrainID, world::TerrainID>, int> tiles;
    std::map<DistanceType, int> lengths;
    // Each way of the pool is measured a second time by the hop graph, and both must agree on the
    // band. The number of tiles must lie in that band too.
    for (const QuickJobPoolEntry& way : RegionJobPoolBuilder::Build(*map, bands)) {
        int cityHops = 0;
        DistanceType band{};
        EXPECT_TRUE(JobCityHopGraph::TryMeasure(*map, way.source, way.destination, cityHops, band));
        EXPECT_EQ(way.band, band);
        EXPECT_TRUE(bands.TryGetBand(band)->Contains(way.noOfTerrains));
        tiles[{way.source, way.destination}] = way.noOfTerrains;
        ++lengths[band];
    }
    for (const auto& [cities, count] : tiles) {
        // A missing way back is created here as 0 and so fails against the count. Inserting during
        // the loop is allowed, as a std::map keeps its iterators valid. The inner parentheses keep
        // the macro from splitting its arguments at the comma in the braces.
        EXPECT_EQ(count, (tiles[{cities.second, cities.first}]));
    }
    for (const auto length : EnumValues<DistanceType>()) {
        // Twice the four that a board shows of each length, so that a played job can be replaced
        // by another way.
        EXPECT_GE(lengths[length], 8) << ToText(length);
    }
    EXPECT_FALSE(tiles.contains({world::TerrainID::Salem, world::TerrainID::Salem}));
}

// All that a quick job says about its ride, as a text.
static std::string Print(const GameData& ride) {
    // One text lets a single comparison cover many fields, and a failure shows both rides in full.
    // Records behind pointers are printed by their content, or by whether they are set, as
    // addresses may differ between equal rides. A field that is missing here isn't watched, so a
    // new one in GameData that a ride must reset belongs here too.
    const gameflow::PlayableRouteData& route = ride.playableRouteData;
    const gameflow::SpawnData& bus = ride.vehicleSpawnData;
    const gameflow::LevelRewardData& pay = ride.levelRewardData;
    return Format("{0} {1} {2} {3} {4} | ", ToText(route.source), ToText(route.destination), route.totalDistance,
                  route.noOfTerrains, ToText(route.distanceType)) +
           Format("{0} {1} {2} {3} {4} | ", ToText(route.sourceResourceID), ToText(route.destinationResourceID),
                  ToText(route.spawnResourceID), route.needToVisitRestStop, route.needToSpawnFromDepot) +
           Format("{0} {1} {2} | ", ToText(route.routeLoadTypeData.loadType), route.routeLoadTypeData.useSaveData,
                  route.routeLoadTypeData.terrainGenData != nullptr) +
           Format("{0} {1} '{2}' {3} {4} | ", ToText(bus.truckType), ToText(bus.spawnFrom), bus.uniqueID,
                  ToText(bus.truckBuildSaveData->truckID), bus.truckCustomizationPreset->customizationOptions.size()) +
           Format("{0} {1} {2} {3} | ", pay.baseCash, pay.extraIncome, pay.rewardSkillPoints,
                  pay.isNoFinesPayablePassEquipped) +
           Format("{0} {1} {2} {3} {4} | ", ride.jobID, ToText(ride.jobType), ToText(ride.gameMode),
                  ToText(ride.gameType), ToText(ride.eventManagerEnum)) +
           Format("{0} {1} {2} {3} {4} {5} | ", ride.passengerCount, ride.ticketPrice, ride.levelEndReward,
                  ride.levelEndRewardGross, ride.levelEndRewardNet, ride.rideDuration) +
           Format("{0} {1} {2}", ride.rideEnvironmentPlan->startHour, ride.rideEnvironmentPlan->weatherSeed,
                  ToText(ride.environmentInputData.environmentWeatherPreset));
}

// Describes the same job twice into the one GameData, the second time over the leftovers of other
// kinds of rides. Equal texts mean that DescribeQuickJob sets or clears each of these fields
// itself. The start hour and the weather seed are in the text as well, so the same job has to get
// the same ones again.
TEST_F(JobBoard, ARideOwesNothingToTheOneBefore) {
    GameData& ride = *GameData::Load();
    const JobLevelData job = GetBoard()[1];
    ASSERT_TRUE(gameflow::JobHandOver::DescribeQuickJob(job, ride));
    const std::string fresh = Print(ride);

    // Values that an online, custom, tutorial or continued ride could leave behind. A field that
    // DescribeQuickJob forgets keeps its value from here and shows up in the text.
    ride.gameMode = gameflow::GameMode::Online;
    ride.gameType = gameflow::GameType::Custom;
    ride.eventManagerEnum = gameflow::EventManagerEnum::Tutorial;
    ride.ticketPrice = 99;
    ride.levelEndReward = ride.levelEndRewardGross = ride.levelEndRewardNet = 1234;
    ride.levelRewardData.extraIncome = 500;
    ride.levelRewardData.isNoFinesPayablePassEquipped = true;
    ride.vehicleSpawnData.uniqueID = "another bus";
    ride.vehicleSpawnData.spawnFrom = gameflow::SpawnFrom::GameDataAndCheckPointSaveData;
    ride.playableRouteData.spawnResourceID = world::ResourceID::Bus_Depot_1;
    ride.playableRouteData.routeLoadTypeData.loadType = gameflow::RouteLoadType::UseCustomTerrainGenRouteFromGameData;
    ASSERT_TRUE(gameflow::JobHandOver::DescribeQuickJob(job, ride));
    EXPECT_EQ(Print(ride), fresh);
}

TEST_F(JobBoard, IsOpenForWhoComesHomeFromOneOfHisFirstRides) {
    // The words tell where the player is: lengths belong to quick jobs, classes to contracts, and
    // the third is seen in the yard. With 20 finished rides the board still opens by itself, with
    // 21 it doesn't.
    for (const auto& [rides, kind, words] : {std::tuple{2, JobType::Quick, "Very long"},
                                             {20, JobType::Freight, "Economy"},
                                             {21, JobType::Quick, "Buy a bus"}}) {
        career::PlayerData::Instance()->noOfTripFinishCount = rides;
        career::PlayerData::Save();
        GameData::Load()->jobType = kind;
        // Has to be set before OpenMenu, and again for each case, for it is what says that he
        // comes from a job.
        menus::NewJobMenu::s_JobPlayed = true;
        OpenMenu();
        Wait(1.5); // he sees the yard first
        EXPECT_TRUE(Sees(words)) << rides;
        if (rides < 21) {
            PressBack();
            EXPECT_TRUE(Sees("Buy a bus")) << "the yard lies behind it";
        }
    }
}

// The button that takes a job appears where the one that opens the board was.
TEST_F(JobBoard, AnImpatientFingerTakesNoJob) {
    // Remembered while the yard is shown, as the button is gone once the board is open. The four
    // taps then hit the same spot within 0.4 seconds.
    const Vector2 place = GetMiddle(*Find("Jobs"));
    for (int i = 0; i < 4; ++i) {
        Input::InjectTap(place);
        Wait(0.1);
    }
    // After a pause the button must work, so taps may only be ignored for a short while after the
    // board opens.
    Wait();
    EXPECT_TRUE(Sees("Take Job"));
    EXPECT_FALSE(IsRideLoading());
    Tap("Take Job");
    EXPECT_TRUE(IsRideLoading());
}

TEST_F(JobBoard, WhoLeftARideHearsThatTheNextOneEndsIt) {
    GiveBus(garage::VehicleID::KARO_Deluxe);
    const auto left = std::make_shared<gameflow::CheckPointSaveDataItem>();
    left->isSaveDataAvailable = left->hasCheckPointPose = true;
    // A copy with a destination of its own, so the city in the warning has to come from the ride
    // that was left and not from the contract about to be taken.
    left->job = std::make_shared<JobLevelData>(JobSaveData::Instance()->quickJobsData.front());
    left->job->destinationID = TerrainID::Salem;
    gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem = left;
    OpenMenu();
    OpenBoard();
    TakeContract();
    EXPECT_TRUE(Sees("Your ride to Salem still waits for you."));
    // Leads back to the confirmation, where Start Trip is still there to be tapped. Only Drive
    // gives up the waiting ride.
    Tap("Cancel");
    EXPECT_FALSE(IsRideLoading());
    Tap("Start Trip");
    Tap("Drive");
    EXPECT_TRUE(IsRideLoading());
}

TEST_F(JobBoard, TheRingBeginsOnWhoDrivesAlsoWhereNoAdvertisementComesFirst) {
    GiveBus(garage::VehicleID::KARO_Deluxe);
    for (const int needsAd : {0, 1}) {
        SCOPED_TRACE(needsAd);
        // With 1 an advertisement is still owed from the last ride. The focus must end up on the
        // same card in both cases.
        StoredSettings::SetInt("EndScreenAd", needsAd);
        OpenMenu();
        OpenBoard();
        Tap("Take Job");
        Tap("Confirm");
        Press(Key::LeftShift); // but the game knows now what he holds
        Wait(1);
        const engine::Ref<Selectable> focus = ui::FocusArea::GetFocus();
        EXPECT_TRUE(focus && focus->GetComponent<menus::SmallDriverCard>());
    }
}

TEST_F(JobBoard, AContractAllowsMoreThanTheWayTakes) {
    const std::string bus = GiveBus(garage::VehicleID::KARO_Deluxe);
    OpenMenu();
    JobLevelData job = GetContracts().front();
    // If the ride simply took over these 60 seconds, the check below would read 60 + 120 >
    // forecast + 90 and pass only for a forecast under 90 seconds.
    job.durationInSeconds = 60.0f; // it leads through hills
    menus::TakeOrder(*ui::GetScreenController(menus::menuScreens), {.job = job, .busID = bus}, {});
    constexpr float toStand = 120.0f, lost = 90.0f; // seconds
    // The ride's time may fall short of the forecast by less than 120 - 90 = 30 seconds.
    EXPECT_GT(GameData::Load()->rideDuration + toStand, ForecastDriving(job) + lost);
}

TEST_F(JobBoard, ARefusedRouteWritesNothing) {
    // A reference into the live board, changed before the board is opened, so that its card and
    // ticket already show the impossible route.
    JobLevelData& job = GetBoard()[0];
    job.destinationID = TerrainID::Udaipur; // which no road leads to yet
    job.isAdJob = true;                     // nobody watches one for this
    OpenBoard();
    TakeJob(job);
    Tap("Yes");
    EXPECT_TRUE(Sees("This route can't be driven right now. Please pick another job."));
    EXPECT_FALSE(IsRideLoading());
    // Neither the ride nor the stored ID of the played job may name the refused one, or the next
    // visit to the menu would treat it as driven.
    EXPECT_EQ(GameData::Load()->jobID, "");
    EXPECT_FALSE(StoredSettings::HasKey("QuickJobID"));
    Tap("Ok");
    // Begins behind the spoiled first job and passes over advertisement jobs, so that the ride
    // must start at once.
    TakeJob(*std::find_if(GetBoard().begin() + 1, GetBoard().end(), std::not_fn(&JobLevelData::isAdJob)));
    EXPECT_TRUE(IsRideLoading());
}

// After a ride that ended without its advertisement, and for a job that pays for one.
TEST_F(JobBoard, OnlyAJobThatPaysForAnAdvertisementWaitsForIt) {
    // Whether the job pays for an advertisement, whether there is one to show, and whether the
    // ride begins. Only the last case doesn't: a job that pays for an advertisement which nobody
    // can show.
    struct Case {
        bool isAdJob;
        bool hasAds;
        bool begins;
    };
    for (const Case& each :
         {Case{false, true, true}, Case{false, false, true}, Case{true, true, true}, Case{true, false, false}}) {
        SCOPED_TRACE(Format("ad job {0}, advertisements {1}", each.isAdJob, each.hasAds));
        menus::NewJobMenu::s_JobPlayed = false;
        OpenMenu();
        // Starts from an empty ride in each pass. Otherwise the fourth case would still find the
        // job ID of the third, where it expects none.
        GameData::Load()->BeginRide();
        // A plain job gets an advertisement that is owed from the last ride, so a question has to
        // be answered with Yes in all four cases.
        StoredSettings::SetInt("EndScreenAd", each.isAdJob ? 0 : 1);
        services::AdController::Instance()->hasAds = each.hasAds;
        const JobLevelData& job = *std::ranges::find(GetBoard(), each.isAdJob, &JobLevelData::isAdJob);
        OpenBoard();
        TakeJob(job);
        EXPECT_FALSE(IsRideLoading());
        Tap("Yes");
        constexpr double pause = 0.1;
        // Waits in steps of 0.1 seconds for as long as an advertisement lasts and half a second
        // more, and stops early once the ride loads. If it never does, the loop ends by itself and
        // the checks decide.
        for (double left = services::AdController::adSeconds + 0.5; left > 0 && !IsRideLoading(); left -= pause) {
            Wait(pause); // some are held back, and the ride begins at once
        }
        EXPECT_EQ(IsRideLoading(), each.begins);
        EXPECT_EQ(GameData::Load()->jobID, each.begins ? job.id : "");
    }
}

TEST_F(JobBoard, WhoTakesAPlainJobHearsOfABetterOne) {
    career::PlayerData::Instance()->isFirstTime = false; // the first ride is chosen for him
    // Copied before the ride begins. It is the first advertisement job on the board, and it's the
    // one that the offer must lead to.
    const JobLevelData premium = *std::ranges::find(GetBoard(), true, &JobLevelData::isAdJob);
    EXPECT_GT(premium.reward, premium.preAdReward);
    OpenBoard();
    Tap("Show me the board");
    // The first job is never an advertisement job, so taking it has to bring up the offer of the
    // better one.
    TakeJob(GetBoard()[0]);
    ASSERT_TRUE(Sees("Don't Leave Money Behind!"));
    Tap("Take Premium Job");
    Wait(services::AdController::adSeconds + 0.5);
    EXPECT_EQ(GameData::Load()->jobID, premium.id);
    EXPECT_TRUE(IsRideLoading());
}

TEST_F(JobBoard, OnlyThePlayedJobMakesRoomForAnother) {
    const auto print = [](const std::vector<JobLevelData>& board) {
        std::vector<std::string> cards;
        for (const JobLevelData& card : board) {
            cards.push_back(Format("{0} {1} {2}", card.id, card.reward, card.isAdJob));
        }
        return cards;
    };
    // The two places are worked out once, before the first pass. The second still holds in its own
    // pass, because a replaced card keeps the isAdJob of the one before it.
    for (const std::size_t played :
         {2u,
          static_cast<unsigned>(std::ranges::find(GetBoard(), true, &JobLevelData::isAdJob) - GetBoard().begin())}) {
        // The distance isn't part of the printed text, so it may be counted anew after the
        // restart, but the board mustn't be thrown away for it.
        GetBoard()[played].distanceInMeters += 3000.0f; // as an older version counted it
        JobSaveData::Save();
        const std::vector<JobLevelData> before = GetBoard();
        Restart();
        OpenMenu();
        EXPECT_EQ(print(GetBoard()), print(before)) << "a restart changes nothing";
        // These two settings tell the menu which job was played and that it is to be replaced.
        // Without them the OpenMenu above has left the board alone.
        StoredSettings::SetText("QuickJobID", before[played].id);
        StoredSettings::SetInt("RefreshJob", 0);
        OpenMenu();
        ASSERT_EQ(GetBoard().size(), before.size());
        EXPECT_NE(GetBoard()[played].id, before[played].id);
        EXPECT_EQ(GetBoard()[played].distanceType, before[played].distanceType);
        EXPECT_EQ(GetBoard()[played].isAdJob, before[played].isAdJob);
        // Puts the old card back into a copy of the new board. If the two texts are equal then, no
        // other place has changed.
        auto rest = GetBoard();
        rest[played] = before[played];
        EXPECT_EQ(print(rest), print(before));
    }
}

// As after another version of the game, or in another region.
TEST_F(JobBoard, ABoardThatCantBePlayedIsMadeAnew) {
    // Each fault alone has to be enough to make a new board. The last one leaves the jobs as they
    // are and changes only the stored signature of the lengths.
    const std::pair<const char*, std::function<void()>> faults[] = {
        {"a length that the way doesn't have", [] { GetBoard()[0].noOfTerrains = 11; }},
        {"a company that lends nothing", [] { GetBoard()[5].quickJobContractorName = "Nobody"; }},
        {"another region", [] { GetBoard()[7].destinationID = TerrainID::Delhi; }},
        {"a board of one job a length", [] { GetBoard().resize(4); }},
        {"other lengths", [] { StoredSettings::SetText("QuickJobBandSignature", "those of last year"); }}};
    for (const auto& [what, spoil] : faults) {
        SCOPED_TRACE(what);
        // None of the faults touches place 2. A new ID there shows that the whole board was made
        // again and not just the faulty card.
        const std::string before = GetBoard()[2].id;
        spoil();
        JobSaveData::Save();
        Restart();
        OpenMenu();
        EXPECT_EQ(GetBoard().size(), 16u);
        EXPECT_NE(GetBoard()[2].id, before);
    }
}

TEST_F(JobBoard, AClassThatNobodyLendsMakesNoHoles) {
    const auto config = Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs");
    const auto map = foundation::ContainerImpl::GetInstance()->Resolve<world::RouteInfo>();
    // Leaves only a class that no bus has. The maker then falls back to Economy instead of leaving
    // places empty.
    const auto before = std::exchange(config->busTypeWeights, {{garage::BusType::None, 1.0f}});
    for (const JobLevelData& job : QuickJobMaker(*config, *map).GetNewQuickJobs(CuratedQuickJobExtension())) {
        EXPECT_EQ(job.vehicleType, std::vector{garage::BusType::Economy});
    }
    // Four jobs are too few and would normally be replaced, but with such weights the menu must
    // keep them rather than end up with an even poorer board.
    GetBoard().resize(4);
    JobSaveData::Save();
    OpenMenu();
    EXPECT_EQ(GetBoard().size(), 4u) << "the old board stays until the weights are right";
    // The menu reads this same config object, so the weights have to be put back for the next
    // check and for later tests. An ASSERT that ended the test further up would leave them
    // changed.
    config->busTypeWeights = before;
    OpenMenu();
    EXPECT_EQ(GetBoard().size(), 16u);
}

TEST_F(JobBoard, ALongBoardShowsTheLengthThatThePlayerChoseLast) {
    career::PlayerData::Instance()->isFirstTime = false;
    const auto countTickets = [] { return Scenes::FindAll<menus::NewJobCard>().size(); };
    OpenBoard();
    EXPECT_TRUE(Sees("How far do you want to drive?"));
    Tap("Long Route");
    EXPECT_FALSE(Sees("How far do you want to drive?"));
    EXPECT_EQ(countTickets(), 4u);
    Tap("Medium");
    PressBack();
    OpenBoard();
    EXPECT_EQ(countTickets(), 4u);
    // Place 4 is the first of the second length, so Medium is still chosen after the board was
    // closed and opened again.
    EXPECT_TRUE(Sees(menus::NewJobCard::GetRoute(GetBoard()[4])));
    Tap("All");
    EXPECT_EQ(countTickets(), 16u);
}

TEST_F(JobBoard, TabsWithoutJobsSayWhy) {
    OpenBoard();
    Tap("Drivers");
    EXPECT_TRUE(Sees("No drivers yet"));
    EXPECT_FALSE(Sees("Take Job"));
    Press(Key::Enter); // brings the ring
    // The first Enter only makes the ring appear; this one presses the button under it, which must
    // lead from the empty tab back to the jobs.
    Press(Key::Enter);
    EXPECT_FALSE(Sees("No drivers yet")) << "its button leads nowhere";
    EXPECT_TRUE(Sees("Take Job"));
}

TEST_F(JobBoard, AContractSaysWhatItNeeds) {
    // A quick job turned into a contract, which saves filling in the route and the pay by hand. He
    // owns no bus here, so neither requirement can be met.
    JobLevelData contract = GetBoard()[0];
    contract.jobType = JobType::Freight;
    contract.vehicleType = {garage::BusType::Comfort};
    contract.jobRequirementInfo.emplace();
    contract.jobRequirementInfo->busType = garage::BusType::Comfort;
    contract.jobRequirementInfo->requirementTypeWithState = {{JobRequirementType::BusClass, false, ""},
                                                             {JobRequirementType::Rating, false, "2.5"}};
    JobSaveData::Instance()->jobLevelDatas = {contract, contract}; // a single one would be replaced
    OpenBoard();
    Tap("Contracts");
    EXPECT_TRUE(Sees("Rating 2.5"));
    EXPECT_FALSE(Sees("Take Job"));
    Tap("What it needs");
    EXPECT_TRUE(Sees("You Don't own a bus"));
    EXPECT_FALSE(IsRideLoading());
    // The showroom must open with the class that the contract asks for, so a bus of another class
    // isn't on show.
    Tap("Go to Showroom");
    EXPECT_TRUE(Sees("Strider Comfort"));
    EXPECT_FALSE(Sees("Taro Town")) << "is no Comfort bus";
}

TEST_F(JobBoard, WhatABusLacksIsSoldWhereItsLockedCardLeads) {
    // Makes room for the second bus. Both are of the class that the contract wants, so the class
    // is no longer what is missing.
    garage::GarageSaveData::AddNumberOfTruckCanBuyCount();
    const std::string expensive = GiveBus(garage::VehicleID::SELO_AC_Semi_Sleeper);
    GiveBus(garage::VehicleID::SELO_Non_AC_Semi_Sleeper);
    OpenMenu();
    JobLevelData contract = GetContracts().front();
    contract.sourceID = TerrainID::Chennai; // a way of its own: that of the board's first contract is drawn
    contract.destinationID = TerrainID::Mangaluru;
    contract.distanceType = DistanceType::VeryLong;
    contract.noOfTerrains = 9;
    contract.vehicleType = {garage::BusType::Comfort};
    contract.jobRequirementInfo.emplace();
    contract.jobRequirementInfo->busType = garage::BusType::Comfort;
    contract.jobRequirementInfo->amenityType = garage::AmenityType::WiFi;
    contract.jobRequirementInfo->requirementTypeWithState = {{JobRequirementType::Amenities, true, "WiFi"}};
    // This stored message is out of date, as he has such buses by now. The ticket must work out
    // what is lacking at present and name the amenity instead.
    contract.jobRequirementInfo->message = "Need Comfort Bus to Drive This Job"; // he hadn't one when it came
    GetContracts() = {contract, contract};
    OpenBoard();
    Tap("Contracts");
    Tap("What it needs");
    EXPECT_TRUE(Sees("Need " + jobs::GetPlainName("WiFi") + " to Drive This Job"));
    Tap("Buy Amenities");
    const auto amenities = Scenes::FindFirst<menus::AmenitiesUpgradeScreen>();
    ASSERT_TRUE(amenities);
    // Two buses could be upgraded, so the heading shows which one the game picked. The missing
    // amenity has to be the first row, without any searching.
    EXPECT_EQ(amenities->_heading->GetText(), "Vega Semi Sleeper");
    EXPECT_EQ(amenities->_rows->GetComponentInChildren<Label>()->GetText(), jobs::GetPlainName("WiFi"));

    // Frees the place that the next bus takes. The contract then asks for stars instead of an
    // amenity.
    garage::GarageSaveData::DeleteTruckSaveData(expensive);
    GiveBus(garage::VehicleID::KARO_Deluxe);
    contract.jobRequirementInfo->requirementTypeWithState = {{JobRequirementType::Rating, true, "3"}};
    GetContracts() = {contract, contract};
    // The two texts exclude each other: at level 1 the card says how the next slot is reached, at
    // level 2 it shows a price. The pass with the slot for sale has to come last, for the taps
    // below go on from its menu.
    for (const bool isSlotForSale : {false, true}) {
        company::HeadQuartersSaveData::Instance()->currentLevel = isSlotForSale ? 2 : 1;
        company::HeadQuartersSaveData::Save();
        OpenMenu();
        OpenBoard();
        EXPECT_EQ(Sees("2,71,000"), isSlotForSale) // with the office that he lacks
            << "no amenity gives a bus more stars, and another one needs a slot";
        EXPECT_EQ(Sees("Next slot: Master Level 5 (skill)"), !isSlotForSale);
    }
    Tap("What it needs");
    Tap("Upgrade Bus");
    EXPECT_EQ(Scenes::FindFirst<menus::TruckDetailsDisplayCard>()->_vehicleNameText->GetText(), "Vega AC");
}

TEST_F(JobBoard, AnOwnBusOpensContracts) {
    const std::string id = GiveBus(garage::VehicleID::KARO_Deluxe);
    OpenMenu();
    OpenBoard();
    const JobLevelData job = GetContracts().front();
    // Without a lock this gives an empty message. If there is one, the failure prints its text,
    // which says more than a plain false would.
    EXPECT_EQ(ContractLocks::Find(job).value_or(ContractLock()).message, "");
    ASSERT_EQ(job.vehicleType, std::vector{garage::BusType::Economy});
    TakeContract(); // between offices of the home state, which came with the bus
    EXPECT_TRUE(IsRideLoading());
    const GameData& ride = *GameData::Load();
    EXPECT_EQ(ride.jobID, job.id);
    EXPECT_EQ(ride.vehicleSpawnData.uniqueID, id);
    EXPECT_GT(ride.levelEndReward, job.reward) << "50 seats instead of 42";
    EXPECT_GE(ride.levelEndReward, ContractLocks::GetPay(job)) << "less than its card says";
    EXPECT_GT(ride.passengerCount, 20);

    // Starting a ride isn't enough to use a contract up: it stays in the list until AskToReplace
    // is called, and then the next OpenMenu swaps it. The new first one must be open to him too.
    OpenMenu(); // the game was closed before anybody got in
    EXPECT_EQ(std::ranges::count(GetContracts(), job.id, &JobLevelData::id), 1);
    JobSaveData::AskToReplace(job); // as the ride does then
    OpenMenu();
    EXPECT_EQ(std::ranges::count(GetContracts(), job.id, &JobLevelData::id), 0);
    EXPECT_FALSE(ContractLocks::Find(GetContracts().front()));
}

TEST_F(JobBoard, TheTicketsPriceIsThePlayersAndWhatItLeavesIsWhatArrives) {
    GiveBus(garage::VehicleID::TARO_Deluxe_3x2);
    OpenMenu();
    OpenBoard();
    const JobLevelData job = GetContracts().front();
    // Works out the fares apart from the ticket, for the bus that ContractLocks would choose. The
    // screen is then held against these numbers.
    const Fares fares(job, ContractLocks::ChooseBus(job));
    Tap("Take Job");
    const auto cost = Scenes::FindFirst<menus::TicketCostController>();
    EXPECT_TRUE(Sees("Best price"));
    // Up to 170 km a route can count as short and beyond 270 km as long. One of 200 km shows
    // neither line.
    EXPECT_EQ(Sees("Less for a short route"), job.distanceInMeters < 170'000.0f);
    EXPECT_EQ(Sees("More for a long route"), job.distanceInMeters > 270'000.0f);
    // Exactly one of the two demand lines has to be there, never both or none.
    EXPECT_NE(Sees("More for high demand"), Sees("Less for low demand"));
    const Fare best = fares.Get();
    // The price that the slider begins with must leave just what the card promised, so a player
    // who changes nothing isn't disappointed.
    EXPECT_EQ(fares.Get(cost->GetPrice()).left, ContractLocks::GetPay(job)) << "what the card says";
    // Both ends of the slider and two places between them. Each leaves less than the best price
    // does, but even the worst choice never costs him money.
    for (const float value : {0.0f, 0.3f, 0.9f, 1.0f}) {
        cost->_priceSlider->SetValue(value);
        const Fare fare = fares.Get(cost->GetPrice());
        EXPECT_LT(fare.left, best.left);
        EXPECT_GE(fare.left, 0);
        // Each of the bus's 42 seats falls into exactly one of the three groups.
        EXPECT_EQ(fare.seats.guaranteed + fare.seats.maybe + fare.seats.unsold, 42);
        // The parts are simply added, so a cost has to enter with a minus. A new part of the pay
        // must be added here too, or the sum no longer fits.
        EXPECT_EQ(fare.tickets + fare.diesel + fare.way + fare.demand + fare.offices + fare.forAd + fare.lendersPart,
                  fare.left);
    }
    cost->_priceSlider->SetValue(0.4f);
    // From here on this one fare is followed through the ticket, the confirmation and GameData,
    // and the amount must be the same at each stop.
    const Fare fare = fares.Get(cost->GetPrice());
    Wait(2.0); // the pay counts
    EXPECT_TRUE(Sees(foundation::CashFormatUtility::ToCashFormat(fare.left)));
    Tap("Confirm");
    EXPECT_TRUE(Sees(foundation::CashFormatUtility::ToCashFormat(fare.left)));
    Tap("Start Trip");
    EXPECT_EQ(GameData::Load()->levelEndReward, static_cast<float>(fare.left));
    EXPECT_EQ(GameData::Load()->ticketPrice, fare.ticketPrice);
    EXPECT_EQ(GameData::Load()->passengerCount, fare.passengers);
}

TEST_F(JobBoard, TheTicketGoesByTheBusThatIsShownAndTheGarageToo) {
    garage::GarageSaveData::AddNumberOfTruckCanBuyCount();
    GiveBus(garage::VehicleID::SELO_AC_Semi_Sleeper);
    GiveBus(garage::VehicleID::SELO_Non_AC_Semi_Sleeper);
    OpenMenu();
    OpenBoard();
    JobLevelData job = GetContracts().front();
    // Changed in a copy and handed straight to the ticket, so that both buses fit it and the list
    // of contracts stays as it is.
    job.vehicleType = {garage::BusType::Comfort};
    menus::OpenTicket(*ui::GetScreenController(menus::menuScreens), {.job = job});
    Wait();
    const auto buses = Scenes::FindFirst<menus::BusSelectionCardUI>();
    const auto cost = Scenes::FindFirst<menus::TicketCostController>();
    // The rival's price as a share of the best price for the bus on show. If the best price went
    // from 1,000 to 2,000, a rival at 1,100 would have to go to 2,200, and the share would stay
    // 1.1.
    const auto getRivalsShare = [&] {
        return static_cast<float>(cost->_competitors.front()->GetPrice()) /
               static_cast<float>(Fares(job, buses->selectedTruckUniqueId).GetBestPrice());
    };
    const int price = cost->GetPrice();
    const float share = getRivalsShare();
    Input::InjectTap(GetMiddle(*buses->_nextButton));
    Wait();
    EXPECT_NE(cost->GetPrice(), price) << "one of them is cooled";
    EXPECT_NEAR(getRivalsShare(), share, 0.01f);

    // The bus now on show, which isn't the one in the yard. Tapping Garage has to make it the
    // yard's bus, or he would repair the wrong one.
    const std::string worn = buses->selectedTruckUniqueId;
    EXPECT_NE(garage::GarageSaveData::GetHomeScreenBus()->uniqueID, worn);
    // Confirm now stops to ask because of the poor condition. The first time he goes to the garage
    // and comes back, the second time he drives on with the bus as it is.
    garage::GarageSaveData::SetBusCondition(worn, 20.0f); // poor, but it still runs
    Tap("Confirm");
    Tap("Garage");
    EXPECT_EQ(garage::GarageSaveData::GetHomeScreenBus()->uniqueID, worn);
    PressBack();
    Tap("Confirm");
    Tap("Continue");
    Tap("Start Trip");
    EXPECT_TRUE(IsRideLoading());
}

// On cards, there and back, in the first ride and in those of the player's own choice.
TEST_F(JobBoard, TwoCitiesAreEquallyFarApartWhereverThatIsSaid) {
    CustomModeJobData wish{.uniqueID = GiveBus(garage::VehicleID::KARO_Deluxe)};
    // The key is a set of two cities, so there and back fall together. The value collects each
    // different distance that was heard for them, and there may be only one.
    std::map<std::set<TerrainID>, std::set<float>> distances;
    const auto note = [&distances](TerrainID from, TerrainID to, float metres) {
        distances[{from, to}].insert(metres);
    };
    for (int boards = 0; boards < 3; ++boards) {
        StoredSettings::SetInt("RefreshJob", 0);
        OpenMenu();
        for (const auto* board : {&GetBoard(), &GetContracts()}) {
            for (const JobLevelData& job : *board) {
                note(job.sourceID, job.destinationID, job.distanceInMeters);
                wish.PickupPoint = job.sourceID;
                wish.DestinationPoint = job.destinationID;
                // The same two cities as a ride of his own choice, which has to come to the same
                // distance as the card.
                const auto custom = MakeCustomRide(wish, *gameflow::MainMenuController::GetInstance()->routeInfo);
                note(job.sourceID, job.destinationID, custom->distanceInMeters);
            }
        }
    }
    GameData& ride = *GameData::Load();
    ASSERT_TRUE(gameflow::JobHandOver::DescribeTutorial(ride));
    // Has to be asked before note adds this pair itself. It makes sure that the way of the first
    // ride was also on one of the boards, for with a single source there would be nothing to
    // compare.
    EXPECT_TRUE(distances.contains({TerrainID::Madurai, TerrainID::Kodaikanal}));
    note(TerrainID::Madurai, TerrainID::Kodaikanal, ride.playableRouteData.totalDistance);
    for (const auto& [cities, metres] : distances) {
        // Compares floats without any tolerance, so the distances have to come from the same
        // calculation and not just be close.
        EXPECT_EQ(metres.size(), 1u) << ToText(*cities.begin()) << " and " << ToText(*cities.rbegin());
    }
}

// Whatever contract it drives, also one for an advertisement.
TEST_F(JobBoard, ARentedBusNeverEarnsTheFirstOwnOneInASingleRide) {
    garage::GarageSaveData::RentTruck(garage::VehicleID::KARO_Deluxe);
    const ContractJobConfigSO& config = ContractJobConfigSO::Get();
    JobLevelData job;
    job.jobType = JobType::Freight;
    job.vehicleType = {garage::BusType::Economy};
    // A very good contract: 600 km, the highest multiplier and the extra pay for an advertisement.
    // Even then a rented bus must leave between 15,000 and 25,000.
    job.distanceInMeters = 600'000.0f;
    job.preAdReward = 51'656.0f * config.rewardMultiplierMax;
    job.isAdJob = true;
    job.reward = config.adReward.GetReward(job.preAdReward, job.preAdReward, config.rounding);
    const Fare fare = Fares(job, "").Get();
    EXPECT_LT(fare.left, 25'000);
    EXPECT_GT(fare.left, 15'000);
    // Ends the rental that was begun above, so that it isn't still running in the save data.
    garage::GarageSaveData::CompleteRent();
}

TEST_F(JobBoard, AContractForAnAdvertisementBeginsAfterItAndPaysWhatItsTicketSays) {
    GiveBus(garage::VehicleID::KARO_Deluxe);
    OpenMenu();
    OpenBoard();
    // Relies on there being an open contract with an advertisement, which the test of the best bus
    // below checks. It may stand anywhere in the list, so its card is tapped by ID.
    const JobLevelData job = *std::ranges::find_if(
        GetContracts(), [](const JobLevelData& card) { return card.isAdJob && !ContractLocks::Find(card); });
    TapCard(job.id);
    TakeContract();
    // Start Trip only begins the advertisement here. The ride loads when its time is over.
    EXPECT_FALSE(IsRideLoading());
    Wait(services::AdController::adSeconds + 0.5);
    EXPECT_TRUE(IsRideLoading());
    EXPECT_EQ(GameData::Load()->jobID, job.id);
    EXPECT_GE(GameData::Load()->levelEndReward, ContractLocks::GetPay(job));
    EXPECT_GE(GameData::Load()->levelEndReward, job.reward);
}

// With the offices of the home state, whatever the best bus is.
TEST_F(JobBoard, ThereAreContractsForTheBestBusAndSomeToDriveNow) {
    using garage::BusType;
    using garage::VehicleID;
    // The counts stand for Economy, Comfort, Premium and Luxury, and each row adds up to the 15
    // contracts of the list: 8 + 4 + 2 + 1 for the first bus, 1 + 3 + 5 + 6 for the last.
    const std::pair<VehicleID, std::vector<long>> cases[] = {{VehicleID::Private_Deluxe_3x2, {8, 4, 2, 1}},
                                                             {VehicleID::SELO_AC_Semi_Sleeper, {4, 6, 4, 1}},
                                                             {VehicleID::Bharat_Brenn_1824, {1, 5, 6, 3}},
                                                             {VehicleID::Valda_9400XL, {1, 3, 5, 6}}};
    for (const auto& [bus, counts] : cases) {
        SCOPED_TRACE(engine::ToText(bus));
        // The buses of earlier rows stay in the garage, so there must be room for all four. The
        // rows go from the simplest bus to the best, as the counts follow the best one owned.
        garage::GarageSaveData::Instance()->slots.first = 9;
        GiveBus(bus);
        OpenMenu();
        ASSERT_EQ(GetContracts().size(), 15u);
        std::vector<long> found;
        for (const BusType type : {BusType::Economy, BusType::Comfort, BusType::Premium, BusType::Luxury}) {
            found.push_back(CountContracts(type));
        }
        EXPECT_EQ(found, counts);
        EXPECT_GE(std::ranges::count_if(GetContracts(), std::not_fn(&ContractLocks::Find)), 4);
        const auto ads = std::ranges::count(GetContracts(), true, &JobLevelData::isAdJob);
        EXPECT_EQ(ads, 2);
        // Of the two contracts with an advertisement at least one has to be open to him, or he
        // could never use the offer.
        bool hasOpenAd = false;
        for (const JobLevelData& card : GetContracts()) {
            EXPECT_GE(card.reward, card.GetRewardWithoutAd());
            hasOpenAd |= card.isAdJob && !ContractLocks::Find(card);
        }
        EXPECT_TRUE(hasOpenAd);
    }
}

// A player who drives Premium contracts, or lets them be driven, finds Premium contracts again.
TEST_F(JobBoard, ATakenContractIsReplacedByOneForTheSameClass) {
    garage::GarageSaveData::Instance()->slots.first = 9;
    GiveBus(garage::VehicleID::Private_Deluxe_3x2);
    GiveBus(garage::VehicleID::Bharat_Brenn_1824);
    OpenMenu();
    for (int i = 0; i < 10; ++i) {
        // A copy, so that taken still points to a valid card after OpenMenu has changed the live
        // list.
        const auto before = GetContracts();
        const auto taken = std::ranges::find(before, std::vector{garage::BusType::Premium}, &JobLevelData::vehicleType);
        ASSERT_NE(taken, before.end());
        // Alternates between the two ways in which a contract goes. After his own ride it is
        // removed before the menu opens; when a driver takes it, the menu finds it still in the
        // list and knows it by the stored ID.
        const bool isDrivenByPlayer = i % 2 == 0;
        if (isDrivenByPlayer) {
            JobSaveData::RemoveJob(taken->id); // as the end of a ride does
        }
        StoredSettings::SetText("FreightJobID", taken->id);
        StoredSettings::SetInt("RemoveJob", static_cast<int>(JobType::Freight));
        OpenMenu();
        // The number from the row of this bus in the table above. It must hold after each of the
        // ten rounds and not wear down slowly.
        EXPECT_EQ(CountContracts(garage::BusType::Premium), 6);
        EXPECT_EQ(std::ranges::count(GetContracts(), taken->id, &JobLevelData::id), 0);
        if (!isDrivenByPlayer) {
            auto rest = GetContracts();
            for (std::size_t card = 0; card < rest.size(); ++card) {
                // taken points into before, so comparing addresses finds its place. If that is
                // place 6, the IDs have to differ there and be equal everywhere else: the new
                // contract takes the place of the old one.
                EXPECT_EQ(rest[card].id == before[card].id, &before[card] != &*taken);
            }
        }
    }
}

TEST_F(JobBoard, WhoBuysABusFindsTheContractAgainThatHeWantsItForAndTheBestOfTheOthers) {
    garage::GarageSaveData::Instance()->slots.first = 9;
    GiveBus(garage::VehicleID::Private_Deluxe_3x2);
    OpenMenu();
    // A locked contract counts as 0, so the best one is the highest paid of those that he can
    // drive now.
    const std::string best = std::ranges::max(GetContracts(), {}, [](const JobLevelData& job) {
                                 return ContractLocks::Find(job) ? 0.0f : ContractLocks::GetPay(job);
                             }).id;
    const std::string wanted =
        std::ranges::find(GetContracts(), std::vector{garage::BusType::Comfort}, &JobLevelData::vehicleType)->id;
    OpenBoard();
    Tap("Comfort");
    // Asking what it needs is what marks the first Comfort contract as the wanted one. Going back
    // again doesn't undo that.
    Tap("What it needs");
    PressBack();
    GiveBus(garage::VehicleID::SELO_AC_Semi_Sleeper);
    company::CompanyDeals::RefreshContracts();
    EXPECT_EQ(std::ranges::count(GetContracts(), wanted, &JobLevelData::id), 1);
    EXPECT_EQ(std::ranges::count(GetContracts(), best, &JobLevelData::id), 1);
    EXPECT_GE(CountContracts(garage::BusType::Comfort), 4) << "and he has work for it";
    // Any contract but the wanted one, to show that a new level does replace others: this one must
    // be gone while the wanted one stays.
    const std::string next = GetContracts().front().id == wanted ? GetContracts().back().id : GetContracts().front().id;
    ++career::PlayerData::Instance()->gameLevel; // by a ride
    career::PlayerData::Save();
    OpenMenu();
    EXPECT_EQ(std::ranges::count(GetContracts(), wanted, &JobLevelData::id), 1);
    EXPECT_EQ(std::ranges::count(GetContracts(), next, &JobLevelData::id), 0);
}

TEST_F(JobBoard, AnAdvertisementPaysForTheContractThatItBeginsNotForTheOneBefore) {
    GiveBus(garage::VehicleID::TARO_Deluxe_3x2);
    OpenMenu();
    JobLevelData& taken = *std::ranges::find(GetContracts(), true, &JobLevelData::isAdJob);
    // Far more than a contract pays. If the new one took over the reward of the old instead of
    // working out its own, the check at the end would find it.
    taken.reward = 500'000.0f;
    JobSaveData::Save();
    // The ID is read before OpenMenu, as the reference above is into the live list and the
    // contract is replaced there.
    StoredSettings::SetText("FreightJobID", taken.id); // by a driver
    StoredSettings::SetInt("RemoveJob", static_cast<int>(JobType::Freight));
    OpenMenu();
    EXPECT_EQ(std::ranges::count(GetContracts(), true, &JobLevelData::isAdJob), 2);
    for (const JobLevelData& card : GetContracts()) {
        // With the advertisement a contract may pay at most half as much again: 30,000 for one of
        // 20,000.
        EXPECT_LE(card.reward, 1.5f * card.GetRewardWithoutAd());
    }
}

TEST_F(JobBoard, ALevelBringsOtherContractsAtOnceAndAnOfficeAfterTheNextRide) {
    GiveBus(garage::VehicleID::TARO_Deluxe_3x2);
    OpenMenu();
    const std::string first = GetContracts().front().id;
    career::LevelSystemSO::Get().AddExp(10'000, true, "test");
    Wait();
    // Taps through whatever the new levels show until the yard is back. It gives up after 40
    // rounds, so a screen that doesn't close fails the test instead of hanging it.
    for (int i = 0; i < 40 && !Sees("Jobs"); ++i) { // the levels are celebrated first
        Sees("Claim") ? Tap("Claim") : Sees("Continue") ? Tap("Continue") : Wait();
    }
    const std::string second = GetContracts().front().id;
    EXPECT_NE(second, first);

    career::PlayerData::Instance()->cash = 1'000'000;
    ASSERT_TRUE(
        company::CompanyDeals::TryBuyOffice(TerrainID::Mysore, *gameflow::MainMenuController::GetInstance(), ""));
    // Takes the last contract, so that the first one can show whether the rest of the list was
    // left alone.
    JobSaveData::AskToReplace(GetContracts().back()); // a driver takes it
    OpenMenu();
    EXPECT_EQ(GetContracts().front().id, second) << "the player may have chosen it for himself";
    OpenBoard();
    EXPECT_TRUE(Sees("New ones after a ride"));
    // Counts as a finished contract for the menu. Now the list is made anew with the new office in
    // mind, and the line on the board changes with it.
    StoredSettings::SetInt("RemoveJob", static_cast<int>(JobType::Freight));
    OpenMenu();
    const std::string third = GetContracts().front().id;
    EXPECT_NE(third, second);
    OpenBoard();
    EXPECT_TRUE(Sees("New after each contract"));
}

TEST_F(JobBoard, APermitBringsWorkInItsStateAndTakesNeitherTheBestOfferNorTheWantedOne) {
    GiveBus(garage::VehicleID::TARO_Deluxe_3x2);
    // A high level and plenty of cash, so that neither stands in the way of buying the permits.
    career::PlayerData::Instance()->gameLevel = 10;
    career::PlayerData::Instance()->cash = 100'000'000;
    career::PlayerData::Save();
    OpenMenu();
    const auto getPay = [](const JobLevelData& job) { return ContractLocks::GetPay(job); };
    // Works on a copy, from which it takes the contracts that are locked. The live list isn't
    // changed.
    const auto listOpen = [] {
        std::vector<JobLevelData> open = GetContracts();
        std::erase_if(open, [](const JobLevelData& job) { return ContractLocks::Find(job).has_value(); });
        return open;
    };
    const std::string wanted = std::ranges::min(listOpen(), {}, getPay).id; // others would take its place first
    ContractJobGenerationSystem::Want(wanted);
    for (const world::StateID state : {world::StateID::Kerala, world::StateID::Karnataka}) {
        SCOPED_TRACE(engine::ToText(state));
        // Looked up anew for each state, as the first permit has already changed the contracts.
        // The wanted one stays the same through both.
        const std::string best = std::ranges::max(listOpen(), {}, getPay).id;
        ASSERT_TRUE(company::CompanyDeals::TryBuyPermit(state, *gameflow::MainMenuController::GetInstance(), "test"));
        EXPECT_EQ(std::ranges::count(GetContracts(), wanted, &JobLevelData::id), 1);
        EXPECT_EQ(std::ranges::count(GetContracts(), best, &JobLevelData::id), 1);
        // It is enough if one end of the way lies in the state. At least four such contracts must
        // be there after the permit.
        const auto leadsThere = [state](const JobLevelData& job) {
            return std::ranges::any_of(std::array{job.sourceID, job.destinationID}, [state](TerrainID city) {
                return world::RegionSO::Get().IsCityOftheState(static_cast<int>(career::GetCityInfo(city).cityID),
                                                               static_cast<int>(state));
            });
        };
        EXPECT_GE(std::ranges::count_if(GetContracts(), leadsThere), 4);
    }
}

// An office is only sold for a job that can be driven then.
TEST_F(JobBoard, ARentedBusBringsWorkAndAnOfficeMore) {
    constexpr int cash = 1'000'000;
    career::PlayerData::Instance()->cash = cash;
    career::PlayerData::Save();
    const Ref<garage::VehicleSO> model = garage::GarageInfo::Get().truckInfo->GetBusSO("Taro Town");
    // Each call counts one watched advertisement and returns true when there are enough for the
    // rental, so the loop needs no body.
    while (!garage::BusDeals::WatchedAdToRent(*model)) {
    }
    ASSERT_TRUE(company::CompanyDeals::FindMissingAtHome().empty()) << "as an own one does";
    OpenMenu();
    OpenBoard();
    EXPECT_FALSE(ContractLocks::Find(GetContracts().front()));
    // Looks for a contract that is locked because an office is missing in a city, and not for
    // another reason such as the class of the bus.
    const auto locked = std::ranges::find_if(GetContracts(), [](const JobLevelData& card) {
        const auto lock = ContractLocks::Find(card);
        return lock && lock->city;
    });
    ASSERT_NE(locked, GetContracts().end());
    const JobLevelData job = *locked;
    // Read before the purchase, for afterwards the lock is gone, and its price with it.
    const int price = ContractLocks::Find(job)->price;
    const auto choose = [&job] { Scenes::FindFirst<menus::NewJobMenu>()->OnJobSelected(job); };
    choose();
    Wait(1);
    Tap("Buy an office");
    EXPECT_TRUE(Sees("City Locked"));
    // Two quick taps may buy only one office: the cash has to fall by the price once.
    TapTwice("Unlock City");
    EXPECT_EQ(career::PlayerData::Instance()->cash, cash - price);
    choose(); // the second tap may have picked another one
    Wait(1);
    TakeContract();
    EXPECT_TRUE(IsRideLoading());
    EXPECT_EQ(GameData::Load()->jobID, job.id);
}

TEST_F(JobBoard, WhoIsExperiencedChoosesHisOwnWayAndHour) {
    const std::string id = GiveBus(garage::VehicleID::TARO_Deluxe_3x2);
    // Sets the level before the menu is opened, as the Custom tab shows its lock or its choices
    // according to it. Level 4 is the last that is too low, level 5 the first that will do.
    const auto open = [](int level) {
        career::PlayerData::Instance()->gameLevel = level;
        career::PlayerData::Save();
        OpenMenu();
        OpenBoard();
        Tap("Custom");
    };
    open(4);
    EXPECT_TRUE(Sees("Reach Master Level 5"));
    open(5);
    const auto board = JobSaveData::Instance()->jobLevelDatas;
    const auto custom = Scenes::FindFirst<menus::CustomModeMenu>();
    const auto tap = [](const Component& part) {
        Input::InjectTap(GetMiddle(part));
        Wait();
    };
    tap(*custom->_destinationSelection);
    // The city where he starts is refused as a destination with a message. After Ok the list is
    // still open, and another city can be tapped.
    Tap("Chennai"); // where it begins
    EXPECT_TRUE(Sees("Origin city already selected"));
    Tap("Ok");
    Tap("Salem");
    const std::string whole = custom->_distanceTxt->GetText();
    // This arrow picks another way to the same city, which has to show another distance. The one
    // tapped after it leads back to the first way.
    tap(*custom->_arrows[3]);
    EXPECT_NE(custom->_distanceTxt->GetText(), whole) << "a shorter way is as long";
    tap(*custom->_arrows[2]);
    EXPECT_EQ(custom->_distanceTxt->GetText(), whole);
    for (int i = 0; i < 4; ++i) {
        tap(*custom->_arrows[5]); // to 8 PM
    }
    Tap("Start Trip");
    EXPECT_TRUE(IsRideLoading());
    const GameData& ride = *GameData::Load();
    EXPECT_EQ(ride.gameType, gameflow::GameType::Custom);
    EXPECT_EQ(ride.playableRouteData.destination, TerrainID::Salem);
    EXPECT_EQ(ride.rideEnvironmentPlan->startHour, 20);
    EXPECT_EQ(ride.vehicleSpawnData.uniqueID, id);
    EXPECT_GT(ride.levelRewardData.baseCash, 5'000);
    // A ride of his own is no contract, so coming back from it mustn't remove one.
    OpenMenu(); // back from it
    EXPECT_EQ(JobSaveData::Instance()->jobLevelDatas.size(), board.size()) << "it was on no board";
}

// With the prices and the fuel of the tables, for 250 km.
TEST(TripEarnings, FollowSeatsClassAmenitiesAndLength) {
    // Asks the calculator directly, with no menu and no saved bus, so the results depend only on
    // the model, the amenities and the length.
    const auto calculate = [](garage::VehicleID id, TripEarningsCalculator::Amenities amenities, float km) {
        engine::Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
        return *TripEarningsCalculator::TryCalculate(*model, amenities, km);
    };
    using garage::AmenityType;
    using garage::VehicleID;
    const TripEarnings plain = calculate(VehicleID::TARO_Deluxe_3x2, {}, 250.0f);
    // 26 passengers at 1,210 each pay 31,460, and 23,480 of that is left in the end. These are
    // exact values, so a change of prices or fuel in the tables has to be followed here.
    EXPECT_EQ(plain.ticketPrice, 1'210);
    EXPECT_EQ(plain.passengers, 26);
    EXPECT_EQ(plain.netFinal, 23'480);
    const TripEarnings better = calculate(VehicleID::Bharat_Brenn_1624_SemiSleeper, {}, 250.0f);
    EXPECT_EQ(better.ticketPrice, 2'380);
    EXPECT_EQ(better.netFinal, 41'160);
    // Each pair of amenities has to leave more than the 23,480 of the same bus without them, on
    // the same 250 km.
    EXPECT_GT(calculate(VehicleID::TARO_Deluxe_3x2, {AmenityType::AC, AmenityType::WiFi}, 250.0f).netFinal, 23'480);
    EXPECT_GT(calculate(VehicleID::TARO_Deluxe_3x2, {AmenityType::CCTVCameras, AmenityType::Toilet}, 250.0f).netFinal,
              23'480);
    // The pay doesn't grow in step with the way: about 117 for each km here, 94 at 250 km and 103
    // at 500 km.
    EXPECT_EQ(calculate(VehicleID::TARO_Deluxe_3x2, {}, 150.4f).netFinal, 17'610);
    EXPECT_EQ(calculate(VehicleID::TARO_Deluxe_3x2, {}, 500.0f).netFinal, 51'656);
}

} // namespace jobs
