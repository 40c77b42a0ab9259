#pragma once
// RoadSetConnector: the road sets of all loaded tiles, and who is told when two of them lie side by side.

#include "game/world/map/TerrainItem.h"
#include "game/world/roads/RoadSetData.h"

#include <string_view>
#include <vector>

namespace world {

class IRoadsConnectorResolver {
public:
    virtual bool CanConnect(RoadSetData& active, RoadSetData& added) = 0;

protected:
    ~IRoadsConnectorResolver() = default;
};

class RoadSetConnector : public engine::Component {
    COMPONENT(RoadSetConnector, Component)

public:
    void SetConnectorResolver(engine::Ref<IRoadsConnectorResolver> resolver) { _roadsConnectorResolver = resolver; }

    // Each neighbour that is active already is offered to the resolver first.
    void AddRoadSet(RoadSetData& roadSet);
    void AddRoadSetDataOnly(RoadSetData& roadSet);
    void RemoveRoadSet(RoadSetData& roadSet);

    const std::vector<engine::Ref<RoadSetData>>& GetActiveRoadSetDatas() const { return _activeRoadSetDatas; }
    // None when the tile isn't loaded.
    engine::Ref<RoadSetData> TryGetActiveRoadSetFor(std::string_view generatedTerrainID) const;

private:
    std::vector<engine::Ref<RoadSetData>> _activeRoadSetDatas; // in the order in which they came
    engine::Ref<IRoadsConnectorResolver> _roadsConnectorResolver;
};

} // namespace world
