// Whole rides, from the menu back to the menu.

#include "engine/assets/Resources.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/SceneLighting.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/devtools/testlab/Receipts.h"
#include "game/facilities/depots/DepotMapItem.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CabinSystem.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/IntermediateStopSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/score/JobRideReputationController.h"
#include "game/gameflow/score/RideScore.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/generation/RideForecast.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/jobs/custom/CustomModeMenu.h"
#include "game/menus/jobs/ticket/JobConfirmationScreen.h"
#include "game/people/boarding/SittingRow.h"
#include "game/radio/RadioController.h"
#include "game/sky/WeatherBridge.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/rides/LiveBlocks.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

using facilities::OpenCloseGateAnim;
using facilities::PlayerParameterType;

// What the first ride leaves behind must not reach the next one.
TEST_F(WholeRide, LeadsFromTheMenuBackToTheMenuAgainAndAgain) {
    // Made before StartGame, so errors while the game starts count as well. It is read after the
    // loop and so covers all three rides together.
    const LogRecorder log;
    StartGame();
    const double began = Time::GetRealNow();
    for (int ride = 1; ride <= 3; ++ride) {
        Log::Info("[Whole ride] number " + std::to_string(ride));
        AwaitLoaded();
        // Taken by value while the menu is still open. After TakeJob the list may change, but the
        // id and distance of this copy are compared with the ride further down.
        const jobs::JobLevelData job = jobs::JobSaveData::Instance()->quickJobsData.front();
        // The forecast is in seconds. After the drive the real time may differ from it by less
        // than 30 percent: if 200 s are promised, the ride has to take between 140 and 260 s.
        const float promised = jobs::ForecastRide(job);
        TakeJob();
        Boot();
        StartEngine();
        EXPECT_EQ(Ride().driver->needs->GetObject().IsActive(), ride > 1) << "who learns has enough to read";
        EXPECT_GT(Ride().driver->needs->GetAmount(PlayerParameterType::Sleep), 0.7f) << "he has slept at home";
        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        Wait(1);
        EXPECT_EQ(radio::RadioController::Get()->IsBusy(), ride > 1) << "it goes on with the next ride";
        // The flag is set in the second ride alone, which is why that ride is left out of the
        // comparison with the forecast below.
        Board(driver, ride == 2);
        const Ref<radio::RadioController> music = radio::RadioController::Get();
        // The radio is started once and by hand. In later rides it has to be playing before anyone
        // touches it, which is what the check before boarding asks for, although it falls silent
        // at each end screen.
        if (ride == 1) {
            music->PlayCurrentOrFirst();
        }
        EXPECT_EQ(Ride()._gameData->job->id, job.id);
        Drive(driver);
        EXPECT_EQ(Ride().route->GetDistance(), job.distanceInMeters);
        // In the second one the driver is in a hurry, and nobody walks to his seat.
        EXPECT_TRUE(ride == 2 || std::abs(Time::GetRealNow() - Ride().GetRideStartTime() - promised) < 0.3 * promised)
            << "its card said " << promised << " s";
        EXPECT_FALSE(music->IsBusy()) << "the end screen has music of its own";
        TakePay();
        // Done after the pay, so the second and third ride begin with a changed value, and the
        // check for Sleep above 0.7 at the top of the loop has to hold in spite of it.
        career::PlayerData::UpdateSleepinessAmount(0.2f);
        // Counted from the end of StartGame, so loading, boarding, the drive and the pay of the
        // first ride are all in it. Later rides pass by the first half of the condition.
        EXPECT_TRUE(ride > 1 || Time::GetRealNow() - began < 300.0) << "the first pay comes within five minutes";
    }
    EXPECT_EQ(log.CountErrors(), 0);
}

