#pragma once

namespace people {

// Templates of everybody in the street, below "People/Street", and "Traffic/Pedestrian Spawner": a traffic spawn system
// that puts all of them on the footpaths.
void RegisterPedestrians();

} // namespace people
