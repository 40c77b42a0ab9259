#pragma once
// The sounds of a bus, under "Sounds/Bus" in the resources.

#include "engine/scene/SceneObject.h"

#include <string>

namespace vehicle {

void RegisterBusSounds();

// Gives the bus those that every bus has.
void AddBusSounds(engine::SceneObject& bus);
// Another horn, by its path in the resources. One that doesn't exist changes nothing.
void SetHorn(engine::SceneObject& bus, const std::string& path);

} // namespace vehicle
