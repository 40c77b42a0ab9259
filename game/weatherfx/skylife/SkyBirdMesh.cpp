#include "game/weatherfx/skylife/SkyBirds.h"

#include <array>

using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace weatherfx {

using Corners = std::array<Vector2, 3>; // across the wings, and ahead

static constexpr std::array half{Corners{Vector2{0, 0.47f}, {0.06f, 0.36f}, {0, 0.34f}}, // the body
                                 Corners{Vector2{0, 0.34f}, {0.06f, 0.36f}, {0.09f, 0.12f}},
                                 Corners{Vector2{0, 0.34f}, {0.09f, 0.12f}, {0, 0.12f}},
                                 Corners{Vector2{0, 0.12f}, {0.09f, 0.12f}, {0.08f, -0.2f}},
                                 Corners{Vector2{0, 0.12f}, {0.08f, -0.2f}, {0, -0.2f}},
                                 Corners{Vector2{0, -0.2f}, {0.08f, -0.2f}, {0.07f, -0.3f}},
                                 Corners{Vector2{0, -0.2f}, {0.07f, -0.3f}, {0, -0.3f}},
                                 Corners{Vector2{0, -0.3f}, {0.07f, -0.3f}, {0.15f, -0.57f}},
                                 Corners{Vector2{0, -0.3f}, {0.15f, -0.57f}, {0, -0.62f}},
                                 Corners{Vector2{0.09f, 0.12f}, {0.45f, 0.21f}, {0.45f, -0.27f}}, // the wing
                                 Corners{Vector2{0.09f, 0.12f}, {0.45f, -0.27f}, {0.08f, -0.12f}},
                                 Corners{Vector2{0.45f, 0.21f}, {0.84f, 0.15f}, {0.8f, -0.22f}},
                                 Corners{Vector2{0.45f, 0.21f}, {0.8f, -0.22f}, {0.45f, -0.27f}},
                                 Corners{Vector2{0.84f, 0.15f}, {0.97f, 0.1f}, {0.92f, -0.17f}},
                                 Corners{Vector2{0.84f, 0.15f}, {0.92f, -0.17f}, {0.8f, -0.22f}}};

static constexpr std::array<Vector2, 4> feathers{Vector2{1.16f, 0.12f}, {1.2f, 0.02f}, {1.18f, -0.08f}, {1.1f, -0.17f}};

// The body from the side: ahead, and up.
static constexpr std::array<Vector2, 9> profile{Vector2{0.47f, 0}, {0.36f, 0.06f}, {0.1f, 0.09f},
                                                {-0.2f, 0.07f},    {-0.6f, 0.02f}, {-0.6f, -0.01f},
                                                {-0.2f, -0.08f},   {0.1f, -0.1f},  {0.36f, -0.05f}};

static void AddTriangle(MeshData& bird, Vector3 a, Vector3 b, Vector3 c) {
    const std::uint32_t first = bird.AddVertex({a});
    bird.AddVertex({b});
    bird.AddVertex({c});
    bird.AddTriangle(first, first + 1, first + 2);
}

static void AddBothSides(MeshData& bird, const Corners& corners) {
    for (const float side : {-1.0f, 1.0f}) {
        const auto place = [side](Vector2 corner) { return Vector3{side * corner.x, 0, corner.y}; };
        AddTriangle(bird, place(corners[0]), place(corners[1]), place(corners[2]));
    }
}

static MeshData BuildBird() {
    MeshData bird;
    for (const Corners& corners : half) {
        AddBothSides(bird, corners);
    }
    const auto onTip = [](float share) { return Vector2{0.97f - 0.05f * share, 0.1f - 0.27f * share}; };
    float share = 0.0f;
    for (const Vector2 feather : feathers) {
        AddBothSides(bird, {onTip(share), feather, onTip(share + 0.2125f)});
        share += 0.25f;
    }
    for (std::size_t i = 0; i < profile.size(); ++i) {
        const Vector2 from = profile[i], to = profile[(i + 1) % profile.size()];
        AddTriangle(bird, {}, {0, from.y, from.x}, {0, to.y, to.x});
    }
    return bird;
}

const std::shared_ptr<engine::Mesh>& GetSkyBirdMesh() {
    static const std::shared_ptr<engine::Mesh> mesh = engine::Mesh::Create(BuildBird(), "SkyBird");
    return mesh;
}

} // namespace weatherfx
