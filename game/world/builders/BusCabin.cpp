// The inside of the bus: what passengers and the driver see.

#include "game/world/builders/BusParts.h"

#include <algorithm>

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int trim = Slot(BusSlot::Trim);
constexpr float drawnFloor = 0.86f; // of the driver's place

void AddBar(MeshData& mesh, Vector3 from, Vector3 to, Color color, float radius = 0.017f) {
    const Vector3 path[] = {from, to};
    const float radii[] = {radius};
    mesh.AddTube(path, radii, 6, color, trim);
}

constexpr float aisle = 0.64f; // half of the floor between the wheels
constexpr float wall = 1.22f;
constexpr float roundCorner = 0.42f; // of the front, along z: the sides are no longer straight there
constexpr float wheelReach = 0.66f;  // of the boxes over the wheels, from the axle

class Cabin {
public:
    Cabin(MeshData& mesh, MeshData& upholstery, const BusDesign& design)
        : _mesh(mesh), _upholstery(upholstery), _design(design), _bus(design) {}

    void AddFloor();
    void AddStairs();
    void AddWheelBoxes();
    void AddHold();
    void AddSeats(std::vector<Vector3>& seats);
    void AddRails();
    void AddRacks();

private:
    void AddPlank(float left, float right, float back, float front);
    void AddSide(float side);
    void AddSeat(Vector3 place);
    bool IsFree(float x, float z) const;
    bool HasWheelBoxes() const { return !_bus.hasHold; }

    MeshData& _mesh;
    MeshData& _upholstery;
    const BusDesign& _design;
    const BusMeasures _bus;
};

void Cabin::AddPlank(float left, float right, float back, float front) {
    const Color mat = Coat(Surface::Plaster, Color::FromHex(0x5E6468));
    if (front - back > 0.01f) {
        _mesh.AddBox({(left + right) * 0.5f, _bus.floor - 0.03f, (back + front) * 0.5f},
                     {right - left, 0.06f, front - back}, mat, trim);
    }
}

// Beside the aisle, with the lining of the wall; left out at doors and wheels.
void Cabin::AddSide(float side) {
    std::vector<BusStretch> holes;
    for (float axle : {_bus.rearAxle, _bus.frontAxle}) {
        if (HasWheelBoxes()) {
            holes.push_back({axle - wheelReach, axle + wheelReach});
        }
    }
    for (const BusDoorway& doorway : _bus.doorways) {
        if (side < 0) {
            holes.push_back({doorway.back, doorway.front});
        }
    }
    std::ranges::sort(holes, {}, &BusStretch::back);
    holes.push_back({_bus.front - 0.2f, 0});
    float back = _bus.back + 0.15f;
    for (const BusStretch& hole : holes) {
        const float length = hole.back - back;
        if (length > 0.01f) {
            AddPlank(side > 0 ? aisle : -wall, side > 0 ? wall : -aisle, back, hole.back);
            const float lining = std::min(length, _bus.front - roundCorner - back);
            _mesh.AddBox({side * (wall + 0.01f), _bus.floor + 0.16f, back + lining * 0.5f}, {0.03f, 0.34f, lining},
                         Laminate(), trim);
        }
        back = hole.front;
    }
}

void Cabin::AddFloor() {
    AddSide(1);
    AddSide(-1);
    float front = _bus.front - 0.15f;
    for (const BusDoorway& doorway : _bus.doorways) { // from the front to the back
        const float inner = std::max(-aisle, doorway.stairs.back().x + 0.15f);
        AddPlank(-aisle, aisle, doorway.front, front);
        AddPlank(inner, aisle, doorway.back, doorway.front);
        _mesh.AddBox({inner - 0.01f, _bus.floor - 0.02f, (doorway.back + doorway.front) * 0.5f},
                     {0.03f, 0.05f, doorway.front - doorway.back}, RailYellow(), trim);
        front = doorway.back;
    }
    AddPlank(-aisle, aisle, _bus.back + 0.15f, front);
}

