#include "engine/render/DebugLines.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {

std::vector<Matrix4x4> places; // of a bar of length 1 along z
std::vector<Vector4> tints;
Bounds reach;
std::int64_t frame = -1; // in which they were added

// Without width: the shader gives it one in pixels.
const std::shared_ptr<Mesh>& GetBar() {
    static const std::shared_ptr<Mesh> bar = [] {
        MeshData data;
        constexpr int sides = 3;
        for (int side = 0; side < sides; ++side) {
            const float angle = static_cast<float>(side) * 2.0f * pi / sides;
            for (const float end : {0.0f, 1.0f}) {
                data.AddVertex({{0, 0, end}, {std::sin(angle), std::cos(angle), 0}});
            }
        }
        for (std::uint32_t side = 0; side < sides; ++side) {
            const std::uint32_t next = (side + 1) % sides;
            data.AddTriangle(side * 2, side * 2 + 1, next * 2 + 1);
            data.AddTriangle(side * 2, next * 2 + 1, next * 2);
        }
        return Mesh::Create(std::move(data), "Line");
    }();
    return bar;
}

const std::shared_ptr<Material>& GetMaterial() {
    static const std::shared_ptr<Material> material = [] {
        std::shared_ptr<Material> made = Material::Create("line", "Lines");
        made->castsShadow = false;
        made->isTwoSided = true;
        return made;
    }();
    return material;
}

const Token draws = Camera::OnBeforeAny.Add([](Camera&) {
    if (frame == Time::GetFrameCount() && !places.empty()) {
        Renderer::Draw({.mesh = GetBar(),
                        .material = GetMaterial(),
                        .places = places,
                        .tints = tints,
                        .bounds = reach,
                        .shadowCasting = ShadowCasting::Off});
    }
});

} // namespace

void DebugLines::Add(Vector3 from, Vector3 to, Color color) {
    const Vector3 way = to - from;
    if (way.SquareLength() <= 0.0f) {
        return;
    }
    const Bounds own{(from + to) * 0.5f, Vector3{std::abs(way.x), std::abs(way.y), std::abs(way.z)} * 0.5f};
    if (std::exchange(frame, Time::GetFrameCount()) != Time::GetFrameCount()) {
        places.clear();
        tints.clear();
        reach = own;
    }
    reach.Encapsulate(own);
    const Vector3 aside = std::abs(way.y) < 0.9f * way.Length() ? Vector3::Up() : Vector3::Right();
    const Quaternion rotation = Quaternion::LookRotation(way, aside);
    places.push_back(Matrix4x4::Trs(from, rotation, {1.0f, 1.0f, way.Length()}));
    tints.push_back({color.r, color.g, color.b, color.a});
}

} // namespace engine
