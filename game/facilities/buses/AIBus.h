#pragma once
// AIBus: a bus of the traffic as its passengers see it. At each stop of its way it opens the door, waits until all who
// get in or out are through, and closes it before it drives on.

#include "game/ai_vehicles/brain/VehicleRegistry.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

namespace ai_vehicles {
class VehicleAppearance;
}

namespace facilities {

class AIBus : public vehicle::BusPassengerBridgeBase {
    COMPONENT(AIBus, BusPassengerBridgeBase)

public:
    using Agent = engine::Ref<people::CommonPassengerAgent>;

    // All buses of the traffic get one from now on.
    static void FitBuses();

    engine::Ref<people::BusDoor> TryGetBusDoor() override;
    engine::Ref<people::SittingRow> TryGetRandomSittingPoint() override; // the first one with a free seat

    // He waits for this bus at its next stop; it doesn't leave without him.
    void Expect(const Agent& passenger);
    // Passengers who don't sit in it yet may wait for another one.
    void Disappoint();
    // From near enough one sees who sits in it.
    bool IsCabinSeen() const;
    // All who are aboard go back to their pools.
    void Empty();

protected:
    void WhenCreated() override;

private:
    void WhenDisabled();
    void EachFrame();
    void MoveDoor(bool isOpening);
    bool IsAnybodyUnderWay() const;

    engine::Ref<ai_vehicles::BehaviourTreeVehicleBrain> _brain;
    engine::Ref<ai_vehicles::VehicleAppearance> _appearance;
    std::vector<Agent> _expected;
    float _opening = 0.0f; // of the door, 0..1
};

} // namespace facilities
