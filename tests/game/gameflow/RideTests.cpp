// Begins rides, as a player does who starts the engine and drives off.

#include "engine/World.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/StartUp.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/SceneIndex.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/world/roads/SpawnNodeItem.h"

#include <gtest/gtest.h>

using namespace engine;
using world::TerrainID;

namespace gameflow {
namespace {

class RideTest : public testing::Test {
protected:
    void SetUp() override {
        World::Clear();
        std::filesystem::remove_all(Files::GetDataFolder());
        foundation::saving::SaveTextFile::Reset();
        StartUp::Run(StartUpWave::Registration);
        StartUp::Run(StartUpWave::BeforeFirstScene);
        Scenes::Register({.buildIndex = static_cast<int>(SceneIndex::Menu), .name = "menu", .build = [](Scene&) {}});
        description->BeginRide();
        description->playableRouteData.source = TerrainID::Chennai;
        description->playableRouteData.destination = TerrainID::Vellore;
        description->playableRouteData.noOfTerrains = 4;
        description->playableRouteData.needToVisitRestStop = false;
    }
    void TearDown() override { World::Clear(); }

    // Until the driver may start the engine, or it has failed.
    GameManager& BeginRide() {
        description->HandOver();
        Scenes::Load(static_cast<int>(SceneIndex::Ride));
        World::StepFor(0.1);
        Ref<GameManager> ride = GameManager::GetInstance();
        for (int second = 0; second < 40 && ride->GetPhase() < BootPhase::AwaitingIgnition; ++second) {
            World::StepFor(1);
        }
        return *ride;
    }

    static void StartEngine() {
        Input::InjectKey(Key::E, true);
        World::StepFor(0.1);
        Input::InjectKey(Key::E, false);
        World::StepFor(4);
    }

    GameData* const description = &*GameData::Load();
};

TEST_F(RideTest, LeadsFromItsSceneToTheRoadAndBackToTheMenu) {
    const LogRecorder log;
    GameManager& ride = BeginRide();
    ASSERT_EQ(ride.GetPhase(), BootPhase::AwaitingIgnition) << "last step: " << ride.GetStep();
    EXPECT_TRUE(ride.GetDegradeReasons().empty()) << ride.GetDegradeReasons().front();
    EXPECT_EQ(ride.GetState(), GameState::EngineStartWait);

    StartEngine();
    EXPECT_TRUE(ride.IsReady());
    const Ref<SceneObject> bus = ride.bus->TruckTransform;
    const Vector3 start = bus->GetPosition();
    EXPECT_LT(Distance(start, ride.destination->SourceSpawnNode->GetObject().GetPosition()), 0.5);
    Input::InjectKey(Key::W, true);
    World::StepFor(8);
    Input::InjectKey(Key::W, false);
    EXPECT_GT(Distance(bus->GetPosition(), start), 20);

    Scenes::Load(static_cast<int>(SceneIndex::Menu));
    World::StepFor(0.5);
    EXPECT_FALSE(GameManager::GetInstance());
    EXPECT_EQ(Time::GetScale(), 1);
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace
} // namespace gameflow
