/*
 * Names RegisterScenes as the step that this part runs at registration.
 */
#include "game/foundation/Registration.h"
#include "game/street/StreetScene.h"

namespace street {

// Without extern a const object here would be visible in this source file alone.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterScenes)},
};

} // namespace street
