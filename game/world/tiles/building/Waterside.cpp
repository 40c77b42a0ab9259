// Water, and the bridges over it.

#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/building/TileSurfaces.h"
#include "game/world/tiles/dressing/Rails.h"

#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

SceneObject& AddMesh(SceneObject& parent, const char* name, MeshData data,
                     const std::shared_ptr<engine::Material>& material) {
    SceneObject& object = parent.AddChild(name);
    object.SetLayer(parent.GetLayer());
    std::shared_ptr<engine::Mesh> mesh = engine::Mesh::Create(std::move(data), name);
    mesh->Release();
    object.AddComponent<engine::MeshRenderer>().SetMesh(std::move(mesh), material);
    return object;
}

const std::shared_ptr<engine::Material>& GetWaterMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        auto made = engine::Material::Create("water", "Water");
        made->castsShadow = false;
        return made;
    }();
    return material;
}

// Alpha of a corner says how deep the water is there. It is `shore` at the shore and less on land, so that the shore is
// also found between two corners. Green says whether it is salty.
void AddWater(SceneObject& tile, const TilePlan& plan) {
    constexpr int cells = 32;
    constexpr float cell = tileSize / cells, deepest = 4.0f, shore = 0.25f; // metres, and a share
    const TileWater& water = plan.description.waters.front();
    MeshData mesh;
    std::vector<float> depths;
    for (int row = 0; row <= cells; ++row) {
        for (int column = 0; column <= cells; ++column) {
            const Vector2 place{static_cast<float>(column) * cell - tileReach,
                                static_cast<float>(row) * cell - tileReach};
            const float depth = -water.slope * plan.GetShoreDistance(place);
            depths.push_back(depth);
            mesh.AddVertex(
                {{place.x, water.level, place.y},
                 Vector3::Up(),
                 {},
                 Color{0, water.isSalty ? 1.0f : 0.0f, 0, engine::Clamp01(shore + (1 - shore) * depth / deepest)}});
        }
    }
    for (int row = 0; row < cells; ++row) {
        for (int column = 0; column < cells; ++column) {
            const auto a = static_cast<std::uint32_t>(row * (cells + 1) + column), b = a + cells + 1;
            const float deep = std::max({depths[a], depths[a + 1], depths[b], depths[b + 1]});
            if (deep > -0.2f) {
                mesh.AddTriangle(a, b, b + 1);
                mesh.AddTriangle(a, b + 1, a + 1);
            }
        }
    }
    if (mesh.GetTriangleCount() > 0) {
        AddMesh(tile, "Water", std::move(mesh), GetWaterMaterial())
            .GetComponent<engine::MeshRenderer>()
            ->shadowCasting = engine::ShadowCasting::Off;
    }
}

class BridgeBuilder {
public:
    BridgeBuilder(const TilePlan& plan, const PlannedBridge& bridge) : _plan(plan), _bridge(bridge) {}

    void Build(SceneObject& parent, std::vector<engine::StaticBox>& boxes) {
        const int pieces = engine::CeilToInt((_bridge.to - _bridge.from) / piece);
        const float step = (_bridge.to - _bridge.from) / static_cast<float>(pieces);
        for (int i = 0; i < pieces; ++i) {
            const float from = _bridge.from + step * static_cast<float>(i), to = from + step;
            for (const float side : {-1.0f, 1.0f}) {
                AddRailing(from, to, side);
                const Vector3 a = At(from, side, 0.25f, 0.5f), b = At(to, side, 0.25f, 0.5f);
                boxes.push_back(
                    {(a + b) * 0.5f, {0.4f, 1.1f, Distance(a, b)}, engine::Quaternion::LookRotation(b - a)});
            }
            AddBottom(from, to);
            if (i % piersEach == piersEach / 2) {
                AddPier((from + to) * 0.5f);
            }
        }
        LaySurfaces(_mesh);
        AddMesh(parent, "Bridge", std::move(_mesh), GetTownMaterial());
    }

private:
    static constexpr float piece = 4.0f, deck = 1.5f; // metres
    static constexpr int piersEach = 7;

    Vector3 At(float distance, float side, float beyond, float up) const {
        return _plan.Beside(_bridge.road, distance, side * (_plan.GetEdge(_bridge.road, distance, side) + beyond)) +
               Vector3{0, up, 0};
    }

