#include "game/foundation/Registration.h"
#include "game/career/player/PlayerData.h"

namespace career {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(PlayerData::AnnounceStandIn)},
};

} // namespace career
