// What lines the cabin behind the driver: panels, window frames, curtains, ceiling and lamps. All of it follows the
// windows and doors of the design.

#include "game/world/builders/BusParts.h"

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int lining = Slot(BusSlot::Lining);
constexpr float frame = 0.045f; // black border of the panes, on each side of a pillar

Color Aluminium() { return Coat(Surface::Metal, Color::FromHex(0xA8A9A6)); }

class Lining {
public:
    Lining(BusInside& inside, const BusDesign& design)
        : _mesh(inside.cabin), _details(inside.details), _design(design), _bus(design) {}

    void Add();

private:
    void AddPanels(float side);
    void AddWindow(float side, BusStretch window);
    void AddSlidingPanes(float side, BusStretch window);
    void AddPost(MeshData& mesh, float side, float z, float thickness);
    void AddCurtain(float side, float gathered, float direction);
    void AddAdvertisements(float side);
    void AddCeiling();

    MeshData& _mesh;
    MeshData& _details;
    const BusDesign& _design;
    const BusMeasures _bus;
};

// Cloth below, laminate above, and a strip between them; left out at doors.
void Lining::AddPanels(float side) {
    std::vector<BusStretch> stretches;
    float front = side > 0 ? _bus.front - 0.45f : _bus.doorways.front().back;
    if (side < 0 && _bus.doorways.size() > 1) {
        stretches.push_back({_bus.doorways.back().front, front});
        front = _bus.doorways.back().back;
    }
    stretches.push_back({_bus.back + 0.2f, front});
    const Color cloth = Coat(Surface::Plaster, Lerp(_design.cloth, Color::FromHex(0x4A4640), 0.55f));
    const Color ledge = Coat(Surface::Metal, Color::FromHex(0x77746C));
    const float seam = engine::Lerp(_bus.floor, _bus.sill, 0.62f);
    for (const BusStretch& part : stretches) {
        const float middle = (part.back + part.front) * 0.5f;
        const float length = part.front - part.back;
        _mesh.AddBox({side * 1.212f, (_bus.floor + seam) * 0.5f, middle}, {0.02f, seam - _bus.floor, length}, cloth,
                     lining);
        _mesh.AddBox({side * 1.206f, seam, middle}, {0.018f, 0.025f, length}, Aluminium(), lining);
        _mesh.AddBevelledBox({side * (GetInnerWall(_bus.sill) - 0.012f), _bus.sill + 0.012f, middle},
                             {0.075f, 0.035f, length}, 0.012f, ledge, lining);
    }
}

// From the lower to the upper edge of a window, leaning as its wall does.
void Lining::AddPost(MeshData& mesh, float side, float z, float thickness) {
    const float low = _bus.sill + 0.03f;
    const float high = _bus.lintel - 0.03f;
    const Vector3 foot{side * (GetInnerWall(low) + 0.012f), low, z};
    const Vector3 head{side * (GetInnerWall(high) + 0.012f), high, z};
    MeshData post;
    post.AddBox({}, {0.028f, high - low, thickness}, Aluminium(), lining, engine::BoxSides::around);
    const float lean = std::atan2(foot.x - head.x, high - low) * engine::radiansToDegrees;
    mesh.Append(post, Matrix4x4::Trs((foot + head) * 0.5f, Quaternion::Euler(0, 0, lean), Vector3::One()));
}

void Lining::AddWindow(float side, BusStretch window) {
    const float high = _bus.lintel - 0.03f;
    AddPost(_mesh, side, window.back + 0.012f, 0.035f);
    AddPost(_mesh, side, window.front - 0.012f, 0.035f);
    _mesh.AddBox({side * (GetInnerWall(high) + 0.012f), high, (window.back + window.front) * 0.5f},
                 {0.03f, 0.035f, window.front - window.back}, Aluminium(), lining);
}

// Two panes below a fixed one, and rods that keep heads inside.
void Lining::AddSlidingPanes(float side, BusStretch window) {
    const float middle = (window.back + window.front) * 0.5f;
    const float fixed = _bus.lintel - 0.30f;
    _details.AddBox({side * (GetInnerWall(fixed) + 0.012f), fixed, middle},
                    {0.028f, 0.028f, window.front - window.back}, Aluminium(), lining);
    AddPost(_details, side, middle, 0.026f);
    for (float up : {0.14f, 0.25f, 0.36f}) {
        const float height = _bus.sill + up;
        const float x = side * (GetInnerWall(height) - 0.023f);
        AddBar(_details, {{x, height, window.back}, {x, height, window.front}}, Chrome(), 0.007f);
    }
}

// Gathered at a pillar: full folds above, drawn together by a band, and falling open below it.
void Lining::AddCurtain(float side, float gathered, float direction) {
    constexpr int folds = 14; // each second one lies back
    struct Row {
        float height; // share of the window's
        float width;
        float depth;
    };
    static constexpr Row rows[] = {{1.0f, 0.34f, 0.018f},
                                   {0.62f, 0.24f, 0.022f},
                                   {0.36f, 0.115f, 0.024f},
                                   {0.31f, 0.11f, 0.024f},
                                   {0.0f, 0.20f, 0.028f}};
    const Color cloth = Lerp(_design.cloth, Color::FromHex(0xF2DDB4), 0.62f);
    const auto at = [&](const Row& row, int fold) {
        const float y = engine::Lerp(_bus.sill - 0.02f, _bus.lintel - 0.05f, row.height);
        return Vector3{side * (GetInnerWall(y) - 0.035f - (fold % 2 ? 0.0f : row.depth)), y,
                       gathered + direction * row.width * static_cast<float>(fold) / folds};
    };
    for (std::size_t row = 0; row + 1 < std::size(rows); ++row) {
        for (int fold = 0; fold < folds; ++fold) {
            const Vector3 corners[] = {at(rows[row + 1], fold), at(rows[row], fold), at(rows[row], fold + 1),
                                       at(rows[row + 1], fold + 1)};
            const Color coat = Coat(Surface::Plaster, cloth * (fold % 2 ? 0.84f : 1.0f));
            _mesh.AddQuad(corners[0], corners[1], corners[2], corners[3], coat, lining);
            _mesh.AddQuad(corners[3], corners[2], corners[1], corners[0], coat, lining);
        }
    }
}

