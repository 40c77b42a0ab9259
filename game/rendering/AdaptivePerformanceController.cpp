/*
 * Thins out traffic and pedestrians when frames take too long or the device gets hot, and brings
 * them back step by step. ManagedUpdate averages frame times over a window and hands them to
 * Evaluate, which picks a level from 0, everything, to 3, the least; Apply turns it into limits
 * for the spawn systems. Heat sets a floor under the level and also coarsens the picture.
 * Pedestrian limits go through a gate that can lower them further while it rains.
 */
#include "game/rendering/AdaptivePerformanceController.h"

#include "engine/core/Format.h"
#include "engine/core/FrameTimer.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/maths/Maths.h"
#include "engine/render/Renderer.h"
#include "engine/render/SunShadow.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/rendering/FrameRateManager.h"
#include "game/rendering/PerformanceBootstrap.h"
#include "game/sky/WeatherBridge.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace rendering {

COMPONENT_CODE(AdaptivePerformanceController)
COMPONENT_CODE(PedestrianRainGate)

namespace {

constexpr int MaxLevel = 3;
// These three tables are read with the level as index, so each needs MaxLevel + 1 entries.
constexpr float VehicleScale[] = {1.0f, 0.85f, 0.7f, 0.55f};
constexpr float PedScale[] = {1.0f, 0.7f, 0.5f, 0.35f};
constexpr float SpawnIntervalScale[] = {1.0f, 1.5f, 2.0f, 3.0f};
constexpr int MinVehicles = 12;
constexpr int MinPeds = 6;

constexpr double StartGrace = 5.0;
constexpr double EvalInterval = 2.0;
constexpr double HitchIgnore = 500.0; // milliseconds; a frame as long as this says nothing about the others
// Between the two factors nothing changes, which keeps the level from flickering. At 60 frames a
// second the budget is 16.7 ms: above 19.2 is too slow, up to 17.5 is good.
constexpr float OverBudget = 1.15f;
constexpr float WithinBudget = 1.05f;
constexpr double BaseRecoverDelay = 20.0;
constexpr double MaxRecoverDelay = 160.0;
constexpr double FailedStepUpWindow = 30.0;

// Never falls below least, unless the count was smaller to begin with. 40 vehicles at 0.55 give
// 22; 15 would give 8 but stay at 12; 10 stay at 10.
int Scale(int count, float scale, int least) {
    return std::max(RoundToInt(static_cast<float>(count) * scale), std::min(count, least));
}

} // namespace

// --- Its life ---

void AdaptivePerformanceController::WhenCreated() {
    if (_vehicleSpawnSystem) {
        _baseVehicleCount = _vehicleSpawnSystem->_maxAgents;
    }
    if (_pedSpawnSystem) {
        // Read before the gate is initialized, as the gate may set a limit of its own right away
        // when it rains.
        _basePedCount = _pedSpawnSystem->_maxAgents;
        _pedRainGate = &GetObject().GetOrAddComponent<PedestrianRainGate>();
        _pedRainGate->Initialize(_pedSpawnSystem);
    }
}

void AdaptivePerformanceController::WhenEnabled() {
    foundation::ManagedUpdateHub::Register(this);
    OnThermalEvent.Add(this, &AdaptivePerformanceController::ShowHeat);
}

void AdaptivePerformanceController::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    OnThermalEvent.Remove(this, &AdaptivePerformanceController::ShowHeat);
    if (_warningLevel != ThermalWarning::NoWarning) {
        ShowHeat(ThermalWarning::NoWarning); // pictures belong to all scenes
    }
}

void AdaptivePerformanceController::WhenStarted() {
    const double now = Time::GetRealNow();
    // The first window lasts 5 seconds and the later ones about 2.
    _nextEval = now + StartGrace;
    _withinBudgetSince = now;
}

// Without a window the game is stepped as fast as it can, and each run must be like the other.
void AdaptivePerformanceController::ManagedUpdate(float /*deltaTime*/) {
    const std::optional<FrameTimings> timings = FrameTimer::GetNewest();
    if (engine::Window::IsHeadless() || !timings) {
        return;
    }
    if (timings->main < HitchIgnore) {
        _window.seconds += timings->main * 1e-3;
        _window.processorSeconds += timings->worked * 1e-3;
        ++_window.frames;
    }
    const double now = Time::GetRealNow();
    if (now < _nextEval) {
        return;
    }
    _nextEval = now + EvalInterval;
    // Takes the sums and starts new ones in one go. A window in which all frames were hitches has
    // no frames and is not judged.
    const Window window = std::exchange(_window, {});
    if (window.frames > 0) {
        constexpr double busyShare = 0.7; // below it the processor has mostly waited
        // With frames of 25 ms of which 15 were worked, the share is 0.6, so the graphics side
        // counts as the brake.
        Evaluate(static_cast<float>(window.seconds / window.frames), now,
                 window.processorSeconds < window.seconds * busyShare);
    }
}

// --- What it decides ---

