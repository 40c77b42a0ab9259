// The shell is a net of cells around the bus. What a cell is made of follows from where it lies.

#include "game/world/builders/BusParts.h"

#include <algorithm>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float half = BusModel::width * 0.5f;
constexpr float skirt = 0.32f;  // the lower edge
constexpr float belt = 1.15f;   // above it the net begins, below it are panels with doors and wheel arches
constexpr float sill = 1.44f;   // windows with their frames reach from here
constexpr float lintel = 2.50f; // to here
constexpr float frame = 0.045f; // black border of the panes
constexpr float roofStart = 2.80f;
constexpr float roofRadius = 0.34f;
constexpr float frontCorner = 0.24f; // radius, seen from above
constexpr float backCorner = 0.20f;
constexpr float archRadius = 0.62f;
constexpr float archCenter = 0.50f;

// Window pillars along the sides, from front to back.
constexpr float pillars[] = {4.15f, 2.77f, 1.39f, 0.01f, -1.37f, -2.75f, -4.13f, -5.51f};

constexpr float driverWindowFront = 5.60f;

enum class Skin {
    None,
    Paint,
    Glass,
    Frame
};

float SmoothRise(float from, float to, float value) { return engine::SmoothStep(0, 1, (value - from) / (to - from)); }

// The sides lean in a little above the sill, the front more so.
float GetHalfWidth(float y) { return half - 0.05f * SmoothRise(1.3f, 2.9f, y); }
float GetFront(float y) { return 6.0f - 0.30f * SmoothRise(1.0f, 3.0f, y); }
float GetBack(float y) { return -6.0f + 0.10f * SmoothRise(1.0f, 3.0f, y); }

bool IsWithin(float value, float low, float high) { return value > low && value < high; }

bool IsDoor(float z) {
    return std::any_of(std::begin(busDoorways), std::end(busDoorways),
                       [z](const BusDoorway& doorway) { return IsWithin(z, doorway.back, doorway.front); });
}

// `place` is the middle of a cell.
Skin FindSkin(Vector3 place, Vector3 normal) {
    const bool isPane = IsWithin(place.y, sill + frame, lintel - frame);
    if (std::fabs(normal.x) > 0.85f) {
        if (place.x < 0 && place.y < lintel && IsDoor(place.z)) {
            return Skin::None;
        }
        const float front = place.x > 0 ? driverWindowFront : 5.42f;
        if (!IsWithin(place.y, sill, lintel) || !IsWithin(place.z, pillars[7] - frame, front)) {
            return Skin::Paint;
        }
        const bool isPillar = IsWithin(place.z, pillars[0], 4.38f + frame) ||
                              std::any_of(std::begin(pillars), std::end(pillars),
                                          [&](float pillar) { return std::fabs(place.z - pillar) < frame; }) ||
                              !IsWithin(place.z, pillars[7], front - frame);
        return isPane && !isPillar ? Skin::Glass : Skin::Frame;
    }
    if (normal.z > 0.4f) {
        if (IsWithin(place.y, 1.28f, lintel + 0.04f)) {
            return normal.z > 0.55f && IsWithin(place.y, 1.34f, lintel) ? Skin::Glass : Skin::Frame;
        }
        return IsWithin(place.y, lintel + 0.04f, roofStart) && normal.z > 0.75f ? Skin::Frame : Skin::Paint;
    }
    if (normal.z < -0.8f && IsWithin(place.y, 1.68f, lintel)) {
        return IsWithin(place.y, 1.74f, lintel - frame) && std::fabs(place.x) < 0.95f ? Skin::Glass : Skin::Frame;
    }
    return Skin::Paint;
}

// One point of the net: how far inside the outline it lies and how high.
struct Ring {
    float y;
    float inset;
};

