#pragma once
// YardBerth: where other vehicles than the player's bus halt in the yard of a tile: in the lane farther from the road.

#include "game/ai_vehicles/stops/IAIBusStop.h"
#include "game/world/tiles/TilePlan.h"

namespace people {
class PassengerSpawnSystem;
}

namespace facilities {

// Drivers halt with their front axle near a berth: so many metres ahead of the middle of the bay.
inline constexpr float berthAhead = 5.4f;

// Of what lies along the platform of a yard: as steep as the ground there.
engine::Quaternion LieAlongPlatform(const world::TilePlan& plan, const world::PlannedForecourt& court);

// `along` is the middle of a bus that stands there, in metres from that of the yard.
ai_vehicles::StopDetails AddYardBerth(engine::SceneObject& place, const world::TilePlan& plan,
                                      const world::PlannedForecourt& court, float along, float boardSeconds);

// Lets people wait beside the yard, before the doors of whoever stands in the berth; `height` above the asphalt.
// `behind` is how many metres farther back they may have to walk, to a bus in another berth.
people::PassengerSpawnSystem& AddYardPassengers(const ai_vehicles::StopDetails& berth, float height,
                                                float behind = 0.0f);

} // namespace facilities
