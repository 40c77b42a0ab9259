#pragma once
// RouteDriver: drives a bus from stand to stand over the tiles of a route, lane by lane, as they are laid before it.

#include "game/vehicle/input/CourseDriver.h"

#include <algorithm>
#include <span>
#include <vector>

namespace gameflow {

class RouteDriver : public vehicle::CourseDriver {
    COMPONENT(RouteDriver, CourseDriver)

public:
    // More places of the lane, in the world. The bus waits where they end.
    void AddWay(std::span<const engine::Vector3> places);
    // Leaves the way that there was at a place so many metres along it, but not before the next one.
    void TurnOff(float distance) {
        constexpr float samePlace = 1.0f; // metres
        const auto from = std::ranges::lower_bound(_distances, distance - samePlace) - _distances.begin();
        _places.resize(std::min(_places.size(), std::max(_next, static_cast<std::size_t>(from))));
        _distances.resize(_places.size());
    }
    // Another way begins where the bus is now.
    void ForgetWay() {
        _places.clear();
        _distances.clear();
        _next = 1;
    }
    std::span<const engine::Vector3> GetWayAhead() const {
        return std::span(_places).subspan(std::min(_places.size(), _next));
    }
    // Metres along the way to where it leads over a place, or so closely past it; infinite when that lies behind, or
    // farther ahead than it looks. The next lane is farther away than 2 m.
    float FindOnWay(engine::Vector3 place, float beside = 2.0f, float sight = 150.0f) const;
    engine::Vector3 GetPlace(float distance) const; // so many metres along the way; straight on beyond its end
    float GetLength() const { return _distances.empty() ? 0.0f : _distances.back(); } // metres of the way so far
    void SetComplete() { _isComplete = true; }                                        // they lead to the destination
    bool HasArrived() const { return _hasArrived; }

protected:
    Place FindPlace(engine::Vector3 position) override;
    engine::Vector3 GetLane(float distance) const override { return GetPlace(distance); }
    float GetNextHalt() const override { return GetLength(); }
    void WhileAtHalt() override { _hasArrived = _isComplete; }

private:
    std::vector<engine::Vector3> _places;
    std::vector<float> _distances; // of each place, along the way
    std::size_t _next = 1;         // the place that the bus comes to
    bool _isComplete = false;
    bool _hasArrived = false;
};

} // namespace gameflow
