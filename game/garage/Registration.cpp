#include "game/foundation/Registration.h"

namespace garage {

extern const foundation::Registration registration = {};

} // namespace garage
