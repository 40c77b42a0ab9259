/*
 * Plays a bus ride from the menu to the payout through the real screens, keys and scenes, for
 * tests that derive from the fixture. The usual path is StartGame, a job or a console command,
 * Boot, StartEngine, Board, perhaps Rest, then Drive and TakePay; each helper expects the state
 * the one before it left. They share the running GameManager, the player's data and the world's
 * clock, and time passes only while a helper steps the world. A wait that runs out throws and ends
 * the test, while a failed expectation is recorded and the ride goes on.
 */
#pragma once
// WholeRide: plays a ride, as a player does who presses what he sees. Each step has a name and a time limit: a ride
// that stands still says where.

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/devtools/testlab/RideSteps.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PauseSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/sounds/GameAudioVolume.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"
#include "tests/game/ui/Player.h"
#include "tests/rides/NewGame.h"

#include <gmock/gmock.h>

namespace rides {

using namespace player;
using devtools::RideSteps;
using gameflow::BootPhase;
using gameflow::GameManager;
using gameflow::GameState;

// Apart from setting up and tearing down, the helpers are static and the fixture has no fields:
// the state lies in the world and the game's singletons, so lambdas can call the helpers without
// capturing anything.
class WholeRide : public testing::Test {
protected:
    WholeRide() {
        BeginNewGame(3);
        career::PreparePlayer();
        // Seeding comes last, so numbers drawn while the game and the player are prepared can't
        // shift those the ride gets.
        Random::Shared().Seed(3);
    }
    // This runs even when a step has thrown, so a ride that stalled doesn't reach into the next
    // test.
    ~WholeRide() override {
        World::Clear();
        vehicle::GameAudioVolume::Reset(); // the last ride may have ended in silence
    }

    // Needs a living GameManager, as the instance is dereferenced unchecked. Boot's first wait
    // establishes that; code that may run before or after the ride has to ask GetInstance itself.
    static GameManager& Ride() { return *GameManager::GetInstance(); }

    // Wraps the routine in a task, which Play can ask whether it is done and for its result.
    static Task<> Finish(Routine steps) { co_await steps; }

    // Steps the world until the player has done this.
    static void Play(Routine steps) {
        const Task<> playing = Finish(std::move(steps));
        // This loop has no time limit of its own, so a routine passed to Play must bring its own
        // limits.
        while (!playing.IsDone()) {
            World::Step(HeadlessPace::frame);
        }
        playing.GetResult();
    }

    // Seconds of the real clock. Nothing after a step that never came would tell anything.
    static void Await(const std::string& step, double limit, const std::function<bool()>& isDone) {
        // Logged before the wait, so the last such line in the log names the step that hangs.
        Log::Info("[Whole ride] " + step);
        if (World::StepFor(limit, isDone)) {
            return;
        }
        // Throwing rather than expecting also leaves the calling helpers, however deeply they are
        // nested. The limit is cut to whole seconds in the text only.
        throw std::runtime_error("The ride stands still: \"" + step + "\" didn't come within " +
                                 std::to_string(static_cast<int>(limit)) + " s (" + RideSteps::DescribeRide() + ").");
    }
    static void AwaitWords(const std::string& words, double limit) {
        double nextLook = 0.0; // ten a second, as reading the whole screen takes a while
        // The first look happens at once, as nextLook starts at zero. After a look at 12.3 s the
        // next comes no earlier than 12.4 s, so words may be noticed about a tenth of a second
        // late.
        Await("\"" + words + "\" is shown", limit, [&] {
            if (Time::GetRealNow() < nextLook) {
                return false;
            }
            nextLook = Time::GetRealNow() + 0.1;
            return Sees(words);
        });
    }

    static void StartGame() {
        Scenes::Load("boot");
        World::Step();
        // The last start-up wave needs the boot scene to be up, hence the load and the step before
        // it.
        StartUp::Run(StartUpWave::AfterFirstScene);
        AwaitWords("Jobs", 20);
    }

    static void AwaitLoaded() {
        Await("the loading screen is gone", 20,
              [] { return !gameflow::BundleSceneLoader::GetInstance()->IsLoadingScreenOpen(); });
    }

    // Into the yard, from where he can go on later.
    static void LeaveRide() {
        Ride().pause->Exit();
        // The words are awaited before the loading screen: straight after Exit that screen may not
        // be open yet, and a wait for its absence could end too early.
        AwaitWords("Back to your ride", 20);
        AwaitLoaded();
    }

