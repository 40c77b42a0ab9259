#include "game/world/map/WorldMap.h"

#include "engine/assets/Resources.h"
#include "engine/core/Text.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace world {

using engine::SceneObject;

DATA_ASSET_CODE(WorldMap)

const WorldMap& WorldMap::Get() { return *engine::Resources::Load<WorldMap>("World/Map"); }

void WorldMap::RegisterResources() {
    engine::Resources::RegisterTemplate("World/Map Places", [](SceneObject& root) { Get().BuildPlaces(root); });
    engine::Resources::Register("World/Regions", [] { return Get().MakeRegions(); });
}

TerrainID WorldMap::FindCity(std::string_view name) {
    std::vector<std::string> known;
    for (const MapCity& city : Get().cities) {
        if (engine::ToText(city.city) == name) {
            return static_cast<TerrainID>(city.city);
        }
        known.emplace_back(engine::ToText(city.city));
    }
    throw std::invalid_argument("there is no city \"" + std::string(name) + "\", but: " + engine::Join(known, ", "));
}

const MapCity& WorldMap::At(CityID city) const { return *std::ranges::find(cities, city, &MapCity::city); }

void WorldMap::WhenLoaded() {
    std::vector<CityID> above;
    for (const MapCity& city : cities) {
        const std::string name(engine::ToText(city.city));
        if (std::ranges::find(above, city.city) != above.end()) {
            throw std::invalid_argument("cities: " + name + " is listed twice");
        }
        if (!TerrainItem::IsCity(city.size)) {
            throw std::invalid_argument("cities: " + name + " has the size of something else");
        }
        if (city.place == engine::Vector2{}) {
            throw std::invalid_argument("cities: " + name + " has no place");
        }
        if (std::ranges::none_of(regions, [&](const MapRegion& region) {
                return std::ranges::find(region.states, city.state) != region.states.end();
            })) {
            throw std::invalid_argument("cities: " + name + " lies in a state of no region");
        }
        for (const CityID neighbour : city.neighbours) {
            if (std::ranges::find(above, neighbour) == above.end()) {
                throw std::invalid_argument("cities: " + name + " has a neighbour that isn't listed above it");
            }
        }
        above.push_back(city.city);
    }
}

// --- Places ---

static NodeItem& AddPlace(SceneObject& parent, TerrainID id, TerrainType type, engine::Vector2 place) {
    SceneObject& object = parent.AddChild(ZelIdShims::ToIdString(id));
    object.SetLocalPosition({place.x, 0.0f, place.y});
    TerrainItem& item = object.AddComponent<TerrainItem>();
    item.terrainID = ZelIdShims::ToIdString(id);
    item.terrainType = type;
    return object.AddComponent<NodeItem>();
}

static void Connect(NodeItem& a, NodeItem& b) {
    a.AddConnectRoadItemNode(&b);
    b.AddConnectRoadItemNode(&a);
}

void WorldMap::BuildPlaces(SceneObject& root) const {
    constexpr float longestHighway = 50.0f; // between two cities with one place between them
    SceneObject& parent = root.AddChild("Places");
    RouteInfo& map = root.AddComponent<RouteInfo>();
    map._pathFinder = &root.AddComponent<PathFinder>();
    map._terrainItemInfo = &root.AddComponent<TerrainItemInfo>();
    map._terrainItemInfo->_terrainItemsParent = &parent;

    std::map<CityID, NodeItem*> nodes;
    int highway = static_cast<int>(TerrainID::NH_1);
    for (const MapCity& city : cities) {
        NodeItem& node = AddPlace(parent, static_cast<TerrainID>(city.city), city.size, city.place);
        node.GetObject().AddComponent<AreaTypeItem>().area = {AreaType::City, static_cast<int>(city.city)};
        nodes[city.city] = &node;
        for (const CityID neighbour : city.neighbours) {
            const engine::Vector2 from = At(neighbour).place;
            const engine::Vector2 way = city.place - from;
            const int count = way.Length() > longestHighway ? 2 : 1;
            NodeItem* last = nodes.at(neighbour);
            for (int i = 1; i <= count; ++i) {
                const float share = static_cast<float>(i) / static_cast<float>(count + 1);
                NodeItem& next =
                    AddPlace(parent, static_cast<TerrainID>(highway++), TerrainType::Highway, from + way * share);
                Connect(*last, next);
                last = &next;
            }
            Connect(*last, node);
        }
    }
}

// --- Regions ---

std::unique_ptr<RegionSO> WorldMap::MakeRegions() const {
    auto table = std::make_unique<RegionSO>();
    for (const MapRegion& region : regions) {
        Region& made = table->regions.emplace_back();
        made.regionType = static_cast<int>(region.region);
        made.levelRequired = region.levelRequired;
        for (const StateID state : region.states) {
            State& listed = made._state.emplace_back();
            listed.stateID = static_cast<int>(state);
            for (const MapCity& city : cities) {
                if (city.state == state) {
                    listed.cityID.push_back(static_cast<int>(city.city));
                }
            }
        }
    }
    return table;
}

} // namespace world
