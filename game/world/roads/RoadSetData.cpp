#include "game/world/roads/RoadSetData.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/roads/FactorySpawnPointData.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/TerrainExitDirectionsMarker.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"

#include <algorithm>
#include <limits>
#include <set>

namespace world {

using engine::Format;
using engine::Quaternion;
using engine::Ref;
using engine::Vector3;
using foundation::GameDebug;

COMPONENT_CODE(RoadSetData)

void RoadSetData::InitializeReferences() { _spawnNodes = GetObject().GetComponentsInChildren<SpawnNodeItem>(true); }

// --- Road ends ---

bool RoadSetData::TryGetTerrainMergeItem(TerrainMergeDirection direction, Ref<ZelTerrainMergeItem>& item) const {
    for (const Ref<ZelTerrainMergeItem>& each : _terrainMergeItems) {
        if (each && each->mergeDirection == direction) {
            item = each;
            return true;
        }
    }
    GameDebug::LogError(
        Format("[RoadSetData/GetTerrainMergeItem]: No terrain merge items found in this terrain for direction : {0}",
               direction),
        this);
    item = nullptr;
    return false;
}

void RoadSetData::ModifyTerrainMergeItemRotation(int rotation) {
    for (const Ref<ZelTerrainMergeItem>& item : _terrainMergeItems) {
        item->mergeDirection =
            TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(item->mergeDirection, rotation / 90);
        item->GetObject().SetName(Format("Signal {0}", item->mergeDirection));
        GameDebug::Log("Modify Merge Item : " + item->Describe());
    }
    GetObject().GetOrAddComponent<TerrainExitDirectionMarkerReference>().UpdateRotation(rotation / 90);
}

void RoadSetData::ModifyRoadBlockAndRoadDirectionBoard(int rotation) {
    if (const Ref<RoadBlocksController> blocks = GetComponent<RoadBlocksController>()) {
        blocks->UpdateRoadBlockDirection(rotation / 90);
    }
}

void RoadSetData::UpdatePositions() {
    const Vector3 position = GetObject().GetPosition();
    const Quaternion rotation = GetObject().GetRotation();
    if (position == orginalPosition && rotation == orginalRotation) {
        return;
    }
    ValidateTerrainMergeItems();
    const Quaternion before = orginalRotation.Inverse();
    const auto move = [&](std::vector<Vector3>& places) {
        for (Vector3& place : places) {
            place = rotation * (before * (place - orginalPosition)) + position;
        }
    };
    for (const Ref<ZelTerrainMergeItem>& item : _terrainMergeItems) {
        if (item) {
            move(item->inWaypointData);
            move(item->outWaypointData);
        }
    }
    orginalPosition = position;
    orginalRotation = rotation;
}

void RoadSetData::ValidateTerrainMergeItems() const {
    std::set<TerrainMergeDirection> sides;
    for (const Ref<ZelTerrainMergeItem>& item : _terrainMergeItems) {
        if (!item) {
            GameDebug::LogError("[RoadSetData/ValidateTerrainMergeItems]: Terrain Merge Item in null, Please Assign Or "
                                "Remove From List",
                                this);
        } else if (!sides.insert(item->mergeDirection).second) {
            GameDebug::LogError(Format("[RoadSetData/ValidateTerrainMergeItems]: {0} direction already has terrain "
                                       "merge item",
                                       item->mergeDirection),
                                this);
        }
    }
}

// --- Spawn nodes ---

void RoadSetData::KeepSpawnNodes(const std::function<bool(const SpawnNodeItem&)>& isUsable) {
    std::erase_if(_spawnNodes, [&](const Ref<SpawnNodeItem>& node) { return !node || !isUsable(*node); });
}

// Buildings of this kind below their nodes; without any, all others of the tile with the node that is nearest to each.
RoadSetData::BuildingsAndNodes RoadSetData::GetIdentifierToNodeMap(ResourceID typeOfBuilding) const {
    BuildingsAndNodes found;
    for (const Ref<SpawnNodeItem>& node : _spawnNodes) {
        const Ref<BuildingIdentifier> building =
            node ? node->GetComponentInChildren<BuildingIdentifier>(true) : nullptr;
        if (building && building->typeOfBuilding == typeOfBuilding) {
            found.emplace_back(building, node);
        }
    }
    if (!found.empty()) {
        return found;
    }
    for (const Ref<BuildingIdentifier>& building : GetObject().GetComponentsInChildren<BuildingIdentifier>(true)) {
        const Ref<SpawnNodeItem> node =
            building->typeOfBuilding == typeOfBuilding ? FindNearestNode(building->GetObject().GetPosition()) : nullptr;
        if (node) {
            found.emplace_back(building, node);
        }
    }
    return found;
}

Ref<SpawnNodeItem> RoadSetData::FindNearestNode(Vector3 place) const {
    Ref<SpawnNodeItem> nearest;
    float least = std::numeric_limits<float>::infinity();
    for (const Ref<SpawnNodeItem>& node : _spawnNodes) {
        const float distance = node ? (node->GetObject().GetPosition() - place).SquareLength() : least;
        if (distance < least) {
            least = distance;
            nearest = node;
        }
    }
    return nearest;
}

// Whoever comes next finds another place there, if it has several.
static void TakePlace(const BuildingIdentifier& building, SpawnNodeItem& node) {
    if (building.spawnPoint) {
        node._spawnPoint = building.spawnPoint;
    }
    const auto places = node.GetComponent<FactorySpawnPointData>();
    if (FactorySpawnPointDataItem* place = places ? places->TryGetFactorySpawnData() : nullptr) {
        place->placed = true;
        node._spawnPoint = place->spawnPoint;
    }
}

Ref<SpawnNodeItem> RoadSetData::TakeNode(ResourceID typeOfBuilding, bool randomizeFactoryLocation) {
    const BuildingsAndNodes candidates = GetIdentifierToNodeMap(typeOfBuilding);
    if (candidates.empty()) {
        return nullptr;
    }
    const int count = static_cast<int>(candidates.size());
    const int chosen = randomizeFactoryLocation ? engine::Random::Shared().Range(0, count) : 0;
    const auto& [building, node] = candidates[static_cast<std::size_t>(chosen)];
    TakePlace(*building, *node);
    return node;
}

Ref<SpawnNodeItem> RoadSetData::GetSpawnNode(ResourceID typeOfBuilding, bool randomizeFactoryLocation) {
    if (_spawnNodes.empty()) {
        GameDebug::LogError("[RoadSetData/GetSpawnNode]: Spawn Node Item is empty, so returning default spawn node ",
                            this);
        _chosenSpawnNodeItem = _defaultSpawnNodeItem;
    } else if (!_chosenSpawnNodeItem) {
        _chosenSpawnNodeItem = TakeNode(typeOfBuilding, randomizeFactoryLocation);
        if (!_chosenSpawnNodeItem) {
            GameDebug::LogError(
                Format("[RoadSetData/GetSpawnNode]: Unable to find the spawn item for resource id {0}", typeOfBuilding),
                this);
            _chosenSpawnNodeItem = _defaultSpawnNodeItem;
        }
    }
    if (!_chosenSpawnNodeItem) {
        GameDebug::LogError("[RoadSetData/GetSpawnNode]: Default spawnnode is null!", this);
    }
    return _chosenSpawnNodeItem;
}

Ref<SpawnNodeItem> RoadSetData::GetSourceNode(ResourceID typeOfBuilding, bool randomizeFactoryLocation) {
    if (_spawnNodes.empty()) {
        GameDebug::LogError("[RoadSetData/GetSpawnNode]: Spawn Nodes are null or is empty!", this);
        return nullptr;
    }
    return TakeNode(typeOfBuilding, randomizeFactoryLocation);
}

} // namespace world
