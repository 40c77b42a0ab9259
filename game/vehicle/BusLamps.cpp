/*
 * Wires the lamps of a bus to its VehicleLights. Each VehicleLamp joins a glass material, light
 * beams or both, and each group of lights lists the lamps that belong to it, so one lamp can serve
 * several groups. Run it once for a bus, after the child objects with the beams exist.
 */
#include "game/vehicle/BusLamps.h"

#include "engine/render/Light.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/lamps/LampHalo.h"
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
    // The beams are found by name and used unchecked, so each name must belong to a child that has
    // a Light.
    for (const char* beam : beams) {
        lamp.beams.push_back(bus.root->FindChild(beam)->GetComponent<Light>());
    }
    return &lamp;
}

// A red shine around both rear lamps, which those behind see.
static void AddHalos(const world::Bus& bus, VehicleLamp& rearLamps) {
    constexpr float behind = 0.4f; // metres: from inside the wall hides it
    rearLamps.haloLight = {0.30f, 0.006f, 0.002f, 1.1f};
    for (const float side : {-1.04f, 1.04f}) {
        SceneObject& lamp = bus.root->AddChild("Rear Lamp");
        lamp.SetLocalPosition({side, 0.82f, bus.model->measures.back - behind});
        MeshRenderer& halo = world::AddLampHalo(lamp);
        halo.isForcedOff = true;
        rearLamps.halos.emplace_back(&halo);
    }
}

VehicleLights& AddBusLamps(const world::Bus& bus) {
    VehicleLights& lights = bus.root->AddComponent<VehicleLights>();
    bus.root->FindChild("Low Beam")->AddComponent<world::LightBeam>().startRadius = 0.9f; // of both lamps
    const Ref<VehicleLamp> headLamps = AddLamp(bus, BusSlot::HeadLamp, {"Low Beam"});
    lights.lowBeams.lamps = {headLamps};
    // The head lamps belong to both groups, so the high beams include the low one and add a light
    // of their own. That second lamp has no glass, since the head lamps already bring theirs.
    lights.highBeams.lamps = {headLamps, AddLamp(bus, {}, {"High Beam"})};
    const Ref<VehicleLamp> rearLamps = AddLamp(bus, BusSlot::TailLamp);
    AddHalos(bus, *rearLamps);
    lights.brakeLights.lamps = {rearLamps};
    lights.reverseLights.lamps = {AddLamp(bus, BusSlot::ReverseLamp)};
    lights.leftBlinkers.lamps = {AddLamp(bus, BusSlot::LeftIndicator)};
    lights.rightBlinkers.lamps = {AddLamp(bus, BusSlot::RightIndicator)};
    lights.cabinLights.lamps = {AddLamp(bus, BusSlot::CabinLamp)};
    BusEvents::SetIndicatorToNone.Add(&lights, &VehicleLights::StopBlinking);
    return lights;
}

} // namespace vehicle
