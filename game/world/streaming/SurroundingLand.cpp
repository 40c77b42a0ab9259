#include "game/world/streaming/SurroundingLand.h"

#include "engine/maths/Flat.h"
#include "engine/scene/Background.h"
#include "game/world/dressing/SceneAssetModifier.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Ref;
using engine::SceneObject;

COMPONENT_CODE(SurroundingLand)

static constexpr const char* landTile = "land";
static constexpr const char* plainTile = "plain"; // where the road leads on
static constexpr const char* seaTile = "sea";

static std::pair<int, int> GetCell(const SceneObject& tile) {
    const engine::Vector3 place = tile.GetPosition() / static_cast<float>(TerrainPrefab::TERRAIN_SIZE);
    return {static_cast<int>(std::lround(place.x)), static_cast<int>(std::lround(place.z))};
}

// A tile without roads that was made for this landscape, if there is one.
static std::string ChooseLand(TerrainPresetType landscape) {
    const auto& tiles = GetTileCatalogue();
    const auto tile = std::ranges::find_if(tiles, [landscape](const TileDescription& each) {
        return each.roads.empty() && std::ranges::count(each.landscapes, landscape) > 0;
    });
    return tile == tiles.end() ? landTile : tile->name;
}

void SurroundingLand::WhenStarted() {
    _unfinished = &GetObject().AddChild("Unfinished");
    _unfinished->SetActive(false);
    // Before the first of the tile is drawn: the two would lie in each other.
    loader->OnTerrainWaking.Add(this, [this](AssignedTerrainInfo& tile) {
        const auto land = _land.find(GetCell(tile.GetObject()));
        if (land != _land.end()) {
            land->second->DestroyNow();
            _land.erase(land);
        }
    });
    StartRoutine(Keep());
}

engine::Routine SurroundingLand::Keep() {
    while (loader->GetBoundsAndTerrainInfos().empty()) {
        co_await engine::NextFrame(); // the route is still being planned
    }
    TileTemplates::Prepare(seaTile); // none of them in a frame that the player sees
    TileTemplates::Prepare(plainTile);
    for (const BoundsAndTerrainInfo& tile : loader->GetBoundsAndTerrainInfos()) {
        const std::string& id = tile.assignedTerrainInfo->generatedTerrainID;
        TileTemplates::Prepare(ChooseLand(loader->TryGetModifierInputData(id)->landscape));
    }
    for (;;) {
        RemoveFar();
        const std::optional<Cell> cell = FindBareCell();
        if (!cell) {
            co_await engine::NextFrame();
            continue;
        }
        const auto seed = static_cast<std::uint32_t>(cell->first * 7 + cell->second * 3); // neighbours differ
        const std::shared_ptr<const GOModifierInputData> look = FindDressing(*cell);
        const Ref<SceneObject> land = co_await engine::InstantiateLater(
            &TileTemplates::Prepare(ChooseTile(*cell, look->landscape)),
            TerrainCell{cell->first, cell->second}.GetOrigin(),
            engine::Quaternion::Euler(0, 90.0f * static_cast<float>(seed & 3), 0), _unfinished);
        SceneAssetModifier& dressing = *land->GetComponent<SceneAssetModifier>();
        dressing.Expect();
        const engine::Pieces plants = co_await dressing.Dress(look, seed);
        if (IsTaken(*cell)) {
            land->DestroyNow(); // a tile of the route came first
            continue;
        }
        _land[*cell] = land;
        land->SetParent(&GetObject());
        co_await engine::Wake(plants);
    }
}

// Where the road leads on, no hill stands that would vanish before the driver's eyes as its tile comes.
std::string SurroundingLand::ChooseTile(Cell cell, TerrainPresetType landscape) const {
    const bool isOnRoute =
        std::ranges::any_of(loader->GetBoundsAndTerrainInfos(), [cell](const BoundsAndTerrainInfo& tile) {
            return GetCell(tile.assignedTerrainInfo->GetObject()) == cell;
        });
    return IsSea(cell) ? seaTile : isOnRoute ? plainTile : ChooseLand(landscape);
}

// That of the nearest tile of the route.
std::shared_ptr<const GOModifierInputData> SurroundingLand::FindDressing(Cell cell) const {
    const auto getDistance = [cell](const BoundsAndTerrainInfo& tile) {
        const Cell other = GetCell(tile.assignedTerrainInfo->GetObject());
        const int x = other.first - cell.first, y = other.second - cell.second;
        return x * x + y * y;
    };
    const auto nearest = std::ranges::min_element(loader->GetBoundsAndTerrainInfos(), {}, getDistance);
    return loader->TryGetModifierInputData(nearest->assignedTerrainInfo->generatedTerrainID);
}

std::optional<SurroundingLand::Cell> SurroundingLand::FindBareCell() const {
    for (const BoundsAndTerrainInfo& tile : loader->GetBoundsAndTerrainInfos()) {
        if (!tile.assignedTerrainInfo->loadedScene) {
            continue;
        }
        const Cell middle = GetCell(tile.assignedTerrainInfo->GetObject());
        for (int x = -1; x <= 1; ++x) {
            for (int y = -1; y <= 1; ++y) {
                const Cell cell{middle.first + x, middle.second + y};
                if (!_land.contains(cell) && !IsTaken(cell)) {
                    return cell;
                }
            }
        }
    }
    return std::nullopt;
}

bool SurroundingLand::IsNearRoute(Cell cell) const {
    return std::ranges::any_of(loader->GetBoundsAndTerrainInfos(), [&](const BoundsAndTerrainInfo& tile) {
        const Cell other = GetCell(tile.assignedTerrainInfo->GetObject());
        return tile.assignedTerrainInfo->loadedScene && std::abs(other.first - cell.first) <= 1 &&
               std::abs(other.second - cell.second) <= 1;
    });
}

bool SurroundingLand::IsSea(Cell cell) const {
    return std::ranges::any_of(loader->GetBoundsAndTerrainInfos(), [&](const BoundsAndTerrainInfo& box) {
        const AssignedTerrainInfo& tile = *box.assignedTerrainInfo;
        const Cell other = GetCell(tile.GetObject());
        const int x = cell.first - other.first, y = cell.second - other.second;
        if (!tile.loadedScene || std::abs(x) > 1 || std::abs(y) > 1) {
            return false;
        }
        const TileDescription* description = FindTile(tile.sceneIndex);
        if (!description || description->waters.empty() || !description->waters.front().isSalty) {
            return false;
        }
        const engine::Vector3 edge = engine::Quaternion::Euler(0, -static_cast<float>(tile.rotation), 0) *
                                     engine::Vector3{static_cast<float>(x), 0, static_cast<float>(y)} * tileReach;
        return TileTemplates::GetPlan(description->name)->GetShoreDistance(FromAbove(edge)) < 0;
    });
}

bool SurroundingLand::IsTaken(Cell cell) const {
    return std::ranges::any_of(loader->GetBoundsAndTerrainInfos(), [&](const BoundsAndTerrainInfo& tile) {
        return tile.additiveSceneBounds->GetState() != AdditiveLoadSceneState::NotLoaded &&
               GetCell(tile.assignedTerrainInfo->GetObject()) == cell;
    });
}

// One a frame.
void SurroundingLand::RemoveFar() {
    const auto far = std::ranges::find_if(_land, [this](const auto& land) { return !IsNearRoute(land.first); });
    if (far != _land.end()) {
        far->second->Destroy();
        _land.erase(far);
    }
}

} // namespace world
