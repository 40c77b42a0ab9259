#include "game/world/tiles/building/TileBuilder.h"

#include "engine/core/Workers.h"
#include "engine/physics/StaticTile.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/LodDistance.h"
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

// A part of another mesh, with the vertices that it needs.
class MeshPart {
public:
    void AddTriangle(const MeshData& whole, std::size_t firstCorner) {
        for (std::size_t corner = firstCorner; corner < firstCorner + 3; ++corner) {
            const std::uint32_t number = whole.submeshes[0][corner];
            const auto [vertex, isNew] =
                _vertices.try_emplace(number, static_cast<std::uint32_t>(data.vertices.size()));
            if (isNew) {
                data.vertices.push_back(whole.vertices[number]);
            }
            data.submeshes[0].push_back(vertex->second);
        }
    }

    MeshData data;

private:
    std::unordered_map<std::uint32_t, std::uint32_t> _vertices; // by their numbers in the whole mesh
};

std::array<Vector3, 3> GetCorners(const MeshData& mesh, std::size_t firstCorner) {
    const auto at = [&](std::size_t i) { return mesh.vertices[mesh.submeshes[0][firstCorner + i]].position; };
    return {at(0), at(1), at(2)};
}

// Each is drawn or left out as one.
std::vector<MeshData> CutIntoSquares(const MeshData& mesh) {
    constexpr float square = 128; // metres
    std::map<std::pair<int, int>, MeshPart> pieces;
    for (std::size_t i = 0; i + 2 < mesh.submeshes[0].size(); i += 3) {
        const auto [a, b, c] = GetCorners(mesh, i);
        const Vector3 middle = (a + b + c) / (3 * square);
        pieces[{engine::FloorToInt(middle.x), engine::FloorToInt(middle.z)}].AddTriangle(mesh, i);
    }
    std::vector<MeshData> cut;
    for (auto& [place, piece] : pieces) {
        cut.push_back(std::move(piece.data));
    }
    return cut;
}

// From afar the edges of kerbs are thinner than a pixel.
MeshData LeaveOutEdges(const MeshData& kerbs) {
    constexpr float narrow = 0.2f; // metres
    MeshPart kept;
    for (std::size_t i = 0; i + 2 < kerbs.submeshes[0].size(); i += 3) {
        const auto [a, b, c] = GetCorners(kerbs, i);
        const float longest = std::max({Distance(a, b), Distance(b, c), Distance(c, a)});
        if (Cross(b - a, c - a).Length() > narrow * longest) {
            kept.AddTriangle(kerbs, i);
        }
    }
    return std::move(kept.data);
}

// All that a layer of a tile consists of: many meshes, one collider.
class LayerBuilder {
public:
    LayerBuilder(SceneObject& tile, const char* name, foundation::Layer layer) : _object(tile.AddChild(name)) {
        _object.SetLayer(static_cast<int>(layer));
    }

    void Add(const char* name, MeshData data, const std::shared_ptr<engine::Material>& material) {
        if (data.GetTriangleCount() > 0) {
            AddToCollider(data);
            Draw(name, std::move(data), material);
        }
    }

    // `coarse` is drawn in its place from so many metres on.
    void Add(const char* name, MeshData data, MeshData coarse, float distance,
             const std::shared_ptr<engine::Material>& material) {
        if (data.GetTriangleCount() == 0) {
            return;
        }
        AddToCollider(data);
        const engine::Bounds bounds = data.GetBounds();
        engine::MeshRenderer& near = Draw(name, std::move(data), material);
        engine::MeshRenderer& far = Draw(name, std::move(coarse), material);
        auto& group = near.GetObject().AddComponent<engine::LodGroup>();
        group.localCenter = bounds.center;
        group.size = bounds.GetSize().x;
        group.SetLevels({{GetLodHeight(group.size, distance), {&near}}, {0.0f, {&far}}});
    }

    SceneObject& Finish() {
        if (!_points.empty()) {
            _object.AddComponent<engine::StaticTile>().SetShapes(std::make_shared<engine::StaticShapes>(
                std::vector<engine::StaticBox>{}, engine::CookTriangles(_points, _corners)));
        }
        return _object;
    }

private:
    void AddToCollider(const MeshData& data) {
        const auto first = static_cast<std::uint32_t>(_points.size());
        for (const engine::Vertex& vertex : data.vertices) {
            _points.push_back(vertex.position);
        }
        for (std::uint32_t corner : data.submeshes[0]) {
            _corners.push_back(first + corner);
        }
    }

