#include "game/gameflow/ride/PlayerPositionSerializer.h"

#include "engine/maths/Maths.h"
#include "game/vehicle/BusEvents.h"

#include <algorithm>

using namespace engine;
using vehicle::BusEvents;
using vehicle::ZELAreaType;
using world::TerrainType;

namespace gameflow {

COMPONENT_CODE(PlayerPositionSerializer)

static ZELAreaType GetArea(TerrainType type) {
    switch (type) {
    case TerrainType::CityLarge:
        return ZELAreaType::CityLarge;
    case TerrainType::Highway:
        return ZELAreaType::Highway;
    case TerrainType::CityMedium:
        return ZELAreaType::CityMedium;
    case TerrainType::CityInHill:
        return ZELAreaType::CityHill;
    case TerrainType::CitySmall:
    case TerrainType::None:
        break;
    }
    return ZELAreaType::CitySmall;
}

void PlayerPositionSerializer::Init(Ref<world::ITerrainLoader> loader) {
    _terrainLoader = loader;
    const Ref<world::FindCurrentTerrain> finder = GetCurrentTerrain();
    finder->Initialize(loader);
    const Ref<foundation::FindClosestTransform> closest = finder->GetFindClosestTransform();
    closest->OnClosestTransformChanged.Add(this, &PlayerPositionSerializer::OnClosestTerrainChanged);
    if (closest->GetClosestTransform()) {
        OnClosestTerrainChanged(closest->GetClosestTransform());
    }
}

void PlayerPositionSerializer::OnClosestTerrainChanged(Ref<SceneObject> tile) {
    const Ref<world::AssignedTerrainInfo> info = tile->GetComponent<world::AssignedTerrainInfo>();
    if (!info) {
        return;
    }
    BusEvents::OnAreaChanged.Raise(GetArea(info->terrainType));
    UpdateTripProgress();
}

// It never goes back.
void PlayerPositionSerializer::UpdateTripProgress() {
    const int index = GetTerrainIDIndex();
    if (index < 0) {
        return;
    }
    _maxTerrainIndexReached = std::max(_maxTerrainIndexReached, index);
    const auto count = static_cast<float>(_terrainLoader->GetBoundsAndTerrainInfos().size());
    BusEvents::OnTripProgressUpdated.Raise(Clamp01(static_cast<float>(_maxTerrainIndexReached) / count));
}

} // namespace gameflow
