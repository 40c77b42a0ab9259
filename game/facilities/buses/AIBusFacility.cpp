#include "game/facilities/buses/AIBusFacility.h"

#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/stops/AIStopSlotHandler.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

namespace facilities {

using ai_vehicles::AIBusStopContainer;

COMPONENT_CODE(AIBusFacility)
COMPONENT_CODE(AIBusTerminal)
COMPONENT_CODE(AIBusIntermediateStop)

void AIBusFacility::WhenEnabled() { AIBusStopContainer::Load()->Add(this); }
void AIBusFacility::WhenDisabled() { AIBusStopContainer::Load()->Remove(this); }

int AIBusFacility::GetEligibleAgents() const {
    return traffic::WaypointSystemRegistry::Get("Vehicle")->AgentBit("Bus");
}

// One after the other: nobody waits in the way behind another one.
bool AIBusFacility::TryGetStops(std::vector<Details>& stops) const {
    stops = _busCount == 0 ? _stop : std::vector<Details>();
    return !stops.empty();
}

bool AIBusTerminal::TryGetStops(std::vector<Details>& stops) const {
    const engine::Ref<AIStopSlotHandler> parked = GetComponent<AIStopSlotHandler>();
    return !(parked && parked->AreBusesThere()) && AIBusFacility::TryGetStops(stops);
}

bool AIBusIntermediateStop::TryGetStops(std::vector<Details>& stops) const {
    const engine::Ref<IntermediatePassengerPoint> shelter = GetComponent<IntermediatePassengerPoint>();
    return !(shelter && shelter->IsInUse()) && AIBusFacility::TryGetStops(stops);
}

} // namespace facilities
