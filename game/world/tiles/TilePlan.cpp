#include "game/world/tiles/TilePlan.h"

#include "engine/core/Format.h"
#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <stdexcept>

namespace world {

using engine::Quaternion;
using engine::Vector2;

namespace {

// Rows of clearances, see TilePlan.
void MeasureClearances(TilePlan& plan) {
    constexpr std::size_t size = clearanceRows;
    plan.clearances.resize(size * size);
    engine::ParallelFor(size, 4, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first * size; i < end * size; ++i) {
            plan.clearances[i] = plan.GetClearance({static_cast<float>(i % size) * clearanceStep - tileReach,
                                                    static_cast<float>(i / size) * clearanceStep - tileReach});
        }
    });
}

// Throws for what names a road that the tile doesn't have.
void CheckRoadNumbers(const TileDescription& tile) {
    const auto check = [&](std::string_view what, std::size_t number, int road) {
        if (road < 0 || road >= static_cast<int>(tile.roads.size())) {
            throw std::invalid_argument(
                engine::Format("{0} {1} lies on road {2}, which isn't there", what, number, road));
        }
    };
    for (std::size_t i = 0; i < tile.crossings.size(); ++i) {
        check("crossing", i, tile.crossings[i].first);
        check("crossing", i, tile.crossings[i].second);
    }
    for (std::size_t i = 0; i < tile.forecourts.size(); ++i) {
        check("forecourt", i, tile.forecourts[i].road);
    }
    for (std::size_t i = 0; i < tile.tolls.size(); ++i) {
        check("toll", i, tile.tolls[i].road);
    }
}

// What the tile's template holds comes first and without chance: it is the same with every seed.
void Furnish(TilePlan& plan) {
    TakenGround taken;
    TakeWatersAndLandmarks(plan, taken);
    PlanFixtures(plan, taken);
    PlanLorries(plan, taken);
    PlanSights(plan, taken);
    PlanSlots(plan, taken);
    PlanRoadsides(plan, taken);
    PlanWaysides(plan, taken);
    PlanPlants(plan, taken);
}

} // namespace

TilePlan Refurnish(TilePlan plan, std::uint64_t seed, float growth) {
    plan.description.seed = seed;
    plan.description.growth = growth;
    static_cast<TileFurniture&>(plan) = {};
    Furnish(plan);
    return plan;
}

TilePlan MakeTilePlan(const TileDescription& description) {
    try {
        CheckRoadNumbers(description);
        TilePlan plan;
        plan.description = description;
        for (const TileRoad& road : description.roads) {
            plan.roads.push_back({TileCurve(road.course), road, {}, {}, {}});
        }
        for (TileForecourt& court : plan.description.forecourts) {
            court.middle += court.middle < 0 ? plan.GetRoad(court.road).curve.GetLength() : 0.0f;
        }
        PlanRelief(plan);
        PlanBridges(plan);
        PlanJunctions(plan);
        PlanPaint(plan);
        const LaneChains chains = PlanLanes(plan);
        PlanExits(plan);
        PlanForecourts(plan, chains);
        PlanTolls(plan, chains);
        PlanEventPlaces(plan, chains);
        PlanShelters(plan);
        PlanLayBys(plan);
        MeasureClearances(plan);
        PlanKerbs(plan);
        PlanWalks(plan);
        Furnish(plan);
        return plan;
    } catch (const std::invalid_argument& fault) {
        throw std::invalid_argument("Tile \"" + description.name + "\" can't be built: " + fault.what());
    }
}

bool TileDescription::HasForecourt(ForecourtKind kind) const {
    return std::any_of(forecourts.begin(), forecourts.end(), [&](const auto& court) { return court.kind == kind; });
}

bool TileDescription::HasTempleTower() const {
    return std::ranges::any_of(landmarks, [](const TileLandmark& landmark) {
        return landmark.kind == LandmarkKind::TempleTower || landmark.kind == LandmarkKind::WaterTemple;
    });
}

bool TileDescription::FitsInto(TerrainPresetType landscape) const {
    return landscapes.empty() ? landscape != TerrainPresetType::Hill_Station
                              : std::ranges::find(landscapes, landscape) != landscapes.end();
}

