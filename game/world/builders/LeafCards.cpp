#include "game/world/builders/LeafCards.h"

#include "game/world/builders/Foliage.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <span>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;
using engine::Vertex;

// What precedes the point in uv.x. Without a centimetre it would be no card.
static float CodeReach(float metres) { return std::max(1.0f, std::round(metres * 100)); }

static void AddCard(MeshData& mesh, std::span<const Vertex, 4> corners) {
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), corners.begin(), corners.end());
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

void AddLeafCard(MeshData& mesh, Vector3 middle, float reach, Vector3 outside, Color tint) {
    constexpr float cut = leafCardMargin;
    const float code = CodeReach(reach * (1 - 2 * cut));
    const auto corner = [&](float x, float y) { // a whole one in uv.y tells leaves from tufts
        return Vertex{middle, outside, {code + x, 1 + y}, tint};
    };
    AddCard(mesh, std::array{corner(cut, cut), corner(cut, 1 - cut), corner(1 - cut, 1 - cut), corner(1 - cut, cut)});
}

void AddTuftCard(MeshData& mesh, Vector3 foot, float reach, float height, Color tint) {
    constexpr float cut = 0.16f; // of the picture at its upper corners, where no blade reaches
    constexpr float edge = 0.001f;
    const float code = CodeReach(reach);
    const Color low = (tint * 0.6f).WithAlpha(tint.a);
    // Nearly upwards, each a little different: by that they vanish one by one, and stand askew.
    const Vector3 up{0.06f * std::sin(foot.x * 37), 1, 0.06f * std::sin(foot.z * 53)};
    const Vector3 tip = foot + Vector3{0, height, 0};
    foot.y -= 0.2f * reach; // where its picture ends
    AddCard(mesh, std::array{Vertex{foot, up, {code + edge, 0}, low}, Vertex{tip, up, {code + cut, 1}, tint},
                             Vertex{tip, up, {code + 1 - cut, 1}, tint}, Vertex{foot, up, {code + 1 - edge, 0}, low}});
}

static bool IsOfCrown(const Vertex& vertex) { return vertex.uv.y > 1; }

// Half an edge of the card.
static float ReadReach(const Vertex& vertex) {
    const bool isLeaf = engine::RoundToInt(vertex.color.a * 255) >= static_cast<int>(Leaf::Broad);
    return isLeaf && vertex.uv.x > 1 ? std::floor(vertex.uv.x) * 0.01f : 0.0f;
}

float GetCardReach(const Vertex& vertex) {
    constexpr float circle = 1.12f; // around what grows in a picture: its corners are empty
    return circle * ReadReach(vertex);
}

void WidenByCards(MeshData& mesh) {
    engine::Bounds bounds = mesh.GetBounds();
    for (const Vertex& vertex : mesh.vertices) {
        const float reach = GetCardReach(vertex);
        const Vector3 aside{reach, IsOfCrown(vertex) ? reach : 0, reach};
        bounds.Encapsulate(vertex.position + aside);
        bounds.Encapsulate(vertex.position - aside);
    }
    mesh.AddVertex({bounds.GetMin()});
    mesh.AddVertex({bounds.GetMax()});
}

MeshData SpreadLeafCards(MeshData plant, Vector3 towardsViewer) {
    for (Vertex& vertex : plant.vertices) {
        const float reach = ReadReach(vertex);
        if (reach == 0 || !IsOfCrown(vertex)) {
            continue;
        }
        vertex.uv -= Vector2{std::floor(vertex.uv.x), 1};
        const Vector3 outside = vertex.normal;
        const Vector3 facing = (outside * 0.5f + towardsViewer).Normalized();
        const Vector3 right = Cross({outside.z, outside.x, -outside.y}, facing).Normalized();
        vertex.position += right * (vertex.uv.x < 0.5f ? -reach : reach) +
                           Cross(facing, right) * (vertex.uv.y < 0.5f ? -reach : reach);
    }
    return plant;
}

} // namespace world
