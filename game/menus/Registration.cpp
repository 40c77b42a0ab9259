#include "game/foundation/Registration.h"

namespace menus {

extern const foundation::Registration registration = {};

} // namespace menus
