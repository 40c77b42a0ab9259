#pragma once
// Channels by which the job board tells others in the menu what the player does there.

#include "game/foundation/events/GameEventChannels.h"
#include "game/jobs/records/JobLevelData.h"

namespace jobs {

struct JobSelectionArg {
    world::TerrainID sourceId = world::TerrainID::None;
    world::TerrainID destination = world::TerrainID::None;
    float distance = 0.0f; // metres
};

GAME_ENUM(TruckAvailabilityState, int, UsedByEmployee, HealthIsLow)

// A ticket was chosen: "Events/Jobs/Selected".
GAME_EVENT_CHANNEL(JobSelectionEvent, JobSelectionEventListener, JobSelectionArg)
// A contract was taken: "Events/Jobs/Taken".
GAME_EVENT_CHANNEL(TakeJobEvent, TakeJobEventListener, JobLevelData)
// A bus can't be had now: "Events/Jobs/BusUnavailable".
GAME_EVENT_CHANNEL(TruckUnavailableEvent, TruckUnavailableEventListener, TruckAvailabilityState)

} // namespace jobs
