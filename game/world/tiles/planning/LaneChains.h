#pragma once
// LaneChains: the waypoints of each lane by their distance along the road, while a tile is being planned.

#include "game/world/tiles/LaneNet.h"

#include <map>
#include <tuple>
#include <utility>
#include <vector>

namespace world {

struct TilePlan;

// `way` is 1 for lanes that run with the road's course and 1 on its left, -1 for the others.
struct LaneKey {
    int road = 0;
    int way = 1;
    int lane = 0;

    auto operator<=>(const LaneKey&) const = default;
};

class LaneChains {
public:
    struct Link {
        float distance = 0.0f; // along the road
        int waypoint = 0;
    };

    using Chain = std::vector<Link>; // by distance

    Chain& Add(const LaneKey& key) { return _chains[key]; }
    const std::map<LaneKey, Chain>& GetAll() const { return _chains; }

    // The waypoint nearest to a distance.
    int Find(const LaneKey& key, float distance) const;

private:
    std::map<LaneKey, Chain> _chains;
};

// A waypoint on the road's surface.
int AddWaypoint(TilePlan& plan, engine::Vector2 place, engine::Vector2 forward, int speedLimit);

} // namespace world
