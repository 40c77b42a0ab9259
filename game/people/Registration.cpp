#include "game/foundation/Registration.h"
#include "game/people/PeopleScene.h"
#include "game/people/StandScene.h"
#include "game/people/boarding/BusInterior.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/people/street/Pedestrian.h"

namespace people {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterPassengerTemplates), STEP(FitPlayerBuses), STEP(RegisterScene),
                       STEP(RegisterStandScene), STEP(RegisterPedestrians)}};

} // namespace people
