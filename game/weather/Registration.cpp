#include "game/foundation/Registration.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/Rain.h"

namespace weather {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(EnvironmentDirector::ResetStatics), STEP(Rain::RegisterSound)}};

} // namespace weather
