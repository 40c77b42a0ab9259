#pragma once
// DriveOffHelp: tells the driver of a standing bus what it waits for. Whoever presses the accelerator in vain hears at
// once what holds the bus, and which key or button releases it, or how one gets out where it is stuck; where that
// doesn't help, of the free way back in the pause, as does who drives to and fro where he has crashed. A newcomer who
// only waits hears how one drives off.
//
// It sits beside HUDController, and what it says are messages of the ride: see MessageSO.h.

#include "engine/vehicle/VehicleController.h"

namespace vehicle {

class BusController;
class HUDController;

class DriveOffHelp : public engine::Component {
    COMPONENT(DriveOffHelp, Component)

public:
    static constexpr bool isOnePerObject = true;

    // Once a ride.
    void Init(engine::VehicleController& bus);
    // What holds the bus has just been said.
    bool IsTelling() const;

private:
    void EachLateFrame();
    const char* FindObstacle() const;
    void CountPushing();
    bool IsPedalPressed() const;
    bool IsDoorNext() const;
    void AdviseNewcomer();
    engine::Routine AwaitFirstMetres();

    engine::Ref<HUDController> _hud;
    engine::Ref<engine::VehicleController> _vehicle;
    engine::Ref<BusController> _bus;    // none for a vehicle without passengers
    const char* _obstacle = nullptr;    // the message about what holds the bus
    double _toldAt = -engine::infinity; // game time
    float _pushesFor = 0.0f;            // seconds on the throttle since it last moved
    float _stuckFor = 0.0f;             // the same for as long as it is nearly in the same place
    engine::Vector3 _stuckAt;
    bool _hasCrashed = false; // there
};

} // namespace vehicle