// On both sides of the road.
TEST_F(WholeRide, BeginsAtADepotAndGoesOnFromTheStand) {
    StartGame();
    for (const char* route : {"Chennai Vellore", "Vellore Chennai"}) {
        std::string answer;
        // An assertion and not an expectation, because the rest of the loop needs a ride that has
        // begun. The console's answer is printed if it refuses.
        ASSERT_TRUE(Console::Run(std::string("ride.start ") + route + " depot", answer)) << answer;
        Boot();
        ASSERT_TRUE(Ride().destination->_depotController->GetDepot());
        AwaitWords("Skip", 5);
        EXPECT_FALSE(Sees("Start engine"));
        if (std::string_view(route).starts_with("Vellore")) { // else he looks at all of it
            Tap("Skip");
        }
        // The handlers below keep a reference to this counter. It lives until the end of the loop
        // body, which is after the ride was left for the menu. They are added before the engine
        // starts, so that an opening on the way out is counted.
        int openings = 0;
        for (const auto& gate :
             Ride().assets->GetFirstTerrain()->GetObject().GetComponentsInChildren<OpenCloseGateAnim>(true)) {
            gate->OnOpened.Add([&] { ++openings; });
        }
        StartEngine();
        // Asks for the way anew at each call, from where the bus is now, so the length shrinks as
        // it drives and would grow again if it were put back.
        const auto getWayLeft = [] {
            return gameflow::BusWay::Find(Bus().GetObject().GetPosition(), Ride().destination->DestinationPosition)
                .length;
        };
        // Measured while the bus is still in the yard, as the scale for the checks below: if the
        // whole way is 1000 m, the bus counts as out once less than 600 m are left.
        const float whole = getWayLeft();
        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        Await("the bus is out of its depot", 200, [&] { return getWayLeft() < 0.6f * whole; });
        // Asks for the last checkpoint right after the bus got out. The way left must still be
        // below the same limit half a second later, so that checkpoint can't be one in the yard.
        Ride().checkPoints->RepositionToLastCheckpoint();
        Wait(0.5);
        EXPECT_LT(getWayLeft(), 0.6f * whole) << "it was put back into the yard";
        Await("the bus has come to the stand", 300, [] { return Bus().HasState(vehicle::BusState::AtDeparturePoint); });
        // Counts over all gates of the first terrain, so a second gate that opens, or the same one
        // opening twice, fails as well.
        EXPECT_EQ(openings, 1) << "that of its depot";
        Board(driver);
        // The ride is given up here and not driven to its end. The second direction then begins
        // from a loaded menu, as the first did.
        Ride().pause->Exit();
        Play(RideSteps::AwaitMenu());
        AwaitLoaded();
    }
}

// The same stand each time, and others who drive and walk by. The first visits fill what is kept for good.
TEST_F(WholeRide, HoldsNoMoreMemoryEachTime) {
    StartGame();
    // Prepares until there is nothing left to prepare. Otherwise a later visit could add scenes
    // that are kept on purpose, and they would look like growth.
    while (world::TileTemplates::PrepareAnotherScene()) { // each ride prepares some, and keeps them
    }
    TakeJob();
    Boot();
    StartEngine();
    Board(gameflow::RideDriver::TakeWheel());
    std::vector<int> blocks;
    // Leaves four times with three returns in between, and counts each time in the menu, five
    // seconds after leaving. The way out of the loop is in the middle, so the last count isn't
    // followed by another ride.
    while (true) {
        LeaveRide();
        Wait(5);
        blocks.push_back(CountLiveBlocks());
        if (blocks.size() == 4) {
            break;
        }
        Tap("Back to your ride");
        Boot();
        StartEngine();
        Wait(60);
    }
    // The first count is left out because it comes before any return to the ride. With counts of
    // 9000, 9400, 9450 and 9520 the growth is 9520 - 9400 = 120, which passes.
    EXPECT_LT(blocks[3] - blocks[1], 200) << "blocks of memory in two visits, of " << blocks[3];
}