std::vector<Ring> MakeRings(bool isFar) {
    std::vector<Ring> rings;
    const std::vector<float> heights =
        isFar ? std::vector<float>{belt, 1.28f, sill, 1.74f, lintel, roofStart}
              : std::vector<float>{belt,  1.28f,          1.34f,  sill,           sill + frame, 1.68f,
                                   1.74f, lintel - frame, lintel, lintel + 0.04f, roofStart};
    for (float y : heights) {
        rings.push_back({y, 0});
    }
    const int steps = isFar ? 2 : 5;
    for (int step = 1; step <= steps; ++step) {
        const float angle = 0.5f * engine::pi * static_cast<float>(step) / static_cast<float>(steps);
        rings.push_back({roofStart + 0.30f * std::sin(angle), roofRadius * (1 - std::cos(angle))});
    }
    return rings;
}

struct NetPoint {
    Vector3 position;
    Vector3 normal; // level part only; the roof adds its own
};

// Half way round the bus at one height, on the right, from the middle of the front to the middle of the back.
std::vector<NetPoint> MakeHalfRing(const Ring& ring, bool isFar) {
    const float width = GetHalfWidth(ring.y) - ring.inset;
    const float front = GetFront(ring.y) - ring.inset;
    const float back = GetBack(ring.y) + ring.inset;
    const float frontRadius = std::max(0.05f, frontCorner - ring.inset);
    const float backRadius = std::max(0.05f, backCorner - ring.inset);
    std::vector<NetPoint> points;
    const auto addCorner = [&](float radius, float end, float direction) {
        const int steps = isFar ? 2 : 6;
        for (int step = 0; step <= steps; ++step) {
            const float share = static_cast<float>(step) / static_cast<float>(steps);
            const float angle = 0.5f * engine::pi * (direction > 0 ? share : 1 - share);
            const Vector3 normal{std::sin(angle), 0, std::cos(angle) * direction};
            points.push_back(
                {{width - radius + normal.x * radius, ring.y, end - direction * radius + normal.z * radius}, normal});
        }
    };
    for (float share : {0.0f, 0.5f}) {
        points.push_back({{(width - frontRadius) * share, ring.y, front + 0.05f * (1 - share)}, Vector3::Forward()});
    }
    addCorner(frontRadius, front, 1);
    std::vector<float> stations;
    if (!isFar) {
        stations = {driverWindowFront, driverWindowFront - frame, 5.42f, 4.38f + frame, 4.38f};
    }
    for (float pillar : pillars) {
        if (isFar) {
            stations.push_back(pillar);
        } else {
            stations.insert(stations.end(), {pillar + frame, pillar - frame});
        }
    }
    for (float z : stations) {
        points.push_back({{width, ring.y, engine::Clamp(z, back + backRadius, front - frontRadius)}, Vector3::Right()});
    }
    addCorner(backRadius, back, -1);
    points.push_back({{0, ring.y, back}, Vector3::Back()});
    return points;
}

int GetSlot(Skin skin, bool isFar) {
    if (skin == Skin::Paint) {
        return Slot(BusSlot::Paint);
    }
    return skin == Skin::Glass && !isFar ? Slot(BusSlot::Glass) : Slot(BusSlot::Trim);
}

Color GetCoat(Skin skin) {
    if (skin == Skin::Paint) {
        return Color::White();
    }
    return skin == Skin::Glass ? Coat(Surface::Glass) : Coat(Surface::Metal, Color::FromHex(0x0C0D0F));
}

// Corners clockwise from outside.
void AddSkin(MeshData& mesh, const NetPoint (&corners)[4], Skin skin, bool isFar) {
    if (engine::Distance(corners[0].position, corners[3].position) < 1e-3f &&
        engine::Distance(corners[1].position, corners[2].position) < 1e-3f) {
        return; // pressed flat by the slope of the front
    }
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    const Vector3 facing =
        Cross(corners[2].position - corners[0].position, corners[3].position - corners[1].position).Normalized();
    for (const NetPoint& corner : corners) {
        mesh.AddVertex({corner.position, corner.normal, GetLiveryPlace(corner.position, facing), GetCoat(skin)});
    }
    const int slot = GetSlot(skin, isFar);
    mesh.AddTriangle(first, first + 1, first + 2, slot);
    mesh.AddTriangle(first, first + 2, first + 3, slot);
}

