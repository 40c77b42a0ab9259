#include "game/foundation/Registration.h"

namespace jobs {

extern const foundation::Registration registration = {};

} // namespace jobs