std::pair<float, float> PlannedRoad::GetNarrows() const {
    return road.narrowAfter > 0 ? std::pair{road.narrowAfter, curve.GetLength() - road.narrowBefore}
                                : std::pair{0.0f, 0.0f};
}

float PlannedRoad::GetNarrowness(float distance) const {
    const auto [from, to] = GetNarrows();
    return to > 0 ? engine::SmoothStep(0, 1, std::min(distance - from, to - distance) / TileRoad::taper) : 0.0f;
}

// Metres by which each lane of a narrow road is wider in a bend, so that two buses pass each other in a hairpin. It
// grows from before the bend on: its lines would have corners where the road begins to turn.
static float GetWidening(const PlannedRoad& road, float distance) {
    constexpr float share = 22.0f, most = 1.2f, step = 6.0f;
    constexpr int steps = 2;
    float sum = 0.0f, weights = 0.0f;
    for (int i = -steps; i <= steps; ++i) {
        const auto weight = static_cast<float>(steps + 1 - std::abs(i));
        const float curvature = road.curve.At(distance + step * static_cast<float>(i)).curvature;
        sum += weight * std::min(most, share * std::fabs(curvature));
        weights += weight;
    }
    return sum / weights;
}

float PlannedRoad::GetLane(float distance, int lane) const {
    const float narrowness = GetNarrowness(distance), wide = road.section.GetLane(lane);
    return narrowness == 0
               ? wide
               : engine::Lerp(wide, road.section.laneWidth * 0.5f + GetWidening(*this, distance), narrowness);
}

float PlannedRoad::GetEdge(float distance) const {
    const float narrowness = GetNarrowness(distance), wide = road.section.GetEdge();
    return narrowness == 0 ? wide
                           : engine::Lerp(wide, TileRoad::narrowEdge + 2 * GetWidening(*this, distance), narrowness);
}

bool PlannedRoad::HasLane(float distance, int lane) const {
    constexpr float most = 0.2f;
    return lane > 0 || GetNarrowness(distance) < most;
}

bool PlannedRoad::IsCut(float distance, float reach) const {
    return std::any_of(cuts.begin(), cuts.end(),
                       [&](const auto& cut) { return distance > cut.first - reach && distance < cut.second + reach; });
}

std::vector<std::pair<float, float>> PlannedRoad::GetMedians() const {
    constexpr float forWalkers = 6.0f, zebra = 2.6f;
    const float length = curve.GetLength();
    std::vector<std::pair<float, float>> gaps{{length, length}};
    for (const auto& [from, to] : cuts) {
        gaps.push_back({from - forWalkers, to + forWalkers});
    }
    for (float at : road.zebras) {
        gaps.push_back({at - zebra, at + zebra});
    }
    if (const auto narrows = GetNarrows(); narrows.second > 0) {
        gaps.push_back(narrows);
    }
    std::sort(gaps.begin(), gaps.end());
    std::vector<std::pair<float, float>> medians;
    float from = 0;
    for (const auto& [gapStart, gapEnd] : gaps) {
        if (gapStart > from) {
            medians.push_back({from, gapStart});
        }
        from = std::max(from, gapEnd);
    }
    return medians;
}

const PlannedExit* TilePlan::FindExit(TerrainMergeDirection side) const {
    const auto exit = std::find_if(exits.begin(), exits.end(), [&](const PlannedExit& e) { return e.side == side; });
    return exit == exits.end() ? nullptr : &*exit;
}

