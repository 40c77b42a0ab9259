#include "game/foundation/Registration.h"
#include "game/garage/GarageCommands.h"

namespace garage {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AddGarageCommands)},
};

} // namespace garage
