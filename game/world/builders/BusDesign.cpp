/*
 * Turns the few choices of a bus design into the positions that the builders share. The
 * constructor of BusMeasures first derives lengths and heights, then the pillars, then the
 * doorways, which may need two pillars, and last the mounts, which read the finished measures.
 * Heights that belong to the body move with `lift`, the difference between this floor and the
 * default one, so a default bus has a lift of 0. Nothing is changed afterwards by this code, so a
 * new design needs new measures.
 */
#include "game/world/builders/BusDesign.h"

#include "game/world/builders/BusParts.h"

namespace world {

// Treads lie 20 cm above each other, the first one a large step above the road.
static std::vector<engine::Vector3> MakeStairs(float floor, float middle) {
    constexpr float first = 0.49f;
    constexpr float rise = 0.20f;
    constexpr float depth = 0.25f;
    std::vector<engine::Vector3> stairs;
    // With the default floor of 0.86 m the limit is 0.76 m, so there are treads at 0.49 and 0.69
    // m, and x goes from -1.05 to -0.80. The margin of 0.1 m keeps a tread from ending up almost
    // level with the floor.
    for (float tread = 0; first + tread * rise < floor - 0.1f; ++tread) {
        stairs.push_back({-1.05f + tread * depth, first + tread * rise, middle});
    }
    return stairs;
}

static std::vector<BusMount> MakeMounts(const BusMeasures& bus) {
    std::vector<BusMount> mounts{{"Front_Guard", {0, 0.42f, bus.front + BusMeasures::bumper}},
                                 {"Front_Top_Carrier", {0, bus.height, bus.front - 0.86f}}};
    for (float side : {-1.0f, 1.0f}) {
        // GetMirrorPlace answers for a bus of the drawn length and floor, so lift and the distance
        // to the real front are added here. AddMirror uses the same place for the housing.
        const engine::Matrix4x4 mirror = GetMirrorPlace(side);
        mounts.push_back({"Mirror",
                          mirror.GetPosition() + engine::Vector3{0, bus.lift, bus.front - drawnFront},
                          {0, side * mirrorTurn, 0}});
    }
    // On the dashboard and under the upper edge of the windscreen; metres before the front, and above a city bus's
    // road.
    const auto addInside = [&](const char* name, float right, float up, float behind) {
        mounts.push_back({name, {right, up + bus.lift, bus.front - behind}});
    };
    constexpr float dashboard = 1.29f;
    addInside("AudioJukeBox", -0.98f, dashboard, 0.42f);
    addInside("Fan", -0.74f, dashboard, 0.38f);
    addInside("Photoframe", -0.52f, dashboard, 0.34f);
    addInside("Ganesh", -0.07f, dashboard, 0.40f);
    addInside("Clock", -0.31f, dashboard, 0.34f);
    addInside("FlowerGarland", 0, 2.45f, 0.37f);
    addInside("HangingFlower", 0, 2.52f, 0.42f);
    addInside("Lemon_And_Chilli", -0.36f, 2.42f, 0.36f);
    addInside("Evil_Eye", 0.18f, 2.42f, 0.36f);
    return mounts;
}

// Members are initialised in the order of their declaration, and many use earlier ones: front
// needs length, back needs front, sill needs lift. Moving a field in the struct can therefore make
// another read a value that is not yet set.
BusMeasures::BusMeasures(const BusDesign& design)
    : length(design.length), front(length * 0.5f), back(-front), frontAxle(front - 2.65f), rearAxle(back + 3.1f),
      floor(design.floor), lift(floor - BusDesign().floor), sill(1.44f + lift), lintel(2.50f + lift),
      roofStart(2.80f + lift), height(3.15f + lift), hasHold(floor >= 1.2f) {
    const float firstPillar = front - 1.85f;
    // The default bus gives (4.15 + 5.51) / 7 = 1.38 m for a window. There is one pillar more than
    // there are windows, and design.windows must be above zero.
    const float window = (firstPillar - (back + 0.49f)) / static_cast<float>(design.windows);
    for (int i = 0; i <= design.windows; ++i) {
        pillars.push_back(firstPillar - window * static_cast<float>(i));
    }
    const auto addDoorway = [this](const char* name, float from, float to) {
        doorways.push_back({name, from, to, MakeStairs(floor, (from + to) * 0.5f)});
    };
    addDoorway("Front Door", front - 1.62f, front - 0.58f);
    if (design.doorWindow >= 0) {
        const auto place = static_cast<std::size_t>(design.doorWindow);
        // Pillars run from front to back, so the one with the higher index is the back edge.
        // Window 2 of the default bus puts the door between pillars 3 and 2, from z = 0.01 to
        // 1.39. doorWindow has to be less than windows.
        addDoorway("Rear Door", pillars[place + 1], pillars[place]);
    }
    mounts = MakeMounts(*this);
}

} // namespace world
