#include "engine/physics/TriangleMesh.h"

#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <LinearMath/btConvexHullComputer.h>

#include <algorithm>
#include <stdexcept>

namespace engine {

TriangleMesh::TriangleMesh(std::span<const Vector3> vertices, std::span<const std::uint32_t> indices) {
    std::vector<Corner> corners;
    std::vector<FlatTree::Box> boxes;
    corners.reserve(indices.size() / 3);
    boxes.reserve(indices.size() / 3);
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        if (std::max({indices[i], indices[i + 1], indices[i + 2]}) >= vertices.size()) {
            throw std::invalid_argument("a triangle names a vertex that its mesh doesn't have");
        }
        const Vector3 a = vertices[indices[i]];
        const Vector3 b = vertices[indices[i + 1]];
        const Vector3 c = vertices[indices[i + 2]];
        if (Cross(b - a, c - a).SquareLength() > 0.0f) {
            corners.push_back({a, b - a, c - a});
            boxes.push_back({Min(a, Min(b, c)), Max(a, Max(b, c))});
        }
    }
    _tree = FlatTree(boxes);
    _triangles.reserve(corners.size());
    for (const std::uint32_t original : _tree.GetOrder()) {
        _triangles.push_back(corners[original]);
    }
}

TriangleMesh::~TriangleMesh() = default;

Bounds TriangleMesh::GetBounds() const {
    return _triangles.empty() ? Bounds{} : Bounds::FromMinMax(_tree.GetMin(), _tree.GetMax());
}

Triangle TriangleMesh::GetTriangle(std::uint32_t index) const {
    const Corner& corner = _triangles[index];
    return {corner.origin, corner.origin + corner.toSecond, corner.origin + corner.toThird};
}

Vector3 TriangleMesh::GetNormal(std::uint32_t index) const {
    const Vector3 normal = Cross(_triangles[index].toSecond, _triangles[index].toThird);
    return normal / normal.Length();
}

bool TriangleMesh::HitWithRay(Vector3 origin, Vector3 way, float reach, SweepHit& hit) const {
    // Neighbours overlap by a hair, so that no ray slips through between them.
    constexpr float overlap = 1e-5f;
    std::uint32_t nearest = 0;
    bool isHit = false;
    _tree.VisitAlong(origin, way, Vector3::Zero(), reach, [&](std::uint32_t index, float& limit) {
        const Corner& corner = _triangles[index];
        const Vector3 p = Cross(way, corner.toThird);
        const float determinant = Dot(corner.toSecond, p);
        if (determinant < 1e-12f) {
            return; // seen from behind, or along the edge
        }
        const float slack = overlap * determinant;
        const Vector3 s = origin - corner.origin;
        const float u = Dot(s, p);
        if (u < -slack || u > determinant + slack) {
            return;
        }
        const Vector3 q = Cross(s, corner.toSecond);
        const float v = Dot(way, q);
        if (v < -slack || u + v > determinant + slack) {
            return;
        }
        const float share = Dot(corner.toThird, q) / determinant;
        if (share > 0.0f && share < limit) {
            limit = share;
            nearest = index;
            isHit = true;
        }
    });
    if (isHit) {
        hit = {reach, GetNormal(nearest), {}};
    }
    return isHit;
}

Vector3 TriangleMesh::GetClosestPoint(Vector3 point) const {
    Vector3 closest = point;
    float squareDistance = infinity;
    _tree.VisitNear(point, squareDistance, [&](std::uint32_t index, float& limit) {
        const Vector3 candidate = GetClosestPointOnTriangle(GetTriangle(index), point);
        const float square = (candidate - point).SquareLength();
        if (square < limit) {
            limit = square;
            closest = candidate;
        }
    });
    return closest;
}

const std::shared_ptr<const TriangleMesh>& TriangleMesh::GetHull() const {
    std::call_once(_hullOnce, [this] { _hull = MakeHull(); });
    return _hull;
}

