#pragma once
// What stops on the way tell by the event bus. The keys are in EventID.h.

#include "engine/core/Object.h"

namespace people {
class CommonPassengerAgent;
}

namespace facilities {

// Somebody who waits has reached the door, and asks for a ticket.
struct PassengerDoorReach {
    engine::Ref<people::CommonPassengerAgent> passengerAgent;
    int totalPassengers = 0; // at the stop
};

struct BoardingDecision {
    engine::Ref<people::CommonPassengerAgent> passengerAgent;
    bool decision = false; // takes the fare
};

struct ExtraIncome {
    float extraIncomeAmount = 0.0f;
};

} // namespace facilities
