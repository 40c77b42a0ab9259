#include "game/foundation/Registration.h"
#include "game/people/PeopleScene.h"
#include "game/people/StandScene.h"
#include "game/people/animals/CowManager.h"
#include "game/people/boarding/BusInterior.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/people/places/LandmarkPeople.h"
#include "game/people/places/PlayerPositionGrid.h"
#include "game/people/street/PedBlackboard.h"
#include "game/people/street/PedConversationBoard.h"
#include "game/people/street/PedestrianTemplates.h"
#include "game/people/street/StreetPlaces.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/people/voices/ScenarioTrigger.h"

namespace people {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(PedBlackboard::ResetStatics), STEP(PedConversationBoard::ResetStatics),
                       STEP(PedVoiceBudget::ResetStatics), STEP(UtilityPedestrian::ResetGuardianStatics),
                       STEP(RegisterPassengerTemplates), STEP(FitPlayerBuses), STEP(PlayerPositionGrid::FitPlayerBuses),
                       STEP(RegisterScene), STEP(RegisterStandScene), STEP(RegisterPedestrians),
                       STEP(StreetPlaces::Register), STEP(LandmarkPeople::Register), STEP(CowManager::Register),
                       STEP(ScenarioTrigger::Register)}};

} // namespace people
