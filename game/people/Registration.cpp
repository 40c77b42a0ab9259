#include "game/foundation/Registration.h"

namespace people {

extern const foundation::Registration registration = {};

} // namespace people
