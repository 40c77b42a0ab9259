#pragma once
// ParkedBuses: buses of other companies, to be copied to where they wait. They have no driver and don't move.

#include "engine/scene/SceneObject.h"

namespace facilities {

void RegisterParkedBuses();

// Built at first use, and kept.
std::vector<engine::Ref<engine::SceneObject>> LoadParkedBuses();

} // namespace facilities
