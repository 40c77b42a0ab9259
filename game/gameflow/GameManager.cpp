#include "game/gameflow/GameManager.h"

#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/ride/RideSystem.h"
#include "game/vehicle/hud/HUDController.h"

using namespace engine;
using foundation::GameDebug;

namespace gameflow {

COMPONENT_CODE(GameManager)

static Ref<GameManager> instance;

Ref<GameManager> GameManager::GetInstance() { return instance; }

void GameManager::WhenCreated() {
    if (instance) {
        GetObject().Destroy();
        return;
    }
    instance = this;
    SetPhase(BootPhase::Services);
}

void GameManager::WhenEnabled() {
    for (const Ref<RideSystem>& system : _systems) {
        system->Bind();
    }
}

void GameManager::WhenDisabled() {
    for (const Ref<RideSystem>& system : _systems) {
        system->Unbind();
    }
}

void GameManager::WhenDestroyed() {
    if (instance == this) {
        instance = {};
    }
}

void GameManager::EachFrame() {
    TickBootWatchdog();
    for (const Ref<RideSystem>& system : _systems) {
        system->Tick();
    }
    TickReadyProbe();
}

void GameManager::SetPhase(BootPhase phase) {
    if (phase != BootPhase::Failed && phase <= _phase) {
        return;
    }
    _phase = phase;
    _phaseEnteredAt = Time::GetRealNow();
    _stallReported = false;
    if (_logPhaseChanges) {
        GameDebug::Log(Format("[GameManager] Phase → {0}", ToText(phase)));
    }
    OnPhaseChanged.Raise(phase);
}

void GameManager::Fail(const std::string& reason) {
    const BootPhase failedIn = _phase;
    SetPhase(BootPhase::Failed);
    Log::Error(Format("[GameManager] Boot failed in {0}: {1} (last step: {2})", ToText(failedIn), reason, _step));
    OnBootFailed.Raise(failedIn, reason);
}

void GameManager::Degrade(const std::string& reason) {
    _degradeReasons.push_back(reason);
    GameDebug::LogWarning("[GameManager] Booted degraded: " + reason);
}

void GameManager::MarkRideStarted() {
    _rideStarted = true;
    _rideStartTime = Time::GetRealNow();
}

void GameManager::BeginStep(std::string name, float limit) {
    _step = std::move(name);
    _stepLimit = limit;
    _stepBeganAt = Time::GetUnscaledNow();
    GameDebug::Log("[GameManager] Step: " + _step);
}

bool GameManager::IsStepOverdue() const { return Time::GetUnscaledNow() - _stepBeganAt > _stepLimit; }

void GameManager::SetState(GameState state) {
    _previousState = _gameState;
    _gameState = state;
    if (_previousState != state) {
        OnGameStateChanged.Raise(_previousState, state);
    }
}

// One that throws doesn't keep it from the others.
template <class Call>
void GameManager::TellSystems(std::string_view what, Call call) {
    for (const Ref<RideSystem>& system : _systems) {
        Guarded(Format("{0} in {1}", what, system->GetType().name), [&] { call(*system); });
    }
}

void GameManager::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) {
    TellSystems("a new tile", [&](RideSystem& system) { system.TileReady(roads, info); });
}

void GameManager::TileGone(world::AssignedTerrainInfo& info, world::TerrainRoot& root) {
    TellSystems("a tile that went", [&](RideSystem& system) { system.TileGone(info, root); });
}

void GameManager::Keep(CheckPointSaveDataItem& left) {
    TellSystems("keeping the ride", [&](RideSystem& system) { system.Keep(left); });
}

void GameManager::Resume(const CheckPointSaveDataItem& left) {
    TellSystems("going on with the ride", [&](RideSystem& system) { system.Resume(left); });
}

void GameManager::SetCutsceneCamera(bool on) {
    if (rideCamera) {
        rideCamera->ToggleCameraFollow(!on);
    }
}

// The player may take any time to start the engine.
void GameManager::TickBootWatchdog() {
    const bool isWaiting = _phase != BootPhase::None && _phase != BootPhase::AwaitingIgnition &&
                           _phase != BootPhase::Ready && _phase != BootPhase::Failed;
    if (_stallReported || !isWaiting || Time::GetRealNow() - _phaseEnteredAt < _phaseTimeoutSeconds) {
        return;
    }
    _stallReported = true;
    Log::Error(Format("[GameManager] Boot stalled in {0} for {1:0}s at \"{2}\".\n{3}", ToText(_phase),
                      _phaseTimeoutSeconds, _step, DescribeStall(_phase)));
}

void GameManager::TickReadyProbe() {
    const bool isDriven = _gameState == GameState::Playing || _gameState == GameState::WaitingForPassengersBoarding;
    if (_phase >= BootPhase::FirstTerrain && _phase < BootPhase::Ready && isDriven) {
        SetPhase(BootPhase::Ready);
    }
}

std::string_view GameManager::DescribeStall(BootPhase phase) {
    switch (phase) {
    case BootPhase::Services:
        return "The route was never asked for: is there a tile loader in the scene, and does the ride own its terrain?";
    case BootPhase::TerrainLoader:
        return "The loader has its route, but no tile came. Exactly one tile of it must be marked to load initially.";
    case BootPhase::FirstTerrain:
        return "The first tile stands and has been handed over, but no bus was built.";
    case BootPhase::PlayerSpawned:
        return "The bus was built, but isn't ready to be driven. The step above is the one that never ended.";
    default:
        return "";
    }
}

} // namespace gameflow
