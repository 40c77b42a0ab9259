#include "game/world/tiles/LaneNet.h"

#include <algorithm>
#include <cmath>
#include <queue>

namespace world {

using engine::Vector3;

int LaneNet::Add(const LaneNet& other, Vector3 position, engine::Quaternion rotation) {
    const int first = static_cast<int>(waypoints.size());
    for (LaneWaypoint waypoint : other.waypoints) {
        waypoint.position = position + rotation * waypoint.position;
        waypoint.forward = rotation * waypoint.forward;
        waypoints.push_back(waypoint);
    }
    for (const LaneLink& link : other.links) {
        links.push_back({link.from + first, link.to + first, link.isLaneChange});
    }
    for (const LaneConnector& connector : other.connectors) {
        connectors.push_back({connector.waypoint + first, connector.leaves});
    }
    return first;
}

LaneNet::JoinReport LaneNet::JoinConnectors() {
    constexpr float reach = 1.5f;
    JoinReport report;
    for (const LaneConnector& end : connectors) {
        if (!end.leaves) {
            continue;
        }
        const LaneWaypoint& out = At(end.waypoint);
        const LaneConnector* nearest = nullptr;
        float shortest = reach;
        for (const LaneConnector& start : connectors) {
            const float distance = Distance(out.position, At(start.waypoint).position);
            if (!start.leaves && distance < shortest) {
                shortest = distance;
                nearest = &start;
            }
        }
        if (!nearest) {
            ++report.unjoined;
            continue;
        }
        const LaneWaypoint& in = At(nearest->waypoint);
        const Vector3 way = in.position - out.position;
        links.push_back({end.waypoint, nearest->waypoint});
        ++report.joins;
        report.widestGap = std::max(report.widestGap, shortest);
        report.widestShift = std::max(report.widestShift, (way - out.forward * Dot(way, out.forward)).Length());
        report.sharpestKink =
            std::max(report.sharpestKink,
                     std::acos(engine::Clamp(Dot(out.forward, in.forward), -1.0f, 1.0f)) * engine::radiansToDegrees);
    }
    return report;
}

std::vector<int> LaneNet::FindWay(int from, int to) const {
    std::vector<std::vector<std::pair<int, float>>> next(waypoints.size());
    for (const LaneLink& link : links) {
        if (At(link.to).isNarrow) {
            continue;
        }
        constexpr float laneChange = 20.0f, yard = 300.0f; // metres that one drives further to do without
        const bool entersYard = At(link.to).isServiceLane && !At(link.from).isServiceLane;
        const float length = Distance(At(link.from).position, At(link.to).position);
        next[static_cast<std::size_t>(link.from)].push_back(
            {link.to, length + (link.isLaneChange ? laneChange : 0.0f) + (entersYard ? yard : 0.0f)});
    }
    std::vector<float> cost(waypoints.size(), engine::infinity);
    std::vector<int> before(waypoints.size(), -1);
    std::priority_queue<std::pair<float, int>, std::vector<std::pair<float, int>>, std::greater<>> open;
    cost[static_cast<std::size_t>(from)] = 0;
    open.push({0, from});
    while (!open.empty()) {
        const auto [distance, place] = open.top();
        open.pop();
        if (place == to) {
            break;
        }
        if (distance > cost[static_cast<std::size_t>(place)]) {
            continue;
        }
        for (const auto& [target, length] : next[static_cast<std::size_t>(place)]) {
            if (distance + length < cost[static_cast<std::size_t>(target)]) {
                cost[static_cast<std::size_t>(target)] = distance + length;
                before[static_cast<std::size_t>(target)] = place;
                open.push({distance + length, target});
            }
        }
    }
    std::vector<int> way;
    if (cost[static_cast<std::size_t>(to)] < engine::infinity) {
        for (int place = to; place >= 0; place = before[static_cast<std::size_t>(place)]) {
            way.push_back(place);
        }
        std::reverse(way.begin(), way.end());
    }
    return way;
}

} // namespace world
