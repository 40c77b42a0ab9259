#include "game/foundation/Registration.h"
#include "game/older/cameras/ProvingCameras.h"
#include "game/older/people/PlainPedestrians.h"
#include "game/older/roads/OlderRoadsScene.h"
#include "game/older/screens/OlderScreens.h"

// What newer versions have replaced, kept to be looked at. It may use the whole game, and nothing in the game uses it.
namespace older {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterOlderScreens), STEP(AddProvingCameras), STEP(RegisterOlderRoadsScene),
                       STEP(AddPlainPedestrians)},
};

} // namespace older
