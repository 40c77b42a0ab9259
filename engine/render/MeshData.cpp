#include "engine/render/Mesh.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// The axis-wise corner of a box: bit 0 of `corner` chooses x, bit 1 y, bit 2 z.
Vector3 CornerOf(Vector3 center, Vector3 halfSize, int corner) {
    return center + Vector3{corner & 1 ? halfSize.x : -halfSize.x, corner & 2 ? halfSize.y : -halfSize.y,
                            corner & 4 ? halfSize.z : -halfSize.z};
}

struct BoxFace {
    int side;
    int corners[4]; // clockwise from outside, from the bottom left
};

constexpr BoxFace boxFaces[] = {
    {BoxSides::left, {4, 6, 2, 0}}, {BoxSides::right, {1, 3, 7, 5}}, {BoxSides::bottom, {4, 0, 1, 5}},
    {BoxSides::top, {2, 6, 7, 3}},  {BoxSides::back, {0, 2, 3, 1}},  {BoxSides::front, {5, 7, 6, 4}},
};

Vector2 DirectionOnCircle(int step, int steps) {
    const float angle = 2.0f * pi * static_cast<float>(step) / static_cast<float>(steps);
    return {std::cos(angle), std::sin(angle)};
}

float SignedArea(std::span<const Vector2> outline) {
    float doubled = 0.0f;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vector2 a = outline[i];
        const Vector2 b = outline[(i + 1) % outline.size()];
        doubled += a.x * b.y - b.x * a.y;
    }
    return doubled * 0.5f;
}

float TurnOf(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

bool IsInTriangle(Vector2 point, Vector2 a, Vector2 b, Vector2 c) {
    const float ab = TurnOf(a, b, point);
    const float bc = TurnOf(b, c, point);
    const float ca = TurnOf(c, a, point);
    return (ab <= 0 && bc <= 0 && ca <= 0) || (ab >= 0 && bc >= 0 && ca >= 0);
}

// Cuts ears off a clockwise outline until nothing is left. Gives corner numbers, three for each triangle.
std::vector<std::uint32_t> Triangulate(std::span<const Vector2> outline) {
    std::vector<std::uint32_t> rest(outline.size());
    for (std::size_t i = 0; i < rest.size(); ++i) {
        rest[i] = static_cast<std::uint32_t>(i);
    }
    std::vector<std::uint32_t> triangles;
    while (rest.size() >= 3) {
        std::size_t ear = 0; // an outline that crosses itself has none; then any corner goes
        for (std::size_t i = 0; i < rest.size(); ++i) {
            const std::uint32_t before = rest[(i + rest.size() - 1) % rest.size()];
            const std::uint32_t after = rest[(i + 1) % rest.size()];
            const Vector2 a = outline[before];
            const Vector2 b = outline[rest[i]];
            const Vector2 c = outline[after];
            const bool isFree = std::none_of(rest.begin(), rest.end(), [&](std::uint32_t other) {
                return other != before && other != rest[i] && other != after && IsInTriangle(outline[other], a, b, c);
            });
            if (TurnOf(a, b, c) < 0 && isFree) {
                ear = i;
                break;
            }
        }
        triangles.push_back(rest[(ear + rest.size() - 1) % rest.size()]);
        triangles.push_back(rest[ear]);
        triangles.push_back(rest[(ear + 1) % rest.size()]);
        rest.erase(rest.begin() + static_cast<std::ptrdiff_t>(ear));
    }
    return triangles;
}

} // namespace

std::uint32_t MeshData::AddVertex(const Vertex& vertex) {
    vertices.push_back(vertex);
    return static_cast<std::uint32_t>(vertices.size() - 1);
}

void MeshData::AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c, int submesh) {
    const auto slot = static_cast<std::size_t>(submesh);
    if (slot >= submeshes.size()) {
        submeshes.resize(slot + 1);
    }
    submeshes[slot].insert(submeshes[slot].end(), {a, b, c});
}

void MeshData::AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color, int submesh) {
    const Vector3 normal = Cross(c - a, d - b).Normalized();
    const std::uint32_t first = AddVertex({a, normal, {0, 0}, color});
    AddVertex({b, normal, {0, 1}, color});
    AddVertex({c, normal, {1, 1}, color});
    AddVertex({d, normal, {1, 0}, color});
    AddTriangle(first, first + 1, first + 2, submesh);
    AddTriangle(first, first + 2, first + 3, submesh);
}

