/*
 * Gathers changes to a vehicle's look in one struct and passes it on to be drawn only when
 * something has changed. The setters raise _hasChanged and Show clears it; paint, lamps and Show
 * also go on to the trailer, which keeps a look of its own.
 */
#include "game/ai_vehicles/looks/VehicleAppearance.h"

#include "engine/core/Random.h"

namespace ai_vehicles {

COMPONENT_CODE(VehicleAppearance)

void VehicleAppearance::WhenCreated() {
    if (_look.seed == 0) {
        Paint(engine::Random::Shared().NextBits());
    }
}

void VehicleAppearance::Paint(std::uint32_t seed) {
    // Roll replaces the whole look, so the lit lamps are carried over by hand.
    const std::uint32_t lamps = _look.lamps;
    _look = world::VehicleLook::Roll(kind, seed);
    _look.lamps = lamps;
    _hasChanged = true;
    if (trailer) {
        trailer->Paint(seed);
    }
}

void VehicleAppearance::SetLamps(std::uint32_t lamps) {
    _hasChanged |= lamps != _look.lamps;
    _look.lamps = lamps;
    if (trailer) {
        trailer->SetLamps(lamps);
    }
}

void VehicleAppearance::SetDoor(float opening) {
    _hasChanged |= opening != _look.door;
    _look.door = opening;
}

void VehicleAppearance::PoseWheels(float turnAngle, float rotation, const std::array<float, 4>& springs) {
    // A share of 40 degrees: 20 gives 0.5.
    _look.steering = turnAngle / 40;
    _look.rolled = rotation * engine::degreesToRadians;
    _look.springs = springs;
    _hasChanged = true;
}

void VehicleAppearance::Show() {
    if (_hasChanged) {
        world::ShowLook(GetObject(), _look);
        _hasChanged = false;
    }
    if (trailer) {
        trailer->Show();
    }
}

} // namespace ai_vehicles
