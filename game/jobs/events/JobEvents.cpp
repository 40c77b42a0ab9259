/*
 * Supplies the code behind the job board's three event channels, through a shared macro.
 */
#include "game/jobs/events/JobEvents.h"

namespace jobs {

GAME_EVENT_CHANNEL_CODE(JobSelectionEvent, JobSelectionEventListener)
GAME_EVENT_CHANNEL_CODE(TakeJobEvent, TakeJobEventListener)
GAME_EVENT_CHANNEL_CODE(TruckUnavailableEvent, TruckUnavailableEventListener)

} // namespace jobs
