// The shell is a net of cells around the bus. What a cell is made of follows from where it lies.

#include "game/world/builders/BusParts.h"

#include <algorithm>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float half = BusMeasures::width * 0.5f;
constexpr float skirt = 0.32f;  // the lower edge
constexpr float belt = 1.15f;   // above it the net begins, below it are panels with doors and wheel arches
constexpr float frame = 0.045f; // black border of the panes
constexpr float roofRadius = 0.34f;
constexpr float frontCorner = 0.24f; // radius, seen from above
constexpr float backCorner = 0.20f;
constexpr float archRadius = 0.62f;
constexpr float archCenter = 0.50f;

enum class Skin {
    None,
    Paint,
    Glass,
    Frame
};

// One point of the net: how far inside the outline it lies and how high.
struct Ring {
    float y;
    float inset;
};

struct NetPoint {
    Vector3 position;
    Vector3 normal; // level part only; the roof adds its own
};

float SmoothRise(float from, float to, float value) { return engine::SmoothStep(0, 1, (value - from) / (to - from)); }

bool IsWithin(float value, float low, float high) { return value > low && value < high; }

// The sides lean in a little above the sill, the front more so.
float GetHalfWidth(float y) { return half - 0.05f * SmoothRise(1.3f, 2.9f, y); }
float GetFrontLean(float y) { return 0.30f * SmoothRise(1.0f, 3.0f, y); }
float GetBackLean(float y) { return 0.10f * SmoothRise(1.0f, 3.0f, y); }

NetPoint Mirror(NetPoint point, float side) {
    point.position.x *= side;
    point.normal.x *= side;
    return point;
}

Color GetCoat(Skin skin) {
    if (skin == Skin::Paint) {
        return Color::White();
    }
    return skin == Skin::Glass ? Coat(Surface::Glass) : Coat(Surface::Metal, Color::FromHex(0x0C0D0F));
}

// Dark around the driver, so that nothing is mirrored in his windscreen.
void AddLining(MeshData& mesh, const NetPoint (&corners)[4], float cab) {
    constexpr float thickness = 0.055f;
    const bool isCab = (corners[0].position.z + corners[2].position.z) * 0.5f > cab;
    const Color coat = isCab ? Coat(Surface::Plaster, Color::FromHex(0x6E675C)) : Laminate();
    const auto inner = [&](int i) { return corners[i].position - corners[i].normal * thickness; };
    mesh.AddQuad(inner(3), inner(2), inner(1), inner(0), coat, Slot(BusSlot::Lining));
}

class Shell {
public:
    Shell(MeshData& mesh, const BusMeasures& bus, bool isFar)
        : _mesh(mesh), _bus(bus), _isFar(isFar), _driverWindow(bus.front - 0.40f), _screen(1.28f + bus.lift) {}

    BusPanes Add();

private:
    float GetFront(float y) const { return _bus.front - GetFrontLean(y); }
    float GetBack(float y) const { return _bus.back + GetBackLean(y); }

    bool IsDoor(float z) const;
    Skin FindSkin(Vector3 place, Vector3 normal) const;
    Skin FindSideSkin(Vector3 place) const;
    int GetSlot(Skin skin) const;
    std::vector<Ring> MakeRings() const;
    std::vector<NetPoint> MakeHalfRing(const Ring& ring) const;

    void AddSkin(MeshData& mesh, const NetPoint (&corners)[4], Skin skin);
    MeshData* FindPane(Vector3 place, Vector3 normal);
    void AddNet(const std::vector<std::vector<NetPoint>>& net);
    void AddRoof(const std::vector<NetPoint>& edge);
    void AddPanel(float side, float back, float front, float lowBack, float lowFront);
    void AddArch(float side, float axle);
    void AddSides();
    void AddEnds();

    MeshData& _mesh;
    const BusMeasures& _bus;
    const bool _isFar;
    const float _driverWindow; // its front edge
    const float _screen;       // lower edge of the windscreen
    BusPanes _panes;
};

bool Shell::IsDoor(float z) const {
    return std::ranges::any_of(_bus.doorways,
                               [z](const BusDoorway& doorway) { return IsWithin(z, doorway.back, doorway.front); });
}