// What the shops of the state are called, over every window.
void Lining::AddAdvertisements(float side) {
    constexpr Vector2 size{0.86f, 0.185f};
    int board = side > 0 ? 0 : 5;
    for (const BusStretch& window : GetWindows(_bus, _design, side)) {
        const float y = _bus.lintel + 0.175f;
        const Vector3 middle{side * (GetInnerWall(y) - 0.022f), y, (window.back + window.front) * 0.5f};
        const Vector3 along = Vector3::Forward() * (-side * size.x * 0.5f); // to its reader's right
        const Vector3 up{side * -0.006f, size.y * 0.5f, 0};
        _details.AddQuad(middle - along - up, middle - along + up, middle + along + up, middle + along - up,
                         Coat(GetSignSurface(board % signBoards)), lining);
        LayBoard(_details, board % signBoards);
        for (float edge : {-1.0f, 1.0f}) {
            _details.AddBox(middle + Vector3{side * 0.008f, edge * (size.y * 0.5f + 0.006f), 0},
                            {0.016f, 0.014f, size.x + 0.03f}, Aluminium(), lining);
        }
        board += 3;
    }
}

void Lining::AddCeiling() {
    const float top = _bus.height - 0.11f;
    const Color white = Coat(Surface::Metal, Color::FromHex(0xDAD5C8));
    for (float pillar : _bus.pillars) { // where the panels meet
        _details.AddBox({0, top, pillar}, {1.84f, 0.016f, 0.045f}, Aluminium(), lining);
    }
    for (float side : {-1.0f, 1.0f}) {
        const float length = _bus.length - 3.0f;
        _mesh.AddBox({side * 0.62f, top - 0.02f, -0.6f}, {0.22f, 0.045f, length + 0.1f}, white, lining);
        _mesh.AddBox({side * 0.62f, top - 0.046f, -0.6f}, {0.13f, 0.012f, length}, Color::White(),
                     Slot(BusSlot::CabinLamp), engine::BoxSides::bottom);
        _mesh.AddBox({side * (GetInnerWall(_bus.lintel) - 0.008f), _bus.lintel + 0.02f, -0.35f},
                     {0.03f, 0.05f, _bus.length - 2.4f}, Aluminium(), lining);
    }
    for (float z : {_bus.front - 3.4f, _bus.back + 1.8f}) { // hatches
        _details.AddBevelledBox({0, top, z}, {0.66f, 0.05f, 0.66f}, 0.02f, white, lining);
        _details.AddBox({0, top - 0.03f, z - 0.2f}, {0.16f, 0.02f, 0.025f}, RailYellow(), lining);
    }
}

void Lining::Add() {
    for (float side : {-1.0f, 1.0f}) {
        AddPanels(side);
        for (const BusStretch& window : GetWindows(_bus, _design, side)) {
            AddWindow(side, window);
            if (_design.hasStraps) {
                AddSlidingPanes(side, window);
            } else {
                AddCurtain(side, window.back, 1);
                AddCurtain(side, window.front, -1);
            }
        }
        if (_design.hasStraps) {
            AddAdvertisements(side);
        }
    }
    AddWindow(1, {_bus.pillars.front() + frame, _bus.front - 0.445f}); // the driver's
    AddCeiling();
}

} // namespace

float GetInnerWall(float height) { return 1.218f - 0.05f * engine::SmoothStep(0, 1, (height - 1.3f) / 1.6f); }

std::vector<BusStretch> GetWindows(const BusMeasures& bus, const BusDesign& design, float side) {
    std::vector<BusStretch> windows;
    for (int i = 0; i < design.windows; ++i) {
        if (side > 0 || i != design.doorWindow) {
            const auto place = static_cast<std::size_t>(i);
            windows.push_back({bus.pillars[place + 1] + frame, bus.pillars[place] - frame});
        }
    }
    return windows;
}

void AddBar(MeshData& mesh, std::initializer_list<Vector3> path, Color color, float radius, int slot) {
    const float radii[] = {radius};
    mesh.AddTube(std::span(path.begin(), path.size()), radii, 6, color, slot);
}

void AddBall(MeshData& mesh, Vector3 center, float radius, Color color, float tall, int slot) {
    const Vector2 ball[] = {{0.0f, -radius * tall},
                            {radius * 0.8f, -radius * 0.6f * tall},
                            {radius, 0},
                            {radius * 0.8f, radius * 0.6f * tall},
                            {0.0f, radius * tall}};
    mesh.AddLathe(center, ball, 7, color, slot);
}

void AddBusLining(BusInside& inside, const BusDesign& design) { Lining(inside, design).Add(); }

} // namespace world