std::shared_ptr<const TriangleMesh> TriangleMesh::MakeHull() const {
    std::vector<Vector3> points;
    points.reserve(_triangles.size() * 3);
    for (std::uint32_t i = 0; i < _triangles.size(); ++i) {
        const Triangle triangle = GetTriangle(i);
        points.insert(points.end(), triangle.begin(), triangle.end());
    }
    btConvexHullComputer computer;
    computer.compute(points.empty() ? nullptr : &points[0].x, sizeof(Vector3), static_cast<int>(points.size()), 0, 0);

    std::vector<Vector3> vertices;
    Vector3 middle;
    for (int i = 0; i < computer.vertices.size(); ++i) {
        const btVector3& vertex = computer.vertices[i];
        vertices.push_back({vertex.x(), vertex.y(), vertex.z()});
        middle += vertices.back() / static_cast<float>(computer.vertices.size());
    }
    std::vector<std::uint32_t> indices;
    for (int i = 0; i < computer.faces.size(); ++i) {
        const btConvexHullComputer::Edge* first = &computer.edges[computer.faces[i]];
        const auto corner = static_cast<std::uint32_t>(first->getSourceVertex());
        for (const auto* edge = first->getNextEdgeOfFace(); edge->getTargetVertex() != first->getSourceVertex();
             edge = edge->getNextEdgeOfFace()) {
            auto second = static_cast<std::uint32_t>(edge->getSourceVertex());
            auto third = static_cast<std::uint32_t>(edge->getTargetVertex());
            const Vector3 normal = Cross(vertices[second] - vertices[corner], vertices[third] - vertices[corner]);
            if (Dot(normal, vertices[corner] - middle) < 0.0f) {
                std::swap(second, third);
            }
            indices.insert(indices.end(), {corner, second, third});
        }
    }

    auto hull = std::make_shared<TriangleMesh>(vertices, indices);
    hull->_hullForm = std::make_unique<btConvexHullShape>();
    for (const Vector3 vertex : vertices) {
        hull->_hullForm->addPoint({vertex.x, vertex.y, vertex.z}, false);
    }
    hull->_hullForm->setMargin(0.01f);
    hull->_hullForm->recalcLocalAabb();
    return hull;
}

std::shared_ptr<const TriangleMesh> TriangleMesh::MakeScaled(Vector3 scale) const {
    std::vector<Vector3> vertices;
    std::vector<std::uint32_t> indices;
    const bool isMirrored = scale.x * scale.y * scale.z < 0.0f; // turns the triangles inside out
    for (std::uint32_t i = 0; i < _triangles.size(); ++i) {
        for (const Vector3 corner : GetTriangle(i)) {
            vertices.push_back(corner * scale);
        }
        const std::uint32_t first = i * 3;
        indices.insert(indices.end(), {first, first + (isMirrored ? 2 : 1), first + (isMirrored ? 1 : 2)});
    }
    return std::make_shared<TriangleMesh>(vertices, indices);
}

Vector3 GetClosestPointOnTriangle(const Triangle& triangle, Vector3 point) {
    const auto [a, b, c] = triangle;
    const Vector3 normal = Cross(b - a, c - a);
    const auto isOutside = [&](Vector3 from, Vector3 to) { return Dot(Cross(normal, to - from), point - from) < 0.0f; };
    const auto onEdge = [&](Vector3 from, Vector3 to) {
        const Vector3 edge = to - from;
        return from + edge * Clamp01(Dot(point - from, edge) / edge.SquareLength());
    };
    if (!isOutside(a, b) && !isOutside(b, c) && !isOutside(c, a)) {
        return point - normal * (Dot(point - a, normal) / normal.SquareLength());
    }
    Vector3 closest = onEdge(a, b);
    for (const Vector3 candidate : {onEdge(b, c), onEdge(c, a)}) {
        if ((candidate - point).SquareLength() < (closest - point).SquareLength()) {
            closest = candidate;
        }
    }
    return closest;
}

} // namespace engine
