// Rows of houses: shops wall to wall in the middle of the town, gardens around it, and what is seen behind them.

#include "game/street/StreetSite.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"

#include "engine/core/Workers.h"

namespace street {

using engine::Color;
using engine::Quaternion;
using engine::Vector3;
using world::HouseKind;
using world::HousePlan;
using world::ModelAsset;

namespace {

// The plan is kept beside the model because placing needs its width and depth, for the setback,
// the door and the ground to claim.
struct House {
    HousePlan plan;
    ModelAsset asset;
    ModelAsset simpler; // the same with shorter distances
};

// A choice of houses of one kind; the same ones stand in many places.
std::vector<House> MakeHouses(HouseKind kind, int count) {
    std::vector<HousePlan> plans;
    for (int i = 0; i < count; ++i) {
        // The seed follows from the index alone, so a kind yields the same plans each time. Kinds
        // that repeat their measurements still differ in seed.
        HousePlan plan{.kind = kind, .seed = static_cast<std::uint32_t>(i + 1)};
        const auto step = static_cast<float>(i % 4);
        if (kind == HouseKind::ShopHouse) {
            // Width, depth and floors repeat after 4, 3 and 7 houses, so the 14 shops all differ
            // in their measurements. The floors run 2, 3, 3, 2, 4, 3, 2 and then start over.
            plan.width = 6.8f + 1.9f * step;
            plan.depth = 9.0f + 0.7f * static_cast<float>(i % 3);
            plan.floors = 2 + (i * 5 % 7) / 3;
        } else if (kind == HouseKind::Villa) {
            // Width and floors are tied: villas of 8.5 and 10.5 m have one floor, those of 9.5 and
            // 11.5 m have two.
            plan.width = 8.5f + step;
            plan.depth = 8.0f + 0.5f * step;
            plan.floors = 1 + i % 2;
        } else if (kind == HouseKind::Cottage) {
            plan.width = 7.0f + step;
            plan.depth = 5.5f;
            plan.floors = 1;
        } else if (kind == HouseKind::Flats) {
            plan.width = 13.0f + 1.5f * step;
            plan.depth = 10.5f;
            plan.floors = 4 + i % 2;
        } else {
            // The temple comes here; its floors keep the default of the plan.
            plan.width = 9.5f;
            plan.depth = 7.0f;
        }
        plans.push_back(plan);
    }
    // The list has its full size before the workers start, so each index is written by one worker
    // and nothing has to grow or be locked. The models are moved out below, which is why all of
    // them must be finished by then.
    std::vector<world::Model> models(plans.size());
    engine::ParallelFor(plans.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            models[i] = world::BuildHouse(plans[i]);
        }
    });
    std::vector<House> houses;
    for (std::size_t i = 0; i < plans.size(); ++i) {
        const std::string name = std::string(engine::ToText(kind)) + " " + std::to_string(i + 1);
        House house{
            plans[i], ModelAsset::Make(name, std::move(models[i]), world::GetTownMaterial(), {32, 100, 1500}), {}};
        house.simpler = house.asset;
        // The copy changes to its coarser levels sooner, at 12 and 60 m instead of 32 and 100,
        // while the last distance stays at 1500 m for both.
        house.simpler.distances = {12, 60, 1500};
        houses.push_back(std::move(house));
    }
    return houses;
}

// Holds the 31 houses and 12 walls that the whole town is put together from. The pick methods
// return references into these lists, so it must outlive the placing.
struct Quarter {
    std::vector<House> shops = MakeHouses(HouseKind::ShopHouse, 14);
    std::vector<House> villas = MakeHouses(HouseKind::Villa, 8);
    std::vector<House> cottages = MakeHouses(HouseKind::Cottage, 5);
    std::vector<House> flats = MakeHouses(HouseKind::Flats, 3);
    std::vector<House> temples = MakeHouses(HouseKind::Temple, 1);

    static constexpr float wallStep = 2.0f;            // metres
    std::vector<ModelAsset> gardenWalls = MakeWalls(); // each longer than the one before it by a step

    static std::vector<ModelAsset> MakeWalls() {
        std::vector<ModelAsset> walls;
        for (std::uint32_t i = 0; i < 12; ++i) {
            // The index is the length in steps: wall 3 is 6 m long and the last one, 11, is 22 m.
            // Index 0 would have no length, so it gets one step like index 1.
            const float length = wallStep * static_cast<float>(std::max(1u, i));
            walls.push_back(ModelAsset::Make("Garden Wall", world::BuildGardenWall(length, true, i),
                                             world::GetTownMaterial(), {35, 90, 400}));
        }
        return walls;
    }
};

