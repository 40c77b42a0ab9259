/*
 * Clears jams at a road event by scanning a box round it twice a second. EachFrame goes from each
 * collider found to its body and the brain that drives it, IsWedged judges that brain, and Remove
 * gives the vehicle to whichever traffic spawner will take it, or else orders the vehicle itself
 * to go.
 */
#include "game/facilities/events/RoadEventStuckDespawn.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <array>

using namespace engine;
using ai_vehicles::BehaviourTreeVehicleBrain;

namespace facilities {

COMPONENT_CODE(RoadEventStuckDespawn)

void RoadEventStuckDespawn::EachFrame() {
    constexpr double interval = 0.5; // seconds
    if (Time::GetNow() < _nextScan) {
        return;
    }
    _nextScan = Time::GetNow() + interval;
    static std::array<Ref<Collider>, 64> found;
    // The box turns with the event. By default it reaches 7 m to each side, 50 m each way along z,
    // and from 1 m below the origin to 4 m above.
    const std::size_t count =
        Physics::OverlapBox(GetObject().TransformPoint(_zoneCenter), _zoneHalfExtents, GetObject().GetRotation(), found,
                            {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})});
    for (std::size_t i = 0; i < count; ++i) {
        const Ref<Body> body = found[i] ? found[i]->GetBody() : nullptr;
        const auto brain = body && !body->IsKinematic() ? body->GetComponent<BehaviourTreeVehicleBrain>()
                                                        : Ref<BehaviourTreeVehicleBrain>();
        if (brain && IsWedged(*brain)) {
            Remove(*brain);
        }
    }
}

bool RoadEventStuckDespawn::IsWedged(const BehaviourTreeVehicleBrain& brain) const {
    constexpr float slowest = 0.5f; // m/s
    const ai_vehicles::VehicleContext* context = brain.GetContext();
    if (!context || brain.GetSpeed() > slowest) {
        return false;
    }
    const auto& agenda = context->GetBlackboard().Agenda;
    // At the default limits 5 s without hope are enough (3 s), but not on a closure leg (15 s). An
    // active hold or reverse spares the vehicle however long it has been.
    return brain.GetHopelessSeconds() >= (context->route.OnClosureLeg() ? _closureLegStuckSeconds : _stuckSeconds) &&
           !agenda.HoldActive && !agenda.ReverseActive;
}

void RoadEventStuckDespawn::Remove(BehaviourTreeVehicleBrain& brain) const {
    foundation::GameDebug::Log(Format("[RoadEvents] despawned '{0}', wedged {1:0}s at '{2}'.",
                                      brain.GetObject().GetName(), brain.GetHopelessSeconds(), GetObject().GetName()),
                               this);
    for (const auto& spawner : Scenes::FindAll<traffic::TrafficSpawnSystem>()) { // of vehicles and of people
        if (spawner->Despawn(&brain.GetObject())) {
            return;
        }
    }
    // No spawner took it. The context is there, as IsWedged turns down a brain without one.
    brain.GetContext()->orders.RequestDespawn();
}

} // namespace facilities
