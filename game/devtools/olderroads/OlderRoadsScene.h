#pragma once
// The scene "older roads": a bus on roads that were laid in the older way, place by place along the map.

namespace devtools {

// Registers the scene and its console commands, which begin with "roads.".
void RegisterOlderRoadsScene();

} // namespace devtools
