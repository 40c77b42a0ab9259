#pragma once
// The scene "older roads": a bus on roads that were laid in the older way, place by place along the map.

namespace older {

// Registers the scene and its console commands, which begin with "roads.".
void RegisterOlderRoadsScene();

} // namespace older
