// Drives, holds rides and leaves them, as a player does who presses what he sees.

#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimCameraDirector.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/gameflow/BackButtonInputHandler.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PauseSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/traffic/control/TrafficSignalCrossingChecker.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "tests/game/ui/Player.h"

using namespace player;
using world::TerrainID;

namespace gameflow {
namespace {

class PauseTest : public testing::Test {
protected:
    PauseTest() {
        Random::Shared().Seed(1); // the same road and traffic, whatever ran before
        StartUp::Run(StartUpWave::BeforeFirstScene);
        career::PreparePlayer();
        GameData& ride = *GameData::Load();
        ride.BeginRide();
        ride.playableRouteData.source = TerrainID::Chennai;
        ride.playableRouteData.destination = TerrainID::Vellore;
        ride.playableRouteData.noOfTerrains = 3;
        ride.playableRouteData.needToVisitRestStop = false;
        ride.passengerCount = 8;
        ride.HandOver();
        Scenes::Load(static_cast<int>(SceneIndex::Ride));
        World::Step();
        StartUp::Run(StartUpWave::AfterFirstScene);
        AwaitIgnition();
    }
    ~PauseTest() override { World::Clear(); }

    static GameManager& Ride() { return *GameManager::GetInstance(); }

    static void AwaitIgnition() {
        World::StepFor(60, [] {
            return GameManager::GetInstance() && Ride().GetState() == GameState::EngineStartWait &&
                   Sees("Start engine");
        });
        ASSERT_TRUE(Sees("Start engine"));
    }

    static void KeepRide(const std::string& job) {
        auto left = std::make_shared<CheckPointSaveDataItem>();
        left->jobID = job;
        left->isSaveDataAvailable = true;
        CheckPointSaveData::Instance()->checkPointSaveDataItem = left;
    }

