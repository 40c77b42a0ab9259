#include "game/world/vehicles/VehicleKinds.h"

namespace world::vehicles {

VehicleShape BuildVehicle(VehicleKind kind) {
    using Builder = void (*)(engine::MeshData&, int, VehicleShape&);
    constexpr Builder builders[] = {BuildScooter, BuildThreeWheeler, BuildHatchback, BuildSaloon,
                                    BuildVan,     BuildTruck,        BuildBus}; // in the order of VehicleKind
    VehicleShape shape;
    for (int detail = 0; detail < levelCount; ++detail) {
        engine::MeshData& mesh = shape.levels.emplace_back();
        mesh.submeshes.resize(2);
        builders[static_cast<int>(kind)](mesh, detail, shape);
        Weld(mesh);
    }
    return shape;
}

} // namespace world::vehicles
