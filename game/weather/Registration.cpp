#include "game/foundation/Registration.h"

namespace weather {

extern const foundation::Registration registration = {};

} // namespace weather
