// What every tile of the catalogue keeps to, by its plan alone.

#include "engine/maths/Flat.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TilePlan.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

namespace world {
namespace {

using engine::Quaternion;
using engine::Vector3;

const std::vector<TilePlan>& GetPlans() {
    static const std::vector<TilePlan> plans = [] {
        std::vector<TilePlan> all;
        for (const TileDescription& description : GetTileCatalogue()) {
            all.push_back(MakeTilePlan(description));
        }
        return all;
    }();
    return plans;
}

Vector3 GetStep(int side) {
    return Quaternion::Euler(0, 90.0f * static_cast<float>(side), 0) * Vector3{0, 0, tileSize};
}

Quaternion Turn(int quarters) { return Quaternion::Euler(0, 90.0f * static_cast<float>(quarters), 0); }

TEST(Tiles, LanesGoOnIntoEveryNeighbour) {
    for (const TilePlan& first : GetPlans()) {
        for (const PlannedExit& exit : first.exits) {
            for (const TilePlan& second : GetPlans()) {
                for (const PlannedExit& entry : second.exits) {
                    const int side = static_cast<int>(exit.side);
                    const int turns = (side + 2 - static_cast<int>(entry.side) + 4) % 4;
                    LaneNet net;
                    net.Add(first.lanes, {}, Quaternion::Identity());
                    net.Add(second.lanes, GetStep(side), Turn(turns));
                    const LaneNet::JoinReport report = net.JoinConnectors();
                    SCOPED_TRACE(first.description.name + " " + std::string(engine::ToText(exit.side)) + " to " +
                                 second.description.name + " " + std::string(engine::ToText(entry.side)));
                    EXPECT_EQ(report.joins, 4);
                    EXPECT_NEAR(report.widestGap, 0.75f, 0.25f);
                    EXPECT_LT(report.widestShift, 0.01f);
                    EXPECT_LT(report.sharpestKink, 0.5f);
                }
            }
        }
    }
}

std::vector<bool> FindReached(const LaneNet& net, int from) {
    std::vector<std::vector<int>> next(net.waypoints.size());
    for (const LaneLink& link : net.links) {
        next[static_cast<std::size_t>(link.from)].push_back(link.to);
    }
    std::vector<bool> isReached(net.waypoints.size());
    std::vector<int> open{from};
    while (!open.empty()) {
        const int place = open.back();
        open.pop_back();
        if (isReached[static_cast<std::size_t>(place)]) {
            continue;
        }
        isReached[static_cast<std::size_t>(place)] = true;
        open.insert(open.end(), next[static_cast<std::size_t>(place)].begin(),
                    next[static_cast<std::size_t>(place)].end());
    }
    return isReached;
}

TEST(Tiles, PeopleWalkFromEverywhereToEverywhereInTowns) {
    for (const TilePlan& plan : GetPlans()) {
        // Nobody walks from a village to the fuel station outside of it.
        const float reach = plan.description.IsVillage() ? plan.description.townReach : tileSize;
        std::vector<int> places;
        for (int i = 0; plan.description.townReach > 0 && i < static_cast<int>(plan.walks.waypoints.size()); ++i) {
            if (plan.walks.At(i).position.Length() < reach) {
                places.push_back(i);
            }
        }
        for (std::size_t from = 0; from < places.size(); from += 97) {
            const std::vector<bool> isReached = FindReached(plan.walks, places[from]);
            EXPECT_TRUE(
                std::ranges::all_of(places, [&](int place) { return isReached.at(static_cast<std::size_t>(place)); }))
                << plan.description.name << " from " << places[from];
        }
    }
}

TEST(Tiles, BusesReachEveryBayFromSomeExitAndLeaveByAnother) {
    for (const TilePlan& plan : GetPlans()) {
        for (const PlannedForecourt& court : plan.forecourts) {
            for (const PlannedBay& bay : court.bays) {
                int reached = 0, left = 0;
                for (const PlannedExit& exit : plan.exits) {
                    reached += !plan.lanes.FindWay(exit.in.at(1), bay.waypoint).empty();
                    left += !plan.lanes.FindWay(bay.waypoint, exit.out.at(1)).empty();
                }
                EXPECT_GT(reached, 0) << plan.description.name << " " << engine::ToText(court.kind);
                EXPECT_GT(left, 0) << plan.description.name << " " << engine::ToText(court.kind);
            }
        }
    }
}

// The nearest lane says how fast a bus may drive, and slip roads begin and end in that of the road.
TEST(Tiles, NoYardSlowsDownWhoDrivesOnTheRoadBesideIt) {
    constexpr float reach = 130.0f; // metres from a yard's middle to beyond its slip roads
    for (const TilePlan& plan : GetPlans()) {
        for (const PlannedForecourt& court : plan.forecourts) {
            std::vector<LaneWaypoint> near;
            std::ranges::copy_if(plan.lanes.waypoints, std::back_inserter(near), [&](const LaneWaypoint& lane) {
                return Distance(lane.position, court.position) < reach && !lane.isTurn && !lane.isNarrow;
            });
            const auto findLimit = [&](Vector3 place) {
                return std::ranges::min_element(
                           near, {}, [place](const LaneWaypoint& lane) { return Distance(lane.position, place); })
                    ->speedLimit;
            };
            int slowed = 0;
            for (const LaneLink& link : plan.lanes.links) {
                const LaneWaypoint &from = plan.lanes.At(link.from), &to = plan.lanes.At(link.to);
                if (link.isLaneChange || from.isServiceLane || to.isServiceLane || from.isTurn || to.isTurn ||
                    Distance(from.position, court.position) > reach - 10) {
                    continue;
                }
                for (const float share : {0.0f, 0.25f, 0.5f, 0.75f}) {
                    slowed +=
                        findLimit(Lerp(from.position, to.position, share)) < std::min(from.speedLimit, to.speedLimit);
                }
            }
            EXPECT_EQ(slowed, 0) << plan.description.name << " " << engine::ToText(court.kind);
        }
    }
}

// Whichever way the route leads, a bus finds a stand without turning round.
TEST(Tiles, EveryTownHasAStandForThoseWhoComeAndForThoseWhoGo) {
    for (const TilePlan& plan : GetPlans()) {
        if (plan.description.townReach == 0 || plan.description.type == TerrainType::Highway) {
            continue; // buses pass through villages
        }
        for (const PlannedExit& exit : plan.exits) {
            int in = 0, out = 0;
            for (const PlannedForecourt& court : plan.forecourts) {
                if (court.kind == ForecourtKind::BusStand) {
                    in += !plan.lanes.FindWay(exit.in.at(1), court.bays.at(0).waypoint).empty();
                    out += !plan.lanes.FindWay(court.bays.at(0).waypoint, exit.out.at(1)).empty();
                }
            }
            EXPECT_GT(in, 0) << plan.description.name << " from " << engine::ToText(exit.side);
            EXPECT_GT(out, 0) << plan.description.name << " to " << engine::ToText(exit.side);
        }
    }
}

// People stroll there, and whoever sets out shall still see his town.
TEST(Tiles, PavementsOfATownHaveHousesUpToTheirEnd) {
    for (const TilePlan& plan : GetPlans()) {
        for (const PlannedForecourt& court : plan.forecourts) {
            if (court.kind == ForecourtKind::BusStand) {
                const Vector3 ahead = court.position + court.rotation * Vector3{-20, 0, 90};
                EXPECT_TRUE(std::ranges::any_of(plan.slots, [ahead](const BuildingSlot& slot) {
                    return Distance(slot.position, ahead) < 30;
                })) << plan.description.name;
            }
        }
    }
}

// Whoever comes is welcomed at the first houses: a greeting that came at his stand, or never, would be none.
TEST(Tiles, EachStandLiesInItsTown) {
    for (const TilePlan& plan : GetPlans()) {
        for (const PlannedForecourt& court : plan.forecourts) {
            if (court.kind != ForecourtKind::BusStand) {
                continue;
            }
            for (const float before : {0.0f, 60.0f}) { // metres
                const Vector3 place = court.bays[0].position - court.bays[0].rotation * Vector3{0, 0, before};
                EXPECT_TRUE(plan.IsInTown(engine::FromAbove(place))) << plan.description.name;
            }
        }
    }
}

// Nobody drives through half the town before anything happens.
TEST(Tiles, ADepotLiesRightBeforeEachStand) {
    constexpr float farthest = 170.0f; // metres
    for (const TilePlan& plan : GetPlans()) {
        const auto measure = [&plan](const PlannedForecourt& depot, const PlannedForecourt& stand) {
            const std::vector<int> way = plan.lanes.FindWay(depot.bays.front().waypoint, stand.bays.front().waypoint);
            float length = way.empty() ? engine::infinity : 0.0f;
            for (std::size_t i = 1; i < way.size(); ++i) {
                length += Distance(plan.lanes.At(way[i - 1]).position, plan.lanes.At(way[i]).position);
            }
            return length;
        };
        for (const PlannedForecourt& stand : plan.forecourts) {
            EXPECT_TRUE(stand.kind != ForecourtKind::BusStand ||
                        std::ranges::any_of(plan.forecourts,
                                            [&](const PlannedForecourt& depot) {
                                                return depot.kind == ForecourtKind::Depot &&
                                                       measure(depot, stand) < farthest;
                                            }))
                << plan.description.name << " at " << stand.middle;
        }
    }
}

bool IsTree(const PlantSpot& plant) {
    switch (plant.kind) {
    case PlantKind::Median:
    case PlantKind::Grass:
    case PlantKind::Field:
    case PlantKind::Bush:
        return false;
    default:
        return true;
    }
}

// Whoever drives on the kerb lane sees a board from 45 m on, whatever stands beside the road.
TEST(Tiles, NothingStandsBeforeABoard) {
    constexpr float fromEdge = 3.0f; // metres to a driver in that lane
    for (const TilePlan& plan : GetPlans()) {
        for (const BoardSpot& board : plan.boards) {
            const auto hides = [&](Vector3 thing, float reach) {
                const Vector3 away = board.rotation.Inverse() * (thing - board.position);
                const float sight = -(fromEdge + 1.5f) * away.z / 45; // the road is on the left of the board
                return away.z > 0.5f && away.z < 45 && std::fabs(away.x - sight) < reach;
            };
            SCOPED_TRACE(plan.description.name + ": " + std::string(engine::ToText(board.kind)) + " at " +
                         std::to_string(board.position.x) + ", " + std::to_string(board.position.z));
            for (const PlantSpot& plant : plan.plants) {
                EXPECT_FALSE(board.kind != BoardKind::Milestone && IsTree(plant) && hides(plant.position, 3))
                    << "behind a tree at " << plant.position.x << ", " << plant.position.z;
            }
            for (const BoardSpot& other : plan.boards) {
                const bool isLarge = other.kind == BoardKind::CityAhead || other.kind == BoardKind::Town;
                EXPECT_FALSE(isLarge && hides(other.position, 2))
                    << "behind another board at " << other.position.x << ", " << other.position.z;
            }
        }
    }
}

// It would stand between the pumps, and whoever drives by on the road looks past it.
TEST(Tiles, NoBoardStandsInAYard) {
    constexpr float least = 5.0f; // metres to the middle of a lane there
    for (const TilePlan& plan : GetPlans()) {
        for (const BoardSpot& board : plan.boards) {
            const auto isThere = [&](const LaneWaypoint& lane) {
                return lane.isServiceLane && Distance(lane.position, board.position) < least;
            };
            EXPECT_TRUE(std::ranges::none_of(plan.lanes.waypoints, isThere))
                << plan.description.name << ": " << engine::ToText(board.kind) << " at " << board.position.x << ", "
                << board.position.z;
        }
    }
}

// As that of a depot, below which buses are parked.
TEST(Tiles, NothingGrowsThroughARoofBehindAYard) {
    for (const TilePlan& plan : GetPlans()) {
        for (const PlannedForecourt& court : plan.forecourts) {
            const BuildingSlot& hall = court.building;
            for (const PlantSpot& plant : plan.plants) {
                const Vector3 place = hall.rotation.Inverse() * (plant.position - hall.position);
                EXPECT_FALSE(std::fabs(place.x) < 0.5f * static_cast<float>(hall.width) &&
                             std::fabs(place.z) < 0.5f * static_cast<float>(hall.depth))
                    << plan.description.name << ": " << engine::ToText(plant.kind) << " in "
                    << engine::ToText(court.kind) << " at " << plant.position.x << ", " << plant.position.z;
            }
        }
    }
}

TEST(Tiles, ALimitHoldsFromItsSignOn) {
    constexpr float beside = 12.0f; // metres from a sign to both lanes that it is for
    for (const TilePlan& plan : GetPlans()) {
        for (const BoardSpot& sign : plan.boards) {
            if (sign.kind != BoardKind::SpeedLimit) {
                continue;
            }
            const auto findLimit = [&](float from, float to) { // metres behind it
                const auto isThere = [&](const LaneWaypoint& lane) {
                    const Vector3 seen = sign.rotation.Inverse() * (lane.position - sign.position);
                    const bool isForThem = Dot(lane.forward, sign.rotation * Vector3{0, 0, 1}) < 0;
                    return isForThem && !lane.isServiceLane && std::fabs(seen.x) < beside && -seen.z > from &&
                           -seen.z < to;
                };
                const auto found = std::ranges::find_if(plan.lanes.waypoints, isThere);
                return found == plan.lanes.waypoints.end() ? 0 : found->speedLimit;
            };
            SCOPED_TRACE(plan.description.name + ": " + std::to_string(sign.speedLimit) + " at " +
                         std::to_string(sign.position.x) + ", " + std::to_string(sign.position.z));
            EXPECT_NE(findLimit(-12, -1), sign.speedLimit);
            EXPECT_EQ(findLimit(1, 12), sign.speedLimit);
        }
    }
}

// Nor where a road comes from another tile, which may have other limits.
TEST(Tiles, NoLimitBeginsWithoutASign) {
    constexpr float reach = 20.0f; // metres
    for (const TilePlan& plan : GetPlans()) {
        const auto hasSign = [&plan](const LaneWaypoint& lane) {
            return std::ranges::any_of(plan.boards, [&lane](const BoardSpot& board) {
                return board.kind == BoardKind::SpeedLimit && board.speedLimit == lane.speedLimit &&
                       Distance(board.position, lane.position) < reach;
            });
        };
        const auto check = [&](const LaneWaypoint& lane) {
            EXPECT_TRUE(hasSign(lane)) << plan.description.name << ": " << lane.speedLimit << " at " << lane.position.x
                                       << ", " << lane.position.z;
        };
        for (const PlannedExit& exit : plan.exits) {
            check(plan.lanes.At(exit.in.at(1)));
        }
        const auto isOfRoad = [](const LaneWaypoint& lane) {
            return !lane.isServiceLane && !lane.isTurn && !lane.isNarrow;
        };
        for (const LaneLink& link : plan.lanes.links) {
            const LaneWaypoint &from = plan.lanes.At(link.from), &to = plan.lanes.At(link.to);
            if (isOfRoad(from) && isOfRoad(to) && !link.isLaneChange && from.speedLimit != to.speedLimit) {
                check(to);
            }
        }
    }
}

// What its template holds stays: boards, poles, rails.
TEST(Tiles, AHighwayIsFurnishedAnewForEachPlace) {
    const auto getPlaces = [](const auto& spots) {
        std::vector<Vector3> places;
        for (const auto& spot : spots) {
            places.push_back(spot.position);
        }
        return places;
    };
    for (const TilePlan& plan : GetPlans()) {
        if (plan.roads.empty() || !plan.IsOpenRoad()) {
            continue;
        }
        SCOPED_TRACE(plan.description.name);
        const TilePlan other = Refurnish(plan, 987, 1);
        EXPECT_EQ(getPlaces(other.boards), getPlaces(plan.boards));
        EXPECT_EQ(getPlaces(other.poles), getPlaces(plan.poles));
        EXPECT_EQ(other.rails.size(), plan.rails.size());
        EXPECT_NE(getPlaces(other.plants), getPlaces(plan.plants));
        EXPECT_NE(getPlaces(other.waysides), getPlaces(plan.waysides));
        EXPECT_EQ(getPlaces(Refurnish(other, 987, 1).plants), getPlaces(other.plants));
    }
}

TEST(Tiles, NoHighwayBeginsWithAShelterOrALayBy) {
    for (const TilePlan& plan : GetPlans()) {
        const auto getPassed = [&](Vector3 place, const Quaternion& rotation) {
            const TileCurve& curve = plan.GetRoad(0).curve;
            const float at = curve.Find(FromAbove(place)).distance;
            const bool isForward =
                Dot(rotation * Vector3::Forward(), plan.LookAlong(0, at, 1) * Vector3::Forward()) > 0;
            return isForward ? at : curve.GetLength() - at;
        };
        for (const PlannedShelter& shelter : plan.shelters) {
            EXPECT_GT(getPassed(shelter.position, shelter.rotation), 190) << plan.description.name;
        }
        for (const PlannedLayBy& layBy : plan.layBys) {
            EXPECT_GT(getPassed(layBy.position, layBy.rotation), 190) << plan.description.name;
        }
    }
}

// From the road before it and behind it, past houses and crowns.
TEST(Tiles, DriversSeeTheSightOfAHighway) {
    int seen = 0;
    for (const char* name : {"highway", "bend", "toll-road", "rest"}) {
        for (const std::uint64_t seed : {3, 44, 555, 6666}) {
            const TilePlan plan = Refurnish(MakeTilePlan(*FindTile(name)), seed, 2);
            const auto sight = std::ranges::find(plan.waysides, WaysideKind::Sight, &WaysideSpot::kind);
            if (sight == plan.waysides.end()) {
                continue;
            }
            ++seen;
            const engine::Vector2 place = FromAbove(sight->position);
            const float middle = plan.GetRoad(0).curve.Find(place).distance;
            for (const float away : {-110.0f, -70.0f, 70.0f, 110.0f}) {
                const engine::Vector2 eye = plan.GetRoad(0).curve.At(middle + away).place;
                const engine::Vector2 way = (place - eye).Normalized();
                const auto isBetween = [&](Vector3 thing, float reach) {
                    const engine::Vector2 to = FromAbove(thing) - eye;
                    const float ahead = Dot(to, way);
                    return ahead > 0 && ahead < Distance(eye, place) - sight->room &&
                           (to - way * ahead).Length() < reach;
                };
                EXPECT_TRUE(
                    std::ranges::none_of(plan.slots, [&](const auto& each) { return isBetween(each.position, 5); }))
                    << name << " " << seed << " " << away;
                EXPECT_TRUE(std::ranges::none_of(
                    plan.plants, [&](const PlantSpot& each) { return IsTree(each) && isBetween(each.position, 3); }))
                    << name << " " << seed << " " << away;
            }
        }
    }
    EXPECT_GT(seen, 12) << "most of them have one";
}

TEST(Tiles, RoadsThatCannotBeBuiltAreRefusedByName) {
    const engine::Vector2 bottom{0, -tileReach}, top{0, tileReach};
    const std::map<std::string, TileDescription> faults = {
        {"a bend too wide", {.name = "broken", .roads = {{.course = {{bottom}, {{300, 0}, 2000}, {top}}}}}},
        {"an end in a field", {.name = "broken", .roads = {{.course = {{bottom}, {{0, 100}}}}}}},
        {"an exit beside the middle",
         {.name = "broken", .roads = {{.course = {{{20, -tileReach}}, {{20, tileReach}}}}}}},
        {"a slanting crossing",
         {.name = "broken",
          .roads = {{.course = {{bottom}, {top}}}, {.course = {{{-tileReach, 0}}, {{0, 60}, 800}, {{tileReach, 0}}}}},
          .crossings = {{0, 1}}}}};
    for (const auto& [fault, description] : faults) {
        try {
            MakeTilePlan(description);
            ADD_FAILURE() << fault << " was let through";
        } catch (const std::invalid_argument& refusal) {
            EXPECT_NE(std::string(refusal.what()).find("\"broken\""), std::string::npos) << refusal.what();
        }
    }
}

} // namespace
} // namespace world
