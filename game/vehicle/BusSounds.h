#pragma once
// The sounds of a bus, under "Sounds/Bus" in the resources.

#include "engine/scene/SceneObject.h"

namespace vehicle {

void RegisterBusSounds();

// Gives the bus those that every bus has.
void AddBusSounds(engine::SceneObject& bus);

} // namespace vehicle
