#include "game/world/roads/RoadSetConnector.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/world/streaming/TerrainRoot.h"

#include <algorithm>

namespace world {

using engine::Ref;
using foundation::GameDebug;

COMPONENT_CODE(RoadSetConnector)

void RoadSetConnector::AddRoadSet(RoadSetData& roadSet) {
    if (std::ranges::find(_activeRoadSetDatas, Ref<RoadSetData>(&roadSet)) != _activeRoadSetDatas.end()) {
        GameDebug::LogError(
            "[RoadSetConnector/ActivateRoadSetData]:This road setdata is already present in the active list", this);
        return;
    }
    _activeRoadSetDatas.emplace_back(&roadSet);
    roadSet.InitializeReferences();
}

void RoadSetConnector::RemoveRoadSet(RoadSetData& roadSet) {
    if (_activeRoadSetDatas.empty()) {
        GameDebug::LogError("[RoadSetConnector/RemoveRoadSet]:Cannot remove the active road set as the count is zero "
                            "in the list!",
                            this);
    } else if (std::erase(_activeRoadSetDatas, Ref<RoadSetData>(&roadSet)) == 0) {
        GameDebug::LogError(
            "[RoadSetConnector/DeactivateRoadSetData]:This road setdata is not present in the active list", this);
    }
    std::erase(_activeRoadSetDatas, nullptr); // destroyed elsewhere
}

Ref<RoadSetData> RoadSetConnector::TryGetActiveRoadSetFor(std::string_view generatedTerrainID) const {
    const auto found = std::ranges::find_if(_activeRoadSetDatas, [&](const Ref<RoadSetData>& roadSet) {
        const Ref<TerrainIDMarker> marker = roadSet ? roadSet->GetComponent<TerrainIDMarker>() : nullptr;
        return marker && marker->generatedTerrainID == generatedTerrainID;
    });
    return found == _activeRoadSetDatas.end() ? nullptr : *found;
}

} // namespace world