TEST_F(WholeRide, WhoLeavesOnTheWayGoesOnFromThereWithHisPassengers) {
    const LogRecorder log;
    StartGame();
    career::PlayerData::Instance()->isFirstTime = false; // a driver with needs
    // The statistics go on from earlier rides, so the end of the test looks at the difference. It
    // has to equal the number aboard: whoever was picked up before the break must not be counted
    // again after it.
    const int pickedBefore = career::PlayerStatsData::Instance()->noOfPassengerPicked;
    TakeJob();
    Boot();
    // The weather is put into both the job and the plan, and the hour into the plan, before
    // BeginWeatherRide is called again. Set after that call, they would come too late for the
    // checks on wetness and rain below.
    Ride()._gameData->job->weatherAndTime = {.weatherType = weather::WeatherType::LightRain};
    Ride()._gameData->rideEnvironmentPlan->startWeather = weather::WeatherType::LightRain;
    Ride()._gameData->rideEnvironmentPlan->startHour = 8.0f; // it never rains after 14:30
    Ride().weather->BeginWeatherRide();
    Wait(0.1f);
    EXPECT_GT(SceneLighting::Get().wetness, 0.0f);
    EXPECT_TRUE(Ride().GetObject().GetComponentInChildren<weather::Rain>());
    StartEngine();
    Board(gameflow::RideDriver::TakeWheel());
    // The passengers and the base pay are noted before anything goes wrong on the way. Both are
    // compared after the return, the pay only on the end screen.
    const int aboard = Bus().GetCurrentPassengerCount();
    const float pay = Ride()._gameData->levelRewardData.baseCash;
    // Moves the clock to 17:30. The check below wants 18.0 give or take 0.4, so between 17.6 and
    // 18.4: the clock must have gone on by itself since, and not by too much.
    sky::WeatherBridge::SetTimeOfDay(17.5f);
    Await("the bus has come to another tile", 300, [] { return Ride().checkPoints->GetTerrainIDIndex() > 0; });
    // Raises the events themselves instead of steering the bus into something. They have to leave
    // a penalty, which is checked before and after the break, and the brake has to show up in the
    // reports.
    vehicle::BusEvents::OnAccident.Raise();
    vehicle::BusEvents::OnSuddenBrake.Raise();
    Ride().driver->needs->SetAmount(PlayerParameterType::Hungry, 0.5f);
    Ride().driver->needs->SetAmount(PlayerParameterType::Sleep, 0.7f);
    Ride().care->PlayerBusConditionTracker->SetCondition(88); // as after a repair
    Bus().GetComponent<garage::VehicleDirt>()->SetVisibility(0.1f);
    // Gives the ride time to keep a checkpoint that has the new needs, condition and dirt in it.
    // Without it the ride could go on from an older state, and the comparisons would fail.
    Wait(12);
    // Works on a copy of the kept checkpoint and lets the ride write its present state into that.
    // So it can be asked at any time during a ride without replacing what the player would go on
    // from.
    const auto getSoFar = [] {
        gameflow::CheckPointSaveDataItem left = *gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem;
        Ride().Keep(left);
        return left.soFar;
    };
    // True if at least one bag in the hold is shown, false if there is no hold at all. The test
    // compares before with after and doesn't demand bags, since a ride may have none.
    const auto hasBags = [] {
        const auto hold = Bus().GetComponentInChildren<people::LuggageContainer>(true);
        return hold && std::ranges::any_of(hold->_luggages, [](const auto& bag) { return bag->IsActiveSelf(); });
    };
    const bool hadBags = hasBags();
    const gameflow::RideSoFar left = getSoFar();
    const Vector3 place = Ride().bus->TruckTransform->GetPosition();
    const int fine = Ride().end->GetTotalPenalty();
    EXPECT_GT(fine, 0);
    const int seconds = Ride().stops->GetSecondsIntoRide();
    const float hour = Ride().clock->GetHour();
    EXPECT_NEAR(hour, 18.0f, 0.4f) << "about half a tile, which stands for 50 km";
    EXPECT_GT(left.cabin.needs.hunger, 0.0f);
    World::SetPaused(true); // and the game to the background
    World::SetPaused(false);
    // If the file can't be read the text is empty, and then each of the words looked for below is
    // reported as not found.
    const std::string reports = Files::Read(Files::GetDataFolder() / "events.jsonl").value_or("");
    EXPECT_EQ(reports.find("_ms\":-1"), std::string::npos) << "a part of the loading wasn't measured";
    for (const char* words :
         {"\"event\":\"ride_start\"", "\"fail_reason\":\"backgrounded\"", "\"ended_mid_ride\":\"true\"",
          "\"event\":\"ride_quality\"", "\"event\":\"ride_feature_summary\"", "brake@"}) {
        EXPECT_NE(reports.find(words), std::string::npos) << words;
    }
    EXPECT_LT(reports.find("\"ride_feature_summary\""), reports.find("\"session_end\"")) << "it belongs to the session";
    LeaveRide();
    EXPECT_EQ(SceneLighting::Get().wetness, 0.0f) << "it rains in the yard";
    // Changes the kept record while no ride is running. The return has to show three more than
    // before, say 4 instead of 1, which proves that the count is read from the record and not left
    // over in memory.
    gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem->soFar.collisions += 3;

    Tap("Back to your ride");
    Boot();
    EXPECT_LT(Distance(Ride().bus->TruckTransform->GetPosition(), place), 100.0f); // 5 s of the way
    EXPECT_EQ(Bus().GetCurrentPassengerCount(), aboard);
    EXPECT_EQ(hasBags(), hadBags) << "in its hold";
    EXPECT_NEAR(Ride().clock->GetHour(), hour, 0.1f);
    EXPECT_GT(SceneLighting::Get().wetness, 0.0f) << "it rains no longer";
    EXPECT_NEAR(getSoFar().bus.condition, left.bus.condition, 0.03f);
    EXPECT_NEAR(getSoFar().bus.dirt, left.bus.dirt, 0.03f);
    EXPECT_NEAR(getSoFar().bus.fuel, left.bus.fuel, 0.01f);
    StartEngine();
    // The fine stays what it was although the record now has three more collisions: going on
    // neither forgets the penalties nor adds to them.
    EXPECT_EQ(Ride().end->GetTotalPenalty(), fine);
    EXPECT_EQ(getSoFar().collisions, left.collisions + 3);
    EXPECT_NEAR(Ride().driver->needs->GetAmount(PlayerParameterType::Hungry), 0.5f, 0.05f);
    EXPECT_NEAR(Ride().driver->needs->GetAmount(PlayerParameterType::Sleep), 0.7f, 0.05f);
    EXPECT_NEAR(getSoFar().cabin.needs.hunger, left.cabin.needs.hunger, 0.05f) << "they haven't eaten meanwhile";
    EXPECT_NEAR(getSoFar().cabin.temperature, left.cabin.temperature, 1.0f);
    EXPECT_TRUE(Ride().score->reputation->HasAnyPenalty());
    EXPECT_GE(Ride().stops->GetSecondsIntoRide(), seconds - 6); // since the last checkpoint
    // Cuts off what was there before the break, so only the events of the second part are
    // searched. This needs a file that is only added to: substr throws if it has become shorter
    // than the old text.
    const std::string since = Files::Read(Files::GetDataFolder() / "events.jsonl").value_or("").substr(reports.size());
    EXPECT_EQ(since.find("\"ride_start\""), std::string::npos) << "it began long ago";
    Drive(gameflow::RideDriver::TakeWheel());
    // The pay was noted before the break, and the cast drops the fraction: 1250.7 is looked for as
    // 1250.
    TakePay(static_cast<int>(pay));
    EXPECT_FALSE(Sees("Back to your ride"));
    EXPECT_EQ(career::PlayerStatsData::Instance()->noOfPassengerPicked - pickedBefore, aboard);
    EXPECT_EQ(log.CountErrors(), 0);
}

