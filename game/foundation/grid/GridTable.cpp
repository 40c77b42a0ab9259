/*
 * Stores the rows of the grid and finds them through a hash table of cells. Each bucket is a chain
 * of row numbers: _firstRows holds its start and _next leads on, so a row must sit in the chain
 * that its present cell selects. Adding, removing and moving keep to this by unlinking before a
 * cell or row number changes and linking afterwards. Searches walk the chains of the cells around
 * the origin and compare the positions stored in the rows.
 */
#include "game/foundation/grid/GridTable.h"

#include <algorithm>

namespace foundation {

namespace {

constexpr int none = -1;

// An ignored id of -1 leaves nobody out.
bool IsWanted(const GridEntityBurstData& entity, GridEntityType types, int ignoredId) {
    return (ignoredId == none || entity.Id != ignoredId) &&
           (types == GridEntityType::None || HasAnyOf(entity.TypeMask, types));
}

// Into its place among the first `known` hits, which lie by distance; after those that are as near. What has no room
// any more falls off the end.
void Insert(const NearbyEntityHit& hit, std::span<NearbyEntityHit> hits, std::size_t known) {
    const auto later = std::ranges::upper_bound(hits.first(known), hit.DistanceSq, {}, &NearbyEntityHit::DistanceSq);
    const auto place = static_cast<std::size_t>(later - hits.begin());
    if (place == hits.size()) {
        return;
    }
    // When the list is full, the move overwrites the last hit: with room for 3 and distances 1, 4
    // and 9, another 4 goes to index 2 and the 9 is lost.
    const std::size_t end = std::min(known + 1, hits.size());
    std::move_backward(hits.begin() + place, hits.begin() + end - 1, hits.begin() + end);
    hits[place] = hit;
}

} // namespace

// --- Rows ---

int GridTable::Add(const GridEntityBurstData& entity) {
    _rows.push_back(entity);
    _next.push_back(none);
    // Grow links every row, the new one included, so linking it here as well would put it in its
    // chain twice. The first row makes 256 buckets, and row number 257 doubles them to 512.
    if (_rows.size() > _firstRows.size()) {
        Grow();
    } else {
        Link(GetCount() - 1);
    }
    return GetCount() - 1;
}

void GridTable::Remove(int row) {
    const int last = GetCount() - 1;
    Unlink(row);
    if (row != last) {
        // The last row leaves its chain under its old number and joins again under the new one.
        // Both must be unlinked before the copy, since Unlink finds the chain through the cell
        // stored in the row.
        Unlink(last);
        _rows[row] = _rows[last];
        Link(row);
    }
    _rows.pop_back();
    _next.pop_back();
}

void GridTable::MoveTo(int row, GridCell cell) {
    // Unlinking comes first: with the new cell already stored, Unlink could search a chain that
    // doesn't hold the row and run past its end.
    Unlink(row);
    _rows[row].GridPosition = cell;
    Link(row);
}

void GridTable::Grow() {
    constexpr std::size_t fewestBuckets = 256;
    _firstRows.assign(std::max(fewestBuckets, 2 * _firstRows.size()), none);
    for (int row = 0; row < GetCount(); ++row) {
        Link(row);
    }
}

std::size_t GridTable::GetBucket(GridCell cell) const {
    const std::uint32_t mixed =
        static_cast<std::uint32_t>(cell.x) * 73856093u ^ static_cast<std::uint32_t>(cell.y) * 19349663u;
    // The mask keeps only the low bits, 8 of them with 256 buckets, so the higher ones are folded
    // in first. It works as a remainder only because the number of buckets is a power of two.
    return (mixed ^ mixed >> 15) & (_firstRows.size() - 1);
}

void GridTable::Link(int row) {
    int& first = _firstRows[GetBucket(_rows[row].GridPosition)];
    _next[row] = first;
    first = row;
}

void GridTable::Unlink(int row) {
    // The pointer stands on the number that leads to the row, be it the bucket's start or an entry
    // of _next, so the first row of a chain needs no case of its own. The row must be linked.
    int* link = &_firstRows[GetBucket(_rows[row].GridPosition)];
    while (*link != row) {
        link = &_next[*link];
    }
    *link = _next[row];
}

// --- Searching ---

template <class Visit>
void GridTable::VisitCell(GridCell cell, Visit&& visit) const {
    // Before the first Add there are no buckets to look into.
    if (_firstRows.empty()) {
        return;
    }
    for (int row = _firstRows[GetBucket(cell)]; row != none; row = _next[row]) {
        // Other cells may share the bucket, so the cell itself is compared.
        if (_rows[row].GridPosition == cell) {
            visit(row);
        }
    }
}

template <class Visit>
void GridTable::VisitRing(GridCell center, int radius, Visit&& visit) {
    if (radius == 0) {
        visit(center);
        return;
    }
    // The top and bottom edges take the corners, and the sides leave them out, so each cell is
    // visited once: radius 1 gives 6 cells here and 2 below.
    for (int x = center.x - radius; x <= center.x + radius; ++x) {
        visit(GridCell{x, center.y - radius});
        visit(GridCell{x, center.y + radius});
    }
    for (int y = center.y - radius + 1; y < center.y + radius; ++y) {
        visit(GridCell{center.x - radius, y});
        visit(GridCell{center.x + radius, y});
    }
}

std::vector<int> GridTable::FindRowsIn(GridCell cell) const {
    std::vector<int> rows;
    VisitCell(cell, [&rows](int row) { rows.push_back(row); });
    return rows;
}

NearestEntityQueryResult GridTable::FindNearest(const NearestEntityQueryRequest& request) const {
    NearestEntityQueryResult best;
    const auto compare = [&](int row) {
        const GridEntityBurstData& entity = _rows[row];
        if (!IsWanted(entity, request.RequiredTypeMask, request.IgnoreEntityId)) {
            return;
        }
        const float distanceSq = (entity.WorldPosition - request.OriginWorldPosition).SquareLength();
        // Of two that are equally near, the one visited first stays.
        if (!best.Found || distanceSq < best.DistanceSq) {
            best = {request.RequestEntityId, entity.Id, distanceSq, true};
        }
    };
    for (int radius = 0; radius <= request.MaxRadius; ++radius) {
        // The origin may lie at the edge of its cell, so one cell size is taken off. With a find
        // at 15 m, ring 2 is at least 20 m away, and 400 > 225 ends the search; ring 1 has a gap
        // of 0 and is still searched.
        const auto gap = static_cast<float>((radius - 1) * cellSize); // at least that far away is the whole ring
        if (best.Found && gap > 0.0f && gap * gap > best.DistanceSq) {
            break;
        }
        VisitRing(request.OriginGridPosition, radius, [&](GridCell cell) { VisitCell(cell, compare); });
    }
    return best;
}

int GridTable::FindNearby(const NearbyEntitiesRequest& request, std::span<NearbyEntityHit> hits) const {
    std::size_t count = 0;
    const auto collect = [&](int row) {
        const GridEntityBurstData& entity = _rows[row];
        if (!IsWanted(entity, request.RequiredTypeMask, request.IgnoreEntityId)) {
            return;
        }
        const engine::Vector3 way = entity.WorldPosition - request.OriginWorldPosition;
        const float distanceSq = way.x * way.x + way.z * way.z;
        if (distanceSq > request.MaxDistance * request.MaxDistance) {
            return;
        }
        Insert({entity.Id, entity.WorldPosition, distanceSq}, hits, std::min(count, hits.size()));
        // Counts those without room too: 5 matches with room for 2 return 5, and the hits hold the
        // nearest two.
        ++count;
    };
    const GridCell center = request.OriginGridPosition;
    // Radius 1 covers 9 cells, which surely hold only what is within 20 m of the origin; a greater
    // MaxDistance needs a greater radius. A negative radius visits nothing and returns 0.
    for (int x = center.x - request.MaxRadius; x <= center.x + request.MaxRadius; ++x) {
        for (int y = center.y - request.MaxRadius; y <= center.y + request.MaxRadius; ++y) {
            VisitCell({x, y}, collect);
        }
    }
    return static_cast<int>(count);
}

} // namespace foundation
