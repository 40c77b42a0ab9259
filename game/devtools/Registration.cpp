#include "game/foundation/Registration.h"

namespace devtools {

extern const foundation::Registration registration = {};

} // namespace devtools
