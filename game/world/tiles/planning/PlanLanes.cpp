// Lanes with their waypoints, the turns between them, and stop lines.

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace world {

using engine::Vector2;
using engine::Vector3;

int LaneChains::Find(const LaneKey& key, float distance) const {
    const Chain& chain = _chains.at(key);
    return std::min_element(chain.begin(), chain.end(),
                            [&](const Link& a, const Link& b) {
                                return std::fabs(a.distance - distance) < std::fabs(b.distance - distance);
                            })
        ->waypoint;
}

int AddWaypoint(TilePlan& plan, Vector2 place, Vector2 forward, int speedLimit) {
    const float slope = (plan.GetRoadHeight(place + forward) - plan.GetRoadHeight(place - forward)) * 0.5f;
    plan.lanes.waypoints.push_back({plan.Lift(place), Vector3{forward.x, slope, forward.y}.Normalized(), speedLimit});
    return static_cast<int>(plan.lanes.waypoints.size()) - 1;
}

namespace {

constexpr int turnLimit = 20; // km/h
constexpr float laneChange = 20.0f;

class LanePlanner {
public:
    explicit LanePlanner(TilePlan& plan) : _plan(plan) {}

    LaneChains Plan() {
        for (int i = 0; i < static_cast<int>(_plan.crossings.size()); ++i) {
            PlanCrossing(i);
        }
        for (const PlannedMouth& mouth : _plan.mouths) {
            PlanMouth(mouth);
        }
        for (const TileForecourt& court : _plan.description.forecourts) {
            PlanYardEnds(court);
        }
        for (const TileToll& toll : _plan.description.tolls) {
            PlanTollStops(toll);
        }
        for (int road = 0; road < static_cast<int>(_plan.roads.size()); ++road) {
            for (int way : {1, -1}) {
                for (int lane = 0; lane < _plan.GetRoad(road).road.section.lanes; ++lane) {
                    LayLane({road, way, lane});
                }
            }
        }
        for (const auto& [key, chain] : _chains.GetAll()) {
            AddLaneChanges(key, chain);
        }
        for (int road = 0; road < static_cast<int>(_plan.roads.size()); ++road) {
            JoinNarrowing(road);
        }
        for (const Turn& turn : _turns) {
            AddTurn(_chains.Find(turn.from, turn.leave), _chains.Find(turn.to, turn.enter));
        }
        for (const Stop& stop : _signals) {
            AddSignal(stop);
        }
        for (PlannedMouth& mouth : _plan.mouths) {
            const int out = mouth.isAtEnd ? 1 : -1; // towards the divided road
            const float depth = GetMouthDepth();
            const float end = _plan.GetRoad(mouth.street).curve.GetLength();
            mouth.giveWay = _chains.Find({mouth.street, out, 0}, mouth.isAtEnd ? end - depth : depth);
            mouth.before = _chains.Find({mouth.trunk, GetNearWay(mouth), 1}, mouth.at - GetMouthReach(mouth));
        }
        return std::move(_chains);
    }

private:
    struct Turn {
        LaneKey from;
        float leave;
        LaneKey to;
        float enter;
    };

    struct Stop {
        LaneKey lane;
        float at;
        int crossing;
        int phase;
    };

    static float GetMouthDepth() { return trunkSection.GetEdge() + mouthCorner + 2; }
    // Of the divided road's near side.
    static int GetNearWay(const PlannedMouth& mouth) { return mouth.side < 0 ? 1 : -1; }
    // Along that way, from the street's middle to where others turn off and in.
    static float GetMouthReach(const PlannedMouth& mouth) {
        return static_cast<float>(GetNearWay(mouth)) * (mouth.halfWidth + mouthCorner + 3);
    }

    void Join(const LaneKey& from, float leave, const LaneKey& to, float enter) {
        _turns.push_back({from, leave, to, enter});
        _places[from].insert(leave);
        _places[to].insert(enter);
    }

    // The kerb lane leads left or straight on, the fast one right or straight on. Each approach has its own phase.
    void PlanCrossing(int index) {
        const PlannedCrossing& crossing = _plan.crossings[static_cast<std::size_t>(index)];
        int phase = 0;
        for (std::size_t i : {0u, 1u}) {
            const int road = crossing.roads[i], other = crossing.roads[1 - i];
            const float at = crossing.at[i], otherAt = crossing.at[1 - i];
            const float isRight =
                Dot(_plan.GetRoad(other).curve.At(otherAt).forward, _plan.GetRoad(road).curve.At(at).right);
            for (int way : {1, -1}) {
                const auto sign = static_cast<float>(way);
                const int toRight = isRight * sign > 0 ? 1 : -1;
                const float leave = at - sign * crossing.reach;
                for (int lane : {0, 1}) {
                    const int turned = lane == 0 ? toRight : -toRight;
                    Join({road, way, lane}, leave, {road, way, lane}, at + sign * crossing.reach);
                    Join({road, way, lane}, leave, {other, turned, lane},
                         otherAt + static_cast<float>(turned) * crossing.reach);
                    _signals.push_back({{road, way, lane}, leave - sign * stopBack, index, phase});
                    _places[{road, way, lane}].insert(leave - sign * stopBack);
                }
                ++phase;
            }
        }
    }

    void PlanMouth(const PlannedMouth& mouth) {
        const int way = GetNearWay(mouth);
        const float reach = GetMouthReach(mouth);
        const float end = _plan.GetRoad(mouth.street).curve.GetLength();
        const float place = mouth.isAtEnd ? end - GetMouthDepth() : GetMouthDepth();
        const int in = mouth.isAtEnd ? -1 : 1; // away from the divided road
        Join({mouth.trunk, way, 1}, mouth.at - reach, {mouth.street, in, 0}, place);
        Join({mouth.street, -in, 0}, place, {mouth.trunk, way, 1}, mouth.at + reach);
    }

    void PlanYardEnds(const TileForecourt& court) {
        const float reach = court.platform * 0.5f + yard::taper - 2;
        for (float end : {-reach, reach}) {
            _places[{court.road, court.side < 0 ? 1 : -1, 1}].insert(court.middle + end);
        }
    }

    void PlanTollStops(const TileToll& toll) {
        for (int way : {1, -1}) {
            for (int lane : {0, 1}) {
                _places[{toll.road, way, lane}].insert(toll.at - static_cast<float>(way) * 4);
            }
        }
    }

    // That of the last sign which those who drive `way` have passed.
    static int GetSpeedLimit(const std::vector<LimitSign>& signs, float distance, float way) {
        int limit = signs.front().limit;
        for (const LimitSign& sign : signs) {
            limit = (distance - sign.distance) * way > 0 ? sign.limit : limit;
        }
        return limit;
    }

    void ChoosePlaces(const PlannedRoad& road, std::set<float>& places) const {
        const float length = road.curve.GetLength();
        constexpr float sharp = 1 / 120.0f;
        for (float at = 4; at<length - 3; at += std::fabs(road.curve.At(at).curvature)> sharp ? 4 : 8) {
            const auto after = places.lower_bound(at - 2);
            if (!road.IsCut(at, 0.1f) && (after == places.end() || *after > at + 2)) {
                places.insert(at);
            }
        }
    }

    void LayLane(const LaneKey& key) {
        const PlannedRoad& road = _plan.GetRoad(key.road);
        const RoadSection& section = road.road.section;
        const float length = road.curve.GetLength();
        std::set<float> places = _places[key];
        std::array<bool, 2> isExit{};
        for (std::size_t end : {0u, 1u}) {
            const Vector2 place = road.curve.At(end ? length : 0).place;
            isExit[end] = std::max(std::fabs(place.x), std::fabs(place.y)) > tileReach - 0.1f;
            if (isExit[end]) {
                places.insert(end ? length - connectorInset : connectorInset);
            }
        }
        ChoosePlaces(road, places);
        LaneChains::Chain& chain = _chains.Add(key);
        const auto way = static_cast<float>(key.way);
        const std::vector<LimitSign> signs = _plan.GetLimitSigns(key.road, way);
        for (float distance : places) {
            if (!road.HasLane(distance, key.lane)) {
                continue;
            }
            const auto placeAt = [&](float at) { return road.curve.At(at).Beside(-way * road.GetLane(at, key.lane)); };
            const Vector2 forward = (placeAt(distance + 0.5f) - placeAt(distance - 0.5f)).Normalized();
            const int id = AddWaypoint(_plan, placeAt(distance), forward * way, GetSpeedLimit(signs, distance, way));
            const float narrowness = road.GetNarrowness(distance), lane = road.GetLane(distance, key.lane);
            LaneWaypoint& waypoint = _plan.lanes.waypoints.back();
            waypoint.roomLeft = _plan.GetEdge(key.road, distance, -way) - lane;
            waypoint.roomRight =
                section.IsDivided() ? lane - section.median * (1 - narrowness) : section.laneWidth * 0.5f;
            waypoint.lane = key.lane;
            waypoint.isNarrow = !section.IsDivided();
            // One lane takes half as many as two beside each other: more of them would only creep.
            const std::size_t spacing = narrowness > 0 ? 6 : 3;
            waypoint.isSpawnPoint =
                key.lane == section.lanes - 1 && chain.size() % spacing == 1 && !road.IsCut(distance, 45);
            if (!chain.empty() && !road.IsCut((chain.back().distance + distance) * 0.5f) &&
                road.HasLane((chain.back().distance + distance) * 0.5f, key.lane)) {
                const int before = chain.back().waypoint;
                _plan.lanes.links.push_back(key.way > 0 ? LaneLink{before, id} : LaneLink{id, before});
            }
            chain.push_back({distance, id});
        }
        for (std::size_t end : {0u, 1u}) {
            if (isExit[end]) {
                const int waypoint = end ? chain.back().waypoint : chain.front().waypoint;
                _plan.lanes.connectors.push_back({waypoint, (key.way > 0) == (end == 1)});
            }
        }
    }

    // The fast lane ends in the other one, and begins again out of it.
    void JoinNarrowing(int index) {
        const PlannedRoad& road = _plan.GetRoad(index);
        const auto [from, to] = road.GetNarrows();
        const float middle = (from + to) * 0.5f;
        if (to == 0) {
            return;
        }
        for (int way : {1, -1}) {
            const LaneChains::Chain& fast = _chains.GetAll().at({index, way, 0});
            const auto after = std::ranges::find_if(fast, [&](const auto& link) { return link.distance > middle; });
            const LaneChains::Link &low = *std::prev(after), &high = *after;
            const int nearLow = _chains.Find({index, way, 1}, low.distance + laneChange);
            const int nearHigh = _chains.Find({index, way, 1}, high.distance - laneChange);
            _plan.lanes.links.push_back(way > 0 ? LaneLink{low.waypoint, nearLow} : LaneLink{high.waypoint, nearHigh});
            _plan.lanes.links.push_back(way > 0 ? LaneLink{nearHigh, high.waypoint, true}
                                                : LaneLink{nearLow, low.waypoint, true});
        }
    }

    // To the neighbour's waypoint some way on, not close to junctions.
    void AddLaneChanges(const LaneKey& key, const LaneChains::Chain& chain) {
        const PlannedRoad& road = _plan.GetRoad(key.road);
        if (road.road.section.lanes < 2) {
            return;
        }
        for (const auto& [distance, waypoint] : chain) {
            const float ahead = distance + laneChange * static_cast<float>(key.way);
            const bool isAllowed =
                ahead > 0 && ahead < road.curve.GetLength() && road.HasLane(distance, 0) && road.HasLane(ahead, 0) &&
                std::none_of(
                    road.cuts.begin(), road.cuts.end(),
                    [&, place = distance](const auto& cut) {
                        return std::max(place, ahead) > cut.first - 40 && std::min(place, ahead) < cut.second + 5;
                    });
            if (isAllowed) {
                const int target = _chains.Find({key.road, key.way, 1 - key.lane}, ahead);
                _plan.lanes.links.push_back({waypoint, target, true});
            }
        }
    }

    // A curve that leaves and enters its lanes without a kink.
    void AddTurn(int from, int to) {
        const LaneWaypoint start = _plan.lanes.At(from), end = _plan.lanes.At(to);
        const Vector2 a = FromAbove(start.position), b = FromAbove(end.position);
        const Vector2 in = FromAbove(start.forward), out = FromAbove(end.forward);
        const Vector2 way = b - a;
        const float bend = in.x * out.y - in.y * out.x;
        float before = way.Length() / 3, after = before;
        if (std::fabs(bend) > 0.5f) { // legs to where both straights meet, as of a circle
            constexpr float circle = 0.5523f;
            before = circle * (way.x * out.y - way.y * out.x) / bend;
            after = circle * (in.x * way.y - in.y * way.x) / bend;
        }
        const Vector2 c = a + in * before, d = b - out * after;
        const int limit = std::fabs(bend) > 0.3f ? turnLimit : std::min(start.speedLimit, end.speedLimit);
        const int steps = std::max(2, engine::RoundToInt(way.Length() / 4));
        int last = from;
        for (int step = 1; step < steps; ++step) {
            const float t = static_cast<float>(step) / static_cast<float>(steps), s = 1 - t;
            const Vector2 place = a * (s * s * s) + c * (3 * s * s * t) + d * (3 * s * t * t) + b * (t * t * t);
            const Vector2 forward = ((c - a) * (s * s) + (d - c) * (2 * s * t) + (b - d) * (t * t)).Normalized();
            const int id = AddWaypoint(_plan, place, forward, limit);
            _plan.lanes.waypoints.back().isTurn = true;
            _plan.lanes.waypoints.back().lane = start.lane;
            _plan.lanes.links.push_back({last, id});
            last = id;
        }
        _plan.lanes.links.push_back({last, to});
    }

    void AddSignal(const Stop& stop) {
        const int waypoint = _chains.Find(stop.lane, stop.at);
        const LaneWaypoint& line = _plan.lanes.At(waypoint);
        const Vector3 right = Cross(Vector3::Up(), line.forward);
        const float toKerb = trunkSection.GetEdge() - trunkSection.GetLane(1) + 0.5f;
        const float beside = stop.lane.lane == 1 ? -toKerb : trunkSection.GetLane(0);
        const Vector3 pole = line.position + line.forward * 0.8f + right * beside + Vector3{0, 0.16f, 0};
        _plan.signals.push_back({line.position, line.forward, stop.crossing, stop.phase, waypoint, pole});
    }

    TilePlan& _plan;
    std::map<LaneKey, std::set<float>> _places; // where waypoints must be
    std::vector<Turn> _turns;
    std::vector<Stop> _signals;
    LaneChains _chains;
};

} // namespace

LaneChains PlanLanes(TilePlan& plan) { return LanePlanner(plan).Plan(); }

} // namespace world