void Cabin::AddStairs() {
    const Color mat = Coat(Surface::Plaster, Color::FromHex(0x5E6468));
    constexpr float bottom = 0.43f;
    for (const BusDoorway& doorway : _bus.doorways) {
        const float width = doorway.front - doorway.back;
        for (const Vector3& tread : doorway.stairs) {
            _mesh.AddBox({tread.x, (tread.y + bottom) * 0.5f, tread.z}, {0.30f, tread.y - bottom, width}, mat, trim);
        }
        const float inner = doorway.stairs.back().x + 0.15f;
        const float edge = _bus.floor - 0.045f; // below the yellow one
        _mesh.AddBox({inner, (edge + bottom) * 0.5f, (doorway.back + doorway.front) * 0.5f},
                     {0.03f, edge - bottom, width}, mat, trim);
        for (float z : {doorway.back, doorway.front}) {
            _mesh.AddBox({(inner - wall) * 0.5f, (_bus.floor + bottom) * 0.5f, z},
                         {inner + wall, _bus.floor - bottom, 0.03f}, Laminate(), trim);
        }
    }
}

void Cabin::AddWheelBoxes() {
    if (!HasWheelBoxes()) {
        return;
    }
    const Color box = Coat(Surface::Plaster, Color::FromHex(0x7C8084));
    for (float axle : {_bus.frontAxle, _bus.rearAxle}) {
        for (float side : {-1.0f, 1.0f}) {
            // Nothing on the side of the wheel, which would see it.
            const int sides =
                engine::BoxSides::standing & ~(side > 0 ? engine::BoxSides::right : engine::BoxSides::left);
            _mesh.AddBox({side * 0.935f, 1.02f, axle}, {0.60f, 0.40f, 2 * wheelReach}, box, trim, sides);
        }
    }
}

// Its floor and the walls at its ends.
void Cabin::AddHold() {
    const BusStretch hold = GetLuggageHold(_bus);
    const float length = hold.front - hold.back;
    if (length <= 0) {
        return;
    }
    const Color metal = Coat(Surface::Metal, Color::FromHex(0x9A9DA0));
    _mesh.AddBox({0, 0.46f, hold.back + length * 0.5f}, {2.4f, 0.04f, length}, metal, trim);
    for (float z : {hold.back, hold.front}) {
        const float top = _bus.floor - 0.03f; // below the mat
        _mesh.AddBox({0, (top + 0.42f) * 0.5f, z}, {2.4f, top - 0.42f, 0.04f}, metal, trim);
    }
}

void Cabin::AddSeat(Vector3 place) {
    const Color cloth = Coat(Surface::Plaster);
    const Color shell = Coat(Surface::Metal, Color::FromHex(0x4A4E54));
    const Matrix4x4 leaning = Matrix4x4::Trs({0, 0.44f, -0.20f}, Quaternion::Euler(-9, 0, 0), Vector3::One());
    MeshData seat;
    seat.AddBox({0, 0.20f, 0.0f}, {0.06f, 0.40f, 0.30f}, shell, trim, engine::BoxSides::around);
    MeshData back;
    back.AddBox({0, 0.36f, -0.045f}, {0.41f, 0.64f, 0.02f}, shell, trim, engine::BoxSides::back);
    if (_design.hasStraps) {
        back.AddBox({0, 0.70f, 0}, {0.30f, 0.04f, 0.05f}, RailYellow(), trim);
    } else { // a white cloth for the head
        back.AddBevelledBox({0, 0.66f, 0.012f}, {0.34f, 0.20f, 0.08f}, 0.03f, Coat(Surface::Plaster), trim);
    }
    seat.Append(back, leaning);
    _mesh.Append(seat, MoveBy(place));

    MeshData cushions;
    cushions.AddBox({0, 0.44f, 0.02f}, {0.43f, 0.09f, 0.43f}, cloth, trim, engine::BoxSides::standing);
    MeshData cushion;
    cushion.AddBevelledBox({0, 0.36f, 0}, {0.43f, 0.66f, 0.08f}, 0.035f, cloth, trim);
    cushions.Append(cushion, leaning);
    _upholstery.Append(cushions, MoveBy(place));
}

// Whether one may sit there: not in front of a door, nor where there is no room beside a front wheel.
bool Cabin::IsFree(float x, float z) const {
    if (z > (HasWheelBoxes() ? _bus.frontAxle - 1.05f : _bus.doorways.front().back - 0.75f)) {
        return false;
    }
    return x > 0 || _bus.doorways.size() < 2 || z < _bus.doorways.back().back - 0.46f ||
           z > _bus.doorways.back().front + 0.36f;
}

