/*
 * Names RegisterScene as the one step to run at registration.
 */
#include "game/foundation/Registration.h"
#include "game/square/SquareScene.h"

namespace square {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterScene)},
};

} // namespace square
