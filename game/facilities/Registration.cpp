#include "game/foundation/Registration.h"

namespace facilities {

extern const foundation::Registration registration = {};

} // namespace facilities