    engine::MeshRenderer& Draw(const char* name, MeshData data, const std::shared_ptr<engine::Material>& material) {
        SceneObject& object = _object.AddChild(name);
        object.SetLayer(_object.GetLayer());
        std::shared_ptr<engine::Mesh> mesh = engine::Mesh::Create(std::move(data), name);
        mesh->Release();
        auto& renderer = object.AddComponent<engine::MeshRenderer>();
        renderer.SetMesh(std::move(mesh), material);
        renderer.shadowCasting = engine::ShadowCasting::Off;
        return renderer;
    }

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
    auto [kerbs, earth] = BuildIslands(plan);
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
        constexpr float farFrom = 200.0f; // metres
        MeshData far = LeaveOutEdges(piece);
        footpaths.Add("Kerbs", std::move(piece), std::move(far), farFrom, GetTownMaterial());
    }
    footpaths.Finish();
    LayerBuilder medians(tile, "Medians", foundation::Layer::Terrain); // soft under a wheel, as the land
    for (MeshData& piece : CutIntoSquares(earth)) {
        const auto material = GetGroundMaterial(piece, false);
        medians.Add("Earth", std::move(piece), material);
    }
    medians.Finish();
}

constexpr float skirtDepth = 3.0f; // what hides gaps towards a coarser neighbour

MeshData BuildSquare(const TilePlan& plan, Vector2 low) {
    const Vector2 middle = low + Vector2{groundSquare, groundSquare} * 0.5f;
    const float cell = plan.GetGroundCell(middle);
    const auto differs = [&](Vector2 way) { return plan.GetGroundCell(middle + way * groundSquare) != cell; };
    const bool isAtSeam = differs({1, 0}) || differs({-1, 0}) || differs({0, 1}) || differs({0, -1});
    return BuildLand(plan, low, groundSquare, cell, isAtSeam ? skirtDepth : 0.0f);
}

// The same land with a quarter of its triangles.
MeshData BuildFarSquare(const TilePlan& plan, Vector2 low) {
    const float cell = plan.GetGroundCell(low + Vector2{groundSquare, groundSquare} * 0.5f);
    return BuildLand(plan, low, groundSquare, 2 * cell, skirtDepth);
}

struct LandPiece {
    MeshData near, far;
};

std::vector<LandPiece> BuildPieces(const TilePlan& plan) {
    const bool isHidden = plan.description.townReach > 0 || !plan.reliefs.empty(); // by houses and hills, much of it
    const float size = isHidden ? 128.0f : 256.0f;
    const auto columns = static_cast<std::size_t>(tileSize / size);
    std::vector<LandPiece> pieces(columns * columns);
    engine::ParallelFor(pieces.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            const Vector2 low{static_cast<float>(i % columns) * size - tileReach,
                              static_cast<float>(i / columns) * size - tileReach};
            for (float z = 0; z < size; z += groundSquare) {
                for (float x = 0; x < size; x += groundSquare) {
                    const Vector2 square = low + Vector2{x, z};
                    pieces[i].near.Append(BuildSquare(plan, square), engine::Matrix4x4::Identity());
                    pieces[i].far.Append(BuildFarSquare(plan, square), engine::Matrix4x4::Identity());
                }
            }
        }
    });
    return pieces;
}

void BuildGround(SceneObject& tile, const TilePlan& plan) {
    LayerBuilder land(tile, "Land", foundation::Layer::Terrain);
    const bool isInHills =
        plan.description.FitsInto(TerrainPresetType::Hill_Station) || plan.description.type == TerrainType::CityInHill;
    if (plan.roads.empty()) {
        constexpr float farFrom = 1500.0f; // metres; nobody comes near
        MeshData near = BuildLand(plan, {-tileReach, -tileReach}, tileSize, 32, 0);
        MeshData far = BuildLand(plan, {-tileReach, -tileReach}, tileSize, 64, 4 * skirtDepth);
        const auto material = GetGroundMaterial(near, isInHills);
        land.Add("Ground", std::move(near), std::move(far), farFrom, material);
    } else {
        constexpr float farFrom = 170.0f; // metres
        for (LandPiece& piece : BuildPieces(plan)) {
            const auto material = GetGroundMaterial(piece.near, isInHills);
            land.Add("Ground", std::move(piece.near), std::move(piece.far), farFrom, material);
        }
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
