#pragma once
// Limbs: round things along a path, as arms, mudguards and the bodies of scooters; and people made of them.

#include "game/world/vehicles/VehicleMesh.h"

#include <initializer_list>

namespace world::vehicles {

struct Knot {
    engine::Vector3 place;
    float wide, thick; // half of each
};

void AddLimb(engine::MeshData& mesh, std::initializer_list<Knot> path, int sides, engine::Color color);

struct Pose {
    engine::Vector3 hip;
    float lean = 0.08f;   // metres forward at the neck
    engine::Vector3 hand; // the right one; the left is its mirror image about the hip
    engine::Vector3 foot;
    bool hasLegs = false; // behind doors nobody sees them
    bool hasHelmet = false;
    std::uint32_t trousers = 0x2C3444;
    std::uint32_t dress = 0; // instead of a shirt in the vehicle's own colour for it
};

void AddPerson(engine::MeshData& mesh, const Pose& pose, int detail);

} // namespace world::vehicles
