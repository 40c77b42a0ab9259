#pragma once
// What people of the street are and do, in words that all their parts share.

#include "engine/core/Enum.h"

namespace people {

GAME_ENUM(PedGender, int, Unspecified, Male, Female)
GAME_ENUM(PedAge, int, Adult, Child, Old)

// Bits: somebody may run and flee.
GAME_ENUM(PedState, int, None = 0, Idle = 1, Walking = 2, Running = 4, Sitting = 8, Working = 16, Patrolling = 32,
          Fleeing = 64, InConversation = 128)

constexpr PedState operator|(PedState a, PedState b) {
    return static_cast<PedState>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool HasAnyOf(PedState state, PedState wanted) {
    return (static_cast<int>(state) & static_cast<int>(wanted)) != 0;
}

GAME_ENUM(AlertState, int, Calm, Suspicious, Alert, Panicked)
GAME_ENUM(PedJobType, int, None, Worker, Guard, Courier)

// What is said on the street.
GAME_ENUM(PedLineCategory, int, Greet, SmallTalk, Gossip, Reaction)

// Places that people go to.
GAME_ENUM(PedPoiType, int, Bench, Wall, FoodSource, DrinkSource, Shop, InterestObject, HidingSpot)

} // namespace people
