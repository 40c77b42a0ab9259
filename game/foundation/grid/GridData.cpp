/*
 * Keeps the one shared grid and answers questions about it. Each entity has one row number, which
 * is its index in both the table and the list of references, while a map leads from its id to that
 * row; adding and removing change all three together. Cells and positions are brought up to date
 * separately: the update of moving entities files them under new cells, and the first scheduled
 * query of a frame copies their positions. The queries then read the table from several threads,
 * so nothing may change it until they return.
 */
#include "game/foundation/grid/GridData.h"

#include "engine/core/Time.h"
#include "engine/core/Workers.h"

#include <stdexcept>
#include <utility>

namespace foundation {

using engine::Ref;

GridData& GridData::GetInstance() {
    if (!_instance) {
        _instance = std::make_unique<GridData>();
    }
    return *_instance;
}

// --- Who is there ---

void GridData::RegisterEntity(Ref<IGridEntity> entity) {
    if (!entity) {
        return;
    }
    GridData& grid = GetInstance();
    const auto known = grid._rowById.find(entity->GetEntityId());
    if (known == grid._rowById.end()) {
        grid.Add(entity);
    } else if (grid._entities[known->second] == entity) {
        grid.UpdateCell(known->second);
    } else {
        grid.Remove(known->second);
        grid.Add(entity);
    }
}

void GridData::UnregisterEntity(Ref<IGridEntity> entity) {
    // Leaving doesn't go through GetInstance, so an entity that says goodbye after Dispose doesn't
    // bring a new grid into being.
    if (!entity || !_instance) {
        return;
    }
    const auto known = _instance->_rowById.find(entity->GetEntityId());
    if (known != _instance->_rowById.end() && _instance->_entities[known->second] == entity) {
        _instance->Remove(known->second);
    }
}

void GridData::Add(const Ref<IGridEntity>& entity) {
    const engine::Vector3 position = entity->GetWorldPosition();
    const GridCell cell = WorldToGridPosition(position);
    // The table hands out its last row, and the push below puts the reference at that same index.
    // The entity is told of its cell at the very end, when the row, the reference and the id
    // agree, since its answer may call back into the grid.
    _rowById[entity->GetEntityId()] = _table.Add({entity->GetEntityId(), entity->GetEntityType(), cell, position});
    _entities.push_back(entity);
    entity->OnGridPositionChanged(cell);
}

// The last row fills the gap, so its id must be pointed to the new place. With rows 0 to 3,
// removing 1 moves row 3 to 1 and maps its id to 1; removing 3 leaves nothing to point anew. The
// leaving id is read first, because the table then overwrites or drops that row.
void GridData::Remove(int row) {
    _rowById.erase(_table.GetRow(row).Id);
    _table.Remove(row);
    _entities[row] = _entities.back();
    _entities.pop_back();
    if (row < _table.GetCount()) {
        _rowById[_table.GetRow(row).Id] = row;
    }
}

std::vector<Ref<IGridEntity>> GridData::TryGetGridEntitiesAtPosition(GridCell cell) {
    std::vector<Entity> found;
    if (_instance) {
        const std::vector<int> rows = _instance->_table.FindRowsIn(cell);
        found.reserve(rows.size());
        for (const int row : rows) {
            found.push_back(_instance->_entities[row]);
        }
    }
    return found;
}

Ref<IGridEntity> GridData::TryGetEntityById(int entityId) {
    if (!_instance) {
        return nullptr;
    }
    const auto known = _instance->_rowById.find(entityId);
    return known == _instance->_rowById.end() ? nullptr : _instance->_entities[known->second];
}

// --- Moving ---

void GridData::TickAutoUpdate() {
    GridData& grid = GetInstance();
    // The exchange stores the present frame and returns the one before it, so a second call in the
    // same frame finds them equal and does nothing.
    if (std::exchange(grid._lastAutoUpdateFrame, engine::Time::GetFrameCount()) != engine::Time::GetFrameCount()) {
        UpdateDynamicEntities();
    }
}

void GridData::UpdateDynamicEntities() {
    GridData& grid = GetInstance();
    // Backwards: entities may come and go when they are told of their new cell.
    for (int row = grid._table.GetCount() - 1; row >= 0; --row) {
        // One notification may remove several entities, which can leave this row number beyond the
        // end.
        if (row >= grid._table.GetCount()) {
            continue;
        }
        const Entity entity = grid._entities[row];
        if (!entity) {
            grid.Remove(row); // destroyed without saying goodbye
        } else if (entity->GetMobilityType() == GridMobilityType::Dynamic) {
            grid.UpdateCell(row);
        }
    }
}

void GridData::UpdateCell(int row) {
    const Entity entity = _entities[row];
    const GridCell cell = WorldToGridPosition(entity->GetWorldPosition());
    // Only the cell changes here; the position that queries measure from waits for
    // RefreshPositions.
    if (cell != _table.GetRow(row).GridPosition) {
        _table.MoveTo(row, cell);
        entity->OnGridPositionChanged(cell);
    }
}

void GridData::RefreshPositions() {
    if (std::exchange(_lastPositionRefreshFrame, engine::Time::GetFrameCount()) == engine::Time::GetFrameCount()) {
        return;
    }
    // Backwards, so that the row which Remove moves into a gap has been refreshed already.
    for (int row = _table.GetCount() - 1; row >= 0; --row) {
        if (_entities[row]) {
            _table.SetPosition(row, _entities[row]->GetWorldPosition());
        } else {
            Remove(row);
        }
    }
}

// --- Queries ---

void GridData::ScheduleNearestEntityQueries(std::span<const NearestEntityQueryRequest> requests,
                                            std::span<NearestEntityQueryResult> results) {
    if (results.size() < requests.size()) {
        throw std::invalid_argument("Results array length must be >= requests length.");
    }
    GridData& grid = GetInstance();
    grid.RefreshPositions();
    engine::ParallelFor(requests.size(), 32, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            results[i] = grid._table.FindNearest(requests[i]);
        }
    });
}

void GridData::ScheduleNearbyEntityQueries(std::span<const NearbyEntitiesRequest> requests,
                                           std::span<NearbyEntityHit> hits, std::span<int> counts, int k) {
    // A negative k counts as 0: no room for hits is needed, and only the counts are filled in.
    const std::size_t room = static_cast<std::size_t>(std::max(k, 0));
    if (hits.size() < requests.size() * room) {
        throw std::invalid_argument("hits length must be >= requests length * k");
    }
    if (counts.size() < requests.size()) {
        throw std::invalid_argument("counts length must be >= requests length");
    }
    GridData& grid = GetInstance();
    grid.RefreshPositions();
    engine::ParallelFor(requests.size(), 16, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            // Each request writes to its own stretch, so the threads need no lock: with k = 4,
            // request 2 owns hits 8 to 11.
            counts[i] = grid._table.FindNearby(requests[i], hits.subspan(i * room, room));
        }
    });
}

} // namespace foundation
