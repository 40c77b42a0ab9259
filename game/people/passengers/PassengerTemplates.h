#pragma once
// PassengerTemplates: who can wait at a stop, and what they may carry.

namespace engine {
class SceneObject;
}

namespace people {

class PassengerSpawnSystem;

// Resources: the template "NPCObjectPool", and the pools and bags that stops name.
inline constexpr const char* passengerPool = "People/Pools/Passengers";
inline constexpr const char* luggagePool = "People/Pools/Luggage";

// Lets all kinds of passengers wait there, with bags. Where, is told by its spawn points.
PassengerSpawnSystem& AddPassengers(engine::SceneObject& place);

void RegisterPassengerTemplates();

} // namespace people
