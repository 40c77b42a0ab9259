#include "game/devtools/testground/roads/GameTester.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/SceneIndex.h"
#include "game/gameflow/ride/PlayerBusSystem.h"

#include <algorithm>

using namespace engine;
using gameflow::GameManager;

namespace devtools {

DATA_ASSET_CODE(GameTesterDataSO)
COMPONENT_CODE(GameTester)

Ref<GameTester> GameTester::instance;

GameTester& GameTester::Begin(Ref<GameTesterDataSO> cases) {
    if (instance) {
        instance->GetObject().DestroyNow();
    }
    instance = &foundation::MakePersistentService<GameTester>("Game Tester");
    instance->gameTesterDataSO = cases;
    return *instance;
}

void GameTester::WhenStarted() {
    Scenes::OnLoaded.Add(this, [this](const Scene& scene, SceneLoadMode mode) {
        if (mode == SceneLoadMode::Single && scene.GetBuildIndex() != static_cast<int>(gameflow::SceneIndex::Ride)) {
            GetObject().Destroy();
        }
    });
    _run = StartRoutine(Run());
}

static bool IsRideReady() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    return ride && ride->GetState() >= gameflow::GameState::EngineStartWait;
}

static bool StandsOnAllWheels() {
    const auto& wheels = GameManager::GetInstance()->bus->GetVehicleController()->GetWheels();
    return std::ranges::all_of(wheels, [](const Ref<VehicleWheel>& wheel) { return wheel->IsGrounded(); });
}

Routine GameTester::Run() {
    constexpr double settling = 30.0; // seconds
    for (GameTesterData& each : gameTesterDataSO->gameTesterDatas) {
        if (each.isTested) {
            continue;
        }
        std::string answer;
        if (!Console::Run(Format("ride.start {0} {1}", each.source, each.destination), answer)) {
            throw std::runtime_error(answer);
        }
        each.isTested = true;                          // a ride that never begins is skipped the next time
        co_await Until([] { return !IsRideReady(); }); // the one before
        co_await Until(&IsRideReady);
        co_await Seconds(settling);
        each.isPassed = StandsOnAllWheels();
        each.message = each.isPassed ? "Player And Terrain Spawned Correctly" : "Player And Terrain Spawned Wrongly";
        foundation::GameDebug::Log(Format("{0} to {1}: {2}", each.source, each.destination, each.message));
    }
    _run = nullptr;
}

} // namespace devtools
