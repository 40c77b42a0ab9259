#pragma once
// StandBus: a bus that only stands at a stop: it has doors, seats and passengers, and no driver.

#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/SittingRow.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

namespace people {

class StandBus : public vehicle::BusPassengerBridgeBase {
    COMPONENT(StandBus, BusPassengerBridgeBase)

public:
    void SetDoorOpen(bool open);

    engine::Ref<BusDoor> TryGetBusDoor() override { return GetComponentInChildren<BusDoor>(); }
    engine::Ref<SittingRow> TryGetRandomSittingPoint() override;
    engine::Ref<LuggageContainer> TryGetLuggageContainer() override {
        return GetComponentInChildren<LuggageContainer>();
    }

private:
    void EachFrame();
    void TurnLeaf(const char* path, float degrees);

    float _opening = 0.0f; // 0 closed, 1 open
};

} // namespace people
