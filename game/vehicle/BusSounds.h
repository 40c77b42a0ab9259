#pragma once
// The sounds of a bus, under "Sounds/Bus" in the resources.

#include "engine/scene/SceneObject.h"

#include <string>

namespace vehicle {

void RegisterBusSounds();

// Gives the bus those that every bus has.
void AddBusSounds(engine::SceneObject& bus);
// Gives it others, by their paths in the resources. One that doesn't exist changes nothing.
void ExchangeSounds(engine::SceneObject& bus, const std::string& horn, const std::string& reverseSound);

} // namespace vehicle
