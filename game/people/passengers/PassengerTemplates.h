#pragma once
// PassengerTemplates: who can wait at a stop, and what they may carry; and who is just there.

#include "engine/maths/Vector.h"

#include <span>

namespace engine {
class SceneObject;
}

namespace people {

class PassengerSpawnSystem;

// Resources: the template "NPCObjectPool", and the pools and bags that stops name.
inline constexpr const char* passengerPool = "People/Pools/Passengers";
inline constexpr const char* luggagePool = "People/Pools/Luggage";
inline constexpr const char* standPool = "People/Pools/Stand"; // bystanders of bus stands
inline constexpr const char* restPool = "People/Pools/Rest";   // and of rest stops, where one eats
inline constexpr const char* teaGlass = "People/Food/Tea";

// Somewhere to stroll to for whoever waits there.
engine::SceneObject& AddWanderPoint(engine::SceneObject& place, engine::Vector3 point);

// As many of a pool, as long as the player's bus is near. They stroll among these places of the object, which has to
// stand on walkable ground.
void AddBystanders(engine::SceneObject& place, const char* pool, int count, std::span<const engine::Vector3> points);

// Lets all kinds of passengers wait there, with bags. Where, is told by its spawn points.
PassengerSpawnSystem& AddPassengers(engine::SceneObject& place);

// A bag that nobody carries, standing on this place of the object. Numbers beyond the kinds are taken round.
engine::SceneObject& AddStowedBag(engine::SceneObject& parent, int kind, engine::Vector3 place);

void RegisterPassengerTemplates();

} // namespace people
