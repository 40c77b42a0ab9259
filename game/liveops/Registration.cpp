#include "game/foundation/Registration.h"
#include "engine/assets/Resources.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/liveops/experiments/ExperimentReports.h"
#include "game/liveops/facts/Requirements.h"
#include "game/liveops/reminders/LocalNotificationManager.h"
#include "game/liveops/segments/PlayerSegments.h"
#include "game/liveops/stats/PlayerStats.h"

namespace liveops {

static void CountLevelUps() {
    engine::Resources::Load<foundation::GameEvent_XPAddEvent>("Events/Career/LevelUp")
        ->AddListenerResponse([](const auto&) { PlayerStats::RecordLevelUp(); });
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(PlayerStats::ResetStatics), STEP(PlayerSegments::ResetStatics),
                       STEP(ExperimentReports::Listen), STEP(Requirements::AddConsoleCommands)},
    .beforeFirstScene = {STEP(CountLevelUps), STEP(LocalNotificationManager::Initialize)},
};

} // namespace liveops
