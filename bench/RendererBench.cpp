// A town as large as a ride shows: 1,500 houses, 2,000 trees and hilly ground, seen from a street.

#include "engine/World.h"
#include "engine/maths/Noise.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

using namespace engine;

// Draws a generated town into a small picture and times it, once without and once with shadows.
// The Make functions produce one near and one far mesh for houses and for trees, and BuildTown
// shares these among 3,500 objects that differ in place and, for houses, in tint. AddWithDetails
// ties both meshes of an object into one group with two levels. DrawTown sets the shadows on the
// camera it gets back, draws once ahead of the timed loop, and clears the world after it has read
// the counters.
std::shared_ptr<Mesh> MakeHouse(int windows) {
    MeshData data;
    data.AddBox({0, 3, 0}, {8, 6, 8}, Color::White(), 0, BoxSides::standing);
    for (int i = 0; i < windows; ++i) {
        // Two rows of four: window 5 has 5 % 4 = 1, so x is -1, and as 5 isn't below 4 it sits in
        // the upper row at 4.5. The depth of -4 is the front wall's plane, so the thin boxes stand
        // out from it.
        const float x = -3.0f + static_cast<float>(i % 4) * 2.0f;
        data.AddBox({x, i < 4 ? 1.5f : 4.5f, -4}, {1, 1.2f, 0.2f}, Color::FromHex(0x404850), 0, BoxSides::around);
    }
    return Mesh::Create(std::move(data), "House");
}

// The leaves are flat cards around the trunk. Each is turned 2.4 radians further than the one
// before, so that they don't line up, while the height climbs from 3 towards 5.5: card 17 of 34 is
// at 4.25.
std::shared_ptr<Mesh> MakeTree(int cards) {
    MeshData data;
    data.AddCylinder({}, 0.25f, 0.15f, 3, 6, Color::FromHex(0x6A5040), 0, false);
    for (int i = 0; i < cards; ++i) {
        const float turn = static_cast<float>(i) * 2.4f;
        const float height = 3.0f + 2.5f * static_cast<float>(i) / static_cast<float>(cards);
        const Vector3 middle{std::cos(turn) * 1.4f, height, std::sin(turn) * 1.4f};
        // At right angles to the direction from the trunk, so a card lies along the circle; 0.3
        // tilts it a little.
        const Vector3 side = Vector3{-std::sin(turn), 0.3f, std::cos(turn)}.Normalized();
        const Vector3 up{0, 1, 0};
        // The 1 at the end matches the second material that trees are given, the leaves; the trunk
        // has 0, the plain one.
        data.AddQuad(middle - side - up, middle - side + up, middle + side + up, middle + side - up,
                     Color::FromHex(0x5A8038), 1);
    }
    return Mesh::Create(std::move(data), "Tree");
}

// Alpha is either 1 or 0 with nothing between, which suits a cutout: a pixel is kept whole or left
// out.
std::shared_ptr<Texture> MakeLeaves() {
    Picture picture = Picture::Filled(128, 128, Color::White());
    for (int y = 0; y < 128; ++y) {
        for (int x = 0; x < 128; ++x) {
            const float leaf = SmoothNoise({static_cast<float>(x) / 8, static_cast<float>(y) / 8}, 1, 16);
            picture.SetPixel(x, y, Color::White().WithAlpha(leaf > 0.45f ? 1.0f : 0.0f));
        }
    }
    return Texture::FromPicture(picture, {.isCutout = true});
}

// Each level is a child with its own renderer, and both use the same materials and tint. The
// detailed mesh comes first with the larger height, 0.08, then the simple one with 0.004; keep the
// heights falling when a level is added.
void AddWithDetails(Vector3 position, const std::shared_ptr<Mesh>& near, const std::shared_ptr<Mesh>& far,
                    const std::vector<std::shared_ptr<Material>>& materials, Color tint, float size) {
    SceneObject& object = SceneObject::Create("Thing");
    object.SetPosition(position);
    std::vector<LodLevel> levels;
    for (const auto& [mesh, height] : {std::pair(near, 0.08f), std::pair(far, 0.004f)}) {
        MeshRenderer& renderer = object.AddChild("Level").AddComponent<MeshRenderer>();
        renderer.mesh = mesh;
        renderer.materials = materials;
        renderer.tint = tint;
        levels.push_back({height, {Ref<MeshRenderer>(&renderer)}});
    }
    LodGroup& group = object.AddComponent<LodGroup>();
    group.size = size;
    group.SetLevels(std::move(levels));
}

