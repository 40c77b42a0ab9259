#pragma once
// IGridEntity: what others can find in the grid: pedestrians, places that they visit, vehicles, the player's bus.

#include "engine/core/Enum.h"
#include "game/foundation/grid/GridMath.h"

namespace foundation {

// Bits, so that a query can ask for several kinds.
GAME_ENUM(GridEntityType, int, None = 0, Player = 1, Pedestrian = 2, Waypoint = 4, Vehicle = 8, Interactable = 16,
          Pickup = 32, Memerable = 64)

constexpr GridEntityType operator|(GridEntityType a, GridEntityType b) {
    return static_cast<GridEntityType>(static_cast<int>(a) | static_cast<int>(b));
}

constexpr bool HasAnyOf(GridEntityType type, GridEntityType wanted) {
    return (static_cast<int>(type) & static_cast<int>(wanted)) != 0;
}

GAME_ENUM(GridMobilityType, std::uint8_t, Static, Dynamic)

class IGridEntity {
public:
    // The instance id of the thing; unique in the grid.
    virtual int GetEntityId() const = 0;
    virtual GridEntityType GetEntityType() const = 0;
    virtual GridMobilityType GetMobilityType() const = 0;
    virtual engine::Vector3 GetWorldPosition() const = 0;

    // It has entered another cell.
    virtual void OnGridPositionChanged(GridCell cell) = 0;

protected:
    ~IGridEntity() = default;
};

} // namespace foundation