Skin Shell::FindSideSkin(Vector3 place) const {
    if (place.x < 0 && place.y < _bus.lintel && IsDoor(place.z)) {
        return Skin::None;
    }
    const BusDoorway& door = _bus.doorways.front();
    const float front = place.x > 0 ? _driverWindow : door.front;
    const float last = _bus.pillars.back();
    if (!IsWithin(place.y, _bus.sill, _bus.lintel) || !IsWithin(place.z, last - frame, front)) {
        return Skin::Paint;
    }
    const bool isPillar =
        IsWithin(place.z, _bus.pillars.front(), door.back + frame) || !IsWithin(place.z, last, front - frame) ||
        std::ranges::any_of(_bus.pillars, [&](float pillar) { return std::fabs(place.z - pillar) < frame; });
    const bool isPane = IsWithin(place.y, _bus.sill + frame, _bus.lintel - frame);
    return isPane && !isPillar ? Skin::Glass : Skin::Frame;
}

// `place` is the middle of a cell.
Skin Shell::FindSkin(Vector3 place, Vector3 normal) const {
    const float lintel = _bus.lintel;
    if (std::fabs(normal.x) > 0.85f) {
        return FindSideSkin(place);
    }
    if (normal.z > 0.4f) {
        if (IsWithin(place.y, _screen, lintel + 0.04f)) {
            return normal.z > 0.55f && IsWithin(place.y, _screen + 0.06f, lintel) ? Skin::Glass : Skin::Frame;
        }
        return IsWithin(place.y, lintel + 0.04f, _bus.roofStart) && normal.z > 0.75f ? Skin::Frame : Skin::Paint;
    }
    const float backSill = 1.68f + _bus.lift;
    if (normal.z < -0.8f && IsWithin(place.y, backSill, lintel)) {
        const bool isPane = IsWithin(place.y, backSill + 0.06f, lintel - frame) && std::fabs(place.x) < 0.95f;
        return isPane ? Skin::Glass : Skin::Frame;
    }
    return Skin::Paint;
}

int Shell::GetSlot(Skin skin) const {
    if (skin == Skin::Paint) {
        return Slot(BusSlot::Paint);
    }
    return skin == Skin::Glass && !_isFar ? Slot(BusSlot::Glass) : Slot(BusSlot::Trim);
}

std::vector<Ring> Shell::MakeRings() const {
    const float sill = _bus.sill;
    const float lintel = _bus.lintel;
    const float backSill = 1.68f + _bus.lift;
    const std::vector<float> heights =
        _isFar ? std::vector<float>{belt, _screen, sill, backSill + 0.06f, lintel, _bus.roofStart}
               : std::vector<float>{belt,         _screen,        _screen + 0.06f,  sill,
                                    sill + frame, backSill,       backSill + 0.06f, lintel - frame,
                                    lintel,       lintel + 0.04f, _bus.roofStart};
    std::vector<Ring> rings;
    for (float y : heights) {
        rings.push_back({y, 0});
    }
    const int steps = _isFar ? 2 : 5;
    for (int step = 1; step <= steps; ++step) {
        const float angle = 0.5f * engine::pi * static_cast<float>(step) / static_cast<float>(steps);
        rings.push_back({_bus.roofStart + 0.30f * std::sin(angle), roofRadius * (1 - std::cos(angle))});
    }
    return rings;
}