void Cabin::AddSeats(std::vector<Vector3>& seats) {
    constexpr float atWindow = 0.98f;
    constexpr float width = 0.45f;
    std::vector<float> columns;
    for (int seat = 0; seat < _design.seatsLeft; ++seat) {
        columns.push_back(-atWindow + width * static_cast<float>(seat));
    }
    for (int seat = _design.seatsRight - 1; seat >= 0; --seat) {
        columns.push_back(atWindow - width * static_cast<float>(seat));
    }
    for (float z = _bus.back + 0.75f; z < _bus.front; z += _design.seatPitch) {
        const bool isOnWheel = HasWheelBoxes() && std::fabs(z - _bus.rearAxle) < 0.35f;
        const float height = _bus.floor + (isOnWheel ? 0.12f : 0.0f);
        for (float x : columns) {
            if (IsFree(x, z)) {
                AddSeat({x, height, z});
                seats.push_back({x, height + 0.49f, z});
            }
        }
    }
}

void Cabin::AddRails() {
    const float top = _bus.floor + 1.86f;
    const float front = _bus.doorways.front().back - 0.48f; // the pole behind the driver
    std::vector<float> poles{_bus.back + 1.5f, _bus.rearAxle + 0.7f, front};
    if (_bus.doorways.size() > 1) {
        poles.insert(poles.end(), {_bus.doorways.back().back + 0.04f, _bus.doorways.back().front - 0.04f});
    }
    for (float side : {-0.48f, 0.48f}) {
        AddBar(_mesh, {side, top, _bus.back + 0.6f}, {side, top, front + 0.1f}, RailYellow());
        for (float z : poles) {
            AddBar(_mesh, {side * 0.72f, _bus.floor, z}, {side, top, z}, RailYellow());
        }
        for (float z = _bus.back + 1.8f; z < _bus.front - 2.9f; z += 0.65f) {
            _mesh.AddBox({side, top - 0.12f, z}, {0.012f, 0.24f, 0.03f}, Rubber(), trim, engine::BoxSides::around);
            _mesh.AddBox({side, top - 0.26f, z}, {0.02f, 0.05f, 0.13f}, Coat(Surface::Metal, Color::FromHex(0xE8E4D8)),
                         trim);
        }
    }
}

void Cabin::AddRacks() {
    const float length = _bus.length - 3.2f;
    const float middle = -0.9f;
    for (float side : {-1.0f, 1.0f}) {
        _mesh.AddBevelledBox({side * 0.98f, _bus.floor + 1.72f, middle}, {0.42f, 0.05f, length}, 0.02f, Laminate(),
                             trim);
        const float edge = side * 0.77f;
        AddBar(_mesh, {edge, _bus.floor + 1.80f, middle - length * 0.5f},
               {edge, _bus.floor + 1.80f, middle + length * 0.5f}, Steel(), 0.012f);
    }
}

void AddDashboard(MeshData& mesh) {
    const Color soft = Coat(Surface::Plaster, Color::FromHex(0x34373B));
    // From the windscreen over the edge down to the knees, along the whole front.
    static constexpr Vector2 profile[] = {{5.80f, 1.26f}, {5.35f, 1.30f}, {5.24f, 1.27f},
                                          {5.20f, 1.20f}, {5.30f, 0.95f}, {5.45f, 0.86f}};
    std::vector<engine::SweepFrame> path;
    for (float x : {-1.19f, 1.19f}) {
        path.push_back({{x, 0, 0}, Vector3::Back(), Vector3::Up(), x});
    }
    std::vector<Vector2> line;
    for (Vector2 point : profile) {
        line.push_back({-point.x, point.y});
    }
    mesh.AddSweep(line, path, soft, trim);

    // The hood with the instruments, before the steering wheel.
    MeshData hood;
    hood.AddBevelledBox({0, 0.09f, 0}, {0.66f, 0.24f, 0.20f}, 0.05f, soft, trim);
    AddBoard(hood, {0, 0.09f, -0.102f}, Vector3::Right(), {0.60f, 0.15f}, dialBoard);
    mesh.Append(hood, GetInstrumentPlace());
    for (int button = 0; button < 10; ++button) {
        const Vector3 place{0.12f - 0.075f * static_cast<float>(button % 5),
                            1.235f - 0.075f * static_cast<float>(button / 5),
                            5.215f + 0.03f * static_cast<float>(button / 5)};
        mesh.AddBevelledBox(place, {0.05f, 0.045f, 0.03f}, 0.008f,
                            button == 3 ? Coat(Surface::Metal, Color::FromHex(0xB82A20)) : Plastic(), trim);
    }
}

} // namespace

