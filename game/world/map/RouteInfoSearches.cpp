// What lies around a place of the map.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/scene/Routine.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>
#include <limits>
#include <unordered_map>
#include <unordered_set>

namespace world {

using engine::Ref;
using Place = RouteInfo::Place;
using Tree = foundation::TreeNode<Place>;

// --- Nearby cities ---

namespace {

enum class DepthOf {
    Places,
    Cities
};

// Goes outwards from one place, over each road once.
class CitySearch {
public:
    CitySearch(const RouteInfo& map, Place start, int maxDepth, IRouteInfoNodeFilter* filter, DepthOf depthOf)
        : _map(map), _maxDepth(maxDepth), _filter(filter), _depthOf(depthOf), _visited{start} {
        _reached.push_back({start, 0, 0.0f, 0});
    }

    // From the next place on, until `steps` others were reached. False when there is nothing left.
    bool Advance(int steps) {
        while (steps > 0 && _next < _reached.size()) {
            const Reached from = _reached[_next];
            const std::vector<NodeItemConnection>& roads = from.place->GetComponent<NodeItem>()->adjacentNodes;
            if ((_maxDepth != -1 && from.depth >= _maxDepth) || _road >= roads.size()) {
                ++_next;
                _road = 0;
            } else if (Reach(from, roads[_road++].roadItem)) {
                --steps;
            }
        }
        return _next < _reached.size();
    }

    RouteInfo::Nearby Finish() const {
        auto nearby = std::make_shared<NearbyCities>();
        nearby->tree = MakeTree(0);
        nearby->cities = _cities;
        return nearby;
    }

private:
    struct Reached {
        Place place;
        int depth;
        float distance;
        std::size_t from; // its place among those reached
    };

    bool Reach(const Reached& from, const Ref<NodeItem>& node) {
        Place place;
        if (!node || !_map.TryGetTerrainItem(*node, place) || !_visited.insert(place).second ||
            (_filter && !_filter->CanAddTerrainNodeToPath(*place))) {
            return false;
        }
        const float distance = from.distance + RouteInfo::AVERAGE_LENGTH_SCALED_TO_REAL_DISTANCE;
        if (place->IsCity()) {
            _cities.push_back({place, distance});
        }
        const int step = _depthOf == DepthOf::Places || place->IsCity() ? 1 : 0;
        _reached.push_back({place, from.depth + step, distance, _next});
        return true;
    }

    Tree MakeTree(std::size_t index) const {
        Tree tree{_reached[index].place, {}};
        for (std::size_t i = index + 1; i < _reached.size(); ++i) {
            if (_reached[i].from == index) {
                tree.children.push_back(MakeTree(i));
            }
        }
        return tree;
    }

