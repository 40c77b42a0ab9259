// What wheels and walls of every tile are like, in its scene as the game loads it.

#include "engine/World.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileChecker.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/markers/WaypointItem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

namespace world {
namespace {

using engine::Quaternion;
using engine::Vector3;
using foundation::Layer;
using foundation::MaskOf;

// Far below what a ray near height 0 can reach. It is handed back unchanged, so callers may
// compare with it by ==.
constexpr float noGround = -1000.0f;

float FindGround(Vector3 place, engine::LayerMask layers) {
    engine::Hit hit;
    // From 3 m above the place to 5 m below it; ground outside that range counts as none.
    const engine::Ray ray{place + Vector3{0, 3, 0}, Vector3::Down()};
    return engine::Physics::Raycast(ray, 8, hit, {.layers = layers}) ? hit.point.y : noGround;
}

// What a tile is like at a side, by metres from its middle. All with a road are alike, so that any two fit.
void CheckEdge(const TilePlan& plan, int side) {
    // Turns the +z side of the tile to the one asked for, so that the checks are written once.
    // Side numbers are cast to TerrainMergeDirection too, so its values have to go round in the
    // same quarter turns.
    const Quaternion turn = Quaternion::Euler(0, 90.0f * static_cast<float>(side), 0);
    const bool isExit = plan.FindExit(static_cast<TerrainMergeDirection>(side)) != nullptr;
    const engine::LayerMask ground = foundation::MaskOf({foundation::Layer::Road, foundation::Layer::Terrain});
    // Steps of a quarter metre over the road and its edges, where the height changes, and of 2 m
    // over the land beyond.
    for (float across = -60; across <= 60; across += std::fabs(across) < 14 ? 0.25f : 2.0f) {
        const float away = std::fabs(across + 0.013f);
        for (float inside : {0.01f, 0.5f, 1.5f}) {
            // The 13 mm keep rays off round places such as the very middle. `away` includes them,
            // so it speaks of the same point as the ray.
            const float height = FindGround(turn * Vector3{across + 0.013f, 0, tileReach - inside}, ground);
            ASSERT_NE(height, noGround) << "a hole at side " << side << ", " << across << " m from its middle";
            // At a side with a road, 20 m from the middle is land, 5 m is asphalt and 1 m is
            // median. From 1.2 to 1.6 m and from 10.9 to 11.2 m one passes into the next, so there
            // any ground will do. Land is measured in the last metre of the tile only.
            if ((!isExit || away > 11.2f) && inside < 1) {
                ASSERT_NEAR(height, -0.04f, 0.035f) << "land at side " << side << ", " << across << " m";
            } else if (isExit && away > 1.6f && away < 10.9f) {
                // At most 2.5 mm off, so the asphalt of two neighbours differs by no more than 5
                // mm where they meet.
                ASSERT_NEAR(height, 0, 0.0025f) << "asphalt at side " << side << ", " << across << " m";
            } else if (isExit && away < 1.2f) {
                ASSERT_NEAR(height, 0.2f, 0.05f) << "median at side " << side << ", " << across << " m";
            }
        }
        if (isExit && away < 10.9f) { // over the line, or a wheel could find it
            ASSERT_NE(FindGround(turn * Vector3{across, 0, tileReach + 0.03f}, ground), noGround);
        }
    }
}

// A bus drives a way: its wheels, the rear ones dragged behind, stay on an even road, and it touches nothing.
void Drive(const LaneNet& lanes, const std::vector<int>& way) {
    constexpr float wheelbase = 5.9f, halfTrack = 1.1f, highestStep = 0.04f, tightestTurn = 12.5f, steepest = 0.09f;
    const LaneWaypoint& start = lanes.At(way.front());
    // The bus begins straight behind the first waypoint, by one wheelbase, which can be off the
    // tile when the way starts at its edge.
    Vector3 rear = start.position - start.forward * wheelbase;
    std::array<float, 4> before;
    before.fill(noGround);
    for (std::size_t i = 0; i + 1 < way.size(); ++i) {
        const LaneWaypoint& a = lanes.At(way[i]);
        const LaneWaypoint& b = lanes.At(way[i + 1]);
        const float length = engine::Distance(a.position, b.position);
        // Length divided by turn is the radius: 2 m with a turn of 0.1 make 20 m, which passes,
        // with 0.2 they make 10 m, which doesn't. The clamp keeps acos from giving NaN when
        // rounding lifts the dot product above 1, and the 1e-4 below keeps a straight piece from a
        // division by zero.
        const float bend = std::acos(engine::Clamp(Dot(a.forward, b.forward), -1.0f, 1.0f));
        ASSERT_GT(length / std::max(bend, 1e-4f), tightestTurn) << "at " << a.position.x << ", " << a.position.z;
        ASSERT_LT(std::fabs(b.position.y - a.position.y), steepest * length)
            << "at " << a.position.x << ", " << a.position.z;
        for (float along = 0; along < length; along += 0.5f) {
            const Vector3 front = Lerp(a.position, b.position, along / length);
            const Vector3 forward = (front - rear).Normalized();
            // The rear axle is pulled towards the front one at a fixed distance, so it cuts the
            // corners. It is carried over from waypoint to waypoint, so samples have to be taken
            // in driving order.
            rear = front - forward * wheelbase;
            // Front wheels stand across the direction of the lane, rear ones across that of the
            // body; in a bend the two differ.
            const Vector3 steered = Cross(Vector3::Up(), Lerp(a.forward, b.forward, along / length)).Normalized();
            const Vector3 right = Cross(Vector3::Up(), forward).Normalized();
            const Vector3 wheels[] = {front - steered * halfTrack, front + steered * halfTrack,
                                      rear - right * halfTrack, rear + right * halfTrack};
            // `before` isn't touched meanwhile, so the first sample on this tile has nothing to be
            // compared with.
            if (std::max(std::fabs(rear.x), std::fabs(rear.z)) > tileReach - 1) {
                continue; // still on the tile before
            }
            for (std::size_t wheel = 0; wheel < 4; ++wheel) {
                const float height = FindGround(wheels[wheel], foundation::MaskOf({foundation::Layer::Road}));
                ASSERT_NE(height, noGround) << "off the road at " << wheels[wheel].x << ", " << wheels[wheel].z;
                // Measured from the height of the lane and compared with the sample half a metre
                // before: 0 and then 0.05 is a step beyond the 4 cm allowed, while a steady slope
                // gives no difference.
                const float above = height - wheels[wheel].y; // whatever the slope
                if (before[wheel] != noGround) {
                    ASSERT_NEAR(above, before[wheel], highestStep)
                        << "at " << wheels[wheel].x << ", " << wheels[wheel].z;
                }
                before[wheel] = above;
            }
            // The box sits between the axles and is turned with the body, not with the lane, so it
            // also covers what the rear sweeps over in a bend. Just the Environment layer counts,
            // or the road itself might be in the way.
            ASSERT_TRUE(engine::Physics::IsBoxFree((front + rear) * 0.5f + Vector3{0, 1.9f, 0}, {1.25f, 1.3f, 5.6f},
                                                   Quaternion::LookRotation(forward),
                                                   {.layers = foundation::MaskOf({foundation::Layer::Environment})}))
                << "something stands in the way at " << front.x << ", " << front.z;
        }
    }
}

// Takes each ordered pair of different sides, so three exits give six ways and a single exit gives
// none.
void DriveAllWays(const TilePlan& plan) {
    for (const PlannedExit& entry : plan.exits) {
        for (const PlannedExit& exit : plan.exits) {
            if (entry.side != exit.side) {
                SCOPED_TRACE("from " + std::string(engine::ToText(entry.side)) + " to " +
                             std::string(engine::ToText(exit.side)));
                const std::vector<int> way = plan.lanes.FindWay(entry.in[1], exit.out[1]);
                // Drive begins with the first waypoint, so it can't be given an empty way. An
                // ASSERT ends just the function it is in, and the caller goes on with its other
                // checks.
                ASSERT_FALSE(way.empty()) << "no way";
                Drive(plan.lanes, way);
            }
        }
    }
    for (const PlannedForecourt& court : plan.forecourts) {
        SCOPED_TRACE("through the yard of a " + std::string(engine::ToText(court.kind)));
        for (std::size_t lane : {0u, 2u}) {
            // In and out are two drives, and each starts with the bus straight behind its first
            // waypoint.
            Drive(plan.lanes, plan.lanes.FindWay(court.entry, court.bays[lane].waypoint));
            Drive(plan.lanes, plan.lanes.FindWay(court.bays[lane].waypoint, court.exit));
        }
    }
}

// The ride finds the yards of a tile by their components, wherever the tile lies.
void CheckYards(const TilePlan& plan) {
    const auto reference = engine::Scenes::FindFirst<WaypointItemReference>();
    const Vector3 cell{3 * tileSize, 0, -tileSize};
    // Three tiles aside, one back and a quarter turn: a point that left out the move or the turn
    // would end up somewhere else.
    reference->GetObject().SetPose(cell, Quaternion::Euler(0, 90, 0));
    EXPECT_EQ(reference->HasWaypointItemType(WaypointItemType::RestStop),
              plan.description.HasForecourt(ForecourtKind::RestStop));
    for (const engine::Ref<WaypointItem>& item : reference->waypointItems) {
        EXPECT_EQ(item->GetPoints(WaypointRole::StopPoint).size(), 4u);
        for (const WaypointItemData& point : item->waypointItemDatas) {
            const Vector3 lane = plan.lanes.At(point.waypointIndex).position;
            // Lane positions are in the tile's own space, so they are turned first and moved
            // afterwards.
            const Vector3 expected = cell + Quaternion::Euler(0, 90, 0) * lane;
            EXPECT_LT(engine::Distance(item->GetWorldPosition(point), expected), 0.01f);
        }
    }
}

// Land far from roads is drawn with few corners, and trees have to stand on what is drawn.
void CheckTrees(const TilePlan& plan) {
    for (const PlantSpot& plant : plan.plants) {
        if (plant.kind != PlantKind::Wild && plant.kind != PlantKind::Grove) {
            continue;
        }
        const float sunk = plant.kind == PlantKind::Grove ? 0.4f : 0.0f; // by which its trees stand below its middle
        // With the 4 m added, the ray goes from 7 m above the plant to 1 m below it. Ground
        // further down gives noGround, and the comparison then fails as it does for any floating
        // tree. A tree that is sunk deeper than needed passes.
        const float ground = FindGround(plant.position + Vector3{0, 4, 0}, MaskOf({Layer::Terrain}));
        ASSERT_LT(plant.position.y - sunk, ground + 0.05f)
            << engine::ToText(plant.kind) << " floats at " << plant.position.x << ", " << plant.position.z;
    }
}

TEST(TileGround, EveryTileFitsItsNeighboursAndCanBeDriven) {
    TileTemplates::Register();
    for (const TileDescription& tile : GetTileCatalogue()) {
        SCOPED_TRACE(tile.name);
        engine::Scenes::Load(GetTileSceneIndex(tile.name));
        // One step after loading, so that the objects of the tile are in place before rays are
        // cast at them.
        engine::World::Step();
        const auto planned = engine::Scenes::FindFirst<PlannedTile>();
        ASSERT_TRUE(planned);
        for (int side = 0; side < 4; ++side) {
            CheckEdge(*planned->plan, side);
        }
        DriveAllWays(*planned->plan);
        CheckTrees(*planned->plan);
        // Has to be the last check, because it moves the tile, while the others cast their rays
        // around the origin.
        CheckYards(*planned->plan);
    }
    engine::World::Clear();
}

// The list itself is matched, so a failure prints the faults that were found.
TEST(TileGround, TheCatalogueIsSound) { EXPECT_THAT(CheckTileCatalogue(), testing::IsEmpty()); }

TEST(TileGround, FaultsAreNamedByTilePlaceAndReason) {
    const TilePlan sound = *TileTemplates::GetPlan("town");
    struct Case {
        const char* fault;
        void (*plant)(TilePlan&);
    };
    // Faults are planted in the description or in the plan made from it, and CheckTile has to
    // notice both. Numbers in its messages count from 0, so slots[1] is "slot 1".
    const Case cases[] = {
        {"town, slot 1 at", [](TilePlan& plan) { plan.slots[1] = plan.slots[0]; }},
        {"stands on a road", [](TilePlan& plan) { plan.slots[3].position = plan.lanes.waypoints[30].position; }},
        {"beyond the tile", [](TilePlan& plan) { plan.slots[3].position = {508, 0, 300}; }},
        {"stands on the road", [](TilePlan& plan) { plan.plants[2].position = plan.lanes.waypoints[30].position; }},
        {"out of a turn", [](TilePlan& plan) { plan.parking[0] = {{-10, 0, 41}, Quaternion::Identity()}; }},
        {"town, forecourt 4 at",
         [](TilePlan& plan) {
             // A copy of the first yard, on the same road but 100 further back. It is added behind
             // numbers 0 to 3, so the message has to name it as 4.
             TileForecourt pump = plan.description.forecourts[0];
             pump.middle -= 100;
             plan.description.forecourts.push_back(pump);
         }},
        {"beyond its road", [](TilePlan& plan) { plan.description.forecourts[0].middle = 1000; }},
        {"temple stands on a road", [](TilePlan& plan) { plan.description.parks[0].middle = {-14, -80}; }},
        {"floor lies over the footpath", [](TilePlan& plan) { plan.forecourts[2].building.position.y += 0.5f; }},
        {"ground rises through its floor", [](TilePlan& plan) { plan.forecourts[2].building.position.y -= 0.5f; }},
        {"no partner", [](TilePlan& plan) { plan.forecourts.erase(plan.forecourts.begin()); }},
        {"no depot leads to it", [](TilePlan& plan) { plan.forecourts.pop_back(); }},
        {"without a bus stand", [](TilePlan& plan) { plan.forecourts.clear(); }},
    };
    for (const Case& each : cases) {
        // A new copy for each case, so that faults don't pile up. One fault may bring further
        // messages with it, so the expected one needs just to be among them.
        TilePlan broken = sound;
        each.plant(broken);
        EXPECT_THAT(CheckTile(broken), testing::Contains(testing::HasSubstr(each.fault)));
    }
}

TEST(TileGround, TilesThatCantBePlannedAreListedWithTheOthers) {
    TileDescription yard = *FindTile("highway"), bend = yard, twin = yard;
    yard.name = "yard";
    yard.forecourts[1].road = 4;
    bend.name = "bend";
    // An id that differs from the others, so the clash of ids is left to `yard` and `twin`, which
    // both keep that of the highway.
    bend.id = TerrainPrefabID::Plus;
    bend.roads[0].course[1].radius = 5000;
    // Exactly these three, in this order: first the tiles that can't be planned, then what is
    // found in the rest. The clash is reported for `twin`, which still has the name "highway", so
    // the failure of the first two doesn't end the checks.
    EXPECT_THAT(CheckTiles({yard, bend, twin}),
                testing::ElementsAre(testing::HasSubstr("\"yard\" can't be built: forecourt 1 lies on road 4"),
                                     testing::HasSubstr("\"bend\" can't be built: "),
                                     testing::HasSubstr("highway: has no id of its own")));
}

} // namespace
} // namespace world
