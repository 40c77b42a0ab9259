#pragma once
// RideCameraSystem: puts the bus on the screen, and shows it off before the ride and after it. The ride is heard from
// the bus, muffled in views from inside.

#include "game/cameras/Peephole.h"
#include "game/gameflow/ride/RideSystem.h"

namespace cameras {
class InGameWarehouseCutscene;
class SimChaseView;
enum class SimViewId : int;
} // namespace cameras

namespace gameflow {

class CutSceneCanvas;

class RideCameraSystem : public RideSystem {
    COMPONENT(RideCameraSystem, RideSystem)

public:
    engine::Ref<CutSceneCanvas> _cutSceneCanvas;
    FIELDS(_cutSceneCanvas)

    void InitializeCameraForRun(engine::Ref<engine::SceneObject> bus);
    // The shot with which the ride opens: as long as the loading screen still covers it.
    engine::Routine ShowWaitingBus();
    // At a depot the yard is seen first. The bus waits there until the driver has started the engine; then the camera
    // goes behind it.
    engine::Routine PlayIntroCameraSweep();
    engine::Routine PlayEndOfRideCameraSweep();

protected:
    void Bind() override;
    void Tick() override;

private:
    engine::Ref<cameras::InGameWarehouseCutscene> FindDepotOpening() const; // none for a ride that begins elsewhere
    engine::Routine PlayWarehouseCutscene();
    engine::Routine HoldShot();
    engine::Ref<engine::SceneObject> GetFramingPoint() const; // none for a bus without one
    void FollowView(cameras::SimViewId view);
    void UpdateMirrors();

    engine::Ref<cameras::SimChaseView> _chase;
    cameras::Peephole _peephole;
};

} // namespace gameflow
