#pragma once
// RideCameraSystem: puts the bus on the screen, and shows it off before the ride. So far the ride begins without that.

#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class RideCameraSystem : public RideSystem {
    COMPONENT(RideCameraSystem, RideSystem)

public:
    void InitializeCameraForRun(engine::Ref<engine::SceneObject> bus);
    // Ends when the driver has started the engine.
    engine::Routine PlayIntroCameraSweep();
    // Shows or hides the driver's panels.
    void SetUIStatus(bool isShown);
};

} // namespace gameflow
