// What vehicles drive to or past beside the road: yards with their bays, toll plazas, places for events.

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <cmath>
#include <optional>

namespace world {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int yardLimit = 15, slipLimit = 30; // km/h
constexpr float slabHeight = 0.165f;
constexpr float rowSpacing = 4.0f; // metres between the waypoints of a yard's lanes

// Sideways between lanes without a jump of the steering wheel.
float Shift(float share) {
    const float t = engine::Clamp01(share);
    return t * t * t * (t * (6 * t - 15) + 10);
}

void AddIslands(TilePlan& plan, const TileForecourt& court) {
    const auto add = [&](float reach, const std::array<float, 2>& across, bool isPlatform) {
        const float a = court.side * across[0], b = court.side * across[1];
        plan.islands.push_back(
            {court.road, court.middle - reach, court.middle + reach, std::min(a, b), std::max(a, b), isPlatform});
    };
    add(court.platform * 0.5f + 8, yard::separator, false);
    add(court.platform * 0.5f, yard::platform, true);
}

PlannedBay MakeBay(const TilePlan& plan, int waypoint) {
    const LaneWaypoint& place = plan.lanes.At(waypoint);
    PlannedBay bay{place.position, Quaternion::LookRotation(place.forward), waypoint, {}};
    bay.waitingPlace = place.position + bay.rotation * Vector3{-2.4f, slabHeight, 4.6f};
    return bay;
}

// If there is one in that row of the yard's lane. Rows count in the way of travel from the yard's middle.
void AddBay(const TilePlan& plan, PlannedForecourt& planned, int row, bool isOuterLane, int waypoint) {
    static_assert(yard::bay == 2 * rowSpacing && yard::wash == 6 * rowSpacing && yard::repair == -6 * rowSpacing);
    if (std::abs(row) == 2) {
        planned.bays.push_back(MakeBay(plan, waypoint));
    } else if (std::abs(row) == 6 && planned.kind == ForecourtKind::FuelStation && isOuterLane == (row > 0)) {
        (isOuterLane ? planned.washBay : planned.repairBay) = MakeBay(plan, waypoint);
    }
}

// From the kerb lane through the yard and back into it. `along` counts in the way of travel from the yard's middle.
void LayYardLane(TilePlan& plan, const TileForecourt& court, PlannedForecourt& planned, float target) {
    const float way = court.side < 0 ? 1.0f : -1.0f;
    const float reach = court.platform * 0.5f + yard::taper - 2;
    const PlannedRoad& road = plan.GetRoad(court.road);
    const auto getKerbLane = [&](float along) { return road.GetLane(court.middle + way * along, 1); };
    const auto getAside = [&](float along) { // metres from the kerb lane
        const float share = (reach - std::fabs(along)) / (yard::taper - 4);
        return (target - getKerbLane(along)) * Shift(share);
    };
    const auto placeAt = [&](float along) {
        return road.curve.At(court.middle + way * along).Beside(court.side * (getKerbLane(along) + getAside(along)));
    };
    // Whoever joins the road may drive as fast as those on it, and nobody who passes the yard is nearer to a slower
    // lane.
    const auto getLimit = [&](float along) {
        constexpr float besideRoad = 5.0f; // metres from the kerb lane
        const bool isAtPlatform = std::fabs(along) < court.platform * 0.5f + rowSpacing;
        const bool isAmongPassengers = isAtPlatform && court.kind != ForecourtKind::Depot;
        const int roadLimit = plan.lanes.At(along < 0 ? planned.entry : planned.exit).speedLimit;
        return isAmongPassengers ? yardLimit : getAside(along) < besideRoad ? roadLimit : slipLimit;
    };
    int last = planned.entry;
    const int rows = engine::CeilToInt(reach / rowSpacing) - 1;
    for (int row = -rows; row <= rows; ++row) {
        const float along = static_cast<float>(row) * rowSpacing;
        const Vector2 forward = (placeAt(along + 0.5f) - placeAt(along - 0.5f)).Normalized();
        const int id = AddWaypoint(plan, placeAt(along), forward, getLimit(along));
        plan.lanes.waypoints.back().isServiceLane = true;
        plan.lanes.links.push_back({last, id});
        last = id;
        AddBay(plan, planned, row, target == yard::lanes[1], id);
    }
    plan.lanes.links.push_back({last, planned.exit});
}

} // namespace