void MeshData::AddBox(Vector3 center, Vector3 size, Color color, int submesh, int sides) {
    const Vector3 halfSize = size * 0.5f;
    for (const BoxFace& face : boxFaces) {
        if (!(sides & face.side)) {
            continue;
        }
        const auto corner = [&](int i) { return CornerOf(center, halfSize, face.corners[i]); };
        AddQuad(corner(0), corner(1), corner(2), corner(3), color, submesh);
    }
}

void MeshData::AddBevelledBox(Vector3 center, Vector3 size, float bevel, Color color, int submesh) {
    const Vector3 halfSize = size * 0.5f;
    const float cut = std::min({bevel, halfSize.x, halfSize.y, halfSize.z});

    // Each corner has one vertex for each axis, pushed out to the face of that axis and with its normal.
    std::uint32_t vertexOf[8][3];
    for (int corner = 0; corner < 8; ++corner) {
        for (int axis = 0; axis < 3; ++axis) {
            Vector3 inner = halfSize - Vector3{cut, cut, cut};
            inner[axis] = halfSize[axis];
            Vector3 normal;
            normal[axis] = corner >> axis & 1 ? 1.0f : -1.0f;
            const Vector2 uv{corner & (axis == 0 ? 4 : 1) ? 1.0f : 0.0f, corner & (axis == 1 ? 4 : 2) ? 1.0f : 0.0f};
            vertexOf[corner][axis] = AddVertex({CornerOf(center, inner, corner), normal, uv, color});
        }
    }
    const auto addOutwards = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        const Vector3 normal =
            Cross(vertices[b].position - vertices[a].position, vertices[c].position - vertices[a].position);
        const bool isOutside = Dot(normal, vertices[a].normal + vertices[b].normal + vertices[c].normal) > 0;
        AddTriangle(a, isOutside ? b : c, isOutside ? c : b, submesh);
    };
    for (int corner = 0; corner < 8; ++corner) {
        addOutwards(vertexOf[corner][0], vertexOf[corner][1], vertexOf[corner][2]);
    }
    for (int axis = 0; axis < 3; ++axis) {
        const int next = 1 << (axis + 1) % 3;
        const int last = 1 << (axis + 2) % 3;
        for (int corner : {0, 1 << axis}) { // the two faces across this axis
            addOutwards(vertexOf[corner][axis], vertexOf[corner | next][axis], vertexOf[corner | next | last][axis]);
            addOutwards(vertexOf[corner][axis], vertexOf[corner | next | last][axis], vertexOf[corner | last][axis]);
        }
        const int a = (axis + 1) % 3;
        const int b = (axis + 2) % 3;
        for (int corner : {0, next, last, next | last}) { // the four edges along this axis
            const int end = corner | 1 << axis;
            addOutwards(vertexOf[corner][a], vertexOf[end][a], vertexOf[end][b]);
            addOutwards(vertexOf[corner][a], vertexOf[end][b], vertexOf[corner][b]);
        }
    }
}

void MeshData::AddCylinder(Vector3 bottom, float radiusBottom, float radiusTop, float height, int sides, Color color,
                           int submesh, bool isClosed) {
    const Vector2 wall[] = {{radiusBottom, 0}, {radiusTop, height}};
    const Vector2 closed[] = {{0, 0}, wall[0], wall[0], wall[1], wall[1], {0, height}};
    AddLathe(bottom, isClosed ? std::span<const Vector2>(closed) : wall, sides, color, submesh);
}