// The ride begins with one tile, and a barrier stands where the last one is missing: it goes on from where it was left,
// or right behind that barrier.
TEST_F(WholeRide, WhoLeavesRightBehindTheEdgeOfATileLosesNoWay) {
    const LogRecorder log;
    SetOutOnJob();
    // Edges lie at tileReach plus any multiple of tileSize, along both axes. std::remainder gives
    // the signed distance to the nearest of them: if the reach were 500 and the size 1000, z =
    // 1480 would give 980 and then -20, which is within the 40 metres.
    const auto isNearEdge = [] {
        constexpr float near = 40.0f; // metres
        const Vector3 bus = Ride().bus->TruckTransform->GetPosition();
        return std::abs(std::remainder(bus.z - world::tileReach, world::tileSize)) < near ||
               std::abs(std::remainder(bus.x - world::tileReach, world::tileSize)) < near;
    };
    // Goes over two edges, the first at the usual pace and the second with a frame of 0.15 near
    // the edge, so the bus is caught at another spot behind it.
    for (const double frame : {HeadlessPace::ofRides, 0.15}) {
        const int last = Ride().checkPoints->GetTerrainIDIndex();
        // The condition also sets the pace each time it is asked. Once the next tile has begun
        // nobody asks any more, so the pace has to be set back by hand below, or the rest of the
        // test would run at that of the edge.
        Play(RideSteps::DriveUntil("the next tile has begun", [&] {
            HeadlessPace::frame = isNearEdge() ? frame : HeadlessPace::ofRides;
            return Ride().checkPoints->GetTerrainIDIndex() > last;
        }));
        Wait(0.5);
        HeadlessPace::frame = HeadlessPace::ofRides;
        const Vector3 place = Ride().bus->TruckTransform->GetPosition();
        LeaveRide();
        Tap("Back to your ride");
        Boot();
        // Points from where the bus was left to where it stands now. Along its own direction it
        // may be at most a metre behind: 12 m ahead passes, 3 m back gives -3 and fails.
        const Vector3 ahead = Ride().bus->TruckTransform->GetPosition() - place;
        EXPECT_GT(Dot(ahead, Ride().bus->TruckTransform->GetForward()), -1.0f);
        EXPECT_LT(ahead.Length(), 30.0f) << "only past the barrier behind which the last tile is missing";
        StartEngine();
        gameflow::RideDriver::TakeWheel();
        // Speed alone isn't enough, as the bus could move without getting away from the barrier.
        // It must also be more than 60 m from where it was left.
        Await("it drives on", 60, [place] {
            return Bus().GetCurrentSpeed() > 20.0f && Distance(Bus().GetObject().GetPosition(), place) > 60.0f;
        });
    }
    EXPECT_EQ(log.CountErrors(), 0);
}