    const RouteInfo& _map;
    const int _maxDepth;
    IRouteInfoNodeFilter* const _filter;
    const DepthOf _depthOf;
    std::unordered_set<Place> _visited; // those that the filter refused, too
    std::vector<Reached> _reached;
    std::size_t _next = 0; // whose roads are followed
    std::size_t _road = 0;
    std::vector<TerrainItemAndDistance> _cities;
};

constexpr int allSteps = std::numeric_limits<int>::max();

} // namespace

RouteInfo::Nearby RouteInfo::GetNearbyCitiesFor(TerrainID start, int maxDepth, IRouteInfoNodeFilter* filter) {
    if (const auto known = _cachedNearbyCities.find(start); known != _cachedNearbyCities.end()) {
        return known->second;
    }
    Place place;
    if (!TryGetTerrainItem(start, place)) {
        return nullptr;
    }
    CitySearch search(*this, place, maxDepth, filter, DepthOf::Places);
    search.Advance(allSteps);
    return _cachedNearbyCities[start] = search.Finish();
}

engine::Routine RouteInfo::GetNearbyCitiesForAsync(TerrainID start, std::function<void(Nearby)> callback, int maxDepth,
                                                   IRouteInfoNodeFilter* filter, int stepsPerFrame) {
    Place place;
    Nearby nearby;
    if (TryGetTerrainItem(start, place)) {
        CitySearch search(*this, place, maxDepth, filter, DepthOf::Places);
        while (search.Advance(std::max(stepsPerFrame, 1))) {
            co_await engine::NextFrame();
        }
        nearby = search.Finish();
    }
    if (callback) {
        callback(nearby);
    }
}

RouteInfo::Nearby RouteInfo::GetNearbyCitiesInLayersFor(TerrainID start, IRouteInfoNodeFilter* filter, int maxLayers) {
    Place place;
    if (!TryGetTerrainItem(start, place)) {
        return nullptr;
    }
    CitySearch search(*this, place, maxLayers, filter, DepthOf::Cities);
    search.Advance(allSteps);
    return search.Finish();
}

// --- Unlocked cities ---

// A city that is met again on a shorter way is searched on from once more, as more lies within reach from there.
std::vector<TerrainID> RouteInfo::GetNearbyUnlockedCities(TerrainID start, int maxDepth,
                                                          const std::function<bool(TerrainID)>& isBranchOfficeBought) {
    NeedCaches();
    const auto first = _terrainIdToItemCache.find(start);
    if (first == _terrainIdToItemCache.end()) {
        engine::Log::Info(engine::Format("[RouteInfo/GetNearbyUnlockedCities]: Terrain item not found for {0}", start));
        return {};
    }
    std::vector<TerrainID> cities;
    std::unordered_map<Place, int> depths{{first->second, 0}};
    std::vector<std::pair<Place, int>> stack{{first->second, 0}};
    while (!stack.empty()) {
        const auto [from, depth] = stack.back();
        stack.pop_back();
        if ((maxDepth != -1 && depth >= maxDepth) || depth > depths[from]) {
            continue;
        }
        for (const NodeItemConnection& road : from->GetComponent<NodeItem>()->adjacentNodes) {
            Place place;
            if (!road.roadItem || !TryGetTerrainItem(*road.roadItem, place)) {
                continue;
            }
            const TerrainID id = ZelIdShims::ToTerrainID(place->terrainID);
            if (place->IsCity() && !isBranchOfficeBought(id)) {
                continue;
            }
            const auto [known, isNew] = depths.try_emplace(place, depth + 1);
            if (!isNew && known->second <= depth + 1) {
                continue;
            }
            known->second = depth + 1;
            if (isNew && place->IsCity()) {
                cities.push_back(id);
            }
            stack.emplace_back(place, depth + 1);
        }
    }
    return cities;
}

// --- Stable routes ---

struct StableStep {
    float distance = 0.0f;
    Ref<NodeItem> parent;
    bool isClosed = false;
};

static bool IsCityNode(const Ref<NodeItem>& node) {
    const Ref<TerrainItem> place = node->GetComponent<TerrainItem>();
    return place && place->IsCity();
}

// Where each place is best reached from, beginning at `first`. Without `last` it looks at all that roads lead to.
using StableRoutes = std::unordered_map<Ref<NodeItem>, StableStep>;

static StableRoutes FindStableRoutes(const Ref<NodeItem>& first, const Ref<NodeItem>& last = {}) {
    StableRoutes known{{first, {}}};
    NodePath open{first};
    while (!open.empty()) {
        const auto nearest =
            std::ranges::min_element(open, {}, [&](const Ref<NodeItem>& node) { return known[node].distance; });
        const Ref<NodeItem> node = *nearest;
        open.erase(nearest);
        if (node == last) {
            break;
        }
        known[node].isClosed = true;
        for (const NodeItemConnection& road : node->adjacentNodes) {
            if (!road.roadItem) {
                continue;
            }
            const float distance = known[node].distance + node->GetDistanceTo(*road.roadItem);
            const auto [next, isNew] = known.try_emplace(road.roadItem);
            if (!next->second.isClosed && (isNew || distance < next->second.distance)) {
                next->second = {distance, node, false};
                if (isNew) {
                    open.push_back(road.roadItem);
                }
            }
        }
    }
    return known;
}

bool RouteInfo::TryGetStableRouteMetrics(TerrainID source, TerrainID destination, NodePath& path, int& cityHops,
                                         float& mapDistance) {
    path.clear();
    cityHops = 0;
    mapDistance = 0.0f;
    NeedCaches();
    const auto from = _terrainIdToItemCache.find(source);
    const auto to = _terrainIdToItemCache.find(destination);
    if (from == _terrainIdToItemCache.end() || to == _terrainIdToItemCache.end()) {
        return false;
    }
    const Ref<NodeItem> last = to->second->GetComponent<NodeItem>();
    StableRoutes routes = FindStableRoutes(from->second->GetComponent<NodeItem>(), last);
    const auto end = routes.find(last);
    if (end == routes.end()) {
        return false;
    }
    mapDistance = end->second.distance;
    for (Ref<NodeItem> node = last; node; node = routes[node].parent) {
        path.push_back(node);
    }
    std::ranges::reverse(path);
    cityHops = std::max(1, static_cast<int>(std::ranges::count_if(path, &IsCityNode)) - 1);
    return path.size() > 1;
}

std::map<TerrainID, int> RouteInfo::GetCityHops(TerrainID source) {
    NeedCaches();
    std::map<TerrainID, int> hops;
    const auto from = _terrainIdToItemCache.find(source);
    if (from == _terrainIdToItemCache.end()) {
        return hops;
    }
    StableRoutes routes = FindStableRoutes(from->second->GetComponent<NodeItem>());
    for (const Place& city : _cityTerrainItemsCache) {
        const Ref<NodeItem> last = city->GetComponent<NodeItem>();
        if (city == from->second || !routes.contains(last)) {
            continue;
        }
        int cities = 0;
        for (Ref<NodeItem> node = last; node; node = routes[node].parent) {
            cities += IsCityNode(node);
        }
        hops[ZelIdShims::ToTerrainID(city->terrainID)] = std::max(1, cities - 1);
    }
    return hops;
}

bool RouteInfo::HasStableRoute(TerrainID source, TerrainID destination) {
    NodePath path;
    int cityHops = 0;
    float mapDistance = 0.0f;
    return TryGetStableRouteMetrics(source, destination, path, cityHops, mapDistance);
}

} // namespace world
