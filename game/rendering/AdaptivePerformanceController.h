#pragma once
// AdaptivePerformanceController: keeps a ride smooth on a machine that can't bear it. While frames take too long, or
// the machine gets hot, it thins the traffic in up to three steps, and gives it back once all is well. Where drawing
// takes the time, fewer people would change nothing, so that they stay.

#include "engine/scene/Component.h"
#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <limits>
#include <optional>

namespace rendering {

class PedestrianRainGate;

GAME_ENUM(ThermalWarning, int, NoWarning, ThrottlingImminent, Throttling)

class AdaptivePerformanceController : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(AdaptivePerformanceController, Component)

public:
    engine::Ref<traffic::TrafficSpawnSystem> _vehicleSpawnSystem; // either may be missing
    engine::Ref<traffic::TrafficSpawnSystem> _pedSpawnSystem;
    FIELDS(_vehicleSpawnSystem, _pedSpawnSystem)

    // How hot the machine is. Whoever can tell raises it; "quality.heat" on the console does.
    static inline engine::Event<ThermalWarning> OnThermalEvent;

    int GetLevel() const { return _level; } // 0 all that there is, 3 the least

    // What frames of the last seconds took on average. `isGpuBound` when the processor waited for the graphics card.
    void Evaluate(float frameSeconds, double now, bool isGpuBound = false);

    void ManagedUpdate(float deltaTime) override;

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void WhenStarted();

    void Apply();
    void ApplySpawnGrid(int level);
    void ShowHeat(ThermalWarning warning);
    int ThermalFloor(double now) const;

    struct Window {
        double seconds = 0.0;
        double processorSeconds = 0.0;
        int frames = 0;
    };

    // Made at run time. All times are real ones, in seconds.
    engine::Ref<PedestrianRainGate> _pedRainGate;
    int _baseVehicleCount = 0;
    int _basePedCount = 0;
    std::optional<float> _spawnInterval;
    ThermalWarning _warningLevel = ThermalWarning::NoWarning;
    double _throttlingSince = -1.0;
    int _level = 0;
    Window _window;
    double _nextEval = 0.0;
    double _withinBudgetSince = 0.0;
    double _lastStepUp = -std::numeric_limits<double>::infinity();
    double _recoverDelay = 20.0;
};

// While it rains nobody new comes, and the footpaths empty.
class PedestrianRainGate : public engine::Component {
    COMPONENT(PedestrianRainGate, Component)

public:
    engine::Ref<traffic::TrafficSpawnSystem> _pedSpawnSystem;
    FIELDS(_pedSpawnSystem)

    void Initialize(engine::Ref<traffic::TrafficSpawnSystem> people);
    void SetBudget(int count);
    void Refresh();

private:
    void EachFrame() { Refresh(); }

    int _budget = -1; // unknown
    bool _holding = false;
};

} // namespace rendering
