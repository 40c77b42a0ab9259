#include "game/foundation/Registration.h"

namespace ai_vehicles {

extern const foundation::Registration registration = {};

} // namespace ai_vehicles
