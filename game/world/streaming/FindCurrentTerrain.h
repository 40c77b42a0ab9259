#pragma once
// FindCurrentTerrain: knows on which loaded tile its object is: the one whose middle is nearest. It goes on the bus.

#include "game/foundation/scene/FindClosestTransform.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"

namespace world {

class FindCurrentTerrain : public engine::Component, public IPlayerPositionHelper {
    COMPONENT(FindCurrentTerrain, Component)

public:
    using RequiredComponents = engine::ComponentList<foundation::FindClosestTransform>;

    // Without `terrainItemInfo` places of the map can't be asked for.
    void Initialize(engine::Ref<ITerrainLoader> terrainLoader, engine::Ref<TerrainItemInfo> terrainItemInfo = {});

    // None before the first tile was loaded.
    engine::Ref<AssignedTerrainInfo> GetCurrentAssignedTerrainInfo() const;
    engine::Ref<TerrainItem> GetCurrentTerrainItem() const;
    engine::Ref<engine::SceneObject> GetCurrentTerrainRoot() const;
    std::string GetCurrentTerrainID() const;
    int GetTerrainIDIndex() override;

    engine::Ref<foundation::FindClosestTransform> GetFindClosestTransform() const {
        return GetComponent<foundation::FindClosestTransform>();
    }

private:
    void Refresh();

    engine::Ref<ITerrainLoader> _terrainLoader;
    engine::Ref<TerrainItemInfo> _terrainItemInfo;
};

} // namespace world
