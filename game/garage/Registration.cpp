#include "game/foundation/Registration.h"
#include "game/garage/GarageCommands.h"
#include "game/garage/deals/BusDeals.h"

namespace garage {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AddGarageCommands), STEP(BusDeals::RegisterGifts)},
};

} // namespace garage
