#pragma once
// Where a passenger is in his trip, what his body does, and how far he got in a queue. Any number of flags holds at
// once.

#include "engine/core/Enum.h"

namespace people {

GAME_ENUM(PassengerState, int, None = 0, WaitingForBus = 1, ReachedDeparturePoint = 4, InsideBus = 8, OutSideBus = 16,
          ExitBus = 32, UsingRestroom = 64, TripCompleted = 128)
GAME_ENUM(NPCState, int, None = 0, Sitting = 1, ReachedSitPoint = 2, Eating = 4, WaitingInQueue = 8,
          ReachedStartingQuquePointed = 16)
GAME_ENUM(QueueState, int, None = 0, GotoQueue = 1, WaitingForQueue = 2, WaitingInQueue = 4, ReachedFirstQueuePoint = 8)
GAME_ENUM(Gender, int, None = 0, Male = 1, Female = 2)

template <class T>
inline constexpr bool isFlagSet = false;
template <>
inline constexpr bool isFlagSet<PassengerState> = true;
template <>
inline constexpr bool isFlagSet<NPCState> = true;
template <>
inline constexpr bool isFlagSet<QueueState> = true;
template <>
inline constexpr bool isFlagSet<Gender> = true;

template <class T>
concept FlagSet = isFlagSet<T>;

template <FlagSet T>
constexpr T operator|(T a, T b) {
    return static_cast<T>(static_cast<int>(a) | static_cast<int>(b));
}

template <FlagSet T>
constexpr T operator&(T a, T b) {
    return static_cast<T>(static_cast<int>(a) & static_cast<int>(b));
}

// The flags of `state` without those of `removed`.
template <FlagSet T>
constexpr T Without(T state, T removed) {
    return static_cast<T>(static_cast<int>(state) & ~static_cast<int>(removed));
}

// No flags are always set.
template <FlagSet T>
constexpr bool HasState(T state, T wanted) {
    return (state & wanted) == wanted;
}

} // namespace people