    // Level 3: from there on buses age. Returns the bus.
    static std::string BuyBusAndOffice() {
        Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model);
        std::string id;
        // CreateTruckSaveData fills in the id, which is how the caller later tells this bus from
        // others.
        EXPECT_TRUE(garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id));
        company::HeadQuartersSaveData::RegisterCities({world::TerrainID::Vellore});
        company::HeadQuartersSaveData::SetBranchOfficeAsBought(world::TerrainID::Vellore);
        // Raised after the bus and the office are recorded, so whoever listens finds both already
        // there.
        Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshContracts")->RaiseEvent();
        career::PlayerData::Instance()->gameLevel = 3;
        return id;
    }
    // A way of the player's own, in his own bus, as is open from level 5 on.
    static void TakeOwnWay() {
        // The level is set before the jobs screen is opened, so the screen is built for a player
        // who may choose his own way.
        career::PlayerData::Instance()->gameLevel = 5;
        AwaitLoaded();
        Tap("Jobs");
        Tap("Custom");
        Tap("Start Trip");
    }

    static void TakeJob() {
        AwaitLoaded();
        Play(RideSteps::TakeJob());
    }

    // The order follows the way a ride comes up, and the first wait has to stay first because the
    // later ones call Ride(). Phases and states are compared with >=, since one may already have
    // passed when it is looked at. A successful Boot also makes Bus() usable.
    static void Boot() {
        Await("the ride's scene stands", 20, [] { return bool(GameManager::GetInstance()); });
        Await("the route is known", 5, [] { return Ride().route->IsRouteResolved(); });
        Await("the first tile is dressed", 20, [] { return Ride().GetPhase() >= BootPhase::FirstTerrain; });
        Await("the bus is built", 5, [] { return bool(Ride().bus->TruckTransform); });
        Await("the bus is in its place", 5, [] { return Ride().GetState() >= GameState::PlayerTruckPositionSet; });
        AwaitLoaded();
        EXPECT_THAT(Ride().GetDegradeReasons(), testing::IsEmpty());
    }

    static void StartEngine() {
        AwaitWords("Start engine", 10);
        // Speed must not be shown while the engine is still off; this has to be checked before the
        // routine starts it.
        EXPECT_FALSE(Sees("km/h"));
        Play(RideSteps::StartEngine());
    }

    // One step sees the key down and the next sees it up, so a second call is a new press and not
    // a longer one.
    static void PressKey(Key key) {
        Input::InjectKey(key, true);
        World::Step();
        Input::InjectKey(key, false);
        World::Step();
    }
    static void PressDoorButton() { PressKey(Key::F); }
    static vehicle::BusController& Bus() { return *Ride().bus->TruckTransform->GetComponent<vehicle::BusController>(); }

    // Whether a barrier stands across the way out of the first city.
    static bool IsWayOutClosed() {
        // Entry 0 is the tile of the first city, and its exit direction is the side on which the
        // ride leaves it.
        const world::TerrainMergeDirection out =
            Ride().route->_routeGenTerrainLoader->GetBoundsAndTerrainInfos()[0].assignedTerrainInfo->exitDirection;
        const auto barriers = Ride().assets->GetFirstTerrain()->GetObject().GetComponentsInChildren<world::RoadBlock>();
        // Only a barrier on the exit side counts. With the exit to the north, barriers in the west
        // and south leave the way open.
        return std::ranges::find(barriers, out, [](const auto& barrier) { return barrier->_direction; }) !=
               barriers.end();
    }

    // A player who looks away meanwhile finds the same screen again, and can make them hurry.
    static void PauseAndSkip() {
        // The first press covers the boarding screen with the pause, the second lifts it again.
        PressBack();
        EXPECT_FALSE(Sees("on board"));
        PressBack();
        EXPECT_TRUE(Sees("on board"));
        EXPECT_FALSE(Sees("km/h"));
        Wait(0.1); // as fast as anybody taps
        Tap("Skip");
        Wait(2.1); // the screen is covered meanwhile
        EXPECT_TRUE(Sees("Start trip"));
        // Skipping must leave time at its normal rate for the rest of the ride.
        EXPECT_EQ(Time::GetScale(), 1);
    }

    // From the way into the stand until the last one is in.
    static void Board(gameflow::RideDriver& driver, bool isHurried = false) {
        // Read before the door opens, as this is the number the passengers on board are later
        // compared with.
        const int waiting = Ride()._gameData->passengerCount;
        EXPECT_TRUE(IsWayOutClosed());
        EXPECT_GE(waiting, 4);
        Await("the bus rolls", 10, [&] { return driver.GetDistance() > 3.0f; });
        Play(RideSteps::AwaitFirstStand());
        Play(RideSteps::OpenDoor());
        AwaitWords("on board", 10);
        if (isHurried) {
            PauseAndSkip();
        }
        // The count has to be met exactly: a bus that ends up with fewer or more keeps waiting
        // until the limit.
        Await("all are in", 200, [&] { return Bus().GetCurrentPassengerCount() == waiting; });
        // Together with the check at the top, this shows that the barrier stands during boarding
        // and is gone before the bus sets out.
        EXPECT_FALSE(IsWayOutClosed());
        Play(RideSteps::SetOut());
        EXPECT_EQ(Ride().stops->GetCheckpoints().back(), "boarding_exit");
        EXPECT_LT(GetShownWay(), 0.1f);
    }

    // A job whose bus drives by itself, on its way with all who waited.
    static gameflow::RideDriver& SetOutOnJob() {
        StartGame();
        TakeJob();
        Boot();
        StartEngine();
        // The driver takes over once the engine runs and before Board, whose first wait needs
        // somebody to move the bus.
        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        Board(driver, true);
        return driver;
    }

    // The same for a ride that a command begins.
    static gameflow::RideDriver& SetOut(const std::string& ride) {
        StartGame();
        std::string answer;
        // A refused command doesn't stop here: its answer is printed, and Boot then fails at its
        // first wait.
        EXPECT_TRUE(Console::Run(ride, answer)) << answer;
        Boot();
        StartEngine();
        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        Board(driver, true);
        return driver;
    }

    static void EmptyRoad() {
        for (const Ref<traffic::TrafficSpawnSystem>& spawner : Ride().traffic->_spawners) {
            // The limit goes to zero before the cars are removed, otherwise the spawner could fill
            // the road again.
            spawner->SetMaxAgents(0);
            spawner->DespawnAll();
        }
    }

    // The HUD's line, 0..1.
    static float GetShownWay() {
        return Ride().hudController->GetComponent<vehicle::BusHUDController>()->_routeLine->GetShare();
    }

    static int GetCash() { return career::PlayerData::Instance()->cash; }

    // Some get out, and all of them come back to a seat. Returns the commission.
    static int Rest(const std::function<void()>& meanwhile = [] {}) {
        // Taken before the door opens: fewer than this means somebody is out, and the same number
        // again means all are back.
        const int aboard = Bus().GetCurrentPassengerCount();
        Play(RideSteps::DriveUntil("the bus stands at the rest stop", &RideSteps::IsAtRestStop));
        Play(RideSteps::OpenDoor());
        Await("somebody has got out", 60, [&] { return Bus().GetCurrentPassengerCount() < aboard; });
        EXPECT_FALSE(Sees("Start trip"));
        // The caller's own checks run here, while the rest is under way and before the commission
        // is awaited.
        meanwhile();
        Play(RideSteps::AwaitCommission());
        EXPECT_EQ(Bus().GetCurrentPassengerCount(), aboard);
        // The text and the income have to be read before the commission is taken, since that step
        // changes the income.
        const std::string shown = Ride().rest->_commissionScreenController->_totalCommissionText->GetText();
        const int before = GetCash();
        const float income = Ride()._gameData->levelRewardData.extraIncome;
        Play(RideSteps::TakeCommission());
        EXPECT_EQ(GetCash(), before); // paid at the ride's end
        Play(RideSteps::SetOut());
        // The commission is what the extra income grew by: from 120 to 200 makes 80.
        const int commission = static_cast<int>(Ride()._gameData->levelRewardData.extraIncome - income);
        // The space in front keeps a sum of 80 from matching a text that ends in 180.
        EXPECT_TRUE(shown.ends_with(' ' + foundation::CashFormatUtility::ToCashFormat(commission))) << shown;
        return commission;
    }

    static void Drive(gameflow::RideDriver& driver) {
        const float start = driver.GetDistance();
        // Measured from where the bus stands now, so it works after a rest stop as well as at the
        // start.
        Await("the bus leaves the stand", 20, [&] { return driver.GetDistance() > start + 20.0f; });
        Play(RideSteps::DriveUntil("the last tile is there", [] {
            return Ride().destination->DestinationStatus == world::DestinationStatus::RealDestination;
        }));
        // The arrival is included, so a test that calls Drive goes straight on to the pay.
        Arrive();
    }

    static void Arrive() {
        Play(RideSteps::DriveUntil("the bus stands at the last stand", &RideSteps::HasArrived));
        EXPECT_GT(GetShownWay(), 0.9f);
        Play(RideSteps::OpenDoor());
        // On arrival the line need only be past 0.9; it must reach exactly 1 once the door has
        // been opened.
        Await("the last metre is counted", 1, [] { return GetShownWay() == 1.0f; });
        // The manager may already be gone when the ride ends, so it is asked for before Ride()
        // dereferences it.
        Await("the ride is over", 20,
              [] { return !GameManager::GetInstance() || Ride().GetState() == GameState::RideCompleted; });
    }

    // For a ride that earned just its base cash; the other overload takes the sum from the caller.
    static void TakePay() { TakePay(static_cast<int>(Ride()._gameData->levelRewardData.baseCash)); }
    static void TakePay(int earned) {
        Play(RideSteps::AwaitPay());
        const gameflow::RoadCharges& charges = Ride()._gameData->roadCharges;
        // Fines take at most three tenths of what was earned. With 1000 earned, a penalty of 450
        // counts as 300; a toll of 50 and a weight check of 20 then leave a pay of 630.
        // Multiplying before dividing matters with whole numbers: 15 earned gives a cap of 4, not
        // 0.
        const int fines = std::min(Ride().end->GetTotalPenalty(), 3 * earned / 10);
        const int pay = earned - fines - charges.toll - charges.weightCheck;
        const int before = career::PlayerData::Instance()->cash;
        EXPECT_GT(pay, 0);
        EXPECT_TRUE(Sees("Collect " + foundation::CashFormatUtility::ToCashFormat(pay)));
        Play(RideSteps::TakePay());
        // Loading again before comparing means that the pay must have been saved, not just added
        // in memory.
        career::PlayerData::Load();
        EXPECT_EQ(career::PlayerData::Instance()->cash, before + pay);
    }
};

} // namespace rides