void AdaptivePerformanceController::Evaluate(float frameSeconds, double now, bool isGpuBound) {
    const int target = FrameRateGoal::current;
    const float budget = 1.0f / static_cast<float>(target < 1 ? 30 : target);
    int wanted = _level;
    if (frameSeconds > OverBudget * budget) {
        _withinBudgetSince = now;
        // If the processor has mostly waited, the level isn't raised for slowness, but the wait
        // for recovery starts over all the same.
        wanted += isGpuBound ? 0 : 1;
    } else if (frameSeconds <= WithinBudget * budget && now - _withinBudgetSince >= _recoverDelay) {
        --wanted;
    }
    // After the choice by frame time, so heat overrules a recovery. At level 0 a good frame time
    // asks for -1, which the clamp turns back into 0.
    wanted = std::max(wanted, ThermalFloor(now));
    const int level = Clamp(wanted, 0, MaxLevel);
    if (level == _level) {
        return;
    }
    // _lastStepUp is when the level last fell, that is, when more was allowed. From 2 to 1 at
    // second 100 and back to 2 at second 110 doubles the delay from 20 to 40 seconds, up to 160 at
    // most.
    if (level > _level && now - _lastStepUp < FailedStepUpWindow) { // more was too much
        _recoverDelay = std::min(_recoverDelay * 2.0, MaxRecoverDelay);
    } else if (level < _level) {
        // Both clocks start anew, so each further step down has to earn its own full delay.
        _withinBudgetSince = _lastStepUp = now;
    }
    _recoverDelay = level == 0 ? BaseRecoverDelay : _recoverDelay;
    Log::Info(Format("[AdaptivePerf] level {0}->{1} frame={2:0.0}ms budget={3:0.0}ms gpuBound={4} thermal={5} "
                     "recoverDelay={6:0}s",
                     _level, level, frameSeconds * 1000.0f, budget * 1000.0f, isGpuBound, _warningLevel,
                     _recoverDelay));
    _level = level;
    Apply();
}

void AdaptivePerformanceController::Apply() {
    if (_pedRainGate) {
        _pedRainGate->SetBudget(Scale(_basePedCount, PedScale[_level], MinPeds));
    }
    if (_vehicleSpawnSystem) {
        _vehicleSpawnSystem->SetMaxAgents(Scale(_baseVehicleCount, VehicleScale[_level], MinVehicles));
        ApplySpawnGrid(_level);
    }
}

void AdaptivePerformanceController::ApplySpawnGrid(int level) {
    // Keeps the interval as it was before the first scaling. Each level multiplies that one: 2
    // becomes 4 at level 2 and 6 at level 3, not 12.
    if (!_spawnInterval) {
        _spawnInterval = _vehicleSpawnSystem->_spawnInterval;
    }
    _vehicleSpawnSystem->_spawnInterval = *_spawnInterval * SpawnIntervalScale[level];
}

// --- Heat ---

int AdaptivePerformanceController::ThermalFloor(double now) const {
    constexpr double longHeat = 30.0;
    switch (_warningLevel) {
    case ThermalWarning::Throttling:
        // Depends on the clock, so Evaluate can go from 2 to 3 without a new warning.
        return now - _throttlingSince > longHeat ? 3 : 2;
    case ThermalWarning::ThrottlingImminent:
        return 1;
    case ThermalWarning::NoWarning:
        break;
    }
    return 0;
}

void AdaptivePerformanceController::ShowHeat(ThermalWarning warning) {
    const double now = Time::GetRealNow();
    const bool isThrottling = warning == ThermalWarning::Throttling;
    // Must come before _warningLevel is overwritten: a repeated throttling warning keeps its first
    // time, else the 30 seconds would begin again with each one.
    _throttlingSince = !isThrottling ? -1.0 : _warningLevel == warning ? _throttlingSince : now;
    _warningLevel = warning;
    const float detail = PerformanceBootstrap::LodBias(foundation::DeviceTierManager::GetCurrentPreset());
    // Worked out from the preset, not from the present value, so repeated warnings don't pile up.
    Renderer::lodBias = isThrottling ? detail * 0.7f : detail;
    SunShadow::coarseness = static_cast<int>(warning);
    // Raises the level at once instead of at the next window. It never lowers it; that is left to
    // Evaluate.
    if (const int floor = ThermalFloor(now); _level < floor) {
        _level = floor;
        Apply();
    }
}

// --- Rain ---

void PedestrianRainGate::Initialize(Ref<traffic::TrafficSpawnSystem> people) {
    _pedSpawnSystem = people;
    Refresh();
}

void PedestrianRainGate::SetBudget(int count) {
    _budget = count;
    Refresh();
}

void PedestrianRainGate::Refresh() {
    constexpr float HoldAbove = 0.1f;
    constexpr float ReleaseBelow = 0.02f;
    if (!_pedSpawnSystem) {
        return;
    }
    // A negative budget means that none has been set yet; the spawn system's own limit is then
    // taken once and kept.
    if (_budget < 0) {
        _budget = _pedSpawnSystem->_maxAgents;
    }
    float rain = 0.0f;
    sky::WeatherBridge::TryGetRain(rain);
    // Two thresholds, so that drizzle doesn't switch it to and fro: rain of 0.05 keeps a hold
    // going but doesn't begin one.
    _holding = rain > (_holding ? ReleaseBelow : HoldAbove);
    const int present = std::max(_pedSpawnSystem->GetActiveAgentCount(), MinPeds); // a few go out in any weather
    // While holding, the limit is the number now out, so nobody new is added: with a budget of 40
    // and 25 out it is 25, and 18 once 18 are left. A budget below MinPeds still wins.
    _pedSpawnSystem->SetMaxAgents(_holding ? std::min(_budget, present) : _budget);
}

} // namespace rendering
