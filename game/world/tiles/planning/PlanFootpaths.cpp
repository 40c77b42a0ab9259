// Kerbs, chained into whole paths, and where people walk.

#include "engine/maths/Maths.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float walkLine = 1.5f; // metres from the kerb's edge

// A quarter circle.
EdgePath MakeArc(const TilePlan& plan, Vector2 center, Vector2 from, Vector2 to) {
    EdgePath path;
    constexpr int steps = 10;
    for (int step = 0; step <= steps; ++step) {
        const float angle = 0.5f * engine::pi * static_cast<float>(step) / steps;
        path.push_back(plan.Lift(center + (from - center) * std::cos(angle) + (to - center) * std::sin(angle)));
    }
    return path;
}

void AddCrossingCorners(const TilePlan& plan, const PlannedCrossing& crossing, std::vector<EdgePath>& pieces) {
    const CurvePoint middle = plan.GetRoad(crossing.roads[0]).curve.At(crossing.at[0]);
    const float near = crossing.reach - crossingCorner;
    for (float along : {-1.0f, 1.0f}) {
        for (float across : {-1.0f, 1.0f}) {
            const Vector2 f = middle.forward * along, r = middle.right * across;
            const Vector2 onFirst = middle.place + f * crossing.reach + r * near;
            const Vector2 onSecond = middle.place + f * near + r * crossing.reach;
            const Vector2 center = middle.place + (f + r) * crossing.reach;
            pieces.push_back(along * across < 0 ? MakeArc(plan, center, onFirst, onSecond)
                                                : MakeArc(plan, center, onSecond, onFirst));
        }
    }
}

void AddMouthCorners(const TilePlan& plan, const PlannedMouth& mouth, std::vector<EdgePath>& pieces) {
    const CurvePoint middle = plan.GetRoad(mouth.trunk).curve.At(mouth.at);
    const Vector2 out = middle.right * mouth.side;
    for (float way : {-1.0f, 1.0f}) { // first into the street, then out of it
        const Vector2 along = middle.forward * (way * mouth.side);
        const Vector2 center =
            middle.place + along * (mouth.halfWidth + mouthCorner) + out * (trunkSection.GetEdge() + mouthCorner);
        const Vector2 onTrunk = center - out * mouthCorner, onStreet = center - along * mouthCorner;
        pieces.push_back(way < 0 ? MakeArc(plan, center, onTrunk, onStreet) : MakeArc(plan, center, onStreet, onTrunk));
    }
}

// One side of a road, with gaps where something meets it.
void AddRoadside(const TilePlan& plan, int index, float side, std::vector<EdgePath>& pieces) {
    const PlannedRoad& road = plan.GetRoad(index);
    const bool isStreet = !road.road.section.IsDivided();
    float from = isStreet ? 0 : road.road.townFrom;
    const float end = isStreet ? road.curve.GetLength() : road.road.townTo;
    std::vector<std::pair<float, float>> gaps = road.cuts;
    for (const PlannedMouth& mouth : plan.mouths) {
        if (mouth.trunk == index && mouth.side == side) {
            const float reach = mouth.halfWidth + mouthCorner;
            gaps.push_back({mouth.at - reach, mouth.at + reach});
        }
    }
    gaps.push_back({end, end});
    std::sort(gaps.begin(), gaps.end());
    for (const auto& [gapStart, gapEnd] : gaps) {
        if (gapStart - from > 1) {
            std::vector<float> places{from};
            std::copy_if(road.rows.begin(), road.rows.end(), std::back_inserter(places),
                         [&](float row) { return row > from + 0.5f && row < gapStart - 0.5f; });
            places.push_back(gapStart);
            EdgePath path;
            for (float place : places) {
                path.push_back(plan.Beside(index, place, side * plan.GetEdge(index, place, side)));
            }
            if (side < 0) {
                std::reverse(path.begin(), path.end());
            }
            pieces.push_back(std::move(path));
        }
        from = std::max(from, gapEnd);
    }
}

bool DoMeet(Vector3 a, Vector3 b) { return engine::Distance(a, b) < 0.1f; }

// What meets becomes one path, so that footpaths have no gaps.
std::vector<EdgePath> Chain(std::vector<EdgePath> pieces) {
    std::vector<EdgePath> chains;
    while (!pieces.empty()) {
        EdgePath path = std::move(pieces.back());
        pieces.pop_back();
        for (std::size_t i = 0; i < pieces.size();) {
            if (DoMeet(path.back(), pieces[i].front())) {
                path.insert(path.end(), pieces[i].begin() + 1, pieces[i].end());
            } else if (DoMeet(path.front(), pieces[i].back())) {
                pieces[i].insert(pieces[i].end(), path.begin() + 1, path.end());
                path = std::move(pieces[i]);
            } else {
                ++i;
                continue;
            }
            pieces.erase(pieces.begin() + static_cast<std::ptrdiff_t>(i));
            i = 0;
        }
        chains.push_back(std::move(path));
    }
    return chains;
}

} // namespace

void PlanKerbs(TilePlan& plan) {
    std::vector<EdgePath> pieces;
    for (const PlannedCrossing& crossing : plan.crossings) {
        AddCrossingCorners(plan, crossing, pieces);
    }
    for (const PlannedMouth& mouth : plan.mouths) {
        AddMouthCorners(plan, mouth, pieces);
    }
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        AddRoadside(plan, road, -1, pieces);
        AddRoadside(plan, road, 1, pieces);
    }
    plan.kerbs = Chain(std::move(pieces));
}

// --- Walks ---

