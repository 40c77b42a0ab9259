/*
 * Looks through the registered vehicles on each poll and requests the despawn of those that are
 * stuck. The brain itself measures how long an errand has been hopeless; for vehicles facing the
 * player, _standoffs holds the place and time at which it began. Vehicles that hold or reverse for
 * their agenda are skipped, as they stand there on purpose.
 */
#include "game/ai_vehicles/stops/StuckVehicleRecoverySource.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"

namespace ai_vehicles {

using engine::Time;

COMPONENT_CODE(StuckVehicleRecoverySource)

namespace {

// On an errand, from which nobody else calls it back.
bool IsHopeless(const BehaviourTreeVehicleBrain& brain) {
    return brain.GetContext()->GetBlackboard().Recovery.WantsMove && brain.GetContext()->route.HasDestination() &&
           brain.GetHopelessSeconds() >= StuckVehicleRecoverySource::RecoverySeconds;
}

// The player's standing bus looks at it from right ahead. A long vehicle may take itself for one that just waits there.
bool IsFacingPlayer(const VehicleContext& driver) {
    constexpr float beyondGap = 5.0f; // metres
    const PerceptionHit& lead = driver.GetBlackboard().Perception.Snapshot.Forward;
    // A heading near zero tells no direction. For unit vectors, a dot product below -0.2 means
    // more than about 101 degrees apart, so oncoming rather than queuing.
    return lead.Has && lead.Class == ObstacleClass::Player && lead.Distance < driver.StopGap + beyondGap &&
           lead.Heading.SquareLength() > 0.1f && Dot(lead.Heading, driver.own.GetBodyForward()) < -0.2f &&
           driver.GetBlackboard().Situation.BlockerSpeed < driver.PlayerStalledSpeed;
}

} // namespace

void StuckVehicleRecoverySource::Poll(IVehicleDispatcher& /*dispatcher*/) {
    // Built anew each time, so a vehicle that no longer faces the player drops out and starts from
    // zero next time.
    std::map<Brain, Standoff> standoffs;
    for (const Brain& brain : VehicleRegistry::GetAll()) {
        VehicleContext* const driver = brain->GetContext();
        if (!driver || driver->GetBlackboard().Agenda.HoldActive || driver->GetBlackboard().Agenda.ReverseActive) {
            continue;
        }
        bool isStuck = IsHopeless(*brain);
        if (!isStuck && IsFacingPlayer(*driver)) {
            const engine::Vector3 place = brain->GetObject().GetPosition();
            const auto known = _standoffs.find(brain);
            // The first anchor is kept, so creeping adds up: three moves of 2 metres ahead make 6
            // and restart the clock.
            const bool goesOn = known != _standoffs.end() && Distance(known->second.anchor, place) <= ProgressRadius;
            const Standoff standoff = goesOn ? known->second : Standoff{place, Time::GetNow()};
            standoffs[brain] = standoff;
            isStuck = Time::GetNow() - standoff.since >= RecoverySeconds;
        }
        if (isStuck && !driver->GetBlackboard().Recovery.Reversing) {
            driver->orders.RequestDespawn();
        }
    }
    _standoffs = std::move(standoffs);
}

} // namespace ai_vehicles
