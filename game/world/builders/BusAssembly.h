#pragma once
// BusAssembly: puts a bus into the scene, as a tree of its parts:
//
//   Bus                      on the ground, in the middle of its length
//     Body                   shell and fittings; Cabin, Cabin Details, Steering Wheel, Destination Sign, Mirror Left,
//     Mirror Right,
//                            Wiper Left, Wiper Right, and the Upholstery of the seats, whose tint is that of the cloth
//       Windscreen, Rear Window, Driver Window, Window Right 1 ..., Window Left 1 ...   from front to back
//       Mounts               one child for each of BusMeasures::mounts; what a bus comes with hangs there as "Default"
//       Front Door, Rear Door   with Leaf 1 and Leaf 2, which turn at their hinges
//       Luggage Flap Left 1 ... on a bus with a hold; the hinge is the upper edge
//     Wheel Front Left ...   four hubs, which steer and spring; Rim below each rolls
//
//     Low Beam, High Beam    off at first
//
// Lamps are materials of their own, one set for each bus. They shine while their keyword "_EMISSION" is on.

#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/world/builders/BusBuilder.h"
#include "game/world/builders/BusLivery.h"

#include <array>

namespace world {

using BusMaterials = std::array<std::shared_ptr<engine::Material>, busSlotCount>; // by slot

struct Bus {
    engine::Ref<engine::SceneObject> root;
    BusMaterials materials;
    const BusModel* model = nullptr; // its shape, which stays for good; without `parts`
};

// The shape is built at first use and shared by all buses of the design. Colliders of the body are on the root.
Bus AddBus(engine::SceneObject& parent, std::string name, const BusLivery& livery = {}, const BusDesign& design = {});

GAME_ENUM(SeatWeave, int, Cloth, Leather, Checks, Velvet)

struct SeatFabric {
    engine::Color color;
    SeatWeave weave = SeatWeave::Cloth;
    RECORD(SeatFabric, color, weave)
    bool operator==(const SeatFabric&) const = default;
};

// Seats, and curtains that go with them; with nothing, as the model comes.
void WearFabric(const Bus& bus, const SeatFabric* fabric);

// Without `parts`.
const BusModel& GetBusModel(const BusDesign& design = {});

} // namespace world
