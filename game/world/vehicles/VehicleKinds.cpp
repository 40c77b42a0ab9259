/*
 * Builds a vehicle's shape by running its builder once for each level of detail, from 0 for near
 * to 2 for far, and welding each mesh when it is done. The builders share one VehicleShape, where
 * they also put the values beside the meshes.
 */
#include "game/world/vehicles/VehicleKinds.h"

namespace world::vehicles {

using Builder = void (*)(engine::MeshData&, int, VehicleShape&);

static VehicleShape Build(Builder build) {
    VehicleShape shape;
    for (int detail = 0; detail < levelCount; ++detail) {
        engine::MeshData& mesh = shape.levels.emplace_back();
        // Both submeshes have to exist before a builder adds faces to them.
        mesh.submeshes.resize(2);
        build(mesh, detail, shape);
        Weld(mesh);
    }
    return shape;
}

VehicleShape BuildVehicle(VehicleKind kind) {
    switch (kind) {
    case VehicleKind::Scooter:
        return Build(BuildScooter);
    case VehicleKind::ThreeWheeler:
        return Build(BuildThreeWheeler);
    case VehicleKind::Hatchback:
        return Build(BuildHatchback);
    case VehicleKind::Saloon:
        return Build(BuildSaloon);
    case VehicleKind::Van:
        return Build(BuildVan);
    case VehicleKind::Truck:
        return Build(BuildTruck);
    case VehicleKind::Bus:
        return Build(BuildBus);
    }
}

// The type Builder selects the overload with three parameters, not this function itself.
VehicleShape BuildTrailer() { return Build(BuildTrailer); }

} // namespace world::vehicles
