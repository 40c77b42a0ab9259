/*
 * Feeds the dashboard's material from the state of the bus. Each frame first updates the air
 * pressure, which is simulated here, then writes needle shares, figures and lamp bits into the
 * values of the Instruments material. The vehicle controller and the lights are used unchecked and
 * must sit on the same object; the fuel tank and the doors may be absent.
 */
#include "game/vehicle/BusDials.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/vehicle/doors/BusDoorController.h"

using namespace engine;
using world::BusModel;

namespace vehicle {

COMPONENT_CODE(BusDials)

void BusDials::Add(const world::Bus& bus) {
    bus.root->AddComponent<BusDials>().instruments =
        bus.materials[static_cast<std::size_t>(world::BusSlot::Instruments)];
}

// Each tread on the brake takes some, and the engine pumps it up again.
void BusDials::UpdateAir() {
    constexpr float tread = 0.07f, pumped = 0.02f, leaks = 0.0005f; // the last two a second
    const Ref<VehicleController> vehicle = GetComponent<VehicleController>();
    const bool isBraking = vehicle->input.GetBrake() > 0.0f;
    // Only the moment when the pedal goes down costs air, so holding it takes no more. With the
    // engine running, one tread of 0.07 is made good in 3.5 s.
    _air -= isBraking && !_wasBraking ? tread : 0.0f;
    _wasBraking = isBraking;
    // The floor of 0.35 lies below the 0.5 at which the air lamp lights, so the warning can still
    // show.
    _air = Clamp(_air + (vehicle->engine.IsRunning() ? pumped : -leaks) * Time::GetDelta(), 0.35f, 0.92f);
}

static bool IsAnyDoorOpen(const BusDoorController& doors) {
    return doors.IsDoorOpen(PassengerDoorID::Front) ||
           (doors.HasDoor(PassengerDoorID::Rear) && doors.IsDoorOpen(PassengerDoorID::Rear));
}

// In the order in which they are painted; the last two are the arrows of the indicators.
int BusDials::GetLamps() const {
    constexpr float littleFuel = 0.2f, littleAir = 0.5f;
    const VehicleLights& lights = *GetComponent<VehicleLights>();
    const VehicleController& vehicle = *GetComponent<VehicleController>();
    const Ref<FuelTank> tank = GetComponent<FuelTank>();
    const Ref<BusDoorController> doors = GetComponent<BusDoorController>();
    const bool lit[] = {lights.lowBeams.IsLit() || lights.highBeams.IsLit(),
                        lights.highBeams.IsLit(),
                        vehicle.input.values.handbrake > 0.5f,
                        doors && IsAnyDoorOpen(*doors),
                        tank && tank->GetShare() < littleFuel,
                        _air < littleAir,
                        !vehicle.engine.IsRunning(),
                        lights.leftBlinkers.IsLit(),
                        lights.rightBlinkers.IsLit()};
    // Entry i becomes bit i: if just the handbrake lamp and the one for a stopped engine are lit,
    // the result is 4 + 64 = 68. The order must therefore match the panel that reads _Lamps.
    int bits = 0;
    for (std::size_t i = 0; i < std::size(lit); ++i) {
        bits |= lit[i] ? 1 << i : 0;
    }
    return bits;
}

void BusDials::EachFrame() {
    constexpr float kilometresAnHour = 3.6f; // for each m/s
    UpdateAir();
    const Ref<VehicleController> vehicle = GetComponent<VehicleController>();
    const Ref<FuelTank> tank = GetComponent<FuelTank>();
    const float speed = vehicle->GetSpeed() * kilometresAnHour;
    if (const int gear = vehicle->transmission.GetGear(); gear != 0) { // in neutral the letter stays
        _direction = gear < 0 ? -1.0f : 1.0f;
    }
    ShaderValues& panel = instruments->values;
    // A bus without a tank shows a full one, in keeping with GetLamps, which then leaves the fuel
    // lamp dark.
    panel.SetVector("_Shares",
                    Vector4{speed / BusModel::needleSpeed, vehicle->engine.GetRpm() / BusModel::needleRevolutions,
                            tank ? tank->GetShare() : 1.0f, _air});
    panel.SetVector("_Figures",
                    Vector4{std::nearbyint(speed), _direction, vehicle->engine.IsIgnitionOn() ? 1.0f : 0.0f, 0.0f});
    panel.SetInt("_Lamps", GetLamps());
}

} // namespace vehicle
