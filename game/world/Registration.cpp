#include "game/foundation/Registration.h"

namespace world {

extern const foundation::Registration registration = {};

} // namespace world
