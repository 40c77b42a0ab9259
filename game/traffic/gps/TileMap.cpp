/*
 * Gives each tile template a flat mesh of its roads for the map. Register hooks AddMap to the
 * building of templates, AddMap gathers all roads of a tile's plan in one mesh, and AddRoad lays
 * each as a band.
 */
#include "game/traffic/gps/TileMap.h"

#include "engine/assets/Resources.h"
#include "game/traffic/gps/MapLayer.h"
#include "game/ui/Theme.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>

namespace traffic {

using engine::MeshData;
using engine::Vector3;

namespace {

constexpr float step = 12.0f; // metres between corners

const engine::Color roadColor = engine::Color::FromHex(0x5B6BB5);

// As wide as its asphalt, stands and filling stations included.
void AddRoad(MeshData& map, const world::TilePlan& plan, int road) {
    const world::TileCurve& curve = plan.GetRoad(road).curve;
    // Rounded up, so no section is longer than a step: 100 m give 9 sections of 11.1 m. At least
    // one, as the count is a divisor below.
    const int count = std::max(1, engine::CeilToInt(curve.GetLength() / step));
    for (int i = 0; i <= count; ++i) {
        const float distance = curve.GetLength() * static_cast<float>(i) / static_cast<float>(count);
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 edge = plan.Beside(road, distance, side * plan.GetEdge(road, distance, side));
            map.AddVertex({.position = edge, .color = roadColor});
        }
        if (i > 0) {
            // Each step adds a left and a right corner. With four there, the triangles are 0, 2, 1
            // and 1, 2, 3.
            const auto next = static_cast<std::uint32_t>(map.vertices.size());
            map.AddTriangle(next - 4, next - 2, next - 3);
            map.AddTriangle(next - 3, next - 2, next - 1);
        }
    }
}

void AddMap(engine::SceneObject& root) {
    // Templates that aren't planned tiles, or have no roads, get no map.
    const engine::Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile || tile->plan->roads.empty()) {
        return;
    }
    MeshData map;
    for (int road = 0; road < static_cast<int>(tile->plan->roads.size()); ++road) {
        AddRoad(map, *tile->plan, road);
    }
    AddToMap(root.AddChild("Map"), engine::Mesh::Create(std::move(map), "Map of " + tile->plan->description.name),
             MapLayer::Road);
}

} // namespace

void TileMap::Register() {
    // Being static, it is added once, however often this is called.
    [[maybe_unused]] static const engine::Token listener = engine::Resources::OnTemplateBuilt.Add(&AddMap);
}

} // namespace traffic
