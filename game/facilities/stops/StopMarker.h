#pragma once
// StopMarker: a place where the player's bus may halt: a fuel pump, a rest stop. It says once that the bus has come to
// rest there, and again after the bus was away. A driver who halts beside it hears what to do, by the nearest of
// several.
//
//   pump.stopMarker->OnStoppedAtMarker.Add(this, &Station::HandleStop);

#include "engine/core/Event.h"
#include "engine/render/MeshRenderer.h"
#include "game/facilities/stops/MissedBox.h"

#include <vector>

namespace engine {
class VehicleController;
}

namespace facilities {

class StopMarker : public engine::Component {
    COMPONENT(StopMarker, Component)

public:
    static constexpr float reach = 5.0f; // metres from the middle of the bus

    // A box on the ground for a whole bus, which is green while it stands there. For tiles that are being built.
    static StopMarker& Add(engine::SceneObject& place);

    // Before, and without a vehicle, it sees nobody.
    void Initialize(engine::Ref<engine::VehicleController> vehicle);
    // Says so again, though the bus hasn't left.
    void Reset() { _isChecking = true; }
    bool IsBusThere() const;

    engine::Event<StopMarker&> OnStoppedAtMarker;

    engine::Ref<engine::MeshRenderer> paint;
    FIELDS(paint)

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void CallToBox();
    float MeasureMiss() const;
    bool IsNearestMissed() const;

    static inline std::vector<engine::Ref<StopMarker>> _markers; // all that are there

    engine::Ref<engine::VehicleController> _vehicleController;
    bool _isChecking = false; // the next halt counts
    bool _isDone = false;     // it has halted here, and isn't far away yet
    MissedBox _missedBox;
};

} // namespace facilities
