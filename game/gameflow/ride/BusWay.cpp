#include "game/gameflow/ride/BusWay.h"

#include "engine/maths/Flat.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>
#include <functional>
#include <span>

using namespace engine;
using traffic::IPathQueryService;

namespace gameflow {

static Ref<IPathQueryService> GetRoads() { return traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery(); }

static constexpr float farthestLane = 30.0f; // metres

int FindLane(Vector3 place) {
    int waypoint = traffic::noWaypoint;
    return GetRoads()->TryGetNearestWaypoint(place, farthestLane, waypoint, traffic::WaypointType::Vehicle)
               ? waypoint
               : traffic::noWaypoint;
}

// Nearest first.
static std::vector<int> FindLanesAhead(Vector3 place, Vector3 forward, float reach = 6.0f) {
    constexpr float leastAlike = 0.5f;
    const Ref<IPathQueryService> roads = GetRoads();
    std::vector<int> lanes;
    roads->GetWaypointsInRadius(place, reach, lanes, {.typeMask = traffic::WaypointType::Vehicle});
    std::erase_if(lanes,
                  [&](int lane) { return Dot(roads->TryGetWaypoint(lane)->GetForward(), forward) < leastAlike; });
    std::ranges::sort(lanes, {}, [&](int lane) { return Distance(roads->TryGetWaypoint(lane)->worldPosition, place); });
    return lanes;
}

int FindLane(Vector3 place, Vector3 forward) {
    const std::vector<int> lanes = FindLanesAhead(place, forward);
    return lanes.empty() ? FindLane(place) : lanes.front();
}

int FindLaneTowards(Vector3 place, int destination) {
    const int nearest = FindLane(place);
    const traffic::RuntimeWaypoint* lane = GetRoads()->TryGetWaypoint(nearest);
    if (!lane) {
        return nearest;
    }
    const std::vector<int> others = FindLanesAhead(place, -lane->GetForward(), farthestLane);
    return !others.empty() &&
                   BusWay::Find(others.front(), destination).length < BusWay::Find(nearest, destination).length
               ? others.front()
               : nearest;
}

bool IsAgainstTraffic(Vector3 place, Vector3 forward) {
    constexpr float onRoad = 6.0f; // metres from a lane's nearest waypoint
    constexpr float mostAlike = -0.7f;
    const Ref<IPathQueryService> roads = GetRoads();
    const int nearest = FindLane(place);
    const traffic::RuntimeWaypoint* lane = roads->TryGetWaypoint(nearest);
    return lane && Distance(lane->worldPosition, place) < onRoad && Dot(lane->GetForward(), forward) < mostAlike &&
           !IsInYard(*roads, nearest) && FindLanesAhead(place, forward).empty();
}

bool IsBendAhead(Vector3 place, Vector3 forward, float side) {
    constexpr float ahead = 30.0f; // metres
    constexpr float least = 8.0f;  // degrees; at speed that already takes much of the wheel
    if (!traffic::RuntimePathMergeSystem::TryGetInstance()) {
        return false;
    }
    const Ref<IPathQueryService> roads = GetRoads();
    const auto system = traffic::WaypointSystemRegistry::Get("Vehicle");
    const int junction = system->TagBit("JunctionStart") | system->TagBit("JunctionEnd");
    const traffic::RuntimeWaypoint* const first = roads->TryGetWaypoint(FindLane(place, forward));
    const traffic::RuntimeWaypoint* lane = first;
    for (float way = 0.0f; lane && way < ahead;) {
        const std::vector<traffic::RuntimeWaypointEdge>* edges = roads->TryGetEdges(lane->globalId);
        if (!edges || edges->size() != 1 || (lane->tags & junction) != 0) {
            return false; // others have to know where he goes
        }
        const traffic::RuntimeWaypoint* next = roads->TryGetWaypoint(edges->front().toGlobalId);
        way += next ? Distance(next->worldPosition, lane->worldPosition) : ahead;
        lane = next;
    }
    return lane && SignedAngle(first->GetForward(), lane->GetForward(), Vector3::Up()) * side > least;
}

bool IsInTheWay(Vector3 place) {
    constexpr float halfLorry = 2.0f; // metres, with its mirrors
    const traffic::RuntimeWaypoint* lane = GetRoads()->TryGetWaypoint(FindLane(place));
    return lane && Flat(ProjectOnPlane(place - lane->worldPosition, lane->GetForward())).Length() < halfLorry;
}

void PullOntoLane(Vector3& place, Quaternion& rotation) {
    constexpr float onShoulder = 5.5f; // metres from a lane's nearest waypoint
    const Vector3 forward = rotation * Vector3::Forward();
    const traffic::RuntimeWaypoint* nearest = GetRoads()->TryGetWaypoint(FindLane(place));
    if (!nearest || (Distance(nearest->worldPosition, place) <= onShoulder && !IsAgainstTraffic(place, forward))) {
        return;
    }
    const std::vector<int> ahead = FindLanesAhead(place, forward, farthestLane);
    const traffic::RuntimeWaypoint& lane = ahead.empty() ? *nearest : *GetRoads()->TryGetWaypoint(ahead.front());
    place = lane.worldPosition;
    rotation = Quaternion::LookRotation(lane.GetForward());
}

Vector3 BusWay::GetPlace(float distance) const {
    for (std::size_t i = 1; i < places.size(); ++i) {
        const float step = Distance(places[i - 1], places[i]);
        if (distance < step) {
            return places[i - 1] + (places[i] - places[i - 1]) * (distance / step);
        }
        distance -= step;
    }
    return places.back();
}

float BusWay::GetDistanceTo(Vector3 place) const {
    float nearest = infinity;
    for (std::size_t i = 1; i < places.size(); ++i) {
        const Vector3 step = places[i] - places[i - 1];
        const float share = Clamp01(Dot(place - places[i - 1], step) / std::max(step.SquareLength(), 0.01f));
        nearest = std::min(nearest, Distance(place, places[i - 1] + step * share));
    }
    return nearest;
}

BusWay BusWay::Find(int from, int to) {
    const Ref<IPathQueryService> roads = GetRoads();
    const int openToBuses = traffic::WaypointSystemRegistry::Get("Vehicle")->TagBit("Gps");
    std::vector<traffic::RoutePathStep> steps;
    BusWay way;
    if (!roads->TryGetWaypoint(from) || !roads->TryGetWaypoint(to) ||
        !roads->TryFindPath(from, to, steps,
                            {.includeLaneChanges = true,
                             .blockedTags = 0,
                             .allowedTags = openToBuses,
                             .avoidedTags = traffic::GetYardTag()})) {
        way.length = infinity;
        return way;
    }
    for (const traffic::RoutePathStep& step : steps) {
        const Vector3 place = roads->TryGetWaypoint(step.globalId)->worldPosition;
        way.length += way.places.empty() ? 0.0f : Distance(way.places.back(), place);
        way.places.push_back(place);
    }
    return way;
}

// From the first of these lanes that leads there.
static BusWay FindFromAny(std::span<const int> lanes, int to) {
    constexpr std::size_t most = 5;
    for (const int lane : lanes.first(std::min(most, lanes.size()))) {
        if (BusWay way = BusWay::Find(lane, to); way.length < infinity) {
            return way;
        }
    }
    return {.places = {}, .length = infinity};
}

// A bus that passes a slip road doesn't turn into it, unless its way ends in that yard.
BusWay BusWay::FindAhead(Vector3 from, Vector3 forward, int to) {
    const Ref<IPathQueryService> roads = GetRoads();
    const auto isInYard = [&roads](int lane) { return IsInYard(*roads, lane); };
    std::vector<int> lanes = FindLanesAhead(from, forward);
    const std::span<const int> inYard = std::ranges::stable_partition(lanes, std::not_fn(isInYard));
    const BusWay onRoad = FindFromAny(std::span(lanes).first(lanes.size() - inYard.size()), to);
    if (onRoad.length < infinity && !isInYard(to)) {
        return onRoad;
    }
    const BusWay throughYard = FindFromAny(inYard, to);
    const bool staysThere =
        std::ranges::all_of(throughYard.places, [&](Vector3 place) { return isInYard(FindLane(place)); });
    if (throughYard.length < infinity && (staysThere || onRoad.length == infinity)) {
        return throughYard;
    }
    return onRoad.length < infinity ? onRoad : Find(FindLane(from), to);
}

} // namespace gameflow
