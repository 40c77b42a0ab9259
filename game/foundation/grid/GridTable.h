#pragma once
// GridTable: one row for each entity of the grid, found by cell. Any number of threads may search it while nobody
// changes it.

#include "game/foundation/grid/GridQueries.h"

#include <span>
#include <vector>

namespace foundation {

class GridTable {
public:
    static constexpr int cellSize = 20; // metres

    int GetCount() const { return static_cast<int>(_rows.size()); }
    const GridEntityBurstData& GetRow(int row) const { return _rows[row]; }

    // Returns its row, the last one.
    int Add(const GridEntityBurstData& entity);
    // The last row takes its place.
    void Remove(int row);
    void MoveTo(int row, GridCell cell);
    void SetPosition(int row, engine::Vector3 position) { _rows[row].WorldPosition = position; }

    std::vector<int> FindRowsIn(GridCell cell) const;
    NearestEntityQueryResult FindNearest(const NearestEntityQueryRequest& request) const;
    // Fills in the nearest ones, by distance, and returns how many there are in all.
    int FindNearby(const NearbyEntitiesRequest& request, std::span<NearbyEntityHit> hits) const;

private:
    std::size_t GetBucket(GridCell cell) const;
    void Link(int row);
    void Unlink(int row);
    void Grow();

    template <class Visit>
    void VisitCell(GridCell cell, Visit&& visit) const;
    template <class Visit>
    static void VisitRing(GridCell center, int radius, Visit&& visit);

    std::vector<GridEntityBurstData> _rows;
    std::vector<int> _next;      // after each row, the next of its bucket; -1 is the end
    std::vector<int> _firstRows; // of each bucket. Cells share buckets; their number is a power of two.
};

} // namespace foundation
