#pragma once

namespace ai_vehicles {

// Console commands that put AI vehicles on the road and show what their drivers think.
void AddTrafficCommands();

} // namespace ai_vehicles
