#include "game/foundation/Registration.h"
#include "game/jobs/quick/QuickJobGenerationSystem.h"

using foundation::CallOnRaise;
using foundation::GameEventSO;

namespace jobs {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(QuickJobGenerationSystem::AnnounceStandIn)},
    .channels = {CallOnRaise<GameEventSO, &QuickJobGenerationSystem::RefreshQuickJobs>("Events/Menu/RefreshQuickJobs")},
};

} // namespace jobs
