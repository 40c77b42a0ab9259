#pragma once
// Console commands for who tries out a ride: its bus drives by itself, with as much fuel and as fresh a driver as
// wanted.

namespace devtools {

void AddRideDriverCommand();

} // namespace devtools
