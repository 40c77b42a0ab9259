#include "game/foundation/Registration.h"
#include "game/weather/Rain.h"

namespace weather {

extern const foundation::Registration registration = {.atRegistration = {STEP(Rain::RegisterSound)}};

} // namespace weather
