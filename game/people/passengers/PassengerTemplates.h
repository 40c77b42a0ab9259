#pragma once
// PassengerTemplates: who can wait at a stop, and what they may carry.

namespace people {

// Resources: the template "NPCObjectPool", and the pools and bags that stops name.
inline constexpr const char* passengerPool = "People/Pools/Passengers";
inline constexpr const char* luggagePool = "People/Pools/Luggage";

void RegisterPassengerTemplates();

} // namespace people