// Half way round the bus at one height, on the right, from the middle of the front to the middle of the back.
std::vector<NetPoint> Shell::MakeHalfRing(const Ring& ring) const {
    const float width = GetHalfWidth(ring.y) - ring.inset;
    const float front = GetFront(ring.y) - ring.inset;
    const float back = GetBack(ring.y) + ring.inset;
    const float frontRadius = std::max(0.05f, frontCorner - ring.inset);
    const float backRadius = std::max(0.05f, backCorner - ring.inset);
    std::vector<NetPoint> points;
    const auto addCorner = [&](float radius, float end, float direction) {
        const int steps = _isFar ? 2 : 6;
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
    if (!_isFar) {
        const BusDoorway& door = _bus.doorways.front();
        stations = {_driverWindow, _driverWindow - frame, door.front, door.back + frame, door.back};
    }
    for (float pillar : _bus.pillars) {
        if (_isFar) {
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

// Corners clockwise from outside.
void Shell::AddSkin(MeshData& mesh, const NetPoint (&corners)[4], Skin skin) {
    if (engine::Distance(corners[0].position, corners[3].position) < 1e-3f &&
        engine::Distance(corners[1].position, corners[2].position) < 1e-3f) {
        return; // pressed flat by the slope of the front
    }
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    const Vector3 facing =
        Cross(corners[2].position - corners[0].position, corners[3].position - corners[1].position).Normalized();
    for (const NetPoint& corner : corners) {
        mesh.AddVertex({corner.position, corner.normal, GetLiveryPlace(_bus, corner.position, facing), GetCoat(skin)});
    }
    const int slot = &mesh == &_panes.windscreen ? Slot(BusSlot::Windscreen) : GetSlot(skin);
    mesh.AddTriangle(first, first + 1, first + 2, slot);
    mesh.AddTriangle(first, first + 2, first + 3, slot);
}

// A painted strip from the skirt to the belt, between two places along the side. Its lower edge may follow a wheel.
void Shell::AddPanel(float side, float back, float front, float lowBack, float lowFront) {
    const float x = side * half;
    const Vector3 normal = Vector3::Right() * side;
    const Vector3 corners[] = {{x, lowBack, back}, {x, belt, back}, {x, belt, front}, {x, lowFront, front}};
    const auto first = static_cast<std::uint32_t>(_mesh.vertices.size());
    for (const Vector3& corner : corners) {
        const float shade = corner.y < 0.6f ? 0.72f : 1.0f; // mud and the shade of the road
        _mesh.AddVertex({corner, normal, GetLiveryPlace(_bus, corner, normal), Color{shade, shade, shade, 1}});
    }
    const std::uint32_t second = side > 0 ? 1 : 3;
    const std::uint32_t last = side > 0 ? 3 : 1;
    _mesh.AddTriangle(first, first + second, first + 2, Slot(BusSlot::Paint));
    _mesh.AddTriangle(first, first + 2, first + last, Slot(BusSlot::Paint));
}

void Shell::AddArch(float side, float axle) {
    const int steps = _isFar ? 6 : 14;
    const auto lowAt = [&](float angle) { return std::max(skirt, archCenter + archRadius * std::sin(angle)); };
    for (int step = 0; step < steps; ++step) {
        const float a = engine::pi * static_cast<float>(step) / static_cast<float>(steps);
        const float b = engine::pi * static_cast<float>(step + 1) / static_cast<float>(steps);
        const float back = axle - archRadius * std::cos(a);
        const float front = axle - archRadius * std::cos(b);
        AddPanel(side, back, front, lowAt(a), lowAt(b));
        const float outer = side * half;
        const float inner = side * (half - 0.62f);
        const Vector3 lining[] = {
            {outer, lowAt(a), back}, {outer, lowAt(b), front}, {inner, lowAt(b), front}, {inner, lowAt(a), back}};
        const int turn = side > 0 ? 0 : 3;
        const auto corner = [&](int i) { return lining[turn ? 3 - i : i]; };
        _mesh.AddQuad(corner(0), corner(1), corner(2), corner(3), Rubber(), Slot(BusSlot::Trim));
        const Vector3 inside[] = {
            {inner, skirt, back}, {inner, lowAt(a), back}, {inner, lowAt(b), front}, {inner, skirt, front}};
        const auto wall = [&](int i) { return inside[turn ? 3 - i : i]; };
        _mesh.AddQuad(wall(0), wall(1), wall(2), wall(3), Rubber(), Slot(BusSlot::Trim));
    }
}

// Below the belt: panels, wheel arches, and holes for doors and the flaps of the luggage hold.
void Shell::AddSides() {
    std::vector<float> edges{_bus.back + backCorner, _bus.front - frontCorner};
    for (float axle : {_bus.rearAxle, _bus.frontAxle}) {
        edges.insert(edges.end(), {axle - archRadius, axle + archRadius});
    }
    for (const BusDoorway& doorway : _bus.doorways) {
        edges.insert(edges.end(), {doorway.back, doorway.front});
    }
    const BusStretch hold = GetLuggageHold(_bus);
    if (_bus.hasHold) {
        edges.insert(edges.end(), {hold.back, hold.front});
    }
    std::ranges::sort(edges);
    for (float side : {-1.0f, 1.0f}) {
        for (std::size_t i = 0; i + 1 < edges.size(); ++i) {
            const float middle = (edges[i] + edges[i + 1]) * 0.5f;
            const bool isArch = std::fabs(middle - _bus.rearAxle) < 0.1f || std::fabs(middle - _bus.frontAxle) < 0.1f;
            const bool isHole = (side < 0 && IsDoor(middle)) || IsWithin(middle, hold.back, hold.front);
            if (isArch) {
                AddArch(side, middle);
            } else if (edges[i + 1] - edges[i] > 1e-3f && (_isFar || !isHole)) {
                AddPanel(side, edges[i], edges[i + 1], skirt, skirt);
            }
        }
    }
}

// Front and back below the belt, with their corners.
void Shell::AddEnds() {
    const std::vector<NetPoint> low = MakeHalfRing({skirt, 0});
    const std::vector<NetPoint> high = MakeHalfRing({belt, 0});
    for (std::size_t i = 0; i + 1 < low.size(); ++i) {
        const bool isSide = low[i].normal.x > 0.999f && low[i + 1].normal.x > 0.999f;
        if (isSide) {
            continue;
        }
        const NetPoint right[] = {low[i + 1], high[i + 1], high[i], low[i]};
        AddSkin(_mesh, right, Skin::Paint);
        AddSkin(_mesh, {Mirror(right[3], -1), Mirror(right[2], -1), Mirror(right[1], -1), Mirror(right[0], -1)},
                Skin::Paint);
    }
}

// Null where there is another window like the one that is built.
MeshData* Shell::FindPane(Vector3 place, Vector3 normal) {
    if (std::fabs(normal.x) <= 0.85f) {
        return normal.z > 0 ? &_panes.windscreen : &_panes.rearWindow;
    }
    if (place.x < 0 || place.z < _bus.pillars[1]) {
        return nullptr;
    }
    return place.z > _bus.pillars[0] ? &_panes.driverWindow : &_panes.window;
}

void Shell::AddNet(const std::vector<std::vector<NetPoint>>& net) {
    for (float side : {-1.0f, 1.0f}) {
        const auto at = [&](std::size_t ring, std::size_t i) { return Mirror(net[ring][i], side); };
        for (std::size_t ring = 0; ring + 1 < net.size(); ++ring) {
            for (std::size_t i = 0; i + 1 < net[ring].size(); ++i) {
                const NetPoint right[] = {at(ring, i + 1), at(ring + 1, i + 1), at(ring + 1, i), at(ring, i)};
                const NetPoint left[] = {right[3], right[2], right[1], right[0]};
                const auto& corners = side > 0 ? right : left;
                const Vector3 middle = (right[0].position + right[2].position) * 0.5f;
                const Vector3 normal = (right[0].normal + right[2].normal).Normalized();
                const Skin skin = FindSkin(middle, normal);
                if (skin == Skin::None && !_isFar) {
                    continue;
                }
                if (skin == Skin::Glass && !_isFar) {
                    if (MeshData* pane = FindPane(middle, normal)) {
                        AddSkin(*pane, corners, skin);
                    }
                    continue;
                }
                AddSkin(_mesh, corners, skin == Skin::None ? Skin::Frame : skin);
                if (!_isFar) {
                    AddLining(_mesh, corners, _bus.pillars.front() + 0.05f);
                }
            }
        }
    }
}

// Its flat middle, from the front to the back.
void Shell::AddRoof(const std::vector<NetPoint>& edge) {
    for (std::size_t i = 0; i + 1 < edge.size(); ++i) {
        if (std::fabs(edge[i].position.z - edge[i + 1].position.z) < 1e-3f) {
            continue;
        }
        NetPoint corners[] = {Mirror(edge[i + 1], -1), Mirror(edge[i], -1), edge[i], edge[i + 1]};
        for (NetPoint& corner : corners) {
            corner.normal = Vector3::Up();
        }
        AddSkin(_mesh, corners, Skin::Paint);
        if (!_isFar) {
            AddLining(_mesh, corners, _bus.pillars.front() + 0.05f);
        }
    }
}

BusPanes Shell::Add() {
    std::vector<std::vector<NetPoint>> net;
    for (const Ring& ring : MakeRings()) {
        net.push_back(MakeHalfRing(ring));
        for (NetPoint& point : net.back()) {
            const float rise = engine::Clamp01(ring.inset / roofRadius);
            point.normal = (point.normal * std::sqrt(1 - rise * rise * 0.999f) + Vector3{0, rise, 0}).Normalized();
        }
    }
    AddNet(net);
    AddRoof(net.back());
    AddSides();
    AddEnds();
    const float middle = 0.5f * (_bus.pillars[0] + _bus.pillars[1]);
    for (engine::Vertex& vertex : _panes.window.vertices) {
        vertex.position.z -= middle;
    }
    return std::move(_panes);
}

} // namespace

BusPanes AddBusShell(MeshData& mesh, const BusMeasures& bus, bool isFar) { return Shell(mesh, bus, isFar).Add(); }

// Between the wheels, and behind a second door.
BusStretch GetLuggageHold(const BusMeasures& bus) {
    if (!bus.hasHold) {
        return {};
    }
    constexpr float besideWheel = archRadius + 0.15f;
    const float front = bus.doorways.size() > 1 ? bus.doorways.back().back - 0.1f : bus.frontAxle - besideWheel;
    return {bus.rearAxle + besideWheel, front};
}

// Hangs at its upper edge, painted like the panels beside it.
MeshData BuildLuggageFlap(const BusMeasures& bus, float side, float back, float front) {
    MeshData flap;
    const float length = front - back;
    const float drop = belt - skirt;
    const Vector3 normal = Vector3::Right() * side;
    const float middle = (back + front) * 0.5f;
    const auto first = static_cast<std::uint32_t>(flap.vertices.size());
    for (const Vector2 corner : {Vector2{-1, -1}, Vector2{-1, 0}, Vector2{1, 0}, Vector2{1, -1}}) {
        const Vector3 place{0, corner.y * drop, corner.x * length * 0.5f};
        const float shade = corner.y < 0 ? 0.72f : 1.0f;
        flap.AddVertex({place, normal, GetLiveryPlace(bus, place + Vector3{side * half, belt, middle}, normal),
                        Color{shade, shade, shade, 1}});
    }
    const std::uint32_t second = side > 0 ? 1 : 3;
    flap.AddTriangle(first, first + second, first + 2, Slot(BusSlot::Paint));
    flap.AddTriangle(first, first + 2, first + 4 - second, Slot(BusSlot::Paint));
    return flap;
}

MeshData BuildLuggageBoard(float length) {
    constexpr float drop = belt - skirt;
    MeshData board;
    board.AddBox({-0.02f, -drop * 0.5f, 0}, {0.03f, drop, length}, Plastic(), Slot(BusSlot::Trim));
    board.AddBox({0.008f, -drop * 0.55f, 0}, {0.016f, 0.04f, 0.16f}, Plastic(), Slot(BusSlot::Trim));
    return board;
}

Vector2 GetLiveryPlace(const BusMeasures& bus, Vector3 position, Vector3 normal) {
    const bool isFront = position.z > 0;
    const float lean = isFront ? GetFrontLean(position.y) : GetBackLean(position.y);
    const float radius = isFront ? frontCorner : backCorner;
    const float corner = bus.front - lean - radius; // where it begins
    const float beyond = std::fabs(position.z) - corner;
    float along = std::fabs(position.z);
    if (beyond > 0) {
        const float inside = GetHalfWidth(position.y) - radius - std::fabs(position.x);
        const float turned = engine::Clamp01(std::atan2(beyond, std::max(-inside, 0.0f)) / (0.5f * engine::pi));
        // Upright in the middle of the end, so that what is written there is, too.
        along = corner + (radius * 0.5f * engine::pi + lean) * turned + std::max(inside, 0.0f);
    }
    constexpr float roof = 100;
    return {isFront ? along : -along, normal.y > 0.9f ? roof : position.y};
}

} // namespace world
