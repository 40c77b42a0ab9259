/*
 * Feeds scored driving events into the ride's ledger while enabled, and raises OnComfortChanged
 * with the new satisfaction each time the ledger has changed.
 */
#include "game/gameflow/score/PassengerComfortSystem.h"

namespace gameflow {

COMPONENT_CODE(PassengerComfortSystem)

void PassengerComfortSystem::WhenEnabled() {
    TripScoreEvents::OnScored.Add(this, &PassengerComfortSystem::RecordEvent);
    // Enabling begins at 100 points with nothing noticed, so a kept ride has to be put back after
    // this.
    ResetTrip();
}

void PassengerComfortSystem::WhenDisabled() {
    TripScoreEvents::OnScored.Remove(this, &PassengerComfortSystem::RecordEvent);
}

void PassengerComfortSystem::ResetTrip(float satisfaction, std::vector<NoticedComfort> noticed) {
    _ledger.Reset(satisfaction, std::move(noticed));
    OnComfortChanged.Raise(_ledger.GetSatisfaction());
}

void PassengerComfortSystem::RecordEvent(engine::Ref<ComfortEventSO> event) {
    _ledger.Record(event);
    OnComfortChanged.Raise(_ledger.GetSatisfaction());
}

} // namespace gameflow
