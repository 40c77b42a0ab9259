#include "game/world/tiles/TilePlan.h"

#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <cmath>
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

} // namespace

TilePlan MakeTilePlan(const TileDescription& description) {
    try {
        TilePlan plan;
        plan.description = description;
        for (const TileRoad& road : description.roads) {
            plan.roads.push_back({TileCurve(road.course), road, {}, {}, {}});
        }
        PlanJunctions(plan);
        PlanPaint(plan);
        const LaneChains chains = PlanLanes(plan);
        PlanExits(plan);
        PlanForecourts(plan, chains);
        PlanTolls(plan, chains);
        PlanEventPlaces(plan, chains);
        MeasureClearances(plan);
        PlanKerbs(plan);
        PlanWalks(plan);
        TakenGround taken;
        PlanSlots(plan, taken);
        PlanRoadsides(plan, taken);
        PlanPlants(plan, taken);
        return plan;
    } catch (const std::invalid_argument& fault) {
        throw std::invalid_argument("Tile \"" + description.name + "\" can't be built: " + fault.what());
    }
}

bool TileDescription::HasForecourt(ForecourtKind kind) const {
    return std::any_of(forecourts.begin(), forecourts.end(), [&](const auto& court) { return court.kind == kind; });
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
    std::sort(gaps.begin(), gaps.end());
    std::vector<std::pair<float, float>> medians;
    float from = 0;
    for (const auto& [gapStart, gapEnd] : gaps) {
        medians.push_back({from, gapStart});
        from = gapEnd;
    }
    return medians;
}

const PlannedExit* TilePlan::FindExit(TerrainMergeDirection side) const {
    const auto exit = std::find_if(exits.begin(), exits.end(), [&](const PlannedExit& e) { return e.side == side; });
    return exit == exits.end() ? nullptr : &*exit;
}

float TilePlan::GetEdge(int road, float distance, float side) const {
    float edge = GetRoad(road).road.section.GetEdge();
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

Quaternion TilePlan::LookAlong(int road, float distance, float way) const {
    const Vector2 forward = GetRoad(road).curve.At(distance).forward * way;
    return Quaternion::LookRotation({forward.x, 0, forward.y});
}

} // namespace world