void PlanForecourts(TilePlan& plan, const LaneChains& chains) {
    for (const TileForecourt& court : plan.description.forecourts) {
        AddIslands(plan, court);
        const int way = court.side < 0 ? 1 : -1;
        const auto sign = static_cast<float>(way);
        const float reach = court.platform * 0.5f + yard::taper - 2;
        PlannedForecourt planned{.kind = court.kind,
                                 .road = court.road,
                                 .side = court.side,
                                 .middle = court.middle,
                                 .platform = court.platform};
        planned.position =
            plan.Beside(court.road, court.middle, court.side * (yard::platform[0] + yard::platform[1]) * 0.5f);
        planned.rotation = plan.LookAlong(court.road, court.middle, sign);
        planned.entry = chains.Find({court.road, way, 1}, court.middle - sign * reach);
        planned.exit = chains.Find({court.road, way, 1}, court.middle + sign * reach);
        for (float lane : yard::lanes) {
            LayYardLane(plan, court, planned, lane);
        }
        BuildingSlot& building = planned.building;
        building.width = GetYardKind(court.kind).building[0];
        building.depth = GetYardKind(court.kind).building[1];
        const float away = yard::edge + yard::apron + static_cast<float>(building.depth) * 0.5f;
        building.position = plan.Beside(court.road, court.middle, court.side * away);
        building.rotation = planned.rotation * Quaternion::Euler(0, 90, 0);
        plan.forecourts.push_back(std::move(planned));
    }
}

void PlanTolls(TilePlan& plan, const LaneChains& chains) {
    for (const TileToll& toll : plan.description.tolls) {
        PlannedToll planned{plan.Beside(toll.road, toll.at, 0), plan.LookAlong(toll.road, toll.at, 1), {}};
        for (int way : {1, -1}) {
            for (int lane : {0, 1}) {
                const auto sign = static_cast<float>(way);
                const int waypoint = chains.Find({toll.road, way, lane}, toll.at - sign * 4);
                const LaneWaypoint& stop = plan.lanes.At(waypoint);
                const float booth = lane == 0 ? 0.0f : trunkSection.GetEdge() - 0.6f;
                planned.lanes.push_back(
                    {stop.position, stop.forward, plan.Beside(toll.road, toll.at, -sign * booth), waypoint});
            }
        }
        plan.tolls.push_back(std::move(planned));
    }
}

void PlanEventPlaces(TilePlan& plan, const LaneChains& chains) {
    constexpr float spacing = 140.0f, length = 24.0f;
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        const PlannedRoad& planned = plan.GetRoad(road);
        for (int way : {1, -1}) {
            const auto sign = static_cast<float>(way);
            for (float at = spacing * 0.5f; at < planned.curve.GetLength() - 60; at += spacing) {
                const auto isShoulderFree = [&](float place) {
                    return plan.GetEdge(road, place, -sign) < planned.road.section.GetEdge() + 0.01f;
                };
                const bool isAtToll = std::any_of(
                    plan.description.tolls.begin(), plan.description.tolls.end(),
                    [&](const TileToll& toll) { return toll.road == road && std::fabs(toll.at - at) < 70; });
                if (!planned.road.section.IsDivided() || plan.IsInTown(road, at) || planned.IsCut(at, 70) || isAtToll ||
                    planned.GetNarrowness(at - length) + planned.GetNarrowness(at + length) > 0 ||
                    plan.IsOnBridge(road, at, 50) || std::fabs(planned.curve.At(at).curvature) > 1 / 250.0f ||
                    !isShoulderFree(at - length) || !isShoulderFree(at + length)) {
                    continue;
                }
                const float across = planned.road.section.GetEdge() - 1.2f;
                plan.eventPlaces.push_back({.position = plan.Beside(road, at, -sign * across),
                                            .rotation = plan.LookAlong(road, at, sign),
                                            .length = length,
                                            .waypoint = chains.Find({road, way, 1}, at),
                                            .road = road,
                                            .at = at,
                                            .way = sign});
            }
        }
    }
}

