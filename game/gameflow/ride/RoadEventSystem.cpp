#include "game/gameflow/ride/RoadEventSystem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/RoadEventManager.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/roads/TerrainExitDirectionsMarker.h"
#include "game/world/routes/CuratedTerrainGeneration.h"
#include "game/world/streaming/AssignedTerrainInfo.h"

#include <stdexcept>

using namespace engine;
using world::TerrainItem;
using world::TerrainMergeDirection;

namespace gameflow {

COMPONENT_CODE(RoadEventSystem)

// Nothing stands in the way of a newcomer.
static bool IsRoadClear(const GameData& ride) {
    Ref<world::CuratedTerrainGenerationSO> level;
    return ride.IsTutorial() ||
           (ride.curatedSOIndex >= 0 &&
            world::CuratedTerrainGenerationInfo::Load()->TryGetCuratedTerrainGenerationSOByIndexData(
                ride.curatedSOIndex, level) &&
            level->isRoadClear);
}

void RoadEventSystem::Bind() { GetRide().route->OnResolved.Add(this, &RoadEventSystem::PlanRoadEvents); }

void RoadEventSystem::Unbind() { GetRide().route->OnResolved.Remove(this, &RoadEventSystem::PlanRoadEvents); }

void RoadEventSystem::PlanRoadEvents(const std::vector<world::TerrainGenData>& route) {
    if (!_roadEventManager) {
        return;
    }
    std::vector<std::string> tiles;
    std::vector<bool> isCity;
    if (!IsRoadClear(*GetRide()._gameData)) {
        for (const world::TerrainGenData& tile : route) {
            tiles.push_back(tile.generatedTerrainID);
            isCity.push_back(TerrainItem::IsCity(tile.terrainType));
        }
    }
    _roadEventManager->PlanRide(tiles, isCity, GetRide()._gameData->playableRouteData.distanceType);
    if (GetRide()._gameData->roadEvents) {
        _roadEventManager->Resume(*GetRide()._gameData->roadEvents);
    }
    for (const world::TerrainGenData& tile : route) {
        if (tile.loadTerrainInitially) {
            _roadEventManager->LeaveOut(tile.generatedTerrainID);
        }
    }
}

// The side of the tile as it was designed.
static TerrainMergeDirection TurnBack(TerrainMergeDirection side, int rotation) {
    const int turns = (rotation / 90 % 4 + 4) % 4;
    return side == TerrainMergeDirection::None
               ? side
               : world::TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(side, 4 - turns);
}

// Nothing happens where the ride doesn't pass.
static void WakePoints(const SceneObject& tile, TerrainMergeDirection entry, TerrainMergeDirection exit) {
    for (const Ref<RoadEventPoint>& point : tile.GetComponentsInChildren<RoadEventPoint>(true)) {
        const auto marker = point->GetComponent<world::TerrainExitDirectionsMarker>();
        if (marker && marker->HasExitDirection(exit, entry)) {
            point->GetObject().SetActive(true);
        }
    }
}

void RoadEventSystem::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) {
    if (!_roadEventManager) {
        return;
    }
    const TerrainMergeDirection entry = TurnBack(info.entryDirection, info.rotation);
    const TerrainMergeDirection exit = TurnBack(info.exitDirection, info.rotation);
    WakePoints(roads.GetObject(), entry, exit);
    const auto& spawners = GetRide().traffic->_spawners;
    _roadEventManager->OnTileReady(info.generatedTerrainID, &roads.GetObject(),
                                   spawners.empty() ? nullptr : spawners.front(), TerrainItem::IsCity(info.terrainType),
                                   entry, exit);
    GetRide()._gameData->roadEvents = _roadEventManager->GetPlan();
}

void RoadEventSystem::Keep(CheckPointSaveDataItem& left) const { left.roadEvents = GetRide()._gameData->roadEvents; }

SceneObject& RoadEventSystem::PlaceAhead(const std::string& event) {
    const Ref<SceneObject> prefab = Resources::LoadTemplate("Road Events/" + event);
    if (!prefab) {
        throw std::invalid_argument("There is no \"" + event + "\".");
    }
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    Ref<RoadEventPoint> next;
    float least = infinity;
    for (const Ref<RoadEventPoint>& point : Scenes::FindAll<RoadEventPoint>()) {
        const Vector3 place = bus.InverseTransformPoint(point->GetObject().GetPosition());
        if (point->GetObject().GetChildCount() == 0 && place.z > 0.0f && place.Length() < least) {
            next = point;
            least = place.Length();
        }
    }
    if (!next) {
        throw std::invalid_argument("There is no place for it ahead; try again farther on.");
    }
    return _roadEventManager->Spawn(*next, *prefab, "");
}

void AddRoadEventCommand() {
    Console::Add("ride.event", "KIND: sets up a road event ahead of the bus: Breakdown/Truck, Barricade/Barriers ...",
                 [](const std::vector<std::string>& arguments) {
                     const Ref<GameManager> ride = GameManager::GetInstance();
                     if (!ride || !ride->bus->TruckTransform || arguments.size() != 1) {
                         throw std::invalid_argument("needs a ride, and one of: " +
                                                     Join(Resources::GetPaths("Road Events"), ", "));
                     }
                     const Vector3 place = ride->roadEvents->PlaceAhead(arguments[0]).GetPosition();
                     return Format("{0:F0} {1:F0} {2:F0}", place.x, place.y, place.z);
                 });
}

} // namespace gameflow
