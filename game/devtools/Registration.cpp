#include "game/foundation/Registration.h"
#include "game/devtools/route/RouteScene.h"

namespace devtools {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterRouteScene)},
};

} // namespace devtools
