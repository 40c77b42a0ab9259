#pragma once
// SpatialHashGrid: boxes filed under the squares of ground that they touch. Boxes that share a square are neighbours;
// nobody measures closer than that.

#include "game/foundation/grid/GridClient.h"
#include "game/foundation/grid/GridMath.h"

#include <map>
#include <vector>

namespace foundation {

class SpatialHashGrid {
    using Client = engine::Ref<GridClient>;

public:
    explicit SpatialHashGrid(float cellSize) : _cellSize(cellSize) {} // metres

    // Cell 0 reaches from 0 to the cell's size.
    GridCell Hash(engine::Vector3 point) const;

    void InsertItem(GridClient& client);
    void RemoveItem(GridClient& client);
    // Files it under where it is now.
    void UpdateItem(GridClient& client);

    // All others that share a square with this box, in the order in which they are met.
    std::vector<Client> FindNearByObjects(const GridClient& client, engine::Vector3 min, engine::Vector3 max);

private:
    template <class Visit>
    void VisitCells(engine::Vector3 min, engine::Vector3 max, Visit&& visit) const;

    float _cellSize;
    std::map<GridCell, std::vector<Client>> _contents;
};

} // namespace foundation