void AddLining(MeshData& mesh, const NetPoint (&corners)[4]) {
    constexpr float thickness = 0.055f;
    const auto inner = [&](int i) { return corners[i].position - corners[i].normal * thickness; };
    mesh.AddQuad(inner(3), inner(2), inner(1), inner(0), Laminate(), Slot(BusSlot::Trim));
}

// A painted strip from the skirt to the belt, between two places along the side. Its lower edge may follow a wheel.
void AddPanel(MeshData& mesh, float side, float back, float front, float lowBack, float lowFront) {
    const float x = side * half;
    const Vector3 normal = Vector3::Right() * side;
    const Vector3 corners[] = {{x, lowBack, back}, {x, belt, back}, {x, belt, front}, {x, lowFront, front}};
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (const Vector3& corner : corners) {
        const float shade = corner.y < 0.6f ? 0.72f : 1.0f; // mud and the shade of the road
        mesh.AddVertex({corner, normal, GetLiveryPlace(corner, normal), Color{shade, shade, shade, 1}});
    }
    const std::uint32_t second = side > 0 ? 1 : 3;
    const std::uint32_t last = side > 0 ? 3 : 1;
    mesh.AddTriangle(first, first + second, first + 2, Slot(BusSlot::Paint));
    mesh.AddTriangle(first, first + 2, first + last, Slot(BusSlot::Paint));
}

void AddArch(MeshData& mesh, float side, float axle, bool isFar) {
    const int steps = isFar ? 6 : 14;
    const auto lowAt = [&](float angle) { return std::max(skirt, archCenter + archRadius * std::sin(angle)); };
    for (int step = 0; step < steps; ++step) {
        const float a = engine::pi * static_cast<float>(step) / static_cast<float>(steps);
        const float b = engine::pi * static_cast<float>(step + 1) / static_cast<float>(steps);
        const float back = axle - archRadius * std::cos(a);
        const float front = axle - archRadius * std::cos(b);
        AddPanel(mesh, side, back, front, lowAt(a), lowAt(b));
        const float outer = side * half;
        const float inner = side * (half - 0.62f);
        const Vector3 lining[] = {
            {outer, lowAt(a), back}, {outer, lowAt(b), front}, {inner, lowAt(b), front}, {inner, lowAt(a), back}};
        const int turn = side > 0 ? 0 : 3;
        const auto corner = [&](int i) { return lining[turn ? 3 - i : i]; };
        mesh.AddQuad(corner(0), corner(1), corner(2), corner(3), Rubber(), Slot(BusSlot::Trim));
        const Vector3 inside[] = {
            {inner, skirt, back}, {inner, lowAt(a), back}, {inner, lowAt(b), front}, {inner, skirt, front}};
        const auto wall = [&](int i) { return inside[turn ? 3 - i : i]; };
        mesh.AddQuad(wall(0), wall(1), wall(2), wall(3), Rubber(), Slot(BusSlot::Trim));
    }
}

void AddSides(MeshData& mesh, bool isFar) {
    for (float side : {-1.0f, 1.0f}) {
        std::vector<float> edges{-6.0f + backCorner,
                                 BusModel::rearAxle - archRadius,
                                 BusModel::rearAxle + archRadius,
                                 0.01f,
                                 1.39f,
                                 BusModel::frontAxle - archRadius,
                                 BusModel::frontAxle + archRadius,
                                 4.38f,
                                 5.42f,
                                 6.0f - frontCorner};
        for (std::size_t i = 0; i + 1 < edges.size(); ++i) {
            const float middle = (edges[i] + edges[i + 1]) * 0.5f;
            const bool isArch =
                std::fabs(middle - BusModel::rearAxle) < 0.1f || std::fabs(middle - BusModel::frontAxle) < 0.1f;
            if (isArch) {
                AddArch(mesh, side, middle, isFar);
            } else if (side > 0 || isFar || !IsDoor(middle)) {
                AddPanel(mesh, side, edges[i], edges[i + 1], skirt, skirt);
            }
        }
    }
}

