#pragma once
// RouteScene: the scene "route": a ride between two cities without a company around it, with the bus driving itself.

namespace devtools {

// Registers the scene and its console commands: route.start and route.look.
void RegisterRouteScene();

} // namespace devtools
