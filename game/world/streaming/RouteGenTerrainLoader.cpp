#include "game/world/streaming/RouteGenTerrainLoader.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StableHash.h"
#include "game/world/dressing/LandColors.h"
#include "game/world/dressing/SceneAssetModifier.h"
#include "game/world/dressing/TilePlacer.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/streaming/TerrainLoaderHelper.h"

#include <algorithm>

namespace world {

using engine::Log;
using engine::Ref;
using engine::Scene;
using Code = AdditiveLoadOperationCode;
using WaitState = TerrainLoadOperationWaitState;

COMPONENT_CODE(RouteGenTerrainLoader)

// --- The route ---

void RouteGenTerrainLoader::PrepareTile(const TerrainGenData& tile) const {
    Ref<TerrainPrefab> prefab;
    if (tile.terrainPrefabData &&
        terrainPrefabInfo->TryGetTerrainPrefab(tile.terrainPrefabData->terrainPrefabID, prefab)) {
        TerrainLoaderHelper::PrepareScene(prefab->GetSceneIndex());
    }
}

void RouteGenTerrainLoader::Initialize(const RouteGenTerrainInput& input, Ref<ITerrainLoadControl> control) {
    Log::Info("Initialize RouteGenTerrainInput");
    _terrainLoadControl = control;
    UpdateTargets(input.target);
    Log::Info(engine::Format("_routeGenTerrainInput.terrainGenDatas.Count: {0}", input.terrainGenDatas.size()));
    for (const TerrainGenData& tile : input.terrainGenDatas) {
        Log::Info("LoadingterrainGenData: " + tile.terrainID);
        LoadBounds(tile);
    }
    std::vector<Ref<AssignedTerrainInfo>> tiles;
    for (const BoundsAndTerrainInfo& tile : _boundsAndTerrainInfos) {
        tiles.push_back(tile.assignedTerrainInfo);
    }
    _looks.Begin(std::move(tiles));
    PrepareDressing(input);
    for (std::size_t i = 0; i < input.terrainGenDatas.size(); ++i) {
        if (input.terrainGenDatas[i].loadTerrainInitially) {
            OnTerrainLoading.Raise();
            if (_boundsAndTerrainInfos[i].additiveSceneBounds->LoadSceneIfPossible() != Code::Load) {
                ReportWhenNoneIsOnItsWay();
            }
        }
    }
}

void RouteGenTerrainLoader::LoadBounds(const TerrainGenData& tile) {
    const BoundsAndTerrainInfo added = TerrainLoaderHelper::AddBox(GetObject(), tile, *terrainPrefabInfo);
    AdditiveSceneBounds& box = *added.additiveSceneBounds;
    box.OnSceneBuilt.Add(this, &RouteGenTerrainLoader::PlaceScene);
    box.OnSceneLoaded.Add(this, &RouteGenTerrainLoader::FinishLoad);
    box.OnPreSceneUnload.Add(this, &RouteGenTerrainLoader::PrepareUnload);
    box.OnSceneWaking.Add(this, [this](AdditiveSceneBounds& bounds) {
        OnTerrainWaking.Raise(*bounds.GetComponent<AssignedTerrainInfo>());
    });
    box.OnSceneUnloaded.Add(this, [this](int, AdditiveSceneBounds& bounds) {
        AskForPermission();
        if (bounds.GetSceneIndex() < 0) { // it never came
            ReportWhenNoneIsOnItsWay();
        }
    });
    box.dress = [this, &info = *added.assignedTerrainInfo](Scene& scene) { return DressScene(scene, info); };
    _boundsAndTerrainInfos.push_back(added);
}

void RouteGenTerrainLoader::PrepareDressing(const RouteGenTerrainInput& input) {
    const std::vector<TerrainGenData>& tiles = input.terrainGenDatas;
    std::vector<GOInputGeneratorInitalizationData> entries = TerrainLoaderHelper::GetDressingPlaces(tiles);
    if (!entries.empty()) {
        entries.front().wantedYards = input.sourceYards;
        entries.back().wantedYards = input.destinationYards;
    }
    _modifierInputs.Initialize(entries, RegionSO::Get(), ResourceTableInfo::Get(), EnvironmentPresetInfo::Get());
    std::vector<LandTile> land;
    for (const TerrainGenData& tile : tiles) {
        land.push_back(
            {tile.position, _modifierInputs.TryGetModifierInputData(tile.generatedTerrainID)->terrainTextures});
    }
    ShowLandColors(land);
}

void RouteGenTerrainLoader::WhenDestroyed() {
    ShowLandColors({});
    RouteLooks::End();
}

void RouteGenTerrainLoader::UpdateTargets(Ref<CustomBounds> target) {
    if (target && std::ranges::find(_targets, target) == _targets.end()) {
        _targets.push_back(target);
    }
}

const BoundsAndTerrainInfo* RouteGenTerrainLoader::TryGetBoundsAndTerrainInfo(
    std::string_view generatedTerrainID) const {
    const auto tile = std::ranges::find_if(_boundsAndTerrainInfos, [&](const BoundsAndTerrainInfo& each) {
        return each.assignedTerrainInfo->generatedTerrainID == generatedTerrainID;
    });
    return tile == _boundsAndTerrainInfos.end() ? nullptr : &*tile;
}

bool RouteGenTerrainLoader::TryGetExitDirectionFor(std::string_view generatedTerrainID,
                                                   TerrainMergeDirection& direction) const {
    const BoundsAndTerrainInfo* tile = TryGetBoundsAndTerrainInfo(generatedTerrainID);
    direction = tile ? tile->assignedTerrainInfo->exitDirection : TerrainMergeDirection::None;
    return tile != nullptr;
}

// --- Each frame ---

void RouteGenTerrainLoader::EachFrame() {
    std::erase(_targets, nullptr); // destroyed elsewhere
    if (_targets.empty() || !_checkForBoundsIntersection) {
        return;
    }
    const int playerIndex = playerPositionHelper ? playerPositionHelper->GetTerrainIDIndex() : -1;
    _looks.Follow(playerIndex);
    if (_terrainLoadControl && _terrainLoadControl->AllowTerrainLoadOperations() &&
        _terrainLoadOperationWaitState == WaitState::ExternalPermissionNeeded) {
        _terrainLoadOperationWaitState = WaitState::None;
    }
    for (const Ref<CustomBounds>& target : _targets) {
        target->UpdatePosition();
        if (_terrainLoadOperationWaitState == WaitState::None) {
            CheckTiles(*target, playerIndex);
        }
    }
}

void RouteGenTerrainLoader::CheckTiles(const CustomBounds& target, int playerIndex) {
    for (std::size_t index = 0; index < _boundsAndTerrainInfos.size(); ++index) {
        AdditiveSceneBounds& box = *_boundsAndTerrainInfos[index].additiveSceneBounds;
        const int ahead = static_cast<int>(index) - playerIndex;
        const bool isEligible = playerIndex >= 0 && (ahead == 0 || ahead == 1);
        Code begun = Code::None;
        if (CustomBounds::CheckIntersection(target, box.GetBounds())) {
            begun = isEligible ? box.LoadSceneIfPossible() : Code::None;
        } else if (ahead != 0) {
            begun = box.UnloadSceneIfPossible();
        }
        if (begun != Code::None) {
            _terrainLoadOperationWaitState = WaitState::AdditiveSceneLoading;
            return;
        }
    }
}

// --- What comes and goes ---

// Before its parts wake: they find the tile where it belongs, and know which one it is.
void RouteGenTerrainLoader::PlaceScene(Scene& scene, AdditiveSceneBounds& bounds) {
    if (const Ref<TerrainRoot> root = TerrainLoaderHelper::PlaceTile(scene, bounds)) {
        _looks.NameBoards(root->GetObject(), *bounds.GetComponent<AssignedTerrainInfo>());
    }
}

static engine::Task<engine::Pieces> AddNothing() { co_return engine::Pieces(); }

// A city is the same on each route that leads through it.
engine::Task<engine::Pieces> RouteGenTerrainLoader::DressScene(Scene& scene, const AssignedTerrainInfo& info) {
    const Ref<TerrainRoot> root = TerrainLoaderHelper::GetTerrainRoot(scene);
    const Ref<SceneAssetModifier> dressing = root ? root->GetComponent<SceneAssetModifier>() : nullptr;
    if (!dressing) {
        return AddNothing();
    }
    const std::string& id = TerrainItem::IsCity(info.terrainType) ? info.terrainID : info.generatedTerrainID;
    return dressing->Dress(_modifierInputs.TryGetModifierInputData(info.generatedTerrainID), engine::StableHash(id));
}

void RouteGenTerrainLoader::FinishLoad(Scene& scene, AdditiveSceneBounds& bounds) {
    _terrainLoadOperationWaitState = WaitState::None;
    ReportWhenNoneIsOnItsWay();
    AssignedTerrainInfo& info = *bounds.GetComponent<AssignedTerrainInfo>();
    info.loadedScene = true;
    const Ref<TerrainRoot> root = TerrainLoaderHelper::GetTerrainRoot(scene);
    if (!root) {
        return;
    }
    Log::Info(engine::Format("[RouteGenTerrainLoader/OnSceneLoaded]: On Scene Loaded : {0}", scene.GetBuildIndex()));
    info.sceneRootTransform = &root->GetObject();
    root->InitializeReferences();
    AskForPermission();
    OnTerrainLoad.Raise(info, *root);
}

void RouteGenTerrainLoader::ReportWhenNoneIsOnItsWay() {
    if (std::ranges::none_of(_boundsAndTerrainInfos, [](const BoundsAndTerrainInfo& tile) {
            return tile.additiveSceneBounds->GetState() == AdditiveLoadSceneState::Loading;
        })) {
        OnTerrainLoadingCompleted.Raise();
    }
}

void RouteGenTerrainLoader::PrepareUnload(Scene& scene, AdditiveSceneBounds& bounds) {
    AssignedTerrainInfo& info = *bounds.GetComponent<AssignedTerrainInfo>();
    info.loadedScene = false;
    info.sceneRootTransform = nullptr;
    if (const Ref<TerrainRoot> root = TerrainLoaderHelper::GetTerrainRoot(scene)) {
        OnTerrainUnload.Raise(info, *root);
    }
}

void RouteGenTerrainLoader::AskForPermission() {
    _terrainLoadOperationWaitState = _terrainLoadControl ? WaitState::ExternalPermissionNeeded : WaitState::None;
}

} // namespace world
