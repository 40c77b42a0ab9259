/*
 * Lists what the jobs module hands to the foundation layer: setup steps, and event channels each
 * tied to the function that answers it.
 */
#include "game/foundation/Registration.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/jobs/AmenitiesSO.h"
#include "game/jobs/contracts/ContractJobGenerationSystem.h"
#include "game/jobs/generation/JobWays.h"
#include "game/jobs/generation/RideForecast.h"
#include "game/jobs/quick/QuickJobGenerationSystem.h"
#include "game/jobs/requirements/JobRequirementController.h"

using foundation::CallOnRaise;
using foundation::GameEventSO;

namespace jobs {

// A const object at namespace scope is private to its source file by default; extern lets others
// link to it. Handlers are template arguments, so the compiler checks them, but the channel paths
// are plain text: a renamed channel asset has to be changed here by hand. The first template
// argument is the channel's type.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(QuickJobGenerationSystem::AddCommands), STEP(JobRequirementController::AddCommands),
                       STEP(JobWays::AddCommands), STEP(AddForecastCommand), STEP(AmenitiesSO::AddCommands)},
    .channels =
        {CallOnRaise<GameEventSO, &QuickJobGenerationSystem::RefreshQuickJobs>("Events/Menu/RefreshQuickJobs"),
         CallOnRaise<GameEventSO, &ContractJobGenerationSystem::RefreshFreightMarket>("Events/Menu/RefreshContracts"),
         CallOnRaise<GameEventSO, &ContractJobGenerationSystem::RegenerateWholeBoard>("Events/Menu/RenewContracts"),
         CallOnRaise<foundation::GameEvent_StateID, &ContractJobGenerationSystem::WidenBoard>(
             "Events/Menu/WidenContracts"),
         CallOnRaise<foundation::GameEvent_XPAddEvent, &ContractJobGenerationSystem::OnLevelUp>(
             "Events/Career/LevelUp"),
         CallOnRaise<GameEventSO, &ContractJobGenerationSystem::RemoveFreightJob>("Events/Menu/RemoveContract")},
};

} // namespace jobs
