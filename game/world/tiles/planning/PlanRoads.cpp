// Where roads cross, meet and leave the tile, and what is painted on them.

#include "engine/maths/Maths.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <cmath>
#include <stdexcept>

namespace world {

using engine::Vector2;

namespace {

constexpr float rowLength = 4.0f; // metres of road between corners of its surface

float ToEdge(Vector2 place) { return tileReach - std::max(std::fabs(place.x), std::fabs(place.y)); }

void CutOut(TilePlan& plan, int road, float from, float to) {
    plan.roads[static_cast<std::size_t>(road)].cuts.push_back({from, to});
}

void PlanCrossing(TilePlan& plan, const TileCrossing& crossing) {
    const TileCurve& first = plan.GetRoad(crossing.first).curve;
    const TileCurve& second = plan.GetRoad(crossing.second).curve;
    float at = 0, nearest = engine::infinity;
    for (float distance = 0; distance < first.GetLength(); distance += 0.5f) {
        const float away = std::fabs(second.Find(first.At(distance).place).across);
        if (away < nearest) {
            nearest = away;
            at = distance;
        }
    }
    const float other = second.Find(first.At(at).place).distance;
    if (nearest > 0.5f || std::fabs(Dot(first.At(at).forward, second.At(other).forward)) > 0.01f) {
        throw std::invalid_argument("roads must cross at a right angle.");
    }
    const float reach = trunkSection.GetEdge() + crossingCorner;
    plan.crossings.push_back({{crossing.first, crossing.second}, {at, other}, reach});
    CutOut(plan, crossing.first, at - reach, at + reach);
    CutOut(plan, crossing.second, other - reach, other + reach);
}

// The divided road on whose middle line a street ends.
void PlanMouth(TilePlan& plan, int street, bool isAtEnd) {
    const TileCurve& curve = plan.GetRoad(street).curve;
    const float length = curve.GetLength();
    const CurvePoint end = curve.At(isAtEnd ? length : 0);
    if (ToEdge(end.place) < 0.1f) {
        return;
    }
    for (int trunk = 0; trunk < static_cast<int>(plan.roads.size()); ++trunk) {
        const PlannedRoad& road = plan.GetRoad(trunk);
        const TileCurve::Place place = road.curve.Find(end.place);
        if (trunk == street || std::fabs(place.across) > 0.1f || !road.road.section.IsDivided()) {
            continue;
        }
        const Vector2 out = isAtEnd ? end.forward * -1 : end.forward;
        const float side = engine::Sign(Dot(out, road.curve.At(place.distance).right));
        const float halfWidth = plan.GetRoad(street).road.section.GetEdge();
        const float depth = road.road.section.GetEdge() + mouthCorner;
        plan.mouths.push_back({street, isAtEnd, trunk, place.distance, side, halfWidth});
        isAtEnd ? CutOut(plan, street, length - depth, length) : CutOut(plan, street, 0, depth);
        for (float shift : {-halfWidth - mouthCorner, 0.0f, halfWidth + mouthCorner}) {
            plan.roads[static_cast<std::size_t>(trunk)].rows.insert(place.distance + shift);
        }
        return;
    }
    throw std::invalid_argument("a road ends neither on the tile's edge nor on a divided road.");
}

} // namespace

void PlanJunctions(TilePlan& plan) {
    for (const TileCrossing& crossing : plan.description.crossings) {
        PlanCrossing(plan, crossing);
    }
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        PlanMouth(plan, road, false);
        PlanMouth(plan, road, true);
    }
}

void PlanExits(TilePlan& plan) {
    constexpr Vector2 sides[] = {{0, tileReach}, {tileReach, 0}, {0, -tileReach}, {-tileReach, 0}};
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        const TileCurve& curve = plan.GetRoad(road).curve;
        for (const bool isAtEnd : {false, true}) {
            const CurvePoint end = curve.At(isAtEnd ? curve.GetLength() : 0);
            if (ToEdge(end.place) > 0.1f) {
                continue;
            }
            int side = 0;
            while (side < 4 && engine::Distance(end.place, sides[side]) > 0.05f) {
                ++side;
            }
            if (side == 4 || std::fabs(Dot(end.forward, sides[side])) < tileReach * 0.9999f) {
                throw std::invalid_argument("a road must leave in the middle of a side, at a right angle.");
            }
            PlannedExit exit{.side = static_cast<TerrainMergeDirection>(side), .road = road, .isAtEnd = isAtEnd};
            exit.position = {end.place.x, 0, end.place.y};
            for (const LaneConnector& connector : plan.lanes.connectors) {
                if (engine::Distance(plan.lanes.At(connector.waypoint).position, exit.position) <
                    trunkSection.GetEdge()) {
                    (connector.leaves ? exit.out : exit.in).push_back(connector.waypoint);
                }
            }
            plan.exits.push_back(std::move(exit));
        }
    }
}

// --- Paint ---

