#include "game/gameflow/driver/PlaceBesideLane.h"

#include "engine/core/Time.h"

#include <algorithm>

using namespace engine;

namespace gameflow {

// Nobody gets beside his lane at once, nor back into it from beside the road. Who stands can turn his wheels farther.
float PlaceBesideLane::FindAhead(float wanted, float metres) const {
    constexpr float play = 1.0f; // metres; in bends its middle doesn't keep to the lane
    constexpr float whileDriving = 20.0f, fromStandstill = 10.0f; // metres that it takes him
    const float here = _bus.GetDistanceOffCourse();
    const bool isBesideRoad = here < std::min(_now, 0.0f) - play || here > std::max(_now, 0.0f) + play;
    const bool stands = _bus.GetSpeed() < OwnBus::standstill;
    return Lerp(isBesideRoad ? here : _now, wanted, metres / (stands ? fromStandstill : whileDriving));
}

Vector3 PlaceBesideLane::GetPlace(float distance) const {
    const LaneSpot lane = _bus.GetSpot(distance);
    return lane.place + lane.GetRight() * _now;
}

LaneSpot PlaceBesideLane::GetSpotAhead(float metres) const {
    const float distance = _bus.GetDistance() + metres;
    const Vector3 place = GetPlace(distance);
    return {place, (GetPlace(distance + 1.0f) - place).Normalized()};
}

// In an even bend that is nothing: its end lies straight ahead of its middle.
float PlaceBesideLane::GetShift(float ahead) const {
    const float here = _bus.GetDistance();
    const auto getWay = [this](float distance) {
        return (GetPlace(distance + 3.0f) - GetPlace(distance)).Normalized();
    };
    const Vector3 middle = (getWay(here) + getWay(here + ahead)).Normalized();
    return Dot(GetPlace(here + ahead) - GetPlace(here), Cross(Vector3::Up(), middle));
}

void PlaceBesideLane::ChangeLanes(float aside) {
    const double notice = MustComeBack() ? 0.0 : 1.2; // seconds
    _isOvertaking = aside != 0.0f;
    _laneEnd = infinity;
    _wanted = aside;
    _movesFrom = Time::GetNow() + notice;
}

bool PlaceBesideLane::MustComeBack() const {
    constexpr float lastMetres = 50.0f;
    return GetLaneEnd() - _bus.GetDistance() < lastMetres;
}

void PlaceBesideLane::StepAside(float aside, float metres) {
    _wanted = aside;
    _movesFrom = 0.0;
    StayAside(metres);
}

void PlaceBesideLane::StayAside(float metres) { _until = _bus.GetDistance() + metres; }

void PlaceBesideLane::PassBeside(float aside, float metres) {
    _wanted = aside;
    _movesFrom = Time::GetNow();
    _isPassingBeside = true;
    StayAside(metres);
}

bool PlaceBesideLane::IsPast() const { return !_isOvertaking && _wanted != 0.0f && _bus.GetDistance() > _until; }

void PlaceBesideLane::PullOver(float aside, float until) {
    ChangeLanes(aside);
    _isOvertaking = false;
    _until = until;
}

void PlaceBesideLane::StartInLane() {
    _now = _wanted = 0.0f;
    _isOvertaking = _isPassingBeside = false;
}

void PlaceBesideLane::StartBesideLane() {
    _now = Clamp(_bus.GetDistanceOffCourse(), -nextLane, nextLane);
    ChangeLanes(0.0f);
}

// Also in the lane beside its own, from where it would come back.
void PlaceBesideLane::StayIfItOnlyIndicates() {
    if (Time::GetNow() < _movesFrom) {
        _wanted = _now;
        _isOvertaking = _now != 0.0f;
    }
}

void PlaceBesideLane::Move(bool isFree, bool isSteeringRound) {
    constexpr float patience = 1.5f; // seconds
    _isPassingBeside &= _bus.GetDistance() < _until && _bus.GetWaited() < patience;
    if (Time::GetNow() < _movesFrom || !(isFree || isSteeringRound)) {
        return;
    }
    const bool onlyTurnsWheels = isSteeringRound || (_isOvertaking && _bus.IsWaiting());
    const float step = sidewards * Time::GetDelta() * (onlyTurnsWheels ? 4.0f : 1.0f);
    _now += Clamp(_wanted - _now, -step, step);
}

} // namespace gameflow
