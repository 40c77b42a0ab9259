#include "game/world/streaming/RouteLooks.h"

#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ShaderValues.h"
#include "game/world/builders/StateBoards.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/map/WorldMap.h"
#include "game/world/regions/AreaTypeData.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/markers/TileBoard.h"

#include <algorithm>
#include <map>

namespace world {

using engine::Ref;

void RouteLooks::Begin(std::vector<Ref<AssignedTerrainInfo>> tiles) {
    _tiles = std::move(tiles);
    std::vector<std::shared_ptr<engine::Material>> boards;
    for (int tile = 0; tile < static_cast<int>(_tiles.size()); ++tile) {
        const StateID state = FindState(tile);
        const CityID ahead = FindCity(tile, 1);
        for (const CityID city : {CityID::Default, FindCity(tile - 1, -1), ahead, FindCity(tile + 1, 1)}) {
            boards.push_back(GetCityBoards(city, state));
        }
        if (IsCity(tile)) {
            for (const CityID neighbour : FindOtherNeighbours(ahead, {})) {
                boards.push_back(GetCityBoards(neighbour, state));
            }
        }
    }
    _boards = std::move(boards);
    if (!_tiles.empty()) {
        _mountains = FindMountains(0);
        Follow(0);
    }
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
    const auto city = std::ranges::find(WorldMap::Get().cities, FindCity(tile, 1), &MapCity::city);
    return city == WorldMap::Get().cities.end() ? StateID::Default : city->state;
}

static engine::Vector2 FindPlace(CityID city) {
    return std::ranges::find(WorldMap::Get().cities, city, &MapCity::city)->place;
}

std::vector<CityID> RouteLooks::FindOtherNeighbours(CityID city, std::span<const CityID> named) const {
    std::vector<CityID> neighbours;
    for (const MapCity& each : WorldMap::Get().cities) {
        if (each.city == city) {
            neighbours.insert(neighbours.end(), each.neighbours.begin(), each.neighbours.end());
        } else if (std::ranges::find(each.neighbours, city) != each.neighbours.end()) {
            neighbours.push_back(each.city);
        }
    }
    for (const CityID target : named) { // one gets there over the neighbour that is the least way round
        if (target != CityID::Default && !neighbours.empty()) {
            neighbours.erase(std::ranges::min_element(neighbours, {}, [&](CityID neighbour) {
                const engine::Vector2 between = FindPlace(neighbour);
                return Distance(FindPlace(city), between) + Distance(between, FindPlace(target));
            }));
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
    std::map<TerrainMergeDirection, CityID> ways{{TerrainMergeDirection::None, own}};
    const auto findCity = [&](TerrainMergeDirection side) { // all boards name the same one for a side
        const auto [way, isNew] = ways.try_emplace(side, CityID::Default);
        if (isNew && side == tile.exitDirection) {
            way->second = next;
        } else if (isNew && side == tile.entryDirection) {
            way->second = last;
        } else if (isNew && !others.empty()) {
            way->second = others.back();
            others.pop_back();
        }
        return way->second;
    };
    for (const Ref<TileBoard>& board : boards->GetComponentsInChildren<TileBoard>(true)) {
        const CityID city =
            findCity(board->exit == TerrainMergeDirection::None
                         ? board->exit
                         : TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(board->exit, tile.rotation / 90));
        for (const Ref<engine::MeshRenderer>& face : board->GetObject().GetComponents<engine::MeshRenderer>()) {
            face->materials = {GetCityBoards(city, state)};
        }
        if (board->needsCity && city == CityID::Default) {
            board->GetObject().SetActive(false);
        }
    }
}

const FarMountains& RouteLooks::FindMountains(int tile) const {
    const TileDescription* description = FindTile(_tiles[static_cast<std::size_t>(tile)]->sceneIndex);
    const bool isInHills = description && (description->IsInHills() || description->type == TerrainType::CityInHill);
    return RoadsideTable::Get().Find(FindState(tile), isInHills).mountains;
}

static void ShowMountains(const FarMountains& mountains) {
    engine::ShaderGlobals::Get().SetVector(
        "_FarMountains", engine::Vector4{mountains.height, mountains.rugged, mountains.snow, mountains.tables});
}

void RouteLooks::Follow(int tile) {
    if (tile < 0 || tile >= static_cast<int>(_tiles.size())) {
        return;
    }
    ShowStateBoards(FindState(tile));
    // Nobody sees them rise or sink.
    const FarMountains& wanted = FindMountains(tile);
    const float share = std::min(1.0f, engine::Time::GetDelta() / 12.0f);
    _mountains = {
        engine::Lerp(_mountains.height, wanted.height, share), engine::Lerp(_mountains.rugged, wanted.rugged, share),
        engine::Lerp(_mountains.snow, wanted.snow, share), engine::Lerp(_mountains.tables, wanted.tables, share)};
    ShowMountains(_mountains);
}

void RouteLooks::End() { ShowMountains({}); }

} // namespace world
