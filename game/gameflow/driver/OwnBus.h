#pragma once
// OwnBus: the bus of a RideDriver, as each of its parts has it at hand: where it is on its way, how fast it drives, for
// how long it has waited, and who holds its wheel.
//
// In comments of the parts "it" is this bus or its driver, and "he" is anybody else, the player included.

#include "game/gameflow/ride/RouteDriver.h"

#include <span>

namespace engine {
class Collider;
}

namespace gameflow {

// A place in the middle of a lane.
struct LaneSpot {
    engine::Vector3 place;
    engine::Vector3 way; // where the lane leads; 1 m long

    engine::Vector3 GetRight() const { return Cross(engine::Vector3::Up(), way); }
};

class OwnBus {
public:
    static constexpr float standstill = 0.3f; // m/s
    static constexpr float halfWidth = 1.3f;  // metres
    static constexpr float pull = 0.8f;       // m/s² when it starts

    explicit OwnBus(RouteDriver& driver) : _driver(driver) {}

    engine::SceneObject& GetObject() const { return _driver.GetObject(); }
    const engine::VehicleController& GetVehicle() const { return *_driver.GetComponent<engine::VehicleController>(); }
    float GetSpeed() const { return GetVehicle().GetSpeed(); } // m/s
    float GetForwardSpeed() const { return GetVehicle().GetForwardSpeed(); }
    float GetTopSpeed() const { return _driver.topSpeed; } // for now
    float GetNose() const;                                 // metres before its middle
    float GetAskedFor() const; // seconds for which it has asked others to let it in, while it stands or creeps

    // --- Its way ---

    float GetDistance() const { return _driver.GetDistance(); } // metres along it
    float GetDistanceOffCourse() const { return _driver.GetDistanceOffCourse(); }
    float GetRest() const { return _driver.GetLength() - _driver.GetDistance(); } // metres that are known so far
    LaneSpot GetSpot(float distance) const;
    LaneSpot GetSpotAhead(float metres) const { return GetSpot(GetDistance() + metres); }
    float GetCutAhead(float metres) const { return _driver.GetCutAhead(metres); }
    // As RouteDriver does.
    float FindOnWay(engine::Vector3 place, float beside = 2.0f, float sight = 150.0f) const {
        return _driver.FindOnWay(place, beside, sight);
    }

    // Of traffic, in a box as seen from the bus, with half its size.
    std::span<engine::Ref<engine::Collider>> FindVehicles(engine::Vector3 middle, engine::Vector3 half,
                                                          std::span<engine::Ref<engine::Collider>> found) const;

    // --- Who holds it ---

    // Its own driver does, and not the player who takes the wheel again.
    bool HasWheel() const { return _driver.IsActiveAndEnabled() && !_isHandingOver; }
    bool IsHandingOver() const { return _isHandingOver; }
    void SetHandingOver(bool isHandingOver) { _isHandingOver = isHandingOver; }
    bool IsHeld() const; // by its driver, or by an open door
    void SetResting(bool isResting) { _isResting = isResting; }

    // --- How long it has waited ---

    void CountWaiting(); // each frame
    void ForgetWaiting() { _waited = _heldUpFor = 0.0f; }
    void StartWaitingAnew() { _waited = 0.0f; } // it has another plan
    bool IsWaiting() const { return GetSpeed() < standstill && !IsHeld(); }
    float GetWaited() const { return _waited; }       // seconds
    float GetHeldUpFor() const { return _heldUpFor; } // seconds since it last drove on, short moves included

private:
    RouteDriver& _driver;
    bool _isResting = false;
    bool _isHandingOver = false;
    float _waited = 0.0f;
    float _heldUpFor = 0.0f;
};

} // namespace gameflow
