#pragma once
// GridData: the things of the ride that others look for, by the cell in which they are. Made at first use, and let go
// with the ride.
//
//   GridData::TickAutoUpdate();                               // whoever asks each frame follows what moves first
//   GridData::ScheduleNearestEntityQueries(requests, results);
//
// Many questions are answered at once, on all cores.

#include "engine/core/Object.h"
#include "game/foundation/grid/GridTable.h"

#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

namespace foundation {

class GridData {
    using Entity = engine::Ref<IGridEntity>;

public:
    static bool HasInstance() { return _instance != nullptr; }
    static void Dispose() { _instance.reset(); }

    static GridCell WorldToGridPosition(engine::Vector3 position) {
        return GridMath::WorldToGrid(position, GridTable::cellSize);
    }

    // Takes the place of another one with the same id, whose leaving then changes nothing. None is ignored.
    static void RegisterEntity(Entity entity);
    static void UnregisterEntity(Entity entity);

    // Puts what has moved into its new cell; the first only once a frame, however often it is called.
    static void TickAutoUpdate();
    static void UpdateDynamicEntities();

    static std::vector<Entity> TryGetGridEntitiesAtPosition(GridCell cell); // empty when the cell is
    static Entity TryGetEntityById(int entityId);                           // none when there is no such entity

    // Both have answered when they return. Where things are is read once a frame, by the first of them. They throw
    // std::invalid_argument when there is too little room for the answers.
    static void ScheduleNearestEntityQueries(std::span<const NearestEntityQueryRequest> requests,
                                             std::span<NearestEntityQueryResult> results);
    // Up to `k` hits for each request, by distance, from place request x k on; and how many there are in all.
    static void ScheduleNearbyEntityQueries(std::span<const NearbyEntitiesRequest> requests,
                                            std::span<NearbyEntityHit> hits, std::span<int> counts, int k);

private:
    static GridData& GetInstance();

    void Add(const Entity& entity);
    void Remove(int row);
    void UpdateCell(int row);
    void RefreshPositions();

    GridTable _table;
    std::vector<Entity> _entities; // by row
    std::unordered_map<int, int> _rowById;
    std::int64_t _lastAutoUpdateFrame = -1;
    std::int64_t _lastPositionRefreshFrame = -1;

    static inline std::unique_ptr<GridData> _instance;
};

} // namespace foundation
