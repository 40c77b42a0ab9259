#pragma once
// What follows the quality, and how the machine bears it, while somebody drives.

#include "game/traffic/spawning/TrafficSpawnSystem.h"

namespace rendering {

void AddRideQuality(engine::SceneObject& scene, engine::Ref<traffic::TrafficSpawnSystem> vehicles,
                    engine::Ref<traffic::TrafficSpawnSystem> people);

} // namespace rendering
