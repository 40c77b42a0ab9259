#include "game/foundation/Registration.h"

namespace radio {

extern const foundation::Registration registration = {};

} // namespace radio