// Its box lies in any of the bays that are free, but never in another one than that in which the bus stands.
TEST_F(WholeRide, WhoLeavesAtTheLastStandLetsHisPassengersOutLater) {
    const LogRecorder log;
    SetOutOnJob();
    Play(RideSteps::DriveUntil("the bus stands at the last stand", &RideSteps::HasArrived));
    Wait(6); // until that is kept
    // Leaves three times, because a single return could find the right bay by chance. The door can
    // be opened only if the box was put where the bus stands. The passengers stay aboard until
    // Arrive.
    for (int i = 0; i < 3; ++i) {
        LeaveRide();
        Tap("Back to your ride");
        Boot();
        StartEngine();
        Await("the driver may open the door", 5, [] { return Bus().CanOpenDoor(); });
    }
    Arrive();
    TakePay();
    EXPECT_EQ(log.CountErrors(), 0);
}

// Towards others before the first stand, past it, on its side, on its roof, out of the world, far from any road: it is
// put back by itself, or when the player asks for it.
TEST_F(WholeRide, GoesOnWhateverHappensToTheBus) {
    const LogRecorder log;
    StartGame();
    TakeJob();
    Boot();
    StartEngine();
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    // This reference is bound once and used at both ends of the way. The same marker stands at the
    // first stand here and at the last one near the end of the test, so places given to rollOnFrom
    // are seen from whichever is next.
    const SceneObject& box = Ride().destination->_busStopPointMarker->GetObject();
    // Puts the bus down in the direction of the stand and pushes it on at a speed of 3 for three
    // seconds, about 9 m. The speed is set again in each step, so that brakes or friction don't
    // stop it early.
    const auto rollOnFrom = [&box](Vector3 place) { // seen from the stand
        Bus().GetComponent<Body>()->Teleport(box.TransformPoint(place), box.GetRotation());
        const double end = Time::GetNow() + 3.0;
        World::StepFor(10, [&] {
            Bus().GetComponent<Body>()->SetVelocity(box.GetForward() * 3.0f);
            return Time::GetNow() > end;
        });
    };
    rollOnFrom({20, 1.0f, 0});
    AwaitWords("Wrong side!", 1);
    rollOnFrom({0, 0.5f, 30});
    AwaitWords("Too far!", 3);
    PressBack();
    Tap("Back to the road");
    Board(driver);
    // Asks for three things at once: upright, with a tilt of less than about 26 degrees, faster
    // than 15, and on a lane. A bus that slides on its side or rolls through a field doesn't
    // count.
    const auto isUnderWay = [] {
        return Bus().GetObject().GetUp().y > 0.9f && Bus().GetCurrentSpeed() > 15.0f &&
               gameflow::FindLane(Bus().GetObject().GetPosition()) >= 0;
    };
    struct Mishap {
        std::string name;
        Vector3 place; // seen from the bus
        float roll = 0.0f;
        bool isNoticed = true;
    };
    const Mishap mishaps[] = {{"it lay on its side", {0, 2, 0}, 90},
                              {"it lay on its roof", {0, 4, 0}, 180},
                              {"it fell out of the world", {0, -200, 0}},
                              {"it was thrown out of the world", {3000, 50, 0}},
                              {"it got lost in the fields", {120, 20, 0}, 0, false}};
    // First the game has to notice by itself, then the player asks. The mishap that isn't noticed
    // is left out of the first round, so there are four and then five of them.
    for (const bool isAsked : {false, true}) {
        for (const Mishap& mishap : mishaps) {
            if (!isAsked && !mishap.isNoticed) {
                continue;
            }
            // Each mishap starts from a bus that drives properly. Otherwise a failed recovery
            // would be blamed on the next one in the list.
            Await("the bus is on its way", 90, isUnderWay);
            const SceneObject& bus = Bus().GetObject();
            Bus().GetComponent<Body>()->Teleport(bus.TransformPoint(mishap.place),
                                                 bus.GetRotation() * Quaternion::Euler(0, 0, mishap.roll));
            Wait(3);
            if (isAsked) {
                PressBack();
                Tap("Back to the road");
            }
            Await("the bus drives on after " + mishap.name, 90, isUnderWay);
        }
    }
    // The destination is moved away just for the moment of the repositioning, and std::exchange
    // hands back the real one. It must be restored before the wait, or the driver would have
    // nowhere to go.
    const Vector3 destination = std::exchange(Ride().destination->DestinationPosition, {0, 900, 0});
    Ride().checkPoints->RepositionToLastCheckpoint();
    Ride().destination->DestinationPosition = destination;
    Await("the bus drives on after no road led to its destination", 90, isUnderWay);
    Hit land; // hilly there: a bus that falls from high up lies on its roof, and is towed at once
    // Looks for the ground 900 m to the side, from 200 m above the bus and 400 m down. It is
    // asserted because the next line uses the point that was hit.
    ASSERT_TRUE(Physics::Raycast({Bus().GetObject().TransformPoint({900, 200, 0}), Vector3::Down()}, 400, land));
    Bus().GetComponent<Body>()->Teleport(land.point + Vector3::Up(), Quaternion::Identity());
    AwaitWords("Your bus has left the road", 15);
    PressBack();
    Wait(15); // tiles that are left go after ten
    Ride().checkPoints->RepositionToLastCheckpoint();
    Await("the bus drives on after it was far from any road", 90, isUnderWay);
    Play(RideSteps::DriveUntil("the last stand is near", [] { return GetShownWay() > 0.95f; }));
    // The driver keeps his hands off while the test itself moves the bus around the stand. He has
    // to be set to drive again before Arrive.
    driver.SetResting(true);
    rollOnFrom({0, 0.5f, 30});
    AwaitWords("Too far!", 5);
    rollOnFrom({20, 1.0f, 50}); // on the side of whoever comes towards him
    PressBack();
    Tap("Back to the road");
    Wait(2);
    // Seen from the stand, z grows in the direction of travel: 30 was past it. Below zero the bus
    // is in front of it and can still drive in.
    EXPECT_LT(box.InverseTransformPoint(Bus().GetObject().GetPosition()).z, 0) << "no way leads back to the stand";
    driver.SetResting(false);
    Arrive();
    TakePay();
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(WholeRide, AContractIsDrivenInThePlayersOwnBus) {
    using garage::GarageSaveData;
    const LogRecorder log;
    StartGame();
    const std::string id = BuyBusAndOffice();
    career::PlayerData::Instance()->gameLevel = 2; // it doesn't age yet, but its rides count
    const int level = career::PlayerData::Instance()->gameLevel;

    TakeJob();
    Boot();
    EXPECT_EQ(Ride()._gameData->jobType, jobs::JobType::Freight);
    EXPECT_EQ(Ride()._gameData->vehicleSpawnData.uniqueID, id);
    StartEngine();
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    const int commission = Rest();
    Drive(driver);
    // Copied during the ride, since the forecast can be made only back in the menu. The seconds
    // below are also taken before TakePay, so that the end screen doesn't count as driving.
    const jobs::JobLevelData job = *Ride()._gameData->job;
    const double seconds = Time::GetRealNow() - Ride().GetRideStartTime();
    // The end screen must show the base pay without its fraction plus what the rest brought in:
    // 1200.8 and 150 make 1350.
    TakePay(static_cast<int>(Ride()._gameData->levelRewardData.baseCash) + commission);
    const float promised = jobs::ForecastRide(job); // only the menu has the map for it
    EXPECT_NEAR(seconds, promised, 0.3 * promised) << "with a depot and a rest";
    // Reads the garage again before the bus is looked up, so the checks see what was saved and not
    // only what is in memory.
    GarageSaveData::Load();
    const auto bus = GarageSaveData::TryGetTruckSaveData(id);
    EXPECT_GT(bus->kilometersDriven, 100.0f);
    EXPECT_EQ(bus->tripCount, 1);
    EXPECT_LT(bus->fuelPercentage, 1.0f);
    EXPECT_GT(career::PlayerData::Instance()->gameLevel, level) << "the first contract brings the next one";
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(WholeRide, WhoLeavesAContractTwiceFindsTheOthersOnTheirBoard) {
    StartGame();
    BuyBusAndOffice();
    TakeJob();
    Boot();
    StartEngine();
    Board(gameflow::RideDriver::TakeWheel());
    LeaveRide();
    // Gives the ids in the order of the board. Comparing two such lists also fails if a contract
    // is missing, doubled or has changed its place.
    const auto listContracts = [] {
        std::vector<std::string> ids;
        std::ranges::transform(jobs::JobSaveData::Instance()->jobLevelDatas, std::back_inserter(ids),
                               &jobs::JobLevelData::id);
        return ids;
    };
    const std::vector<std::string> others = listContracts();
    Tap("Back to your ride");
    Boot();
    StartEngine();
    gameflow::RideDriver::TakeWheel();
    // The second leaving must come from a ride that really went on, not from one that has just
    // been loaded.
    Await("it drives on", 60, [] { return Bus().GetCurrentSpeed() > 20.0f; });
    LeaveRide();
    EXPECT_EQ(listContracts(), others);
}

// The power goes off on the way, and his offices grow before he goes on: that is for the next job.
TEST_F(WholeRide, PaysWhatItsCardSaidForAnOwnWayAndInARentedBus) {
    using garage::GarageSaveData;
    const LogRecorder log;
    StartGame();
    // Ends the game without leaving the ride: the world is cleared, the save files held in memory
    // are dropped, and the start runs again. What the ride goes on with can then come only from
    // what was written. The company is fetched after that, as the office has to grow in the new
    // session.
    const auto killOnTheWay = [] {
        Boot();
        StartEngine();
        Board(gameflow::RideDriver::TakeWheel());
        Await("the bus has come to another tile", 300, [] { return Ride().checkPoints->GetTerrainIDIndex() > 0; });
        Wait(12); // until that was written
        World::Clear();
        foundation::saving::SaveTextFile::Reset();
        StartUp::Run(StartUpWave::BeforeFirstScene);
        StartGame();
        const auto company = company::HeadQuartersSaveData::Instance();
        company::HeadQuartersSaveData::UpgradeBranchOffice(company->headQuartersID);
        gameflow::Greetings::RemoveAll(); // after the ride an event, or the board, would open by itself
    };
    // Goes on with the interrupted ride and expects the sum that its card showed before, plus the
    // commission of the rest. The upgrade made in between must not change it.
    const auto collect = [](int shown) {
        AwaitLoaded();
        Tap("Back to your ride");
        Boot();
        StartEngine();
        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        const int commission = Rest();
        Drive(driver);
        TakePay(shown + commission);
    };

    const std::string own = BuyBusAndOffice();
    career::PlayerData::Instance()->gameLevel = 5;
    // Saved at once, because the restart on the way reads the player's data anew.
    career::PlayerData::Save();
    AwaitLoaded();
    Tap("Jobs");
    Tap("Custom");
    // The income is read off the screen before the trip starts, since this text is gone once the
    // ride loads.
    const int ownWay = devtools::Receipts::Read(Scenes::FindFirst<menus::CustomModeMenu>()->_incomeTxt->GetText());
    Tap("Start Trip");
    killOnTheWay();
    collect(ownWay);

    // Takes the player's own bus away before renting one, so the contract can't be driven in his
    // own. The contracts are then refreshed to suit the changed garage.
    GarageSaveData::DeleteTruckSaveData(own);
    GarageSaveData::RentTruck(garage::VehicleID::TARO_Deluxe_3x2);
    Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshContracts")->RaiseEvent();
    AwaitLoaded();
    Tap("Jobs");
    Tap("Contracts");
    Tap("Take Job");
    Tap("Confirm");
    const int contract =
        devtools::Receipts::Read(Scenes::FindFirst<menus::JobConfirmationScreen>()->_cashReward->GetText());
    Tap("Start Trip");
    killOnTheWay();
    collect(contract);
    garage::VehicleID rented{};
    EXPECT_FALSE(GarageSaveData::TryGetRentedTruck(rented)) << "it was for one ride";
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(WholeRide, WhoLeavesBeforeAShelterFindsThoseWhoWaitThereAgain) {
    // Adds up the people at the points in use. Points not in use count as zero, even if they still
    // hold somebody.
    const auto countWaiting = [] {
        int waiting = 0;
        for (const auto& point : Scenes::FindAll<facilities::IntermediatePassengerPoint>()) {
            waiting += point->IsInUse() ? point->intermediatePoint->CountWaiting() : 0;
        }
        return waiting;
    };
    StartGame();
    BuyBusAndOffice();
    TakeOwnWay();
    Boot();
    // A chance of one makes sure that somebody waits on the way. After the return it is set to
    // zero, so whoever stands there then must come from what was kept and not from a new draw.
    Ride().shelters->_intermediateStopChance = 1.0f;
    StartEngine();
    Board(gameflow::RideDriver::TakeWheel());
    Await("people wait for the bus", 300, [&] { return countWaiting() > 0; });
    const int waiting = countWaiting();
    LeaveRide();
    Tap("Back to your ride");
    Boot();
    Ride().shelters->_intermediateStopChance = 0.0f;
    StartEngine();
    Await("they still wait", 10, [&] { return countWaiting() == waiting; });
}

// Some are out and some are in.
TEST_F(WholeRide, WhoLeavesDuringARestBeginsItAgain) {
    const LogRecorder log;
    StartGame();
    const std::string bus = BuyBusAndOffice();
    // Both sounds are equipped before the ride begins, so that the bus is built with them. The
    // checks after Boot compare the clips themselves.
    garage::GarageSaveData::SetHornAsEquipped(bus, "Sounds/Bus/Melody Horn");
    garage::GarageSaveData::SetReverseSoundAsEquipped(bus, "Sounds/Bus/Reverse Chime");
    TakeOwnWay(); // which is counted apart from jobs
    Boot();
    const VehicleSounds& sounds = *Bus().GetComponent<VehicleSounds>();
    EXPECT_EQ(sounds.horn.clips.front(), Resources::Load<AudioClip>("Sounds/Bus/Melody Horn"));
    EXPECT_EQ(sounds.reverseBeep.clips.front(), Resources::Load<AudioClip>("Sounds/Bus/Reverse Chime"));
    StartEngine();
    const AudioGroup& engineSound = AudioGroup::Get("Master/Vehicle/Engine");
    // Measured before the camera moves into the cabin, as the gain to compare with: at 0.5 outside
    // it has to be below 0.45 inside.
    const float outside = engineSound.GetGain();
    Ride().rideCamera->SwitchCam(vehicle::CameraAngleEnum::Cabin);
    Wait(1);
    EXPECT_LT(engineSound.GetGain(), 0.9f * outside) << "the cab keeps none of it out";
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    const int aboard = Bus().GetCurrentPassengerCount();
    Play(RideSteps::DriveUntil("the bus stands at the rest stop", &RideSteps::IsAtRestStop));
    Play(RideSteps::OpenDoor());
    // Leaves as soon as the first passenger is out, which is in the middle of the rest. After the
    // return all of them have to be aboard again, and the rest can be taken from its beginning.
    Await("somebody has got out", 60, [&] { return Bus().GetCurrentPassengerCount() < aboard; });
    LeaveRide();

    Tap("Back to your ride");
    Boot();
    EXPECT_EQ(Bus().GetCurrentPassengerCount(), aboard);
    StartEngine();
    gameflow::RideDriver::TakeWheel();
    Rest();
    EXPECT_GT(Ride()._gameData->levelRewardData.extraIncome, 0);

    PressBack();
    Tap("Start again"); // from the first stand, with nothing of the old ride
    Tap("Yes");
    Boot();
    StartEngine();
    // The rest brought extra income just before, so a zero here shows that the new start dropped
    // it. The kind of ride stays the same, and the rest stop has to be visited again.
    EXPECT_EQ(Ride()._gameData->levelRewardData.extraIncome, 0);
    EXPECT_EQ(Ride()._gameData->gameType, gameflow::GameType::Custom);
    Board(gameflow::RideDriver::TakeWheel());
    EXPECT_TRUE(Ride().destination->GetNeedToVisitRestStop());
    EXPECT_LT(Ride().stops->GetSecondsIntoRide(), 200);
    EXPECT_EQ(log.CountErrors(), 0);
}

// Doors, steps and lengths differ.
TEST_F(WholeRide, BeginsInEachBusOfTheCatalogue) {
    const LogRecorder log;
    StartGame();
    for (const garage::BusType type : EnumValues<garage::BusType>()) {
        // A new list for each type, so no model of the type before is driven twice.
        std::vector<Ref<garage::VehicleSO>> models;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(type, models);
        for (const Ref<garage::VehicleSO>& model : models) {
            SCOPED_TRACE(model->vehicleName);
            Log::Info("[Whole ride] in a " + model->vehicleName);
            // Describes the ride directly instead of going through the menu, which would offer
            // only some of the buses. BeginRide comes first and HandOver last, right before the
            // scene is loaded, so the fields have to be filled in between.
            gameflow::GameData& description = *gameflow::GameData::Load();
            description.BeginRide();
            description.playableRouteData.source = world::TerrainID::Chennai;
            description.playableRouteData.destination = world::TerrainID::Vellore;
            description.vehicleSpawnData.SetBus(model->GenerateBaseTruck());
            description.passengerCount = 5;
            description.HandOver();
            gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(2);
            Boot();
            StartEngine();
            Board(gameflow::RideDriver::TakeWheel());
            // Boarding is what depends on the shape of the bus, so the ride is left after it. The
            // menu must be back before the next model is set up.
            Ride().pause->Exit();
            Play(RideSteps::AwaitMenu());
        }
    }
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace
} // namespace rides
