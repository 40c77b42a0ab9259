#include "game/world/tiles/building/TileBuilder.h"
#include "game/foundation/Layers.h"

#include "engine/core/Workers.h"
#include "engine/physics/StaticTile.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/lamps/StreetLamps.h"
#include "game/world/tiles/building/TileSurfaces.h"
#include "game/world/tiles/dressing/TileDresser.h"

namespace world {

using engine::MeshData;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

// Each is drawn or left out as one.
std::vector<MeshData> CutIntoSquares(const MeshData& mesh) {
    constexpr float square = 128; // metres

    struct Piece {
        MeshData data;
        std::unordered_map<std::uint32_t, std::uint32_t> vertices; // by their numbers in the whole mesh
    };

    std::map<std::pair<int, int>, Piece> pieces;
    const std::vector<std::uint32_t>& corners = mesh.submeshes[0];
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const auto at = [&](std::size_t corner) { return mesh.vertices[corners[i + corner]].position; };
        const Vector3 middle = (at(0) + at(1) + at(2)) / (3 * square);
        Piece& piece = pieces[{engine::FloorToInt(middle.x), engine::FloorToInt(middle.z)}];
        for (std::size_t corner = i; corner < i + 3; ++corner) {
            const auto [vertex, isNew] =
                piece.vertices.try_emplace(corners[corner], static_cast<std::uint32_t>(piece.data.vertices.size()));
            if (isNew) {
                piece.data.vertices.push_back(mesh.vertices[corners[corner]]);
            }
            piece.data.submeshes[0].push_back(vertex->second);
        }
    }
    std::vector<MeshData> cut;
    for (auto& [place, piece] : pieces) {
        cut.push_back(std::move(piece.data));
    }
    return cut;
}

// All that a layer of a tile consists of: many meshes, one collider.
class LayerBuilder {
public:
    LayerBuilder(SceneObject& tile, const char* name, foundation::Layer layer) : _object(tile.AddChild(name)) {
        _object.SetLayer(static_cast<int>(layer));
    }

    void Add(const char* name, MeshData data, const std::shared_ptr<engine::Material>& material) {
        if (data.GetTriangleCount() == 0) {
            return;
        }
        const auto first = static_cast<std::uint32_t>(_points.size());
        for (const engine::Vertex& vertex : data.vertices) {
            _points.push_back(vertex.position);
        }
        for (std::uint32_t corner : data.submeshes[0]) {
            _corners.push_back(first + corner);
        }
        SceneObject& object = _object.AddChild(name);
        object.SetLayer(_object.GetLayer());
        std::shared_ptr<engine::Mesh> mesh = engine::Mesh::Create(std::move(data), name);
        mesh->Release();
        auto& renderer = object.AddComponent<engine::MeshRenderer>();
        renderer.SetMesh(std::move(mesh), material);
        renderer.shadowCasting = engine::ShadowCasting::Off;
    }

    SceneObject& Finish() {
        if (!_points.empty()) {
            _object.AddComponent<engine::StaticTile>().SetShapes(std::make_shared<engine::StaticShapes>(
                std::vector<engine::StaticBox>{}, engine::CookTriangles(_points, _corners)));
        }
        return _object;
    }

private:
    SceneObject& _object;
    std::vector<Vector3> _points;
    std::vector<std::uint32_t> _corners;
};

void BuildRoads(SceneObject& tile, const TilePlan& plan) {
    const auto unmoved = engine::Matrix4x4::Identity();
    MeshData asphalt = BuildJunctions(plan);
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        asphalt.Append(BuildAsphalt(plan, road), unmoved);
    }
    MeshData kerbs = BuildIslands(plan);
    for (const EdgePath& path : plan.kerbs) {
        kerbs.Append(BuildPavement(path, footpathWidth), unmoved);
    }
    LayerBuilder roads(tile, "Roads", foundation::Layer::Road);
    for (MeshData& piece : CutIntoSquares(asphalt)) {
        roads.Add("Asphalt", std::move(piece), GetRoadMaterial());
    }
    roads.Finish().SetTag(foundation::carriagewayTag);
    LayerBuilder footpaths(tile, "Footpaths", foundation::Layer::Road);
    for (MeshData& piece : CutIntoSquares(kerbs)) {
        footpaths.Add("Kerbs", std::move(piece), GetTownMaterial());
    }
    footpaths.Finish();
}

void BuildGround(SceneObject& tile, const TilePlan& plan) {
    const bool isLand = plan.roads.empty();
    const float cell = isLand ? 32.0f : 8.0f;
    const bool isSteep = !plan.reliefs.empty();
    const float size = isLand                                      ? tileSize
                       : plan.description.townReach > 0 || isSteep ? 128.0f // houses and hills hide much of it
                                                                   : 256.0f;
    const auto columns = static_cast<std::size_t>(tileSize / size);
    std::vector<MeshData> pieces(columns * columns);
    engine::ParallelFor(pieces.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            const Vector2 low{static_cast<float>(i % columns) * size - tileReach,
                              static_cast<float>(i / columns) * size - tileReach};
            const bool isFine = isSteep && plan.GetRoughClearance(low + Vector2{size, size} * 0.5f) < size * 0.7f;
            pieces[i] = BuildLand(plan, low, size, isFine ? cell * 0.5f : cell);
        }
    });
    LayerBuilder land(tile, "Land", foundation::Layer::Terrain);
    for (MeshData& piece : pieces) {
        land.Add("Ground", std::move(piece), GetGroundMaterial());
    }
    land.Finish();
}

} // namespace

void BuildTile(SceneObject& tile, const TilePlan& plan) {
    if (!plan.roads.empty()) {
        BuildRoads(tile, plan);
    }
    BuildGround(tile, plan);
    AddWaterside(tile, plan);
    DressTile(tile, plan);
    AddStreetLamps(tile, plan);
}

} // namespace world
