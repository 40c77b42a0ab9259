#pragma once

namespace devtools {

// "ride.start", "ride.curated" and "ride.contract": begin a ride without the menu.
void AddRideStartCommands();

} // namespace devtools