namespace {

void Link(LaneNet& walks, int a, int b) {
    walks.links.push_back({a, b});
    walks.links.push_back({b, a});
}

void FollowKerb(LaneNet& walks, const EdgePath& path) {
    const int first = static_cast<int>(walks.waypoints.size());
    const bool isClosed = DoMeet(path.front(), path.back());
    const std::size_t end = path.size() - (isClosed ? 1 : 0);
    for (std::size_t i = 0; i < end; i += 2) {
        const Vector3 forward = (path[std::min(i + 1, path.size() - 1)] - path[i == 0 ? 0 : i - 1]).Normalized();
        const Vector3 place = path[i] + Cross(Vector3::Up(), forward) * walkLine + Vector3{0, footpathHeight, 0};
        walks.waypoints.push_back({.position = place,
                                   .forward = forward,
                                   .speedLimit = 5,
                                   .roomLeft = 1.0f,
                                   .roomRight = 1.0f,
                                   .isSpawnPoint = true});
        const int id = static_cast<int>(walks.waypoints.size()) - 1;
        if (i > 0) {
            Link(walks, id - 1, id);
        }
    }
    if (isClosed) {
        Link(walks, static_cast<int>(walks.waypoints.size()) - 1, first);
    }
}

int FindNearest(const LaneNet& walks, Vector3 place) {
    const auto nearest = std::min_element(
        walks.waypoints.begin(), walks.waypoints.end(), [&](const LaneWaypoint& a, const LaneWaypoint& b) {
            return (a.position - place).SquareLength() < (b.position - place).SquareLength();
        });
    return static_cast<int>(nearest - walks.waypoints.begin());
}

void AddZebra(TilePlan& plan, int road, float distance, int crossing, int phase) {
    const float reach = plan.GetEdge(road, distance, 1) + walkLine;
    const int from = FindNearest(plan.walks, plan.Beside(road, distance, -reach));
    const int to = FindNearest(plan.walks, plan.Beside(road, distance, reach));
    Link(plan.walks, from, to);
    for (const int kerb : {from, to}) {
        plan.walks.waypoints[static_cast<std::size_t>(kerb)].isCrossing = true;
    }
    plan.zebras.push_back({plan.walks.At(from).position, plan.walks.At(to).position, crossing, phase});
}

// A line of places to stand; returns the first one.
int AddLine(LaneNet& walks, const PlannedForecourt& court, float across, float height) {
    constexpr int count = 5;
    const int first = static_cast<int>(walks.waypoints.size());
    for (int i = 0; i < count; ++i) {
        const float along = court.platform * (static_cast<float>(i) / (count - 1) - 0.5f) * 0.9f;
        const engine::Vector3 place = court.position + court.rotation * Vector3{-across, height, along};
        walks.waypoints.push_back({.position = place,
                                   .forward = court.rotation * Vector3::Forward(),
                                   .speedLimit = 5,
                                   .roomLeft = 1.0f,
                                   .roomRight = 1.0f,
                                   .isServiceLane = true});
        if (i > 0) {
            Link(walks, first + i - 1, first + i);
        }
    }
    return first;
}

// The platform, reached over the outer lane from the footpath, or from in front of the building where there is none.
void AddPlatform(TilePlan& plan, const PlannedForecourt& court) {
    const float toKerb = yard::edge + walkLine - (yard::platform[0] + yard::platform[1]) * 0.5f;
    const Vector3 behind = court.position + court.rotation * Vector3{-toKerb, 0, 0};
    const bool hasFootpath = !plan.walks.waypoints.empty() &&
                             engine::Distance(plan.walks.At(FindNearest(plan.walks, behind)).position, behind) < 8;
    const int kerb = hasFootpath ? -1 : AddLine(plan.walks, court, toKerb, 0.05f);
    const int platform = AddLine(plan.walks, court, 0, footpathHeight);
    for (int end : {0, 4}) {
        const Vector3 place = plan.walks.At(platform + end).position + court.rotation * Vector3{-toKerb, 0, 0};
        // The nearest of those that were there before the platform.
        LaneNet before;
        before.waypoints.assign(plan.walks.waypoints.begin(), plan.walks.waypoints.begin() + platform);
        Link(plan.walks, platform + end, kerb >= 0 ? kerb + end : FindNearest(before, place));
    }
}

} // namespace

void PlanWalks(TilePlan& plan) {
    for (const EdgePath& path : plan.kerbs) {
        FollowKerb(plan.walks, path);
    }
    constexpr float zebra = 3.5f; // metres from the crossing's end to its middle
    for (int i = 0; i < static_cast<int>(plan.crossings.size()); ++i) {
        const PlannedCrossing& crossing = plan.crossings[static_cast<std::size_t>(i)];
        for (std::size_t road : {0u, 1u}) {
            const int phase = 2 * static_cast<int>(road); // of those who come with the road's course
            AddZebra(plan, crossing.roads[road], crossing.at[road] - crossing.reach - zebra, i, phase);
            AddZebra(plan, crossing.roads[road], crossing.at[road] + crossing.reach + zebra, i, phase + 1);
        }
    }
    for (const PlannedMouth& mouth : plan.mouths) {
        const float depth = trunkSection.GetEdge() + mouthCorner + 3;
        const float length = plan.GetRoad(mouth.street).curve.GetLength();
        AddZebra(plan, mouth.street, mouth.isAtEnd ? length - depth : depth, -1, -1);
    }
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        for (float at : plan.GetRoad(road).road.zebras) {
            AddZebra(plan, road, at, -1, -1);
            plan.zebras.back().takesTurns = true;
        }
    }
    for (const PlannedForecourt& court : plan.forecourts) {
        AddPlatform(plan, court);
    }
}

} // namespace world
