#include "game/foundation/Registration.h"
#include "game/liveops/reminders/LocalNotificationManager.h"

namespace liveops {

extern const foundation::Registration registration = {
    .beforeFirstScene = {STEP(LocalNotificationManager::Initialize)},
};

} // namespace liveops