// One of this way that fits, on which nothing else happens then. Which one it is differs from tile to tile, and it is
// none of the first ones: tiles would begin alike.
template <class Fits>
static std::optional<PlannedEventPlace> TakeShoulder(TilePlan& plan, float way, Fits fits) {
    constexpr float beginning = 200.0f; // metres
    std::vector<std::size_t> fitting;
    for (std::size_t i = 0; i < plan.eventPlaces.size(); ++i) {
        const PlannedEventPlace& place = plan.eventPlaces[i];
        const float passed = way > 0 ? place.at : plan.GetRoad(place.road).curve.GetLength() - place.at;
        if (place.way == way && passed > beginning && fits(place)) {
            fitting.push_back(i);
        }
    }
    if (fitting.empty()) {
        return std::nullopt;
    }
    const std::size_t chosen = fitting[(plan.description.seed + (way > 0 ? 0 : 1)) % fitting.size()];
    const PlannedEventPlace shoulder = plan.eventPlaces[chosen];
    plan.eventPlaces.erase(plan.eventPlaces.begin() + static_cast<std::ptrdiff_t>(chosen));
    return shoulder;
}

// Seen along the traffic. The front door of the bus opens onto the pavement.
static PlannedShelter MakeShelter(const TilePlan& plan, const PlannedEventPlace& shoulder) {
    constexpr float busAside = 0.35f, pavementAside = -3.95f, pavementAhead = 3.0f;
    const auto at = [&](float across, float along) {
        const Vector3 place = shoulder.position + shoulder.rotation * Vector3{across, 0, along};
        return Vector3{place.x, plan.GetRoadHeight(FromAbove(shoulder.position)), place.z};
    };
    return {at(busAside, 0), shoulder.rotation, at(pavementAside, pavementAhead)};
}

// Boards of the road stand elsewhere, and people have some way to walk from the next stand.
static bool HasRoomForShelter(const PlannedRoad& road, float at) {
    constexpr float room = 24.0f;
    const float length = road.curve.GetLength();
    const std::array boards{110.0f, 210.0f, length * 0.62f, length - 110.0f};
    return std::ranges::none_of(boards, [at](float board) { return std::fabs(board - at) < room; });
}

// One for each way that has room.
void PlanShelters(TilePlan& plan) {
    if (plan.description.type != TerrainType::Highway) {
        return;
    }
    for (const float way : {1.0f, -1.0f}) {
        const auto hasRoom = [&plan](const PlannedEventPlace& shoulder) {
            return HasRoomForShelter(plan.GetRoad(shoulder.road), shoulder.at);
        };
        if (const std::optional<PlannedEventPlace> shoulder = TakeShoulder(plan, way, hasRoom)) {
            plan.shelters.push_back(MakeShelter(plan, *shoulder));
        }
    }
}

// With nothing beside the road for some way.
static bool HasRoomForLayBy(const TilePlan& plan, const PlannedEventPlace& shoulder) {
    constexpr float toYard = 120.0f, toShore = 30.0f, away = 8.0f; // metres
    const PlannedRoad& road = plan.GetRoad(shoulder.road);
    const Vector2 place =
        FromAbove(plan.Beside(shoulder.road, shoulder.at, -shoulder.way * (trunkSection.GetEdge() + away)));
    return HasRoomForShelter(road, shoulder.at) && std::fabs(road.curve.At(shoulder.at).curvature) < 1 / 350.0f &&
           plan.GetShoreDistance(place) > toShore &&
           std::ranges::none_of(plan.forecourts, [&](const PlannedForecourt& court) {
               return court.side == -shoulder.way && std::fabs(court.middle - shoulder.at) < toYard;
           });
}

// One for each way that has room.
void PlanLayBys(TilePlan& plan) {
    if (!plan.IsOpenRoad() || !plan.reliefs.empty() || plan.description.woods > 0) {
        return;
    }
    for (const float way : {1.0f, -1.0f}) {
        const auto hasRoom = [&plan](const PlannedEventPlace& shoulder) { return HasRoomForLayBy(plan, shoulder); };
        if (const std::optional<PlannedEventPlace> shoulder = TakeShoulder(plan, way, hasRoom)) {
            plan.layBys.push_back(
                {plan.Beside(shoulder->road, shoulder->at, -way * trunkSection.GetEdge()), shoulder->rotation});
        }
    }
}

} // namespace world