// Lays 12 by 16 chunks of 125 units, from -750 to 750 in x and from -500 to 1500 in z. Each has
// its own mesh of 800 triangles, so the ground alone is 192 objects and 153,600 triangles.
void AddGround(const std::shared_ptr<Material>& material) {
    constexpr float chunk = 125.0f;
    for (int z = -4; z < 12; ++z) {
        for (int x = -6; x < 6; ++x) {
            MeshData data;
            constexpr int steps = 20;
            // One more vertex than cells in each direction: 21 by 21 for 20 by 20 cells.
            for (int row = 0; row <= steps; ++row) {
                for (int column = 0; column <= steps; ++column) {
                    const Vector2 place{static_cast<float>(column) / steps * chunk,
                                        static_cast<float>(row) / steps * chunk};
                    // The noise is read at the place in the world and not in the chunk, so heights
                    // agree where chunks meet: column 20 of chunk 0 and column 0 of chunk 1 are
                    // both at x = 125.
                    const Vector2 world = place + Vector2{static_cast<float>(x), static_cast<float>(z)} * chunk;
                    // Flat up to 100 units from the street, full hills from 500 on: at x = 300 the
                    // factor is 0.5. The -0.1 below keeps the flat part just under the height at
                    // which houses and trees stand.
                    const float far = Clamp01((std::abs(world.x) - 100) / 400);
                    data.AddVertex({.position = {place.x, FractalNoise(world * 0.01f, 3) * 60 * far - 0.1f, place.y},
                                    .color = Color::FromHex(0x7A8048)});
                }
            }
            for (std::uint32_t row = 0; row < steps; ++row) {
                for (std::uint32_t column = 0; column < steps; ++column) {
                    // Index of the cell's first corner in rows of 21: row 1, column 2 gives 23,
                    // and the corner across is 23 + 22 = 45. The last cell reaches 418 + 22 = 440,
                    // the last of 441 vertices. Both triangles have the same winding, so they face
                    // the same way.
                    const std::uint32_t corner = row * (steps + 1) + column;
                    data.AddTriangle(corner, corner + steps + 1, corner + 1);
                    data.AddTriangle(corner + 1, corner + steps + 1, corner + steps + 2);
                }
            }
            data.RecalculateNormals();
            SceneObject& object = SceneObject::Create("Ground");
            object.SetPosition({static_cast<float>(x) * chunk, 0, static_cast<float>(z) * chunk});
            object.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(data)), material);
        }
    }
}

Camera& BuildTown() {
    World::Clear();
    SceneLighting::Get() = {};
    const auto plain = Material::Create("lit", "Plain");
    const auto leaves = Material::Create("lit", "Leaves");
    leaves->SetKeyword("CUTOUT", true);
    leaves->values.SetTexture("_MainTex", MakeLeaves());
    // A card is a single quad, which would vanish from behind otherwise.
    leaves->isTwoSided = true;
    const auto house = MakeHouse(8);
    const auto farHouse = MakeHouse(0);
    const auto tree = MakeTree(34);
    const auto farTree = MakeTree(8);
    for (int i = 0; i < 1500; ++i) {
        // Ten houses to a row, five on each side of the street: number 17 is in row 1 at z = -188,
        // and 17 % 10 = 7 puts it on the left, at x = -58.
        const float z = static_cast<float>(i / 10) * 12.0f - 200;
        const float x = (static_cast<float>(i % 5) * 22.0f + 14.0f) * (i % 10 < 5 ? 1.0f : -1.0f);
        AddWithDetails({x, 0, z}, house, farHouse, {plain}, Color::FromHsv(HashNoise(i, 0), 0.3f, 0.9f), 10);
    }
    for (int i = 0; i < 2000; ++i) {
        const float z = static_cast<float>(i / 10) * 9.0f - 200;
        // Starts at 7 where the houses start at 14, with the same step of 22, so trees stand
        // between the columns of houses.
        const float x = (static_cast<float>(i % 5) * 22.0f + 7.0f) * (i % 10 < 5 ? 1.0f : -1.0f);
        AddWithDetails({x, 0, z + HashNoise(i, 1) * 5}, tree, farTree, {plain, leaves}, Color::White(), 6);
    }
    AddGround(plain);
    SceneObject& eye = SceneObject::Create("Camera");
    eye.SetPose({0, 5.5f, -15}, Quaternion::Euler(8, 0, 0));
    return eye.AddComponent<Camera>();
}

void DrawTown(benchmark::State& state) {
    Camera& camera = BuildTown();
    camera.hasShadows = state.range(0) != 0;
    // Work that only a first picture needs happens here, outside the timed loop.
    Renderer::TakePicture(640, 360).SavePng("/tmp/town.png");
    double prepare = 0.0;
    for (auto _ : state) {
        Renderer::TakePicture(640, 360);
        // Added up after each picture for a mean; the other counters below are those of the last
        // picture.
        prepare += Renderer::GetCounters().prepareMilliseconds;
    }
    const RenderCounters& counters = Renderer::GetCounters();
    state.counters["prepare_ms"] = prepare / static_cast<double>(state.iterations());
    state.counters["draws"] = counters.draws + counters.shadowDraws;
    state.counters["triangles"] = counters.triangles;
    state.counters["instances"] = counters.instances;
    World::Clear();
}

// The clock on the wall decides how many passes are run, and the processor time covers all threads
// of the process, not just the one that runs the loop.
BENCHMARK(DrawTown)
    ->ArgName("shadows")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

} // namespace
