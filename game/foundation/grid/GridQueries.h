#pragma once
// What the grid is asked, and what it answers.

#include "game/foundation/grid/IGridEntity.h"

#include <limits>

namespace foundation {

// What queries see of an entity.
struct GridEntityBurstData {
    int Id = 0;
    GridEntityType TypeMask = GridEntityType::None;
    GridCell GridPosition = {};
    engine::Vector3 WorldPosition = {};
};

// Asks for the entity nearest to a place, height included.
struct NearestEntityQueryRequest {
    int RequestEntityId = 0; // comes back with the answer
    engine::Vector3 OriginWorldPosition = {};
    GridCell OriginGridPosition = {};
    GridEntityType RequiredTypeMask = GridEntityType::None; // any of these; None takes all
    int MaxRadius = 0;                                      // in cells; below 0 finds nothing
    int IgnoreEntityId = -1;
};

struct NearestEntityQueryResult {
    int RequestEntityId = 0;
    int EntityId = -1;
    float DistanceSq = std::numeric_limits<float>::max();
    bool Found = false;
};

// Asks for those within a distance on the ground.
struct NearbyEntitiesRequest {
    engine::Vector3 OriginWorldPosition = {};
    GridCell OriginGridPosition = {};
    GridEntityType RequiredTypeMask = GridEntityType::None;
    int MaxRadius = 0;        // in cells
    float MaxDistance = 0.0f; // metres
    int IgnoreEntityId = -1;
};

struct NearbyEntityHit {
    int EntityId = 0;
    engine::Vector3 Position = {};
    float DistanceSq = 0.0f;
};

} // namespace foundation
