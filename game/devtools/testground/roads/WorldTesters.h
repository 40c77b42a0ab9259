#pragma once
// Tiles, ways and the grid of neighbours without a ride.

#include "engine/scene/Routine.h"
#include "game/foundation/grid/SpatialGridManager.h"
#include "game/world/map/PathFinder.h"
#include "game/world/routes/CuratedTerrainGeneration.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"

namespace devtools {

// Lays all tiles of a route that was made by hand, one after the other.
class CuratedTerrainGenerationTester : public engine::Component {
    COMPONENT(CuratedTerrainGenerationTester, Component)

public:
    using RequiredComponents = engine::ComponentList<world::RouteGenTerrainLoader>;

    engine::Ref<world::CuratedTerrainGenerationSO> curatedTerrainGenerationSO;
    FIELDS(curatedTerrainGenerationSO)

    void Curate(); // plans the route anew
    static void CurateAll();

private:
    engine::Routine WhenStarted();
};

// Something in the grid, whose neighbours are told of it.
class AITestController : public engine::Component {
    COMPONENT(AITestController, Component)

public:
    using RequiredComponents = engine::ComponentList<foundation::SpatialGridManager>;

    engine::Ref<foundation::GridClient> _target;
    FIELDS(_target)

    void DeleteTarget();
    void AddNewTarget(); // again, after it was taken out

private:
    void WhenStarted();
    void EachFrame();
};

} // namespace devtools
