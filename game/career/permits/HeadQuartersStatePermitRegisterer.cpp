/*
 * Finds the state that contains the headquarters in _regionSO, has StatePermitData grant and save
 * its permit, then reports the grant to analytics. Without a region table or a matching state it
 * leaves before anything is changed.
 */
#include "game/career/permits/HeadQuartersStatePermitRegisterer.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/permits/StatePermitData.h"
#include "game/foundation/logging/GameDebug.h"

namespace career {

COMPONENT_CODE(HeadQuartersStatePermitRegisterer)

void HeadQuartersStatePermitRegisterer::RegisterHeadQuarters(world::TerrainID headquarters, int playerLevel) {
    if (!_regionSO) {
        foundation::GameDebug::LogError("[HeadQuartersStatePermitRegisterer/RegisterHeadQuarters]: The references for "
                                        "routeinfo or region so is not set!",
                                        this);
        return;
    }
    const world::State* state = nullptr;
    if (!_regionSO->TryGetState(static_cast<int>(headquarters), state)) { // cities have the same number as places
        return;
    }
    const auto stateID = static_cast<world::StateID>(state->stateID);
    StatePermitData::GrantPermit(stateID);
    // Reported at each call that gets here, even if the state was already bought, because
    // GrantPermit returns nothing that tells the two apart.
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"BuyItems", "BuyState", std::string(engine::ToText(stateID)),
                                         "Master_" + std::to_string(playerLevel), "HeadQuarters"}));
}

} // namespace career
