#include "game/foundation/Registration.h"

namespace traffic {

extern const foundation::Registration registration = {};

} // namespace traffic
