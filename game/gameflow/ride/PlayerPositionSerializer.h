#pragma once
// PlayerPositionSerializer: follows the bus along the route, and tells others on which tile it is and how far it has
// come.

#include "game/world/streaming/FindCurrentTerrain.h"

namespace gameflow {

class PlayerPositionSerializer : public engine::Component, public world::IPlayerPositionHelper {
    COMPONENT(PlayerPositionSerializer, Component)

public:
    using RequiredComponents = engine::ComponentList<world::FindCurrentTerrain>;

    void Init(engine::Ref<world::ITerrainLoader> loader);

    int GetTerrainIDIndex() override { return GetCurrentTerrain()->GetTerrainIDIndex(); }
    engine::Ref<world::FindCurrentTerrain> GetCurrentTerrain() const {
        return GetComponent<world::FindCurrentTerrain>();
    }

private:
    void OnClosestTerrainChanged(engine::Ref<engine::SceneObject> tile);
    void UpdateTripProgress();

    engine::Ref<world::ITerrainLoader> _terrainLoader;
    int _maxTerrainIndexReached = -1;
};

} // namespace gameflow
