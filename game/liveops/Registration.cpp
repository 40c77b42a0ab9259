#include "game/foundation/Registration.h"

namespace liveops {

extern const foundation::Registration registration = {};

} // namespace liveops