void MeshData::AddLathe(Vector3 center, std::span<const Vector2> profile, int sides, Color color, int submesh) {
    const auto isSame = [&](std::size_t a, std::size_t b) { return (profile[a] - profile[b]).SquareLength() == 0; };
    const auto slopeOf = [&](std::size_t from) {
        const Vector2 along = (profile[from + 1] - profile[from]).Normalized();
        return Vector2{along.y, -along.x};
    };
    const auto rowSize = static_cast<std::uint32_t>(sides + 1);
    const auto first = static_cast<std::uint32_t>(vertices.size());
    float length = 0.0f;
    for (std::size_t i = 0; i < profile.size(); ++i) {
        Vector2 slope; // a point that stands twice takes the direction of its own side only
        if (i > 0) {
            slope += slopeOf(i - 1);
            length += Distance(profile[i - 1], profile[i]);
        }
        if (i + 1 < profile.size()) {
            slope += slopeOf(i);
        }
        slope = slope.Normalized();
        for (int side = 0; side <= sides; ++side) {
            const Vector2 out = DirectionOnCircle(side, sides);
            const Vector3 offset{out.x * profile[i].x, profile[i].y, out.y * profile[i].x};
            const Vector3 normal = Vector3{out.x * slope.x, slope.y, out.y * slope.x}.Normalized();
            AddVertex({center + offset, normal, {static_cast<float>(side) / static_cast<float>(sides), length}, color});
        }
    }
    for (std::size_t i = 0; i + 1 < profile.size(); ++i) {
        if (isSame(i, i + 1)) {
            continue;
        }
        const std::uint32_t row = first + static_cast<std::uint32_t>(i) * rowSize;
        for (std::uint32_t side = 0; side + 1 < rowSize; ++side) {
            const std::uint32_t low = row + side;
            const std::uint32_t high = low + rowSize;
            if (profile[i + 1].x > 0) {
                AddTriangle(low, high, high + 1, submesh);
            }
            if (profile[i].x > 0) {
                AddTriangle(low, high + 1, low + 1, submesh);
            }
        }
    }
}

void MeshData::AddTube(std::span<const Vector3> path, std::span<const float> radii, int sides, Color color,
                       int submesh) {
    if (path.size() < 2) {
        return;
    }
    const auto rowSize = static_cast<std::uint32_t>(sides + 1);
    const auto first = static_cast<std::uint32_t>(vertices.size());
    const Vector3 start = (path[1] - path[0]).Normalized();
    Vector3 right = Cross(std::fabs(start.y) < 0.9f ? Vector3::Up() : Vector3::Forward(), start).Normalized();
    float length = 0.0f;
    for (std::size_t i = 0; i < path.size(); ++i) {
        const Vector3 before = path[i == 0 ? 0 : i - 1];
        const Vector3 after = path[std::min(i + 1, path.size() - 1)];
        const Vector3 forward = (after - before).Normalized();
        right = ProjectOnPlane(right, forward).Normalized(); // carried along, so that the tube doesn't twist
        const Vector3 up = Cross(forward, right);
        const float radius = radii[std::min(i, radii.size() - 1)];
        length += Distance(before, path[i]);
        for (int side = 0; side <= sides; ++side) {
            const Vector2 out = DirectionOnCircle(side, sides);
            const Vector3 normal = right * out.x + up * out.y;
            const Vector2 uv{static_cast<float>(side) / static_cast<float>(sides), length};
            AddVertex({path[i] + normal * radius, normal, uv, color});
        }
    }
    for (std::uint32_t row = 0; row + 1 < path.size(); ++row) {
        for (std::uint32_t side = 0; side + 1 < rowSize; ++side) {
            const std::uint32_t near = first + row * rowSize + side;
            const std::uint32_t far = near + rowSize;
            AddTriangle(near, near + 1, far + 1, submesh);
            AddTriangle(near, far + 1, far, submesh);
        }
    }
}

void MeshData::AddPlate(std::span<const Vector2> outline, float back, float front, Color color, int submesh) {
    std::vector<Vector2> clockwise(outline.begin(), outline.end());
    if (SignedArea(outline) > 0) {
        std::reverse(clockwise.begin(), clockwise.end());
    }
    const std::size_t count = clockwise.size();
    const auto addFace = [&](float z, bool isFront) {
        const auto first = static_cast<std::uint32_t>(vertices.size());
        for (Vector2 point : clockwise) {
            AddVertex({{point.x, point.y, z}, isFront ? Vector3::Forward() : Vector3::Back(), point, color});
        }
        const std::vector<std::uint32_t> corners = Triangulate(clockwise);
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            const std::uint32_t a = first + corners[i];
            const std::uint32_t b = first + corners[i + 1];
            const std::uint32_t c = first + corners[i + 2];
            AddTriangle(a, isFront ? c : b, isFront ? b : c, submesh);
        }
    };
    addFace(back, false);
    if (front <= back) {
        return;
    }
    addFace(front, true);
    for (std::size_t i = 0; i < count; ++i) {
        const Vector2 a = clockwise[i];
        const Vector2 b = clockwise[(i + 1) % count];
        AddQuad({a.x, a.y, front}, {b.x, b.y, front}, {b.x, b.y, back}, {a.x, a.y, back}, color, submesh);
    }
}

