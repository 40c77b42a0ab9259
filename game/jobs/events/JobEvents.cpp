#include "game/jobs/events/JobEvents.h"

namespace jobs {

GAME_EVENT_CHANNEL_CODE(JobSelectionEvent, JobSelectionEventListener)
GAME_EVENT_CHANNEL_CODE(TakeJobEvent, TakeJobEventListener)

} // namespace jobs
