// The inside of the bus: what passengers and the driver see.

#include "game/world/builders/BusParts.h"

#include <algorithm>

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector3;

namespace {

constexpr int lining = Slot(BusSlot::Lining);

constexpr float aisle = 0.64f; // half of the floor between the wheels
constexpr float wall = 1.22f;
constexpr float wheelReach = 0.66f; // of the boxes over the wheels, from the axle

class Cabin {
public:
    Cabin(BusInside& inside, const BusDesign& design)
        : _mesh(inside.cabin), _details(inside.details), _upholstery(inside.upholstery), _design(design), _bus(design) {
    }

    void AddFloor();
    void AddStairs();
    void AddWheelBoxes();
    void AddHold();
    void AddSeats(std::vector<Vector3>& seats);

private:
    void AddPlank(float left, float right, float back, float front);
    void AddSide(float side);
    void AddSeat(Vector3 place);
    bool IsFree(float x, float z) const;
    bool HasWheelBoxes() const { return !_bus.hasHold; }

    MeshData& _mesh;
    MeshData& _details;
    MeshData& _upholstery;
    const BusDesign& _design;
    const BusMeasures _bus;
};

void Cabin::AddPlank(float left, float right, float back, float front) {
    const Color mat = Coat(Surface::Plaster, Color::FromHex(0x858278));
    if (front - back > 0.01f) {
        _mesh.AddBox({(left + right) * 0.5f, _bus.floor - 0.03f, (back + front) * 0.5f},
                     {right - left, 0.06f, front - back}, mat, lining);
    }
}

// Beside the aisle; left out at doors and wheels.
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
                     {0.03f, 0.05f, doorway.front - doorway.back}, RailYellow(), lining);
        front = doorway.back;
    }
    AddPlank(-aisle, aisle, _bus.back + 0.15f, front);
}

void Cabin::AddStairs() {
    const Color mat = Coat(Surface::Plaster, Color::FromHex(0x858278));
    constexpr float bottom = 0.43f;
    for (const BusDoorway& doorway : _bus.doorways) {
        const float width = doorway.front - doorway.back;
        for (const Vector3& tread : doorway.stairs) {
            _mesh.AddBox({tread.x, (tread.y + bottom) * 0.5f, tread.z}, {0.30f, tread.y - bottom, width}, mat, lining);
        }
        const float inner = doorway.stairs.back().x + 0.15f;
        const float edge = _bus.floor - 0.045f; // below the yellow one
        _mesh.AddBox({inner, (edge + bottom) * 0.5f, (doorway.back + doorway.front) * 0.5f},
                     {0.03f, edge - bottom, width}, mat, lining);
        for (float z : {doorway.back, doorway.front}) {
            _mesh.AddBox({(inner - wall) * 0.5f, (_bus.floor + bottom) * 0.5f, z},
                         {inner + wall, _bus.floor - bottom, 0.03f}, Laminate(), lining);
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
            _mesh.AddBox({side * 0.935f, 1.02f, axle}, {0.60f, 0.40f, 2 * wheelReach}, box, lining, sides);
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
    _mesh.AddBox({0, holdFloor - 0.02f, hold.back + length * 0.5f}, {2.4f, 0.04f, length}, metal, lining);
    for (float z : {hold.back, hold.front}) {
        const float top = _bus.floor - 0.03f; // below the mat
        _mesh.AddBox({0, (top + 0.42f) * 0.5f, z}, {2.4f, top - 0.42f, 0.04f}, metal, lining);
    }
}

void Cabin::AddSeat(Vector3 place) {
    const Color cloth = Coat(Surface::Plaster, Color::FromHex(0xDEDEDE));
    const Color inlay = Coat(Surface::Plaster);
    const Color shell = Coat(Surface::Metal, Color::FromHex(0x4A4E54));
    const Matrix4x4 leaning = Matrix4x4::Trs({0, 0.44f, -0.20f}, Quaternion::Euler(-9, 0, 0), Vector3::One());
    MeshData seat;
    for (float z : {-0.13f, 0.15f}) {
        seat.AddBox({0, 0.20f, z}, {0.035f, 0.40f, 0.035f}, Steel(), lining, engine::BoxSides::around);
    }
    MeshData back;
    back.AddBox({0, 0.35f, -0.046f}, {0.40f, 0.62f, 0.02f}, shell, lining);
    MeshData extras;
    if (_design.hasStraps) { // a handle for those who stand
        AddBar(extras, {{-0.15f, 0.66f, 0}, {-0.14f, 0.735f, 0}, {0.14f, 0.735f, 0}, {0.15f, 0.66f, 0}}, RailYellow(),
               0.013f);
    } else { // a white cloth for the head, a pocket for what one reads, and a rest for an arm
        back.AddBevelledBox({0, 0.655f, 0.006f}, {0.36f, 0.20f, 0.105f}, 0.035f,
                            Coat(Surface::Plaster, Color::FromHex(0xEFEBDF)), lining);
        extras.AddBox({0, 0.25f, -0.062f}, {0.30f, 0.22f, 0.014f}, Rubber(), lining);
        extras.AddBox({place.x > 0 ? -0.215f : 0.215f, 0.22f, 0.15f}, {0.045f, 0.04f, 0.36f}, Rubber(), lining);
    }
    seat.Append(back, leaning);
    _mesh.Append(seat, MoveBy(place));
    _details.Append(extras, MoveBy(place) * leaning);

    MeshData cushions;
    cushions.AddBox({0, 0.435f, 0.02f}, {0.435f, 0.11f, 0.45f}, cloth, lining);
    MeshData cushion;
    cushion.AddBevelledBox({0, 0.36f, 0}, {0.435f, 0.67f, 0.085f}, 0.04f, cloth, lining);
    cushion.AddBox({0, 0.34f, 0.044f}, {0.26f, 0.52f, 0.006f}, inlay, lining, engine::BoxSides::front);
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

} // namespace

void AddBusCabin(BusInside& inside, const BusDesign& design, std::vector<Vector3>& seats) {
    Cabin cabin(inside, design);
    cabin.AddFloor();
    cabin.AddStairs();
    cabin.AddWheelBoxes();
    cabin.AddHold();
    if (design.hasBerths) {
        AddBerths(inside, design, seats);
    } else {
        cabin.AddSeats(seats);
    }
}

} // namespace world
