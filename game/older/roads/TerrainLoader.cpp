/*
 * Lays a list of tiles once and then loads and unloads their scenes around moving targets.
 * Initialize and PredefinedBounds both let TileLaying choose the tiles and pass them to Begin,
 * which registers them, prepares their looks and modifier inputs and starts the first. From then
 * on EachFrame compares the tiles' boxes with the targets and moves _currentActiveBound along the
 * way, which in turn limits what CheckTiles may load. After Initialize this needs a call of
 * SetUpdateBool; PredefinedBounds makes it itself.
 */
#include "game/older/roads/TerrainLoader.h"

#include "game/older/roads/TerrainAdDisplayManager.h"
#include "game/older/roads/TerrainLoadingUI.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/streaming/TerrainLoaderHelper.h"

#include <algorithm>
#include <cstdlib>

using engine::Ref;
using world::AdditiveLoadSceneState;
using world::AdditiveSceneBounds;
using world::BoundsAndTerrainInfo;
using world::CustomBounds;
using world::ZelIdShims::ToTerrainID;

namespace older {

COMPONENT_CODE(TerrainLoader)

// --- Laying ---

void TerrainLoader::Initialize(const world::NodePath& nodeItems, Ref<CustomBounds> target,
                               const TerrainLoaderInput& input) {
    std::vector<TileLaying::Place> places;
    for (const Ref<world::NodeItem>& node : nodeItems) {
        if (const TileLaying::Place place = node ? node->GetComponent<world::TerrainItem>() : nullptr) {
            places.push_back(place);
        }
    }
    _input = input;
    Begin(TileLaying(input).Lay(places));
    UpdateTarget(target);
}

void TerrainLoader::PredefinedBounds(world::RouteInfo& map, const std::vector<FirstLevelRouteItem>& items) {
    std::vector<std::pair<TileLaying::Place, FirstLevelRouteItem>> places;
    for (const FirstLevelRouteItem& item : items) {
        TileLaying::Place place;
        // The result isn't checked here: a place that isn't found stays empty in the list, and
        // LayPredefined ends the road there instead of joining the tiles on either side of the
        // gap.
        map.TryGetTerrainItem(item.terrainID, place);
        places.emplace_back(place, item);
    }
    _input = {.useSaveData = false, .randomizeTerrains = false, .useCurrentActiveBound = true};
    Begin(TileLaying(_input).LayPredefined(places));
    SetUpdateBool();
}

void TerrainLoader::Begin(const TileLaying::Tiles& tiles) {
    std::vector<Ref<world::AssignedTerrainInfo>> infos;
    for (const world::TerrainGenData& tile : tiles) {
        AddTile(tile);
        // AddTile puts the tile at the end, so the last entry is the new one. The infos thus keep
        // the order of the way, which _looks needs, as it is later told the current tile by its
        // index.
        infos.push_back(GetBoundsAndTerrainInfos().back().assignedTerrainInfo);
        if (terrainAdDisplayManager) {
            terrainAdDisplayManager->terrainLoadDatas.push_back({ToTerrainID(tile.terrainID)});
        }
    }
    _looks.Begin(std::move(infos));
    _modifierInputs.Initialize(world::TerrainLoaderHelper::GetDressingPlaces(tiles), world::RegionSO::Get(),
                               world::ResourceTableInfo::Get(), world::EnvironmentPresetInfo::Get());
    // Without tiles no loading screen may open, since no arriving tile would close it again.
    if (tiles.empty()) {
        return;
    }
    if (terrainAdDisplayManager) {
        terrainAdDisplayManager->StartRoutine(terrainAdDisplayManager->TerrainLoadingCoroutine());
        // Listens before the first tile is started below, so that its arrival isn't missed.
        OnTerrainLoad.Add(&*terrainAdDisplayManager,
                          [breaks = &*terrainAdDisplayManager](world::AssignedTerrainInfo& tile, world::TerrainRoot&) {
                              breaks->PlayAdOnTerrainLoading(ToTerrainID(tile.terrainID));
                          });
    }
    if (terrainLoadingUI) {
        terrainLoadingUI->Open();
    }
    OnTerrainLoading.Raise();
    GetBoundsAndTerrainInfos().front().additiveSceneBounds->LoadSceneIfPossible();
}

world::TerrainMergeDirection TerrainLoader::GetExitDirectionFor(world::TerrainID place) const {
    const auto tile = std::ranges::find_if(GetBoundsAndTerrainInfos(), [place](const BoundsAndTerrainInfo& each) {
        return ToTerrainID(each.assignedTerrainInfo->terrainID) == place;
    });
    return tile == GetBoundsAndTerrainInfos().end() ? world::TerrainMergeDirection::None
                                                    : tile->assignedTerrainInfo->exitDirection;
}

// --- Each frame ---

void TerrainLoader::EachFrame() {
    std::erase(_targets, nullptr); // destroyed elsewhere
    if (_targets.empty() || !_canUpdate) {
        return;
    }
    for (const Ref<CustomBounds>& target : _targets) {
        target->UpdatePosition();
    }
    CheckTiles();
    // Comes after CheckTiles, so a change of the current tile takes effect on loading in the next
    // frame.
    if (_input.useCurrentActiveBound) {
        FindCurrentTile();
    }
}

// One comes at a time: those behind it on the way wait for it.
void TerrainLoader::CheckTiles() {
    int index = 0;
    for (const BoundsAndTerrainInfo& tile : GetBoundsAndTerrainInfos()) {
        AdditiveSceneBounds& box = *tile.additiveSceneBounds;
        // With tile 2 as the current one, 1, 2 and 3 may load. Tile 4 waits even if a target
        // touches it, but it isn't unloaded either.
        const bool isNext = std::abs(index++ - _currentActiveBound) <= 1;
        if (!IsTouched(box)) {
            box.UnloadSceneIfPossible();
        } else if (isNext || !_input.useCurrentActiveBound) {
            box.LoadSceneIfPossible();
            // Ends the whole pass, so tiles further along are neither loaded nor unloaded until
            // this one has come.
            if (box.GetState() == AdditiveLoadSceneState::Loading) {
                return;
            }
        }
    }
}

bool TerrainLoader::IsTouched(const AdditiveSceneBounds& box) const {
    return std::ranges::any_of(_targets, [&](const Ref<CustomBounds>& target) {
        return CustomBounds::CheckIntersection(*target, box.GetBounds());
    });
}

// A neighbour on the way, once the first target is nearer to it.
void TerrainLoader::FindCurrentTile() {
    constexpr float reach = 768.0f; // metres from the middle of a tile
    const std::vector<BoundsAndTerrainInfo>& tiles = GetBoundsAndTerrainInfos();
    const auto getDistance = [&](int tile) {
        const auto& info = tiles[static_cast<std::size_t>(tile)].assignedTerrainInfo;
        return Distance(info->GetObject().GetPosition(), _targets.front()->bounds.center);
    };
    // Moves by one tile a frame at most. With the current middle 600 m away and a neighbour's 500
    // m, the neighbour takes over; at 900 m and 800 m nothing changes, as 800 is beyond the reach.
    for (const int neighbour : {_currentActiveBound - 1, _currentActiveBound + 1}) {
        if (neighbour >= 0 && neighbour < static_cast<int>(tiles.size()) &&
            getDistance(neighbour) < std::min(reach, getDistance(_currentActiveBound))) {
            _currentActiveBound = neighbour;
            _looks.Follow(neighbour); // shops have the script of their state
            return;
        }
    }
}

void TerrainLoader::HandleChange() {
    // One tile that is still loading keeps the screen up and the event back.
    if (std::ranges::any_of(GetBoundsAndTerrainInfos(), [](const BoundsAndTerrainInfo& tile) {
            return tile.additiveSceneBounds->GetState() == AdditiveLoadSceneState::Loading;
        })) {
        return;
    }
    if (terrainLoadingUI) {
        terrainLoadingUI->Close();
    }
    OnTerrainLoadingCompleted.Raise();
}

} // namespace older
