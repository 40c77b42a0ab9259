#pragma once
// GPSMap: the route as a line on the map, the way back to it when the bus has left it, the destination and the bus.

#include "engine/render/Ribbon.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/traffic/gps/GPSTypes.h"

namespace traffic {

class GPSMap : public engine::Component, public IGPSUpdateReciver {
    COMPONENT(GPSMap, Component)

public:
    engine::Ref<foundation::RuntimePlayerData> _runtimePlayerData;
    engine::Ref<engine::Ribbon> _mainPath;
    engine::Ref<engine::Ribbon> _mainPathConnector;
    engine::Ref<engine::SceneObject> _playerMarker;
    engine::Ref<engine::SceneObject> _destinationMarker;
    FIELDS(_runtimePlayerData, _mainPath, _mainPathConnector, _playerMarker, _destinationMarker)

    // With its lines and markers, on an object at the world's origin.
    static GPSMap& Build(engine::SceneObject& object, engine::Ref<foundation::RuntimePlayerData> player);

    void OnGPSUpdate(const GPSInfoData& info) override;

private:
    void EachLateFrame();
};

} // namespace traffic
