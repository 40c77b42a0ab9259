#pragma once

namespace devtools {

// "ride.visit" and "ride.look": to see a place beside the road without driving there.
void AddPlaceVisitCommands();

} // namespace devtools
