// The inside of a sleeper coach: bays of three berths, two beside each other on the left and one on the right, and the
// same again above.

#include "game/world/builders/BusParts.h"

namespace world {

using engine::Color;
using engine::Vector3;

namespace {

constexpr int lining = Slot(BusSlot::Lining);

constexpr float decks[] = {0.42f, 1.28f}; // metres from the floor to the top of a mattress
constexpr float leftEdge = -0.30f;        // of the berths, beside the aisle
constexpr float rightEdge = 0.56f;
constexpr float gap = 0.02f;

Color White() { return Coat(Surface::Plaster, Color::FromHex(0xEFEBDF)); }

class Bay {
public:
    Bay(BusInside& inside, const BusMeasures& bus, float back, float length)
        : _inside(inside), _bus(bus), _middle(back + length * 0.5f), _length(length) {}

    // From the wall to the aisle, or the other way round.
    void AddShelf(float side, float height) {
        const float wall = side * (GetInnerWall(height) - 0.02f);
        const float edge = side < 0 ? leftEdge : rightEdge;
        const float middle = (wall + edge) * 0.5f;
        const float width = std::fabs(wall - edge);
        const float below = height - 0.10f; // of the mattress
        _inside.cabin.AddBox({middle, below - 0.02f, _middle}, {width, 0.04f, _length}, Laminate(), lining);
        const bool isLow = height < _bus.floor + 1.0f;
        if (isLow) { // a drawer down to the floor
            const float drop = below - 0.04f - _bus.floor;
            _inside.cabin.AddBox({edge - side * 0.03f, _bus.floor + drop * 0.5f, _middle}, {0.03f, drop, _length},
                                 Plastic(), lining);
        } else {
            AddBar(_inside.details,
                   {{edge, below, _middle - 0.55f},
                    {edge, height + 0.15f, _middle - 0.50f},
                    {edge, height + 0.15f, _middle + 0.20f},
                    {edge, below, _middle + 0.25f}},
                   Chrome(), 0.012f);
            _inside.details.AddBox({middle, below - 0.045f, _middle - 0.5f}, {0.07f, 0.012f, 0.16f}, Color::White(),
                                   Slot(BusSlot::CabinLamp), engine::BoxSides::bottom);
        }
        // The board at the heads, and the curtain that is drawn aside there.
        const float head = _middle - _length * 0.5f + 0.015f;
        _inside.cabin.AddBox({middle, height + 0.22f, head}, {width, 0.62f, 0.03f}, Laminate(), lining);
        _inside.upholstery.AddBevelledBox({edge, height + 0.27f, head + 0.08f}, {0.05f, 0.66f, 0.12f}, 0.02f,
                                          Coat(Surface::Plaster, Color::FromHex(0xC9C9C9)), lining);
    }

    void AddMattress(Vector3 top, float width) {
        const float length = _length - 0.05f;
        _inside.upholstery.AddBevelledBox(top - Vector3{0, 0.05f, 0}, {width - gap, 0.10f, length}, 0.03f,
                                          Coat(Surface::Plaster, Color::FromHex(0xDEDEDE)), lining);
        const float end = length * 0.5f;
        _inside.cabin.AddBevelledBox(top + Vector3{0, 0.03f, 0.19f - end}, {width * 0.76f, 0.08f, 0.27f}, 0.03f,
                                     White(), lining);
        _inside.details.AddBevelledBox(top + Vector3{0, 0.02f, end - 0.12f}, {width * 0.8f, 0.05f, 0.20f}, 0.02f,
                                       Coat(Surface::Plaster, Color::FromHex(0x8A5A3C)), lining);
    }

    void AddBerths(float side, int count, float height, std::vector<Vector3>& berths) {
        AddShelf(side, height);
        const float wall = GetInnerWall(height) - 0.03f;
        const float width = (wall - std::fabs(side < 0 ? leftEdge : rightEdge)) / static_cast<float>(count);
        for (int i = 0; i < count; ++i) {
            const Vector3 top{side * (wall - width * (static_cast<float>(i) + 0.5f)), height, _middle};
            AddMattress(top, width);
            berths.push_back(top);
        }
    }

    // Two steps at the feet, from the aisle.
    void AddLadder(float side) {
        const float edge = side < 0 ? leftEdge : rightEdge;
        const float z = _middle + _length * 0.5f - 0.16f;
        for (float height : {0.66f, 0.96f}) {
            AddBar(_inside.details, {{edge, _bus.floor + height, z - 0.12f}, {edge, _bus.floor + height, z + 0.12f}},
                   Chrome(), 0.014f);
        }
        for (float post : {-0.12f, 0.12f}) {
            AddBar(_inside.details, {{edge, _bus.floor + 0.36f, z + post}, {edge, _bus.floor + decks[1], z + post}},
                   Chrome(), 0.012f);
        }
    }

private:
    BusInside& _inside;
    const BusMeasures& _bus;
    float _middle;
    float _length;
};

} // namespace

void AddBerths(BusInside& inside, const BusDesign& design, std::vector<Vector3>& berths) {
    const BusMeasures bus(design);
    const float front = bus.doorways.front().back - 0.1f;
    for (float back = bus.back + 0.3f; back + design.seatPitch <= front; back += design.seatPitch) {
        Bay bay(inside, bus, back, design.seatPitch);
        for (float deck : decks) {
            bay.AddBerths(-1, design.seatsLeft, bus.floor + deck, berths);
            bay.AddBerths(1, design.seatsRight, bus.floor + deck, berths);
        }
        bay.AddLadder(-1);
        bay.AddLadder(1);
    }
}

} // namespace world