// Front and back below the belt, with their corners.
void AddEnds(MeshData& mesh, bool isFar) {
    const std::vector<NetPoint> low = MakeHalfRing({skirt, 0}, isFar);
    const std::vector<NetPoint> high = MakeHalfRing({belt, 0}, isFar);
    for (std::size_t i = 0; i + 1 < low.size(); ++i) {
        const bool isSide = low[i].normal.x > 0.999f && low[i + 1].normal.x > 0.999f;
        if (isSide) {
            continue;
        }
        for (float side : {-1.0f, 1.0f}) {
            const auto at = [&](const NetPoint& point) {
                return NetPoint{point.position * Vector3{side, 1, 1}, point.normal * Vector3{side, 1, 1}};
            };
            const NetPoint right[] = {at(low[i + 1]), at(high[i + 1]), at(high[i]), at(low[i])};
            const NetPoint left[] = {right[3], right[2], right[1], right[0]};
            AddSkin(mesh, side > 0 ? right : left, Skin::Paint, isFar);
        }
    }
}

} // namespace

void AddBusShell(MeshData& mesh, bool isFar) {
    const std::vector<Ring> rings = MakeRings(isFar);
    std::vector<std::vector<NetPoint>> net;
    for (const Ring& ring : rings) {
        net.push_back(MakeHalfRing(ring, isFar));
        for (NetPoint& point : net.back()) {
            const float rise = engine::Clamp01(ring.inset / roofRadius);
            point.normal = (point.normal * std::sqrt(1 - rise * rise * 0.999f) + Vector3{0, rise, 0}).Normalized();
        }
    }
    for (float side : {-1.0f, 1.0f}) {
        const auto at = [&](std::size_t ring, std::size_t i) {
            const NetPoint& point = net[ring][i];
            return NetPoint{point.position * Vector3{side, 1, 1}, point.normal * Vector3{side, 1, 1}};
        };
        for (std::size_t ring = 0; ring + 1 < net.size(); ++ring) {
            for (std::size_t i = 0; i + 1 < net[ring].size(); ++i) {
                const NetPoint right[] = {at(ring, i + 1), at(ring + 1, i + 1), at(ring + 1, i), at(ring, i)};
                const NetPoint left[] = {right[3], right[2], right[1], right[0]};
                const auto& corners = side > 0 ? right : left;
                const Vector3 middle = (right[0].position + right[2].position) * 0.5f;
                const Vector3 normal = (right[0].normal + right[2].normal).Normalized();
                const Skin skin = FindSkin(middle, normal);
                if (skin == Skin::None && !isFar) {
                    continue;
                }
                AddSkin(mesh, corners, skin == Skin::None ? Skin::Frame : skin, isFar);
                if (skin != Skin::Glass && !isFar) {
                    AddLining(mesh, corners);
                }
            }
        }
    }
    // The flat middle of the roof, from the front to the back.
    const std::vector<NetPoint>& top = net.back();
    for (std::size_t i = 0; i + 1 < top.size(); ++i) {
        const auto mirrored = [](NetPoint point) {
            point.position.x = -point.position.x;
            return point;
        };
        NetPoint corners[] = {mirrored(top[i + 1]), mirrored(top[i]), top[i], top[i + 1]};
        if (std::fabs(top[i].position.z - top[i + 1].position.z) < 1e-3f) {
            continue;
        }
        for (NetPoint& corner : corners) {
            corner.normal = Vector3::Up();
        }
        AddSkin(mesh, corners, Skin::Paint, isFar);
        if (!isFar) {
            AddLining(mesh, corners);
        }
    }
    AddSides(mesh, isFar);
    AddEnds(mesh, isFar);
}

Vector2 GetLiveryPlace(Vector3 position, Vector3 normal) {
    const float up = position.y / 3.2f;
    if (std::fabs(normal.y) > 0.75f) {
        return {0.75f + position.x / 2.6f * 0.25f, 0.5f + 0.5f * (position.z + 6.0f) / 12.0f};
    }
    if (std::fabs(normal.x) > 0.6f) {
        return {(position.z + 6.0f) / 12.0f, 0.5f * up};
    }
    const float middle = normal.z > 0 ? 0.125f : 0.375f;
    return {middle + position.x / 2.6f * 0.25f, 0.5f + 0.5f * up};
}

} // namespace world
