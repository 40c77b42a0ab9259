#include "game/foundation/Registration.h"
#include "game/people/PeopleScene.h"

namespace people {

extern const foundation::Registration registration = {.atRegistration = {STEP(RegisterScene)}};

} // namespace people
