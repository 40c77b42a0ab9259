#pragma once
// GameManager: the ride controller. It leads a ride from the loading of its scene to its end; none outside a ride.
//
// Here stand the frame of a ride, its state, and the list of its systems. Each system is a component beside the
// controller, in a file of its own below ride/, and reaches the others through the controller:
//
//   GameManager::GetInstance()->gate->NotifyTerrainAssemblyComplete(id);
//
// Nothing in a ride waits without saying for what. The last thing that was waited for stands in the log, and in the
// message when a ride doesn't begin.

#include "engine/scene/Component.h"
#include "game/gameflow/GameState.h"

#include <string>
#include <vector>

namespace cameras {
class SimCameraLegacyBridge;
}
namespace facilities {
class PetrolBunkController;
}
namespace vehicle {
class HUDController;
}
namespace world {
class AssignedTerrainInfo;
class RoadSetData;
class TerrainRoot;
} // namespace world

namespace gameflow {

class Attention;
class AutopilotCinematicLink;
class BusCareSystem;
class CabinSystem;
class CheckPointSystem;
struct CheckPointSaveDataItem;
class DestinationSystem;
class DetourSystem;
class DriverSystem;
class FirstTutorialEvent;
class GameData;
class GpsSystem;
class GroundSystem;
class IntermediateStopSystem;
class OnFootSystem;
class PauseSystem;
class PlayerBusSystem;
class RestStopSystem;
class RideBoot;
class RideCameraSystem;
class RideClock;
class RideEnd;
class RideScore;
class RideRoute;
class RideScreen;
class RideSystem;
class RideTime;
class RideFeatureAnalytics;
class RideHints;
class RideTraffic;
class RideWeather;
class RoadEventSystem;
class SceneAssetSystem;
class StopFlow;
class TerrainGate;
class TollSystem;
class WashSystem;
class WeatherFxSystem;

class GameManager : public engine::Component {
    COMPONENT(GameManager, Component)

public:
    static constexpr int executionOrder = -1000;

    static engine::Ref<GameManager> GetInstance();
    // With all its systems. Their references are set before the scene wakes.
    static GameManager& Add(engine::SceneObject& object);

    engine::Ref<GameData> _gameData;
    engine::Ref<cameras::SimCameraLegacyBridge> rideCamera;
    engine::Ref<vehicle::HUDController> hudController;
    engine::Ref<facilities::PetrolBunkController> stations; // for fuel, repairs and washes

    // --- The systems, in the order in which they are bound, stepped and taken down; made at run time ---
    // Each knows those before it, and tells those after it by events.
    engine::Ref<RideTime> time;       // the one owner of the time scale
    engine::Ref<Attention> attention; // who has the driver: the road, or something else
    engine::Ref<RideScreen> screen;   // who has which place on it
    engine::Ref<RideRoute> route;     // which tiles the ride has
    engine::Ref<RideTraffic> traffic;
    engine::Ref<SceneAssetSystem> assets; // dresses tiles, and hands them over
    engine::Ref<PlayerBusSystem> bus;
    engine::Ref<DestinationSystem> destination; // where passengers board and leave
    engine::Ref<CheckPointSystem> checkPoints;  // how far the bus has come
    engine::Ref<TerrainGate> gate;              // when the next tile may come
    engine::Ref<GpsSystem> gps;                 // shows the way
    engine::Ref<StopFlow> stops;                // what happens there, from the first stand to the last
    engine::Ref<RideClock> clock;               // the hour of the day
    engine::Ref<RideCameraSystem> camera;
    engine::Ref<RestStopSystem> rest;              // where passengers get out on the way
    engine::Ref<DetourSystem> detours;             // fuel stations and the way there
    engine::Ref<IntermediateStopSystem> shelters;  // where more people may wait
    engine::Ref<TollSystem> tolls;                 // what the road costs
    engine::Ref<DriverSystem> driver;              // how hungry and tired he is
    engine::Ref<OnFootSystem> foot;                // what he does outside his bus
    engine::Ref<WashSystem> wash;                  // who washes the bus
    engine::Ref<BusCareSystem> care;               // how it is, and who mends it
    engine::Ref<GroundSystem> ground;              // what it drives on
    engine::Ref<AutopilotCinematicLink> cinematic; // the bus drives on while it is filmed
    engine::Ref<RideWeather> weather;
    engine::Ref<CabinSystem> cabin; // how the passengers fare in it
    engine::Ref<PauseSystem> pause;
    engine::Ref<WeatherFxSystem> weatherFx;
    engine::Ref<RoadEventSystem> roadEvents;
    engine::Ref<RideScore> score;               // how well the bus is driven
    engine::Ref<RideFeatureAnalytics> features; // what the player uses
    engine::Ref<RideEnd> end;
    engine::Ref<FirstTutorialEvent> tutorial;
    engine::Ref<RideHints> hints; // what is explained on later rides
    engine::Ref<RideBoot> boot;   // leads through all of the above

