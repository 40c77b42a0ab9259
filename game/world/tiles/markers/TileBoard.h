#pragma once
// TileBoard: on the face of each board that names a city. Faces are the children of a tile's "Boards".

#include "engine/scene/Component.h"
#include "game/world/tiles/TerrainTypes.h"

namespace world {

class TileBoard : public engine::Component {
    COMPONENT(TileBoard, Component)

public:
    // The side of the tile, as it was designed, to whose next city the board leads; None names the tile's own.
    TerrainMergeDirection exit = TerrainMergeDirection::None;
    bool needsCity = false; // goes when no city lies there; others wish a good journey
    FIELDS(exit, needsCity)
};

} // namespace world
