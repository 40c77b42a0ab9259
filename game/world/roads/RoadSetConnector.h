#pragma once
// RoadSetConnector: the road sets of all loaded tiles. Their lanes find each other by themselves, in the traffic's
// graph.

#include "game/world/map/TerrainItem.h"
#include "game/world/roads/RoadSetData.h"

#include <string_view>
#include <vector>

namespace world {

class RoadSetConnector : public engine::Component {
    COMPONENT(RoadSetConnector, Component)

public:
    void AddRoadSet(RoadSetData& roadSet);
    void RemoveRoadSet(RoadSetData& roadSet);

    const std::vector<engine::Ref<RoadSetData>>& GetActiveRoadSetDatas() const { return _activeRoadSetDatas; }
    // None when the tile isn't loaded.
    engine::Ref<RoadSetData> TryGetActiveRoadSetFor(std::string_view generatedTerrainID) const;

private:
    std::vector<engine::Ref<RoadSetData>> _activeRoadSetDatas; // in the order in which they came
};

} // namespace world
