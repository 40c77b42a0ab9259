#pragma once
// RoadVehicles: what drives and stands on the roads beside the player's bus, in three levels of detail.
//
// All vehicles of a kind are one draw: paints, lit lamps, steering and springs are numbers that each one keeps in its
// renderers, and the shader "vehicle" reads them. At y = 0, looking along +z.

#include "engine/core/Enum.h"
#include "engine/scene/SceneObject.h"
#include "game/world/builders/Model.h"

#include <array>

namespace world {

// From small to large.
GAME_ENUM(VehicleKind, int, Scooter, ThreeWheeler, Hatchback, Saloon, Van, Truck, Bus)

// Bits of VehicleLook::lamps.
namespace VehicleLamps {
inline constexpr std::uint32_t head = 1, tail = 2, brake = 4, left = 8, right = 16;
inline constexpr std::uint32_t nobodyInside = 32; // of a parked vehicle
inline constexpr std::uint32_t reverse = 64;
inline constexpr std::uint32_t highBeam = 128; // brighter headlamps
} // namespace VehicleLamps

struct VehicleLook {
    std::uint32_t paint = 0xE8E8E4;
    std::uint32_t secondPaint = 0x303234; // of the roof, a band or the rider's helmet
    std::uint32_t lamps = 0;
    float steering = 0;             // -1..1 of 40 degrees, to the right
    float rolled = 0;               // what the wheels have turned, in radians
    std::array<float, 4> springs{}; // metres that the wheels are up, front left first
    float door = 0;                 // 0 closed, 1 open; only of a bus
    std::uint32_t seed = 0;         // for its number, dust, and the driver's shirt

    // Paints that such a vehicle has. The same seed always gives the same one.
    static VehicleLook Roll(VehicleKind kind, std::uint32_t seed);
};

engine::SceneObject& PlaceVehicle(engine::SceneObject& parent, VehicleKind kind, engine::Vector3 position,
                                  engine::Quaternion rotation, const VehicleLook& look);
// For each frame in which it drives.
void ShowLook(engine::SceneObject& vehicle, const VehicleLook& look);

// Empty, on the layer of the surroundings. Colliders are the caller's matter.
engine::SceneObject& ParkVehicle(engine::SceneObject& parent, VehicleKind kind, engine::Vector3 position,
                                 engine::Quaternion rotation, std::uint32_t seed);

// What others bump into, in the vehicle's own space.
ColliderBox GetVehicleBox(VehicleKind kind);

// Where wheels touch the vehicle, in its own space: in the middle for a single one.
struct VehicleAxles {
    engine::Vector3 front, rear; // hubs of the wheels on the right
    float wheelRadius = 0.3f;
};
VehicleAxles GetAxles(VehicleKind kind);

// What trucks tow: it hangs on them by the end of its drawbar.
engine::SceneObject& PlaceTrailer(engine::SceneObject& parent, const VehicleLook& look);
ColliderBox GetTrailerBox();
VehicleAxles GetTrailerAxles();
inline constexpr engine::Vector3 trailerHitch{0, 0.76f, 3.65f};
inline constexpr engine::Vector3 truckHitch{0, 0.76f, -4.15f};

} // namespace world
