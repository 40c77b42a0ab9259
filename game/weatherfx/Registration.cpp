#include "game/foundation/Registration.h"

namespace weatherfx {

extern const foundation::Registration registration = {};

} // namespace weatherfx
