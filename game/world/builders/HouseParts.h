#pragma once
// What several kinds of houses have: paints, floors with their edges, roofs with what stands on them.

#include "engine/core/Random.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/Mason.h"

#include <array>

namespace world {

inline constexpr float floorHeight = 3.2f;  // metres
inline constexpr float plinthHeight = 0.4f; // what floods and dust stay below

struct HousePaint {
    engine::Color wall;
    engine::Color accent; // bands, parapets, columns
    engine::Color trim;   // hoods and edges of floors
    engine::Color doors;
    Surface surface = Surface::Plaster; // of the walls

    engine::Color GetWall() const { return Coat(surface, wall); }
    // For pictures that have no surface of their own.
    engine::Color GetFarWall() const;
};

HousePaint PickPaint(engine::Random& random, std::uint32_t seed, HouseStyle style = HouseStyle::Painted);
// One of those that its style has, else any.
Surface PickWindow(engine::Random& random, HouseStyle style);

template <class T, std::size_t N>
const T& Pick(engine::Random& random, const T (&choices)[N]) {
    return choices[random.Range(0, static_cast<int>(N))];
}

// The four walls of one floor: front, right, back, left, seen from the street.
std::array<Wall, 4> MakeWalls(float width, float depth, float bottom, float height, engine::Color coat,
                              engine::Color trim);

// Windows in the middle of each of `bays` equal parts of the wall.
void AddWindowRow(Wall& wall, int bays, const Opening& window);

// A slab that stands out on all sides, its underside at `bottom`.
void AddFloorEdge(Mason& mason, float width, float depth, float bottom, float out, engine::Color coat);

// A flat roof: its parapet, and stairhead, tanks, dish and the bars of a floor that may come one day.
void AddFlatRoof(Mason& mason, engine::Random& random, float width, float depth, float height, const HousePaint& paint);

// Over the eaves on all sides, with the ridge along the street and gables in `gable`. `height` is that of the walls.
void AddTiledRoof(Mason& mason, float width, float depth, float height, engine::Color gable);

// As the style of the house has it.
void AddRoof(Mason& mason, engine::Random& random, const HousePlan& plan, float height, const HousePaint& paint);

// The kinds, one file each.
void BuildShopHouse(Mason& mason, const HousePlan& plan, engine::Random& random);
void BuildVilla(Mason& mason, const HousePlan& plan, engine::Random& random);
void BuildCottage(Mason& mason, const HousePlan& plan, engine::Random& random);
void BuildFlats(Mason& mason, const HousePlan& plan, engine::Random& random);
void BuildTemple(Mason& mason, const HousePlan& plan, engine::Random& random);
void BuildSpireTemple(Mason& mason, HouseStyle style);

} // namespace world
