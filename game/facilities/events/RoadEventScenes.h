#pragma once
// RoadEventScenes: what is set up at a road event, as templates below "Road Events". Each closes the kerb lane and
// leaves the fast one free.

#include "game/facilities/events/RoadEventPoint.h"

#include <string>

namespace facilities {

void RegisterRoadEventScenes();

// Those of one kind.
std::vector<engine::Ref<engine::SceneObject>> LoadRoadEvents(RoadEventType type);

} // namespace facilities
