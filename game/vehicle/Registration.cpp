#include "game/foundation/Registration.h"
#include "game/vehicle/BusSounds.h"
#include "game/vehicle/sounds/AudioManager.h"

namespace vehicle {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBusSounds), STEP(AudioManager::RegisterMixes)},
};

} // namespace vehicle
