#include "game/world/vehicles/VehicleKinds.h"

namespace world::vehicles {

using Builder = void (*)(engine::MeshData&, int, VehicleShape&);

static VehicleShape Build(Builder build) {
    VehicleShape shape;
    for (int detail = 0; detail < levelCount; ++detail) {
        engine::MeshData& mesh = shape.levels.emplace_back();
        mesh.submeshes.resize(2);
        build(mesh, detail, shape);
        Weld(mesh);
    }
    return shape;
}

VehicleShape BuildVehicle(VehicleKind kind) {
    constexpr Builder builders[] = {BuildScooter, BuildThreeWheeler, BuildHatchback, BuildSaloon,
                                    BuildVan,     BuildTruck,        BuildBus}; // in the order of VehicleKind
    return Build(builders[static_cast<int>(kind)]);
}

VehicleShape BuildTrailer() { return Build(BuildTrailer); }

} // namespace world::vehicles
