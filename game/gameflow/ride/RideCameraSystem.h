#pragma once
// RideCameraSystem: puts the bus on the screen, and shows it off before the ride and after it. The ride is heard from
// the bus, muffled in views from inside.

#include "game/gameflow/ride/RideSystem.h"

namespace cameras {
enum class SimViewId : int;
}

namespace gameflow {

class RideCameraSystem : public RideSystem {
    COMPONENT(RideCameraSystem, RideSystem)

public:
    void InitializeCameraForRun(engine::Ref<engine::SceneObject> bus);
    // The held shot with which the ride opens: as long as the loading screen still covers it.
    engine::Routine ShowWaitingBus();
    // The bus waits there until the driver has started the engine; then the camera goes behind it.
    engine::Routine PlayIntroCameraSweep();
    engine::Routine PlayEndOfRideCameraSweep();

protected:
    void Bind() override;
    void Unbind() override;

private:
    engine::Ref<engine::SceneObject> GetFramingPoint() const; // none for a bus without one
    void MixFor(cameras::SimViewId view);
    void UpdateMirrors();
};

} // namespace gameflow
