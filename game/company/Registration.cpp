#include "game/foundation/Registration.h"
#include "game/company/HeadQuartersSaveData.h"

namespace company {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(HeadQuartersSaveData::AnnounceStandIn)},
};

} // namespace company