// Slower among houses, and towards a toll plaza.
std::vector<LimitSign> TilePlan::GetLimitSigns(int index, float way) const {
    constexpr float inside = 1.0f;                          // metres from the tile's edge
    constexpr float nearEdge = 170.0f;                      // the same; a limit would end as soon as it was read
    constexpr float beforeTown = 38.0f, behindTown = 14.0f; // metres
    const PlannedRoad& road = GetRoad(index);
    const float length = road.curve.GetLength();
    const auto along = [=](float driven) { return way > 0 ? driven : length - driven; }; // and back
    std::vector<LimitSign> signs{{along(inside), road.road.speedLimit}};
    const auto add = [&](float driven, int limit) {
        if (driven < nearEdge) {
            signs.front().limit = limit;
        } else if (driven < length - nearEdge) { // else the next tile has a sign
            signs.push_back({along(driven), limit});
        }
    };
    if (road.road.townTo > 0) {
        const auto [from, to] = std::minmax({along(road.road.townFrom), along(road.road.townTo)});
        add(from - beforeTown, road.road.townLimit);
        add(to + behindTown, road.road.speedLimit);
    }
    for (const TileToll& toll : description.tolls) {
        if (toll.road == index) {
            add(along(toll.at) - 130.0f, 50);
            add(along(toll.at) - 50.0f, 30);
            add(along(toll.at) + 50.0f, road.road.speedLimit);
        }
    }
    return signs;
}

float TilePlan::GetEdge(int road, float distance, float side) const {
    float edge = GetRoad(road).GetEdge(distance);
    for (const TileForecourt& court : description.forecourts) {
        if (court.road == road && court.side == side) {
            const float inside = court.platform * 0.5f + yard::taper - std::fabs(distance - court.middle);
            edge = std::max(edge, engine::SmoothStep(edge, yard::edge, inside / yard::opening));
        }
    }
    return edge;
}

bool TilePlan::IsInTown(int road, float distance) const {
    const TileRoad& record = GetRoad(road).road;
    return !record.section.IsDivided() || (distance >= record.townFrom && distance <= record.townTo);
}

bool TilePlan::IsInTown(Vector2 place) const {
    float least = engine::infinity;
    bool isInTown = false;
    for (int index = 0; index < static_cast<int>(roads.size()); ++index) {
        const TileCurve& curve = GetRoad(index).curve;
        const float distance = curve.Find(place).distance;
        if (const float away = Distance(curve.At(distance).place, place); away < least) {
            least = away;
            isInTown = IsInTown(index, distance);
        }
    }
    return isInTown;
}

bool TilePlan::IsOnBridge(int road, float distance, float reach) const {
    return std::ranges::any_of(bridges, [&](const PlannedBridge& bridge) {
        return bridge.road == road && distance > bridge.from - reach && distance < bridge.to + reach;
    });
}

bool TilePlan::IsUnderBridge(Vector2 place) const {
    return std::ranges::any_of(bridges, [&](const PlannedBridge& bridge) {
        const TileCurve::Place seen = GetRoad(bridge.road).curve.Find(place);
        return seen.distance > bridge.from && seen.distance < bridge.to && std::fabs(seen.across) < 20;
    });
}

engine::Vector3 TilePlan::InYard(const PlannedForecourt& court, float along, float across) const {
    return Beside(court.road, court.middle - court.side * along, court.side * across);
}

bool TilePlan::IsTrodden(Vector2 place, float reach) const {
    const auto isOn = [&](engine::Vector3 edge, Quaternion rotation, Vector2 size) {
        constexpr float belowAsphalt = 2.0f;
        const engine::Vector3 away = rotation.Inverse() * (engine::Vector3{place.x, edge.y, place.y} - edge);
        return std::fabs(away.z) < size.y * 0.5f + reach && -away.x > -belowAsphalt && -away.x < size.x + reach;
    };
    return std::ranges::any_of(
               layBys, [&](const PlannedLayBy& each) { return isOn(each.position, each.rotation, each.size); }) ||
           std::ranges::any_of(forecourts, [&](const PlannedForecourt& court) {
               const engine::Vector3 toEdge{yard::middle - yard::edge, 0, 0};
               return GetYardKind(court.kind).hasLorries &&
                      isOn(court.position + court.rotation * toEdge, court.rotation, yard::trodden);
           });
}

Quaternion TilePlan::LookThrough(const PlannedForecourt& court, float along) const {
    return LookAlong(court.road, court.middle - court.side * along, -court.side);
}

Quaternion TilePlan::LookAlong(int road, float distance, float way) const {
    const Vector2 forward = GetRoad(road).curve.At(distance).forward * way;
    return Quaternion::LookRotation({forward.x, 0, forward.y});
}

} // namespace world
