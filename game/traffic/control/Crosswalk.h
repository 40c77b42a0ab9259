#pragma once
// Crosswalk: where people cross a road. Either they walk while a signal holds the vehicles of that road, or they and
// the vehicles take turns by the clock. Where they have to ask for their turn, vehicles are warned by a yellow light.

#include "game/traffic/control/TrafficSignal.h"

namespace traffic {

class Crosswalk : public TrafficControl, public ITrafficControlTickable {
    COMPONENT(Crosswalk, TrafficControl)

public:
    engine::Ref<engine::SceneObject> _pedEntryA, _pedEntryB; // at both kerbs
    // One for each lane, or its vehicles drive through those who walk.
    std::vector<engine::Ref<engine::SceneObject>> _vehicleStopLines;
    engine::Ref<TrafficSignal> _roadSignal; // people walk while it is red; none takes turns
    float _walkTime = 6.0f;                 // seconds
    float _dontWalkTime = 10.0f;
    float _searchDistance = 6.0f; // metres
    bool _walksOnCall = false;    // vehicles have the road until somebody waits to cross it
    FIELDS(_pedEntryA, _pedEntryB, _vehicleStopLines, _roadSignal, _walkTime, _dontWalkTime, _searchDistance,
           _walksOnCall)

    TrafficControlType GetControlType() const override { return TrafficControlType::Crosswalk; }
    SignalPhase GetPhase(TrafficAgentKind kind) const override;
    void TickControl(float deltaTime) override;
    void CallForWalk() override { _isCalled = true; }

protected:
    void WhenEnabled() override;
    void FindWaypoints(const IPathQueryService& roads) override;

private:
    bool MayWalk() const;
    bool HasTimeToWalk() const;
    bool IsObstructed() const;

    bool _walking = false;
    bool _isCalled = false;
    float _timer = 0.0f;     // seconds
    float _warnedFor = 0.0f; // seconds
};

} // namespace traffic
