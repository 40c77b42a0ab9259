/*
 * Hands the static reset of EnvironmentDirector to the registration as its single step.
 */
#include "game/foundation/Registration.h"
#include "game/weather/EnvironmentDirector.h"

namespace weather {

extern const foundation::Registration registration = {.atRegistration = {STEP(EnvironmentDirector::ResetStatics)}};

} // namespace weather
