#pragma once
// PlaceBesideLane: how far to the right of its lane the bus drives, and wants to drive. Nothing else writes that:
// whoever wants it elsewhere says what for.
//
//   place.ChangeLanes(PlaceBesideLane::nextLane); // to overtake; 0 is back
//   place.StepAside(-0.7f, 25.0f);                // round what stands in its lane, for so many metres

#include "game/gameflow/driver/OwnBus.h"

namespace gameflow {

class PlaceBesideLane {
public:
    static constexpr float nextLane = 3.5f;  // metres to its middle
    static constexpr float sidewards = 0.8f; // m/s

    explicit PlaceBesideLane(const OwnBus& bus) : _bus(bus) {}

    // --- Where it is; all in metres to the right ---

    float GetNow() const { return _now; }
    float GetWanted() const { return _wanted; }
    bool IsThere() const { return _now == _wanted; }
    bool IsInLane() const { return _wanted == 0.0f; } // or on its way there
    // So far ahead, if that is what it wants.
    float FindAhead(float wanted, float metres) const;
    // Where it goes on along its way.
    engine::Vector3 GetPlace(float distance) const;
    LaneSpot GetSpotAhead(float metres) const;
    // How far to the right of where it would go on it will be so far ahead.
    float GetShift(float ahead) const;

    // --- In the lane beside its own ---

    // With the indicator first, which is on already at the end of a lane.
    void ChangeLanes(float aside);
    bool IsOvertaking() const { return _isOvertaking; }
    void SetLaneEnd(float distance) { _laneEnd = distance; } // along the way: it must be back by then
    float GetLaneEnd() const { return _isOvertaking ? _laneEnd : engine::infinity; }
    bool MustComeBack() const;

    // --- Elsewhere, for a while ---

    void StepAside(float aside, float metres);  // without a notice, round what stands in its lane
    void StayAside(float metres);               // for so much longer
    void PassBeside(float aside, float metres); // whoever stands beside it
    void PullOver(float aside, float until);    // to halt there; along the way
    bool IsPassingBeside() const { return _isPassingBeside; }
    bool IsPast() const;                // what it has stepped aside for
    void ComeBack() { _wanted = 0.0f; } // behind that
    // What it stands before.
    bool IsSteeringRound() const { return _movesFrom == 0.0 && _bus.IsWaiting(); }

    // --- Anew ---

    void StartInLane();     // its way leads on from where the bus is
    void StartBesideLane(); // it may be beside the lane in which its way begins, as at a shelter
    void StayIfItOnlyIndicates();

    // Each frame. `isFree` when nobody is in its way there; `isSteeringRound` as it was until now.
    void Move(bool isFree, bool isSteeringRound);

private:
    const OwnBus& _bus;
    float _now = 0.0f;
    float _wanted = 0.0f;
    double _movesFrom = 0.0; // game time; until then it only indicates. 0 for what stands in its lane
    float _until = 0.0f;     // metres along the way
    bool _isPassingBeside = false;
    bool _isOvertaking = false;
    float _laneEnd = engine::infinity;
};

} // namespace gameflow