// The list must not be empty, since the drawn index is used without a check.
const House& PickFrom(engine::Random& random, const std::vector<House>& houses) {
    return houses[static_cast<std::size_t>(random.Range(0, static_cast<int>(houses.size())))];
}

// What stands beside a road at a place of this density.
const House& PickHouse(engine::Random& random, const Quarter& quarter, float density) {
    // In the dense part 86% are shops, and the rest is split evenly, 7% flats and 7% villas.
    // LineRoad tests the same limit for its spacing, so the two must be changed together.
    if (density > 0.55f) {
        return PickFrom(random, random.Chance(0.86f)  ? quarter.shops
                                : random.Chance(0.5f) ? quarter.flats
                                                      : quarter.villas);
    }
    // Villas become more common towards the town: 20% at density 0, 70% at 0.5.
    return PickFrom(random, random.Chance(0.2f + density) ? quarter.villas : quarter.cottages);
}

// Half the longer side, so the corners reach beyond this circle: a plan of 10 by 8 m gives 5 m,
// while its corners lie 6.4 m out.
float GetRadius(const HousePlan& plan) { return 0.5f * std::max(plan.width, plan.depth); }

// What stands behind others may be simpler.
void PlaceHouse(engine::SceneObject& parent, StreetSite& site, const House& house, Vector3 center, Quaternion rotation,
                bool isBehind = false) {
    // The threshold lies at the height of the ground before the door.
    const Vector3 door = center + rotation * Vector3{0, 0, house.plan.depth * 0.5f + 0.5f};
    // The height the caller passed in is replaced, so callers need only get x and z right.
    center.y = site.land.GetHeight(door.x, door.z);
    // No two are of quite the same colour.
    const Color tint{site.random.Range(0.86f, 1.0f), site.random.Range(0.88f, 1.0f), site.random.Range(0.84f, 1.0f), 1};
    (isBehind ? house.simpler : house.asset).Place(parent, center, rotation, 1.0f, tint);
    // Two circles cover a long house better than one.
    const float reach = 0.5f * std::min(house.plan.width, house.plan.depth) + 0.6f;
    // The circles are moved apart until they touch the ends of the house. A cottage of 10 by 5.5 m
    // has a reach of 3.35 m, so they lie 1.65 m to each side and end at 5 m. For a house deeper
    // than wide the difference is negative, and both circles fall on the centre.
    const Vector3 along = rotation * Vector3::Right() * std::max(0.0f, house.plan.width * 0.5f - reach);
    site.Take(center - along, reach);
    site.Take(center + along, reach);
}

// Sets one wall along the front of the plot. It claims no ground, so the wall does not keep later
// things away.
void FenceGarden(engine::SceneObject& parent, const StreetSite& site, const Quarter& quarter, const RoadSide& front,
                 float width) {
    // Cut down to whole steps, so the wall does not stick out into the next plot: 13.4 m gives
    // index 6 and a wall of 12 m. Plots wider than the longest wall get that one.
    const auto step = static_cast<std::size_t>(width / Quarter::wallStep);
    const Vector3 place = front.position + front.away * 0.6f;
    quarter.gardenWalls[std::min(step, quarter.gardenWalls.size() - 1)].Place(parent, site.land.OnGround(place),
                                                                              front.LookAtRoad());
}

