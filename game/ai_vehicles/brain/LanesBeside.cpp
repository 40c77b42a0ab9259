/*
 * Finds what lies beside a waypoint by position and direction alone, without asking for links of
 * the graph. Both public functions pass their search to a cache of their own, which runs it only
 * for a place it doesn't hold yet and otherwise hands back the earlier result. A change of the
 * graph's version empties a cache at its next use. Searches that found nothing are kept as well,
 * so they aren't repeated either.
 */
#include "game/ai_vehicles/brain/LanesBeside.h"

#include "game/ai_vehicles/brain/Directions.h"

#include <cmath>
#include <map>
#include <utility>

namespace ai_vehicles {

using engine::Vector3;
using traffic::LaneSide;
using traffic::noWaypoint;

namespace {

constexpr float laneWidth = 3.5f;
constexpr float lanePlaces = 12.0f; // metres between waypoints of a lane at most

// What was found for each place of a road graph.
template <class Place, class Found>
class FoundOnce {
public:
    template <class Search>
    const Found& Get(const traffic::IPathQueryService& roads, const Place& place, Search&& search) {
        // Waypoint numbers and positions may differ in another graph, so old results have to go
        // before the lookup.
        if (_version != roads.GetGraphVersion()) {
            _version = roads.GetGraphVersion();
            _found.clear();
        }
        const auto [found, isNew] = _found.try_emplace(place);
        if (isNew) {
            found->second = search();
        }
        return found->second;
    }

private:
    int _version = -1;
    std::map<Place, Found> _found;
};

int SearchLevelLane(const traffic::IPathQueryService& roads, int waypoint, LaneSide side) {
    const traffic::RuntimeWaypoint* own = roads.TryGetWaypoint(waypoint);
    if (!own) {
        return noWaypoint;
    }
    const Vector3 forward = own->GetForward(), right = RightOf(forward);
    const Vector3 place = own->worldPosition + right * (laneWidth * SignOf(side));
    std::vector<int> near;
    roads.GetWaypointsInRadius(place, lanePlaces, near, {.typeMask = own->waypointType});
    int found = noWaypoint;
    float nearest = engine::infinity;
    for (const int each : near) {
        const traffic::RuntimeWaypoint& other = *roads.TryGetWaypoint(each);
        const Vector3 way = other.worldPosition - place;
        // Parallel to within about 11 degrees and less than 1 m off sideways: with a lane width of
        // 3.5 m, lanes between 2.5 and 4.5 m away fit. Of several in a row the nearest wins.
        if (Dot(other.GetForward(), forward) > 0.98f && std::abs(Dot(way, right)) < 1 && way.Length() < nearest) {
            nearest = way.Length();
            found = each;
        }
    }
    return found;
}

float SearchOncomingWidth(const traffic::IPathQueryService& roads, int waypoint) {
    constexpr float gap = 0.3f; // metres between both halves: more is a median
    const traffic::RuntimeWaypoint* own = roads.TryGetWaypoint(waypoint);
    if (!own || own->halfWidthRight <= 0) {
        return 0;
    }
    const Vector3 forward = own->GetForward(), right = RightOf(forward);
    // The middle of the other half, if that is as wide as this one. It only centres the search;
    // the check below uses the real widths.
    const Vector3 place = own->worldPosition + right * (2 * own->halfWidthRight);
    std::vector<int> near;
    roads.GetWaypointsInRadius(place, lanePlaces, near, {.typeMask = own->waypointType});
    float width = 0;
    float nearest = engine::infinity;
    for (const int each : near) {
        const traffic::RuntimeWaypoint& other = *roads.TryGetWaypoint(each);
        const Vector3 way = other.worldPosition - own->worldPosition;
        // The other lane looks the opposite way, so its right side faces this one. Half widths of
        // 1.75 m each and middles 3.5 m apart leave 0; 4 m apart leave 0.5, which is too much.
        const float between = Dot(way, right) - own->halfWidthRight - other.halfWidthRight;
        if (Dot(other.GetForward(), forward) < -0.95f && std::abs(between) < gap && way.Length() < nearest) {
            nearest = way.Length();
            width = other.halfWidthRight + other.halfWidthLeft;
        }
    }
    return width;
}

} // namespace

int FindLevelLane(const traffic::IPathQueryService& roads, int waypoint, LaneSide side) {
    static FoundOnce<std::pair<int, LaneSide>, int> lanes;
    return lanes.Get(roads, {waypoint, side}, [&] { return SearchLevelLane(roads, waypoint, side); });
}

float FindOncomingWidth(const traffic::IPathQueryService& roads, int waypoint) {
    static FoundOnce<int, float> widths;
    return widths.Get(roads, waypoint, [&] { return SearchOncomingWidth(roads, waypoint); });
}

} // namespace ai_vehicles