    // Seen from outside of the right side; the left one is its mirror image.
    void AddFace(Vector3 lowA, Vector3 highA, Vector3 highB, Vector3 lowB, float side, Color coat) {
        if (side > 0) {
            _mesh.AddQuad(lowB, highB, highA, lowA, coat);
        } else {
            _mesh.AddQuad(lowA, highA, highB, lowB, coat);
        }
    }

    void AddBar(float from, float to, float side, float low, float high, float inner, float outer, Color coat) {
        const auto at = [&](float distance, float beyond, float up) { return At(distance, side, beyond, up); };
        AddFace(at(from, outer, low), at(from, outer, high), at(to, outer, high), at(to, outer, low), side, coat);
        AddFace(at(from, inner, low), at(from, inner, high), at(to, inner, high), at(to, inner, low), -side, coat);
        AddFace(at(from, outer, high), at(from, inner, high), at(to, inner, high), at(to, outer, high), side, coat);
    }

    // A kerb, and two bars between posts: one sees the water through it.
    void AddRailing(float from, float to, float side) {
        const Color white = Coat(Surface::Plaster, Color::FromHex(0xF0EBDD)),
                    yellow = Coat(Surface::Plaster, Color::FromHex(0xE8B830));
        const Color gray = Coat(Surface::Concrete, Color::FromHex(0xC8C2B4));
        AddBar(from, to, side, -deck, 0.28f, 0.0f, 0.5f, gray);
        AddBar(from, to, side, 0.58f, 0.7f, 0.18f, 0.32f, white);
        AddBar(from, to, side, 0.95f, 1.1f, 0.14f, 0.36f, white);
        AddBar(from - 0.13f, from + 0.13f, side, 0.28f, 1.2f, 0.1f, 0.4f, yellow);
    }

    void AddBottom(float from, float to) {
        _mesh.AddQuad(At(from, -1, 0.5f, -deck), At(from, 1, 0.5f, -deck), At(to, 1, 0.5f, -deck),
                      At(to, -1, 0.5f, -deck), Coat(Surface::Concrete, Color::FromHex(0x8A857A)));
    }

    void AddPier(float distance) {
        const Color coat = Coat(Surface::Concrete, Color::FromHex(0xBDB6A8));
        constexpr float half = 0.8f, inside = -2.5f;
        const CurvePoint middle = _plan.GetRoad(_bridge.road).curve.At(distance);
        const float depth = _plan.GetRoadHeight(middle.place) - _plan.GetGroundHeight(middle.place) + 1.0f;
        if (depth < 2.5f) {
            return;
        }
        for (const float side : {-1.0f, 1.0f}) {
            const auto at = [&](float along, float beyond, float up) { return At(distance + along, side, beyond, up); };
            AddFace(at(-half, inside, -depth), at(-half, inside, -deck), at(half, inside, -deck),
                    at(half, inside, -depth), side, coat);
            const Vector3 low = _plan.Beside(_bridge.road, distance - half, 0) - Vector3{0, depth, 0};
            const Vector3 high = low + Vector3{0, depth - deck, 0};
            const Vector3 along{2 * half * middle.forward.x, 0, 2 * half * middle.forward.y};
            AddFace(low, high, at(-half, inside, -deck), at(-half, inside, -depth), side, coat);
            AddFace(at(half, inside, -depth), at(half, inside, -deck), high + along, low + along, side, coat);
        }
    }

    const TilePlan& _plan;
    const PlannedBridge& _bridge;
    MeshData _mesh;
};

} // namespace

void AddWaterside(SceneObject& tile, const TilePlan& plan) {
    if (plan.description.waters.empty()) {
        return;
    }
    AddWater(tile, plan);
    if (plan.bridges.empty()) {
        return;
    }
    SceneObject& parent = tile.AddChild("Bridges");
    parent.SetLayer(static_cast<int>(foundation::Layer::Environment));
    std::vector<engine::StaticBox> boxes;
    for (const PlannedBridge& bridge : plan.bridges) {
        BridgeBuilder(plan, bridge).Build(parent, boxes);
    }
    AddBarrier(tile, boxes);
}

} // namespace world
