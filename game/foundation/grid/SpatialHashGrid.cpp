/*
 * Files clients in a map from ground cell to list, once in each cell that their box touches.
 * Inserting, removing and searching share VisitCells, so they agree on which cells a box covers.
 * Height plays no part.
 */
#include "game/foundation/grid/SpatialHashGrid.h"

#include <algorithm>

namespace foundation {

using engine::Ref;
using engine::Vector3;

namespace {

void AddOnce(std::vector<Ref<GridClient>>& list, const Ref<GridClient>& client) {
    if (std::ranges::find(list, client) == list.end()) {
        list.push_back(client);
    }
}

} // namespace

// Rounds down, not towards zero, so cells stay equally wide below 0: with a size of 100, x = -50
// falls in cell -1 and x = 250 in cell 2.
GridCell SpatialHashGrid::Hash(Vector3 point) const {
    return {engine::FloorToInt(point.x / _cellSize), engine::FloorToInt(point.z / _cellSize)};
}

// Both ends count: a box from x = 90 to x = 110 touches cells 0 and 1 when they are 100 wide.
template <class Visit>
void SpatialHashGrid::VisitCells(Vector3 min, Vector3 max, Visit&& visit) const {
    const GridCell first = Hash(min);
    const GridCell last = Hash(max);
    for (int x = first.x; x <= last.x; ++x) {
        for (int y = first.y; y <= last.y; ++y) {
            visit(GridCell{x, y});
        }
    }
}

void SpatialHashGrid::InsertItem(GridClient& client) {
    VisitCells(client.GetMin(), client.GetMax(), [&](GridCell cell) { AddOnce(_contents[cell], &client); });
}

void SpatialHashGrid::RemoveItem(GridClient& client) {
    VisitCells(client.GetMin(), client.GetMax(), [&](GridCell cell) {
        const auto found = _contents.find(cell);
        if (found != _contents.end()) {
            std::erase(found->second, Client(&client));
        }
    });
}

// Removal looks in the cells of the box that the client reports now. It must come before
// UpdateClient, or entries could stay behind in the old cells.
void SpatialHashGrid::UpdateItem(GridClient& client) {
    RemoveItem(client);
    client.UpdateClient();
    InsertItem(client);
}

std::vector<Ref<GridClient>> SpatialHashGrid::FindNearByObjects(const GridClient& client, Vector3 min, Vector3 max) {
    std::vector<Client> nearby;
    VisitCells(min, max, [&](GridCell cell) {
        const auto found = _contents.find(cell);
        if (found == _contents.end()) {
            return;
        }
        std::erase(found->second, nullptr); // destroyed without leaving
        for (const Client& other : found->second) {
            if (other.Get() != &client) {
                AddOnce(nearby, other);
            }
        }
    });
    return nearby;
}

} // namespace foundation
