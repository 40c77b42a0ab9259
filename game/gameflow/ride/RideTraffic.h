#pragma once
// RideTraffic: tells the traffic when it may come, and who the player is. So far the road is empty.

#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class RideTraffic : public RideSystem {
    COMPONENT(RideTraffic, RideSystem)

public:
    void PublishPlayerToTrafficSystems(engine::SceneObject& /*bus*/) {}
    void SpawnInitialTraffic() {}
    void HoldTrafficForIntro() {}
    void ReleaseTraffic() {}
    // Takes vehicles away that stand where the bus is put.
    void DespawnTrafficAround(engine::Vector3 /*place*/) {}
};

} // namespace gameflow
