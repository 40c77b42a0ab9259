#include "game/world/builders/BusDesign.h"

namespace world {

// Treads lie 20 cm above each other, the first one a large step above the road.
static std::vector<engine::Vector3> MakeStairs(float floor, float middle) {
    constexpr float first = 0.49f;
    constexpr float rise = 0.20f;
    constexpr float depth = 0.25f;
    std::vector<engine::Vector3> stairs;
    for (float tread = 0; first + tread * rise < floor - 0.1f; ++tread) {
        stairs.push_back({-1.05f + tread * depth, first + tread * rise, middle});
    }
    return stairs;
}

BusMeasures::BusMeasures(const BusDesign& design)
    : length(design.length), front(length * 0.5f), back(-front), frontAxle(front - 2.65f), rearAxle(back + 3.1f),
      floor(design.floor), lift(floor - BusDesign().floor), sill(1.44f + lift), lintel(2.50f + lift),
      roofStart(2.80f + lift), height(3.15f + lift), hasHold(floor >= 1.2f) {
    const float firstPillar = front - 1.85f;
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
        addDoorway("Rear Door", pillars[place + 1], pillars[place]);
    }
}

} // namespace world
