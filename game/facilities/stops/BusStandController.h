#pragma once
// BusStandController: the stands of a ride. It passes on what happens at any of them.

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

    std::vector<engine::Ref<BusStandMapItem>> _busStands;
};

} // namespace facilities
