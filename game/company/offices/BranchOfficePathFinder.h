#pragma once
// BranchOfficePathFinder: the shortest way over the map that leads only through cities in which the company has an
// office. Highways are open to everybody.
//
//   finder.Initialize();
//   const NodePath& way = finder.FindPath(salem, madurai); // the end alone when no such way leads there

#include "game/world/map/PathFinder.h"

namespace company {

class BranchOfficePathFinder : public engine::Component, public world::IPathFinderNodeInclusionCondition {
    COMPONENT(BranchOfficePathFinder, Component)

public:
    engine::Ref<world::PathFinder> pathFinder;
    FIELDS(pathFinder)

    void Initialize(); // with the offices as they were saved
    const world::NodePath& FindPath(engine::Ref<world::NodeItem> start, engine::Ref<world::NodeItem> end);

    // Asked for each place that a way would enter, and not for its start.
    bool CanAddNodeToPath(world::NodeItem& node) override;
};

} // namespace company
