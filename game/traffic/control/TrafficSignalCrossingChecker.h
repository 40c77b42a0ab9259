#pragma once
// TrafficSignalCrossingChecker: notices when the player's bus drives over a signal's stop line, and what the signal
// showed then. It stands where the bus begins: whoever has his nose over the line on yellow may go on.

#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"

#include <map>

namespace traffic {

class TrafficSignalCrossingChecker : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(TrafficSignalCrossingChecker, Component)

public:
    static constexpr bool isOnePerObject = true;

    // Metres.
    float _detectionRange = 40.0f;
    float _armBeforeLineDistance = 2.0f;  // only whoever has been that far before the line can cross it
    float _crossedLineDistance = 0.25f;   // beyond it
    float _crossedAtRedDistance = 0.25f;  // the same while it is red
    float _maximumLateralDistance = 6.0f; // from the lane's line
    float _minimumFacingDot = 0.5f;       // cosine between the bus and the lane
    FIELDS(_detectionRange, _armBeforeLineDistance, _crossedLineDistance, _crossedAtRedDistance,
           _maximumLateralDistance, _minimumFacingDot)

    // Off at first. A line that the bus was about to cross is forgotten.
    void SetChecking(bool isChecking);
    bool IsChecking() const { return _checking; }

    engine::Event<SignalPhase> OnSignalCrossed;

private:
    struct TrackedSignal {
        engine::Ref<TrafficSignal> signal;
        engine::Vector3 stopPosition;
        engine::Vector3 roadForward; // of travel, level
        bool isArmed = false;
        bool isOnApproach = false;
        float along = 0.0f;  // metres that the bus is beyond the line
        float beside = 0.0f; // from the lane's line
    };

    void WhenEnabled();
    void WhenDisabled();
    void ManagedUpdate(float deltaTime) override;

    void RefreshSignals();
    void DetectCrossing();
    float GetCrossedDistance(const TrafficSignal& signal) const;
    void Measure(TrackedSignal& tracked, engine::Vector3 heading) const;
    void Disarm();
    void RefreshSoon() { _nextRefreshTime = 0.0; }
    void HandlePathRefreshed();

    std::map<int, TrackedSignal> _signals; // by control id
    engine::Ref<IPathQueryService> _roads;
    engine::Ref<TrafficRuleSystem> _rules;
    double _nextRefreshTime = 0.0; // on the real clock
    bool _checking = false;
};

} // namespace traffic
