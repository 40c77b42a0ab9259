#include "game/foundation/Registration.h"
#include "game/garage/GarageInfo.h"

namespace garage {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(GarageInfo::AnnounceStandIn)},
};

} // namespace garage
