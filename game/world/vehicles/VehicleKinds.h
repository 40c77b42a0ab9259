#pragma once
// VehicleKinds: the shapes of all kinds, from near to far.

#include "game/world/vehicles/RoadVehicles.h"
#include "game/world/vehicles/VehicleMesh.h"

#include <optional>

namespace world::vehicles {

inline constexpr int levelCount = 3;

struct VehicleShape {
    std::vector<engine::MeshData> levels; // submesh 0 is solid, 1 glass and the glow of lamps
    float wheelRadius = 0.3f;
    engine::Vector4 frontHub;             // x, y, z of the front wheel on the right, z of the rear ones
    std::optional<float> rearHub;         // x of a rear wheel that stands elsewhere than the front ones
    engine::Vector3 driver{0, 99, 0};     // the middle of his chest
    engine::Vector4 gaps{99, 99, 99, 99}; // where doors end, along z
    engine::Vector4 gapHeights{0.3f, 0.95f, 0, 0};
    engine::Vector4 door; // with two leaves that open inwards: its hinges along x, back and front along z
};

VehicleShape BuildVehicle(VehicleKind kind);
VehicleShape BuildTrailer(); // that a truck tows by its nose

// One level each; the values beside the mesh are the same for all levels.
void BuildScooter(engine::MeshData& mesh, int detail, VehicleShape& shape);
void BuildThreeWheeler(engine::MeshData& mesh, int detail, VehicleShape& shape);
void BuildHatchback(engine::MeshData& mesh, int detail, VehicleShape& shape);
void BuildSaloon(engine::MeshData& mesh, int detail, VehicleShape& shape);
void BuildVan(engine::MeshData& mesh, int detail, VehicleShape& shape);
void BuildTruck(engine::MeshData& mesh, int detail, VehicleShape& shape);
void BuildBus(engine::MeshData& mesh, int detail, VehicleShape& shape);
void BuildTrailer(engine::MeshData& mesh, int detail, VehicleShape& shape);

} // namespace world::vehicles
