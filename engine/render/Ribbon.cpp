#include "engine/render/Ribbon.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(Ribbon)

namespace {

const std::shared_ptr<Material>& GetMaterial() {
    static const std::shared_ptr<Material> material = [] {
        std::shared_ptr<Material> made = Material::Create("unlit", "Ribbon");
        made->renderQueue = RenderQueue::transparent;
        made->castsShadow = false;
        return made;
    }();
    return material;
}

Vector3 GetWay(Vector3 from, Vector3 to) { return Vector3{to.x - from.x, 0.0f, to.z - from.z}.Normalized(); }

// Across each corner, longer where it is sharper, so that the band keeps its width along both of its sides.
std::vector<SweepFrame> MakePath(const std::vector<Vector3>& points) {
    constexpr float leastShare = 0.5f; // of the width that a corner takes at the most: sharper ones are cut off
    std::vector<SweepFrame> path;
    float distance = 0.0f;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vector3 before = i > 0 ? GetWay(points[i - 1], points[i]) : GetWay(points[i], points[i + 1]);
        const Vector3 after = i + 1 < points.size() ? GetWay(points[i], points[i + 1]) : before;
        const Vector3 sum = before + after;
        const Vector3 way = sum.SquareLength() > 1e-6f ? sum.Normalized() : after;
        distance += i > 0 ? Distance(points[i - 1], points[i]) : 0.0f;
        path.push_back({.position = points[i],
                        .right = Cross(Vector3::Up(), way) / std::max(Dot(way, after), leastShare),
                        .distance = distance});
    }
    return path;
}

} // namespace

void Ribbon::WhenCreated() {
    const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>();
    if (renderer->materials.empty()) {
        renderer->materials = {GetMaterial()};
    }
    renderer->shadowCasting = ShadowCasting::Off;
    Build();
}

void Ribbon::SetPoints(std::vector<Vector3> points) {
    const auto isSamePlace = [](Vector3 a, Vector3 b) { return GetWay(a, b) == Vector3::Zero(); };
    points.erase(std::ranges::unique(points, isSamePlace).begin(), points.end());
    _points = std::move(points);
    Build();
}

void Ribbon::SetWidth(float metres) {
    _width = metres;
    Build();
}

void Ribbon::SetColor(Color color) { GetComponent<MeshRenderer>()->tint = color; }

void Ribbon::Build() {
    MeshData data;
    if (_points.size() > 1) {
        const Vector2 profile[] = {{-0.5f * _width, 0.0f}, {0.5f * _width, 0.0f}};
        data.AddSweep(profile, MakePath(_points));
    }
    if (_mesh) {
        _mesh->SetData(std::move(data));
    } else {
        _mesh = Mesh::Create(std::move(data), "Ribbon");
    }
    GetComponent<MeshRenderer>()->mesh = _mesh;
}

} // namespace engine
