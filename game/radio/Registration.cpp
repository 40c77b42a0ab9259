#include "game/foundation/Registration.h"
#include "game/radio/RadioController.h"

namespace radio {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RadioController::AddConsoleCommands)},
};

} // namespace radio
