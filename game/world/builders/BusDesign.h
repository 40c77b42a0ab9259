#pragma once
// BusDesign: what makes one model of a bus differ from the others. BusMeasures: all that follows from it.
//
// Metres. A bus stands on the ground at y = 0, with z = 0 in the middle of its length, and looks along +z. The driver
// sits on the right, the doors are on the left.

#include "engine/core/Fields.h"
#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"

#include <string>
#include <vector>

namespace world {

struct BusDesign {
    std::string name = "City Bus"; // buses of one name share their shape
    float length = 12.0f;
    float floor = 0.86f; // from 1.2 on there is a luggage hold below it, and no wheel boxes among the seats
    int windows = 7;     // on each side, behind the front door
    int doorWindow = 2;  // in whose place there is a second door, counted from the front; -1 for none
    int seatsLeft = 2;   // in a row
    int seatsRight = 2;
    float seatPitch = 0.76f; // from row to row, or the length of a berth
    bool hasBerths = false;  // in place of seats, on two decks; for a coach with one door
    bool hasStraps = true;   // for those who stand; else there are racks for bags
    engine::Color cloth = engine::Color::FromHex(0x2F5A86);
    float mass = 12'000.0f; // kg

    RECORD(BusDesign, name, length, floor, windows, doorWindow, seatsLeft, seatsRight, seatPitch, hasBerths, hasStraps,
           cloth, mass)
    bool operator==(const BusDesign&) const = default;
};

// An opening in the left side.
struct BusDoorway {
    std::string name;  // "Front Door", "Rear Door"
    float back = 0.0f; // along z
    float front = 0.0f;
    // The middles of the treads, from outside to inside. The last step leads to the floor.
    std::vector<engine::Vector3> stairs;

    RECORD(BusDoorway, name, back, front, stairs)
};

// Where a bus carries something that its owner may choose: a bumper guard, a fan on the dashboard.
struct BusMount {
    std::string name; // of the part, as the garage sells it; a pair has two of one name, the left one first
    engine::Vector3 place;
    engine::Vector3 turn = {}; // degrees
};

struct BusMeasures {
    static constexpr float width = 2.55f;
    static constexpr float wheelRadius = 0.51f;
    static constexpr float doorFoot = 0.34f; // lower edge of the doors
    static constexpr float bumper = 0.11f;   // by which it stands out before the body, and behind it

    explicit BusMeasures(const BusDesign& design);

    float length;
    float front; // of the body, along z
    float back;
    float frontAxle;
    float rearAxle;

    float floor;
    float lift;      // by which all that stands on the floor is higher than in a city bus
    float sill;      // the windows reach from here
    float lintel;    // to here
    float roofStart; // where the sides begin to bend inwards
    float height;
    bool hasHold;

    std::vector<float> pillars; // between the windows, from front to back
    std::vector<BusDoorway> doorways;
    std::vector<BusMount> mounts;
};

// A length of the bus along z.
struct BusStretch {
    float back = 0.0f;
    float front = 0.0f;
};

// Where the luggage hold is open to both sides; of no length on a bus without one.
BusStretch GetLuggageHold(const BusMeasures& bus);
inline constexpr float holdFloor = 0.48f; // metres above the road

} // namespace world
