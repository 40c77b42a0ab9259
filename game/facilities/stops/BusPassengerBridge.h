#pragma once
// BusPassengerBridge: the player's bus as its passengers and stops see it: doors to queue at, free seats, and the stop
// that it stands in.

#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

namespace people {
class CommonPassengerAgent;
}

namespace facilities {

class BusPassengerBridge : public vehicle::BusPassengerBridgeBase, public vehicle::IPlayerBus {
    COMPONENT(BusPassengerBridge, BusPassengerBridgeBase)

public:
    // Every bus of the player gets one from now on.
    static void FitPlayerBuses();

    // The passengers aboard, by their order of coming to life.
    std::vector<engine::Ref<people::CommonPassengerAgent>> GetPassengerAgents() const;

    void SetCurrentBusStop(engine::Ref<BusStop> stop) override;
    engine::Ref<BusStop> GetCurrentBusStop() const;

    engine::SceneObject& GetBusTransform() const override { return *GetObject().GetParent(); }
    engine::Ref<people::BusDoor> TryGetBusDoor() override;
    engine::Ref<people::SittingRow> TryGetRandomSittingPoint() override;
    engine::Ref<people::LuggageContainer> TryGetLuggageContainer() override;
    void SetBusPosition(engine::SceneObject& bus) override;

    // All who wait at the stop are in their seats, behind the black screen.
    void SkipPassengers();

protected:
    void WhenCreated() override;
    engine::Ref<engine::Component> GetStopComponent() const override { return _currentBusStop; }

private:
    engine::Ref<engine::Component> _currentBusStop;
};

} // namespace facilities