// One row along a side of the road.
void LineRoad(engine::SceneObject& parent, StreetSite& site, const Quarter& quarter, const world::Road& road,
              float side, float from, float to) {
    engine::Random& random = site.random;
    // Compares addresses, so the caller must pass the road of the site itself; a copy of the main
    // road would be treated as the side street.
    const bool isMain = &road == &site.roads.main;
    for (float distance = from; distance < to;) {
        // The side street has a fixed density above the limit for shops, so it is built up closely
        // along its whole row and gets no garden walls.
        const float density = isMain ? StreetRoads::GetDensity(distance) : 0.75f;
        const House& house = PickHouse(random, quarter, density);
        const bool isShop = density > 0.55f;
        const float width = house.plan.width + (isShop ? random.Range(0.3f, 1.2f) : random.Range(5.0f, 9.0f));
        const float middle = distance + width * 0.5f;
        // Moved on before the first way out of the loop body, as the loop head has no step of its
        // own.
        distance += width;
        // Open country stays empty, and on the outskirts 40% of the plots are left as gaps of
        // their full width.
        if (density < 0.02f || (density < 0.3f && random.Chance(0.4f))) {
            continue;
        }
        const RoadSide front = FindRoadSide(road, middle, side, isMain && density < 0.3f ? 2.0f : pavementWidth);
        const float setback = isShop ? 0.9f : random.Range(4.5f, 7.5f);
        // The setback is measured to the front of the house, so half the depth is added to reach
        // its centre.
        const Vector3 center = front.position + front.away * (setback + house.plan.depth * 0.5f);
        // Asks for four fifths of the radius, so a row can stand closer than the houses of
        // FillBehind, which need all of it.
        if (!site.IsFree(center, GetRadius(house.plan) * 0.8f)) {
            // The full width was already added, so this leaves the next try 2 m after the start of
            // this one: from 300 with a width of 10, 310 goes back to 302. A new house is drawn
            // there, and the loop still moves forward.
            distance += 2 - width;
            continue;
        }
        PlaceHouse(parent, site, house, center, front.LookAtRoad());
        // The density decides, not the house drawn: flats or a villa among the shops stand close
        // to the pavement and get no wall either.
        if (!isShop) {
            FenceGarden(parent, site, quarter, front, width - 0.4f);
        }
    }
}

// Houses behind the first row, up to some 120 m from the road.
void FillBehind(engine::SceneObject& parent, StreetSite& site, const Quarter& quarter) {
    engine::Random& random = site.random;
    const world::Road& road = site.roads.main;
    // Gives seven rows, at 24, 40 and so on up to 120 m.
    for (float away = 24; away < 125; away += 16) {
        for (float distance = StreetRoads::townStart - 60; distance < StreetRoads::townEnd + 60; distance += 15) {
            for (float side : {-1.0f, 1.0f}) {
                const float density = StreetRoads::GetDensity(distance);
                // Thins out with the distance from the road: at full density the chance is 83% in
                // the first row and 35% in the last.
                if (!random.Chance(density * (0.95f - 0.005f * away))) {
                    continue;
                }
                const RoadSide edge = FindRoadSide(road, distance + random.Range(-2.0f, 2.0f), side, 0);
                // Comes to 30% villas, 59.5% shops and 10.5% flats.
                const House& house = PickFrom(random, random.Chance(0.3f)    ? quarter.villas
                                                      : random.Chance(0.85f) ? quarter.shops
                                                                             : quarter.flats);
                const Vector3 center = edge.position + edge.away * (away + random.Range(-1.5f, 1.5f));
                const float radius = GetRadius(house.plan);
                // IsFree keeps the house off what has been placed before. The clearance covers
                // both roads, so the whole circle and 1 m more stay clear of the side street too.
                if (!site.IsFree(center, radius) || site.land.GetClearance(center.x, center.z) < radius + 1) {
                    continue;
                }
                // Turned by quarters, so the houses stay square to the road but do not all face
                // it.
                const Quaternion turn = Quaternion::Euler(0, 90.0f * static_cast<float>(random.Range(0, 4)), 0);
                PlaceHouse(parent, site, house, center, edge.LookAtRoad() * turn, true);
            }
        }
    }
}

} // namespace

// Places are given to the first who asks, so the order matters: the temple and its square, then
// the rows along the roads, and last the houses behind, which fill what is left.
void BuildHouses(engine::SceneObject& parent, StreetSite& site) {
    const Quarter quarter;
    const world::Road& main = site.roads.main;
    const RoadSide temple = FindRoadSide(main, StreetRoads::temple, 1, pavementWidth);
    PlaceHouse(parent, site, quarter.temples.front(), temple.position + temple.away * 6, temple.LookAtRoad());
    for (float along : {-9.0f, 9.0f}) { // room for those who come, and for a tree on each side
        const RoadSide square = FindRoadSide(main, StreetRoads::temple + along, 1, pavementWidth);
        // Nothing is built here; the claim alone makes LineRoad and FillBehind keep off.
        site.Take(square.position + square.away * 6.5f, 3.0f);
    }

    const float length = site.roads.main.curve.GetLength();
    for (float side : {-1.0f, 1.0f}) {
        LineRoad(parent, site, quarter, site.roads.main, side, 200, length - 150);
        LineRoad(parent, site, quarter, site.roads.side, side, 14, site.roads.side.curve.GetLength() - 10);
    }
    FillBehind(parent, site, quarter);
}

} // namespace street
