#pragma once
// MergedGraphPathfinder: the cheapest way over the merged graph. Costs are metres, times the factors of the tags.

#include "game/traffic/graph/IPathQueryService.h"

namespace traffic {

class MergedGraphPathfinder {
public:
    // The start's own tags don't matter: an agent may leave the place where it stands.
    static bool TryFindPath(const IPathSystem& graph, int startId, int goalId, std::vector<RoutePathStep>& into,
                            const RouteOptions& options = {});
};

} // namespace traffic
