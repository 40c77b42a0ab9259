#pragma once
// BusCareSystem: how the bus of the ride is, and who mends it.

#include "game/gameflow/ride/RideSystem.h"

namespace garage {
class BusConditionTracker;
}

namespace gameflow {

class BusCareSystem : public RideSystem {
    COMPONENT(BusCareSystem, RideSystem)

public:
    // The bus is there: from now on it wears.
    void WatchBus();

    engine::Ref<garage::BusConditionTracker> PlayerBusConditionTracker; // made at run time

private:
    void HandleConditionChanged(float condition, float capacity);
    void HandleHit();
};

} // namespace gameflow
