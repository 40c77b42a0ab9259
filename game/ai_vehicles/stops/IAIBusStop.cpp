/*
 * Loads the set of bus stops and raises its events after a change, only if membership really
 * changed: a repeated Add or Remove stays silent, and listeners find the set already up to date.
 */
#include "game/ai_vehicles/stops/IAIBusStop.h"

#include "engine/assets/Resources.h"

namespace ai_vehicles {

DATA_ASSET_CODE(AIBusStopContainer)

engine::Ref<AIBusStopContainer> AIBusStopContainer::Load() {
    return engine::Resources::Load<AIBusStopContainer>("Traffic/BusStops");
}

bool AIBusStopContainer::Add(Stop stop) {
    const bool isNew = RuntimeSet::Add(stop);
    if (isNew) {
        onStopAdded.Raise(stop);
    }
    return isNew;
}

bool AIBusStopContainer::Remove(Stop stop) {
    const bool wasThere = RuntimeSet::Remove(stop);
    if (wasThere) {
        onStopRemoved.Raise(stop);
    }
    return wasThere;
}

} // namespace ai_vehicles
