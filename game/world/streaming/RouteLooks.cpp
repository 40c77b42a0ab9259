#include "game/world/streaming/RouteLooks.h"

#include "engine/assets/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/map/WorldMap.h"
#include "game/world/regions/AreaTypeData.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/markers/TileBoard.h"

#include <algorithm>

namespace world {

using engine::Ref;

static const WorldMap& GetMap() {
    static const Ref<WorldMap> map = engine::Resources::Load<WorldMap>("World/Map");
    return *map;
}

void RouteLooks::Begin(std::vector<Ref<AssignedTerrainInfo>> tiles) {
    _tiles = std::move(tiles);
    for (int tile = 0; tile < static_cast<int>(_tiles.size()); ++tile) {
        const StateID state = FindState(tile);
        const CityID ahead = FindCity(tile, 1);
        for (const CityID city : {CityID::Default, FindCity(tile - 1, -1), ahead, FindCity(tile + 1, 1)}) {
            GetCityBoards(city, state);
        }
        if (IsCity(tile)) {
            for (const CityID neighbour : FindOtherNeighbours(ahead, {})) {
                GetCityBoards(neighbour, state);
            }
        }
    }
    Follow(0);
}

bool RouteLooks::IsCity(int tile) const {
    return TerrainItem::IsCity(_tiles[static_cast<std::size_t>(tile)]->terrainType);
}

CityID RouteLooks::FindCity(int tile, int step) const {
    for (; tile >= 0 && tile < static_cast<int>(_tiles.size()); tile += step) {
        if (IsCity(tile)) {
            return static_cast<CityID>(ZelIdShims::ToTerrainID(_tiles[static_cast<std::size_t>(tile)]->terrainID));
        }
    }
    return CityID::Default;
}

// A highway has a state of its own; else it lies in that of the city to which it leads.
StateID RouteLooks::FindState(int tile) const {
    const Ref<AreaTypeItem> area = _tiles[static_cast<std::size_t>(tile)]->GetComponent<AreaTypeItem>();
    if (area && area->area.areaType == AreaType::State) {
        return static_cast<StateID>(area->area.value);
    }
    const auto city = std::ranges::find(GetMap().cities, FindCity(tile, 1), &MapCity::city);
    return city == GetMap().cities.end() ? StateID::Default : city->state;
}

std::vector<CityID> RouteLooks::FindOtherNeighbours(CityID city, std::span<const CityID> named) const {
    std::vector<CityID> neighbours;
    const auto add = [&](CityID neighbour) {
        if (std::ranges::find(named, neighbour) == named.end()) {
            neighbours.push_back(neighbour);
        }
    };
    for (const MapCity& each : GetMap().cities) {
        if (each.city == city) {
            std::ranges::for_each(each.neighbours, add);
        } else if (std::ranges::find(each.neighbours, city) != each.neighbours.end()) {
            add(each.city);
        }
    }
    return neighbours;
}

void RouteLooks::NameBoards(engine::SceneObject& root, const AssignedTerrainInfo& tile) const {
    const engine::SceneObject* boards = root.FindChild("Boards");
    const auto place =
        std::ranges::find(_tiles, &tile, [](const Ref<AssignedTerrainInfo>& each) { return each.Get(); });
    if (!boards || place == _tiles.end()) {
        return;
    }
    const auto index = static_cast<int>(place - _tiles.begin());
    const CityID own = IsCity(index) ? FindCity(index, 1) : CityID::Default;
    const CityID next = FindCity(index + 1, 1), last = FindCity(index - 1, -1);
    const CityID onRoute[] = {next, last};
    const StateID state = FindState(index);
    std::vector<CityID> others = FindOtherNeighbours(own, onRoute);
    for (const Ref<TileBoard>& board : boards->GetComponentsInChildren<TileBoard>(true)) {
        CityID city = own;
        if (board->exit != TerrainMergeDirection::None) {
            const TerrainMergeDirection side =
                TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(board->exit, tile.rotation / 90);
            if (side == tile.exitDirection) {
                city = next;
            } else if (side == tile.entryDirection) {
                city = last;
            } else if (!others.empty()) {
                city = others.back();
                others.pop_back();
            } else {
                city = CityID::Default;
            }
        }
        for (const Ref<engine::MeshRenderer>& face : board->GetObject().GetComponents<engine::MeshRenderer>()) {
            face->materials = {GetCityBoards(city, state)};
        }
    }
}

void RouteLooks::Follow(int tile) const {
    if (tile >= 0 && tile < static_cast<int>(_tiles.size())) {
        ShowStateSigns(FindState(tile));
    }
}

} // namespace world