namespace {

constexpr float stopLine = 0.4f; // metres

void PaintApproaches(PlannedRoad& road, float at, float reach) {
    for (float way : {1.0f, -1.0f}) { // of those who come
        const auto add = [&](float near, float far, RoadPaint paint, float side) {
            const float a = at - way * (reach + near), b = at - way * (reach + far);
            road.paint.push_back({std::min(a, b), std::max(a, b), paint, side});
        };
        add(0, 1.5f, RoadPaint::Bare, 0);
        add(1.5f, 5.5f, RoadPaint::Crossing, 0);
        add(5.5f, stopBack, RoadPaint::Bare, -way);
        add(stopBack, stopBack + stopLine, RoadPaint::StopAll, -way);
        add(stopBack + stopLine, stopBack + 8, RoadPaint::Solid, -way);
        add(stopBack + 8, stopBack + 13, RoadPaint::Arrows, -way);
        add(stopBack + 13, stopBack + 50, RoadPaint::Solid, -way);
    }
}

void PaintMouth(TilePlan& plan, const PlannedMouth& mouth) {
    const float reach = mouth.halfWidth + mouthCorner;
    plan.roads[static_cast<std::size_t>(mouth.trunk)].paint.push_back(
        {mouth.at - reach, mouth.at + reach, RoadPaint::OpenEdge, mouth.side});
    PlannedRoad& street = plan.roads[static_cast<std::size_t>(mouth.street)];
    const float depth = trunkSection.GetEdge() + mouthCorner + 0.6f;
    const float end = street.curve.GetLength() - depth;
    street.paint.push_back(mouth.isAtEnd ? PaintedStretch{end - stopLine, end, RoadPaint::StopLeft, 0}
                                         : PaintedStretch{depth, depth + stopLine, RoadPaint::StopRight, 0});
}

void PaintYard(PlannedRoad& road, const TileForecourt& court) {
    const float half = court.platform * 0.5f + yard::taper;
    const float from = court.middle - half, to = court.middle + half;
    road.paint.push_back({from, from + yard::opening, RoadPaint::OpenEdge, court.side});
    road.paint.push_back({to - yard::opening, to, RoadPaint::OpenEdge, court.side});
    road.paint.push_back({from + yard::opening, to - yard::opening, RoadPaint::YardEdge, court.side});
}

void PlanRows(PlannedRoad& road) {
    const float length = road.curve.GetLength();
    const int count = engine::RoundToInt(length / rowLength);
    constexpr float sharp = 1 / 120.0f;
    constexpr int finer = 4;
    for (int i = 0; i < count * finer; ++i) {
        const float row = length * static_cast<float>(i) / static_cast<float>(count * finer);
        // Or lines would show corners where the road bends or grows wider.
        if (i % finer == 0 || std::fabs(road.curve.At(row).curvature) > sharp) {
            road.rows.insert(row);
        }
    }
    road.rows.insert(length);
    for (const PaintedStretch& stretch : road.paint) {
        road.rows.insert({stretch.from, stretch.to});
    }
    for (const auto& [from, to] : road.cuts) {
        road.rows.insert({from, to});
    }
}

} // namespace

void PlanPaint(TilePlan& plan) {
    for (PlannedRoad& road : plan.roads) { // where two paints lie on each other, the first one is seen
        for (float at : road.road.zebras) {
            road.paint.push_back({at - 2, at + 2, RoadPaint::Crossing, 0});
        }
    }
    for (const PlannedCrossing& crossing : plan.crossings) {
        for (std::size_t i : {0u, 1u}) {
            PaintApproaches(plan.roads[static_cast<std::size_t>(crossing.roads[i])], crossing.at[i], crossing.reach);
        }
    }
    for (const PlannedMouth& mouth : plan.mouths) {
        PaintMouth(plan, mouth);
    }
    for (const TileForecourt& court : plan.description.forecourts) {
        PaintYard(plan.roads.at(static_cast<std::size_t>(court.road)), court);
    }
    for (const TileToll& toll : plan.description.tolls) {
        PlannedRoad& road = plan.roads.at(static_cast<std::size_t>(toll.road));
        road.paint.push_back({toll.at - 40, toll.at - 4, RoadPaint::Solid, -1});
        road.paint.push_back({toll.at - 4, toll.at - 4 + stopLine, RoadPaint::StopAll, -1});
        road.paint.push_back({toll.at + 4 - stopLine, toll.at + 4, RoadPaint::StopAll, 1});
        road.paint.push_back({toll.at + 4, toll.at + 40, RoadPaint::Solid, 1});
    }
    for (PlannedRoad& road : plan.roads) {
        if (const auto [from, to] = road.GetNarrows(); to > 0) { // nobody overtakes there
            road.paint.push_back({from + TileRoad::taper, to - TileRoad::taper, RoadPaint::Solid, 0});
        }
        PlanRows(road);
    }
}

} // namespace world
