#include "game/vehicle/BusLamps.h"

#include "engine/render/Light.h"
#include "game/world/lamps/LightBeam.h"

#include <initializer_list>

using namespace engine;
using world::BusSlot;

namespace vehicle {

static Ref<VehicleLamp> AddLamp(const world::Bus& bus, std::optional<BusSlot> glass,
                                std::initializer_list<const char*> beams = {}) {
    VehicleLamp& lamp = bus.root->AddComponent<VehicleLamp>();
    if (glass) {
        lamp.glass = bus.materials[static_cast<std::size_t>(*glass)];
    }
    for (const char* beam : beams) {
        lamp.beams.push_back(bus.root->FindChild(beam)->GetComponent<Light>());
    }
    return &lamp;
}

VehicleLights& AddBusLamps(const world::Bus& bus) {
    VehicleLights& lights = bus.root->AddComponent<VehicleLights>();
    for (const char* lamp : {"Head Light Left", "Head Light Right"}) {
        bus.root->FindChild(lamp)->AddComponent<world::LightBeam>().intensity = 0.7f;
    }
    const Ref<VehicleLamp> headLamps = AddLamp(bus, BusSlot::HeadLamp, {"Head Light Left", "Head Light Right"});
    lights.lowBeams.lamps = {headLamps};
    lights.highBeams.lamps = {headLamps, AddLamp(bus, {}, {"High Beam"})};
    lights.brakeLights.lamps = {AddLamp(bus, BusSlot::TailLamp)};
    lights.reverseLights.lamps = {AddLamp(bus, BusSlot::ReverseLamp)};
    lights.leftBlinkers.lamps = {AddLamp(bus, BusSlot::LeftIndicator)};
    lights.rightBlinkers.lamps = {AddLamp(bus, BusSlot::RightIndicator)};
    lights.cabinLights.lamps = {AddLamp(bus, BusSlot::CabinLamp)};
    return lights;
}

} // namespace vehicle