void MeshData::AddSweep(std::span<const Vector2> profile, std::span<const SweepFrame> path, Color color, int submesh) {
    float across = 0.0f;
    for (std::size_t i = 0; i + 1 < profile.size(); ++i) {
        const Vector2 a = profile[i];
        const Vector2 b = profile[i + 1];
        const Vector2 slope = (b - a).Normalized();
        const float width = Distance(a, b);
        const auto first = static_cast<std::uint32_t>(vertices.size());
        for (const SweepFrame& frame : path) {
            const Vector3 normal = (frame.up * slope.x - frame.right * slope.y).Normalized();
            AddVertex({frame.position + frame.right * a.x + frame.up * a.y, normal, {across, frame.distance}, color});
            AddVertex(
                {frame.position + frame.right * b.x + frame.up * b.y, normal, {across + width, frame.distance}, color});
        }
        across += width;
        for (std::uint32_t row = 0; width > 0 && row + 1 < path.size(); ++row) {
            const std::uint32_t near = first + row * 2;
            AddTriangle(near, near + 2, near + 3, submesh);
            AddTriangle(near, near + 3, near + 1, submesh);
        }
    }
}

// At least twice as much room each time: whoever appends a thousand trees copies none of them a thousand times.
static void MakeRoom(auto& list, std::size_t more) {
    if (list.size() + more > list.capacity()) {
        list.reserve(std::max(list.size() + more, list.size() * 2));
    }
}

void MeshData::Append(const MeshData& other, const Matrix4x4& place) {
    const auto shift = static_cast<std::uint32_t>(vertices.size());
    const Vector3 x = place.GetColumn(0);
    const Vector3 y = place.GetColumn(1);
    const Vector3 z = place.GetColumn(2);
    const bool isMirrored = Dot(Cross(x, y), z) < 0;
    const float outside = isMirrored ? -1.0f : 1.0f;

    MakeRoom(vertices, other.vertices.size());
    for (Vertex vertex : other.vertices) {
        const Vector3 normal = vertex.normal;
        vertex.position = place.TransformPoint(vertex.position);
        // Normals go by the inverse transpose, which the cross products of the axes are, up to a factor.
        vertex.normal =
            ((Cross(y, z) * normal.x + Cross(z, x) * normal.y + Cross(x, y) * normal.z) * outside).Normalized();
        vertices.push_back(vertex);
    }
    submeshes.resize(std::max(submeshes.size(), other.submeshes.size()));
    for (std::size_t slot = 0; slot < other.submeshes.size(); ++slot) {
        const std::vector<std::uint32_t>& source = other.submeshes[slot];
        std::vector<std::uint32_t>& target = submeshes[slot];
        MakeRoom(target, source.size());
        for (std::size_t i = 0; i + 2 < source.size(); i += 3) {
            const std::uint32_t second = source[i + 1] + shift;
            const std::uint32_t third = source[i + 2] + shift;
            target.insert(target.end(), {source[i] + shift, isMirrored ? third : second, isMirrored ? second : third});
        }
    }
}

void MeshData::RecalculateNormals() {
    for (Vertex& vertex : vertices) {
        vertex.normal = Vector3::Zero();
    }
    for (const std::vector<std::uint32_t>& submesh : submeshes) {
        for (std::size_t i = 0; i + 2 < submesh.size(); i += 3) {
            Vertex& a = vertices[submesh[i]];
            Vertex& b = vertices[submesh[i + 1]];
            Vertex& c = vertices[submesh[i + 2]];
            const Vector3 normal = Cross(b.position - a.position, c.position - a.position); // larger ones weigh more
            a.normal += normal;
            b.normal += normal;
            c.normal += normal;
        }
    }
    for (Vertex& vertex : vertices) {
        // Scaled up first: the normals of millimetre triangles are shorter than what counts as zero.
        vertex.normal = (vertex.normal * 1e6f).Normalized();
    }
}

Bounds MeshData::GetBounds() const {
    if (vertices.empty()) {
        return {};
    }
    Vector3 low = vertices.front().position;
    Vector3 high = low;
    for (const Vertex& vertex : vertices) {
        low = Min(low, vertex.position);
        high = Max(high, vertex.position);
    }
    return Bounds::FromMinMax(low, high);
}

std::size_t MeshData::GetTriangleCount() const {
    std::size_t count = 0;
    for (const std::vector<std::uint32_t>& submesh : submeshes) {
        count += submesh.size() / 3;
    }
    return count;
}

} // namespace engine