    static void GiveUp() {
        Tap("Give up the ride");
        Wait(0.5);
        Tap("Yes");
        World::StepFor(20, [] { return !GameManager::GetInstance() && Sees("Jobs"); });
        EXPECT_TRUE(Sees("Jobs"));
    }
};

void Hold(Key key, double seconds) {
    Input::InjectKey(key, true);
    Wait(seconds);
    Input::InjectKey(key, false);
    World::Step();
}

TEST_F(PauseTest, ThePlayerDrivesAndLooksAround) {
    const SceneObject& bus = *Ride().bus->TruckTransform;
    const Ref<VehicleController> vehicle = bus.GetComponent<VehicleController>();
    const Vector3 start = bus.GetPosition();
    Hold(Key::W, 2); // the engine is off
    EXPECT_LT(Distance(bus.GetPosition(), start), 1);
    Hold(Key::E, 0.1);
    Wait(5);
    AudioOutput::StartRecording();
    Hold(Key::W, 4);
    EXPECT_GT(AudioOutput::MeasureLoudness(AudioOutput::StopRecording(), 0), 0.05f);
    EXPECT_GT(vehicle->GetForwardSpeed(), 3);

    const Ref<cameras::SimCameraDirector> views = Scenes::FindFirst<cameras::SimCameraDirector>();
    const cameras::SimViewId view = views->GetCurrentView();
    Hold(Key::V, 0.1);
    EXPECT_NE(views->GetCurrentView(), view);
    Hold(Key::V, 1.5);
    EXPECT_EQ(views->GetCurrentView(), cameras::SimViewId::Interior);
    Hold(Key::S, 3);
    EXPECT_LT(vehicle->GetSpeed(), 1);
}

TEST_F(PauseTest, ShowsWhatTheRideNeedsWhenItGoesOn) {
    // Before the engine runs that is the button that starts it, and nothing else.
    PressBack();
    EXPECT_TRUE(Sees("Paused"));
    EXPECT_FALSE(Sees("Start engine"));
    EXPECT_EQ(Time::GetScale(), 0);
    Tap("Drive on");
    EXPECT_FALSE(Sees("Paused"));
    EXPECT_TRUE(Sees("Start engine"));
    EXPECT_FALSE(Sees("km/h"));
    EXPECT_EQ(Time::GetScale(), 1);

    Tap("Start engine");
    Wait(5);
    EXPECT_TRUE(Sees("km/h"));
    PressBack();
    EXPECT_FALSE(Sees("km/h"));
    const double now = Time::GetNow();
    Wait(2);
    EXPECT_EQ(Time::GetNow(), now);
    EXPECT_EQ(AudioListener::GetVolume(), 0.0f);

    // Over the settings he sees and hears what they change, and touches nothing of it.
    Tap("Settings");
    EXPECT_TRUE(Sees("km/h"));
    EXPECT_GT(AudioListener::GetVolume(), 0.0f);
    const auto wipers = Ride().bus->TruckTransform->GetComponent<vehicle::PlayerVehicleManager>()->wiperReference;
    const bool wiped = wipers->IsOn();
    Hold(Key::J, 0.2);
    EXPECT_EQ(wipers->IsOn(), wiped);
    EXPECT_EQ(Time::GetNow(), now);
    TapIcon("Back"); // a mouse has no Escape
    EXPECT_TRUE(Sees("Paused"));
    EXPECT_FALSE(Sees("km/h"));
    EXPECT_EQ(AudioListener::GetVolume(), 0.0f);
    Tap("Settings");
    PressBack();
    EXPECT_TRUE(Sees("Paused"));
    PressBack();
    EXPECT_TRUE(Sees("km/h"));
    EXPECT_GT(Time::GetNow(), now);

    // What he looked at before is still there.
    Ride().attention->Take(Distraction::Pump);
    PressBack();
    Tap("Drive on");
    EXPECT_FALSE(Sees("km/h"));
    EXPECT_FALSE(Ride().attention->IsDriving());
    Ride().attention->Release(Distraction::Pump);
    Wait(1);
    EXPECT_TRUE(Sees("km/h"));

    // Red lights count wherever he drives.
    const auto lights = Ride().bus->TruckTransform->GetComponentInChildren<traffic::TrafficSignalCrossingChecker>();
    for (const GameState state : {GameState::NavigateToFuelStation, GameState::NavigateToRestStop, GameState::CutScene,
                                  GameState::WaitingForPassengersBoarding}) {
        Ride().SetState(state);
        Wait(0.1);
        EXPECT_EQ(lights->IsChecking(), state != GameState::CutScene) << ToText(state);
    }

    // A question hides the road, too: one that was asked behind the loading screen is still there.
    BackButtonInputHandler::GetInstance()->HandleBackButton();
    Wait(0.5);
    EXPECT_EQ(Time::GetScale(), 0);
    Tap("No");
    Wait(0.5);
    EXPECT_EQ(Time::GetScale(), 1);
}

TEST_F(PauseTest, LeadsBackToTheRoadToTheSameRideAndHome) {
    // The bus lies on its side, far from the road.
    Body& body = *Ride().bus->TruckTransform->GetComponent<Body>();
    const Vector3 start = body.GetObject().GetPosition();
    body.Teleport(start + Vector3{0, 3, 0}, Quaternion::Euler(0, 0, 90));
    PressBack();
    Tap("Back to the road");
    Wait(4);
    EXPECT_LT(Distance(body.GetObject().GetPosition(), start), 2);
    EXPECT_GT(Dot(body.GetObject().GetUp(), Vector3::Up()), 0.95f);

    // Out of the world, or on its side for long, nobody has to ask for it.
    body.Teleport(start - Vector3{0, 70, 0}, Quaternion::Identity());
    Wait(4);
    EXPECT_LT(Distance(body.GetObject().GetPosition(), start), 2);
    body.Teleport(start + Vector3{0, 3, 0}, Quaternion::Euler(0, 0, 90));
    Wait(9);
    EXPECT_GT(Dot(body.GetObject().GetUp(), Vector3::Up()), 0.95f);

    Ride()._gameData->levelRewardData.extraIncome = 500; // of this try
    const Ref<GameManager> first = &Ride();
    PressBack();
    Tap("Start again");
    PressBack();
    EXPECT_TRUE(first && Sees("Paused"));
    Tap("Start again");
    Tap("Yes");
    World::StepFor(20, [&] { return !first; });
    ASSERT_FALSE(first);
    AwaitIgnition();
    EXPECT_EQ(GameData::Load()->levelRewardData.extraIncome, 0);

    const int cash = career::PlayerData::Instance()->cash;
    KeepRide(Ride()._gameData->jobID);
    PressBack();
    Tap("Give up the ride");
    Wait(0.5);
    Tap("No");
    Wait(0.5);
    GiveUp();
    EXPECT_EQ(career::PlayerData::Instance()->cash, cash);
    EXPECT_EQ(Time::GetScale(), 1);
    EXPECT_FALSE(CheckPointSaveData::Instance()->checkPointSaveDataItem->isSaveDataAvailable)
        << "nothing to go on with";
}

TEST_F(PauseTest, GivingUpARideThatNobodyBoardedLeavesTheOneThatWaits) {
    KeepRide("another");
    PressBack();
    GiveUp();
    EXPECT_TRUE(CheckPointSaveData::Instance()->checkPointSaveDataItem->isSaveDataAvailable);
}

// Where it last drove may be the very place that it can't get away from.
TEST_F(PauseTest, LeadsBackIntoTheLaneAndFartherAlongWhenThatWasInVain) {
    const SceneObject& bus = *Ride().bus->TruckTransform;
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> around;
    roads->GetWaypointsInRadius(bus.GetPosition(), 450, around, {.typeMask = traffic::WaypointType::Vehicle});
    BusWay lane;
    for (const int waypoint : around) {
        const BusWay other = BusWay::Find(FindLane(bus.GetPosition()), waypoint);
        lane = other.length < infinity && other.length > lane.length ? other : lane;
    }
    Ride().destination->DestinationPosition = lane.places.back();
    Ride().destination->SourceNodeItem = nullptr; // nobody waits at the first stand
    ASSERT_GT(lane.length, 350.0f) << "near its box it is put right before that";
    const Vector3 way = (lane.GetPlace(62) - lane.GetPlace(60)).Normalized();
    const Vector3 kerb = lane.GetPlace(60) + Cross(Vector3::Up(), way) * -1.8f;
    Body& body = *bus.GetComponent<Body>();
    body.Teleport(kerb + Vector3{0, 0.3f, 0}, Quaternion::LookRotation(way));
    World::StepFor(2.5, [&] {
        body.SetVelocity(way * 4.0f);
        return false;
    });
    constexpr float halfLane = 1.7f; // metres
    float before = 0.0f;
    for (int attempt = 1; attempt <= 3; ++attempt) {
        SCOPED_TRACE(attempt);
        PressBack();
        Tap("Back to the road");
        Wait(3);
        float along = 0.0f;
        while (along < lane.length && Distance(lane.GetPlace(along), bus.GetPosition()) > halfLane) {
            along += 0.5f;
        }
        EXPECT_LT(along, lane.length) << "it stands beside the lane";
        if (attempt == 3) { // at once: that is no way to travel
            EXPECT_NEAR(along, before, 1.0f);
            break;
        }
        EXPECT_GT(along, attempt > 1 ? before + 10.0f : 0.0f);
        before = along;
        Wait(attempt == 1 ? 8.0 : 0.0);
    }
}

} // namespace
} // namespace gameflow