void AddBusCabin(MeshData& mesh, MeshData& upholstery, const BusDesign& design, std::vector<Vector3>& seats) {
    Cabin cabin(mesh, upholstery, design);
    cabin.AddFloor();
    cabin.AddStairs();
    cabin.AddWheelBoxes();
    cabin.AddHold();
    cabin.AddSeats(seats);
    if (design.hasStraps) {
        cabin.AddRails();
    } else {
        cabin.AddRacks();
    }
    const BusMeasures bus(design);
    for (float side : {-0.62f, 0.62f}) {
        mesh.AddBox({side, bus.height - 0.17f, -0.6f}, {0.14f, 0.03f, bus.length - 3.0f}, Color::White(),
                    Slot(BusSlot::CabinLamp), engine::BoxSides::bottom);
    }
}

void AddDriverPlace(MeshData& mesh) {
    AddDashboard(mesh);
    const Color seat = Coat(Surface::Plaster, Color::FromHex(0x26282C));
    const Vector3 place{0.62f, drawnFloor, 4.45f};
    mesh.AddBevelledBox(place + Vector3{0, 0.20f, 0}, {0.40f, 0.40f, 0.40f}, 0.06f, Plastic(), trim);
    mesh.AddBevelledBox(place + Vector3{0, 0.46f, 0.02f}, {0.50f, 0.12f, 0.50f}, 0.05f, seat, trim);
    mesh.AddBevelledBox(place + Vector3{0, 0.86f, -0.26f}, {0.48f, 0.74f, 0.11f}, 0.05f, seat, trim);
    mesh.AddBevelledBox(place + Vector3{0, 1.31f, -0.27f}, {0.26f, 0.16f, 0.09f}, 0.04f, seat, trim);
    // The wall behind the driver, and the bonnet of the gear lever.
    mesh.AddBox({0.72f, 1.38f, 4.02f}, {0.98f, 1.04f, 0.03f}, Laminate(), trim);
    AddBar(mesh, {0.22f, drawnFloor, 4.02f}, {0.22f, 2.9f, 4.02f}, RailYellow(), 0.02f);
    mesh.AddBevelledBox({0.10f, drawnFloor + 0.16f, 4.95f}, {0.28f, 0.32f, 0.5f}, 0.05f, Plastic(), trim);
    AddBar(mesh, {0.12f, 1.15f, 4.95f}, {0.16f, 1.44f, 4.88f}, Steel(), 0.012f);
    mesh.AddBevelledBox({0.16f, 1.47f, 4.875f}, {0.055f, 0.075f, 0.055f}, 0.02f, Rubber(), trim);
    // Sun visor and inner mirror.
    mesh.AddBox({0.62f, 2.60f, 5.48f}, {0.80f, 0.02f, 0.18f}, Coat(Surface::Metal, Color::FromHex(0x3A4A3E)), trim);
    mesh.AddBevelledBox({-0.15f, 2.56f, 5.40f}, {0.40f, 0.13f, 0.04f}, 0.02f, Plastic(), trim);
}

Matrix4x4 GetInstrumentPlace() {
    return Matrix4x4::Trs({0.62f, 1.30f, 5.38f}, Quaternion::Euler(BusModel::needleTilt, 0, 0), Vector3::One());
}

MeshData BuildNeedle() {
    MeshData needle;
    needle.AddBox({0, 0.022f, 0}, {0.005f, 0.058f, 0.002f}, Coat(Surface::Plaster, Color::FromHex(0xF0501E)), trim,
                  engine::BoxSides::back);
    needle.AddBox({0, 0, -0.002f}, {0.014f, 0.014f, 0.002f}, Plastic(), trim, engine::BoxSides::back);
    return needle;
}

MeshData BuildSteeringWheel() {
    constexpr int steps = 36;
    constexpr float radius = 0.235f;
    std::vector<Vector3> rim;
    for (int step = 0; step <= steps; ++step) {
        const float angle = 2 * engine::pi * static_cast<float>(step) / steps;
        rim.push_back({std::cos(angle) * radius, std::sin(angle) * radius, 0});
    }
    MeshData wheel;
    const float thickness[] = {0.0155f};
    wheel.AddTube(rim, thickness, 8, Rubber(), trim);
    for (float angle : {-0.25f, engine::pi + 0.25f, -engine::pi * 0.5f}) {
        AddBar(wheel, {0, 0, 0.02f}, {std::cos(angle) * radius, std::sin(angle) * radius, 0}, Plastic(), 0.013f);
    }
    wheel.AddBevelledBox({0, 0, 0.015f}, {0.13f, 0.11f, 0.05f}, 0.025f, Plastic(), trim);
    AddBar(wheel, {0, 0, 0.02f}, {0, 0, 0.45f}, Plastic(), 0.03f);
    return wheel;
}

} // namespace world
