#pragma once
// TrafficScene: the scene "traffic": a city with a signalled junction between two highways, for looking at AI vehicles
// and judging them. tools/judge-traffic runs it.

namespace ai_vehicles {

// Registers the scene and its console commands: traffic.bus and traffic.fill.
void RegisterTrafficScene();

} // namespace ai_vehicles
