#pragma once
// BusState: where a bus is and what is switched on. Any number of flags holds at once. Their values are stored.

#include "engine/core/Enum.h"

namespace vehicle {

GAME_ENUM(BusState, int, None = 0, AtDeparturePoint = 1, AtReststop = 2, AtTerminusPoint = 4, AtIntermediatePoint = 8,
          EngineOn = 16, IgnitionOn = 32, Parked = 64, Moving = 128, AtStopPoint = 256, DoorOpened = 512,
          ReadyToLeaveReststop = 1024)

constexpr BusState operator|(BusState a, BusState b) {
    return static_cast<BusState>(static_cast<int>(a) | static_cast<int>(b));
}

constexpr BusState operator&(BusState a, BusState b) {
    return static_cast<BusState>(static_cast<int>(a) & static_cast<int>(b));
}

constexpr BusState operator~(BusState state) { return static_cast<BusState>(~static_cast<int>(state)); }

// All flags of `wanted` are set in `state`. No flags are always set.
constexpr bool HasState(BusState state, BusState wanted) { return (state & wanted) == wanted; }

} // namespace vehicle