    // --- How far the ride is ready ---

    BootPhase GetPhase() const { return _phase; }
    bool IsReady() const { return _phase == BootPhase::Ready; }
    void SetPhase(BootPhase phase); // an earlier one is ignored
    // The ride can't begin: it is left for the menu.
    void Fail(const std::string& reason);
    // The ride goes on without something.
    void Degrade(const std::string& reason);
    bool HasBootedDegraded() const { return !_degradeReasons.empty(); }
    const std::vector<std::string>& GetDegradeReasons() const { return _degradeReasons; }
    void NotifyAwaitingIgnition() { SetPhase(BootPhase::AwaitingIgnition); }

    engine::Event<BootPhase> OnPhaseChanged;
    engine::Event<BootPhase, const std::string&> OnBootFailed; // where, and why

    // In this order during a ride.
    engine::Event<> OnPlayerBusReady;                         // the bus has been fitted out
    engine::Event<> OnRideBootServices;                       // it stands in its place, and is on the screen
    engine::Event<engine::SceneObject&> OnRideBootSceneReady; // tiles come and go; with the first one
    engine::Event<> OnRideBootComplete;                       // the driver drives

    // It was left before, and goes on from there with its passengers in the bus.
    void MarkResumed() { _isResumed = true; }
    bool IsResumed() const { return _isResumed; }

    // From now on stops notice the bus.
    void MarkRideStarted();
    bool HasRideStarted() const { return _rideStarted; }
    double GetRideStartTime() const { return _rideStartTime; } // real time

    // --- What it waits for ---

    static constexpr float noLimit = 1e9f;
    // Seconds of frames, which go on while the world is held.
    void BeginStep(std::string name, float limit);
    const std::string& GetStep() const { return _step; }
    bool IsStepOverdue() const;

    // --- What the driver is doing ---

    GameState GetState() const { return _gameState; }
    void SetState(GameState state);
    GameState GetPreviousState() const { return _previousState; }
    void SetPreviousState(GameState state) { _previousState = state; }
    engine::Event<GameState /*previous*/, GameState /*current*/> OnGameStateChanged;

    // --- What it tells its systems ---

    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info);
    void TileGone(world::AssignedTerrainInfo& info, world::TerrainRoot& root);
    void Keep(CheckPointSaveDataItem& left);
    void Resume(const CheckPointSaveDataItem& left);

    // A cutscene takes the screen, or gives it back.
    void SetCutsceneCamera(bool on);

    float _phaseTimeoutSeconds = 60.0f; // real ones, until a phase counts as stalled
    bool _logPhaseChanges = true;
    FIELDS(_gameData, rideCamera, hudController, stations, _phaseTimeoutSeconds, _logPhaseChanges)

private:
    friend struct TestAccess;

    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void WhenDestroyed();
    void EachFrame();
    void TickBootWatchdog();
    void TickReadyProbe();
    static std::string_view DescribeStall(BootPhase phase);

    template <class T>
    void AddSystem(engine::Ref<T>& place);
    template <class Call>
    void TellSystems(std::string_view what, Call call);

    std::vector<engine::Ref<RideSystem>> _systems;
    BootPhase _phase = BootPhase::None;
    double _phaseEnteredAt = 0.0;
    bool _stallReported = false;
    std::vector<std::string> _degradeReasons;
    bool _isResumed = false;
    bool _rideStarted = false;
    double _rideStartTime = 0.0;
    std::string _step;
    double _stepBeganAt = 0.0;
    float _stepLimit = noLimit;
    GameState _gameState = GameState::None;
    GameState _previousState = GameState::None;
};

} // namespace gameflow
