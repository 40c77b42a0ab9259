#pragma once
// BusStandController: the stands of a ride. It passes on what happens at any of them, and lets buses of other companies
// wait there.

#include "game/facilities/stops/BusStandMapItem.h"

namespace facilities {

class BusStandController : public engine::Component {
    COMPONENT(BusStandController, Component)

public:
    // Once each; none is ignored.
    void AddBusStand(engine::Ref<BusStandMapItem> stand);

    engine::Event<bool> OnBusParkedOrExitStop;
    engine::Event<> OnAllPassengersBoarded;
    engine::Event<> OnPassengersDroppedAtLastStop;

private:
    void RelayParked(bool isParked) { OnBusParkedOrExitStop.Raise(isParked); }
    void RelayBoarded() { OnAllPassengersBoarded.Raise(); }
    void RelayDropped() { OnPassengersDroppedAtLastStop.Raise(); }

    void WhenCreated();

    std::vector<engine::Ref<BusStandMapItem>> _busStands;
    std::vector<engine::Ref<engine::SceneObject>> _staticAIBuses; // what is copied for others to stand there
};

} // namespace facilities
