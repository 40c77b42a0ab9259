#pragma once

namespace devtools {

// Console commands that change the ride that is driven: its driver, hour, weather, fuel, and where its bus is.
void AddRideCommands();

} // namespace devtools
