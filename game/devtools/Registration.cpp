/*
 * Gathers the set-up steps of the developer tools in one constant: console commands and test
 * scenes are added at registration, and the performance monitor is started after the first scene.
 * The work itself is done by the functions named in the steps.
 */
#include "game/foundation/Registration.h"
#include "game/devtools/analyzer/PerfMonitor.h"
#include "game/devtools/bundles/BundlesScene.h"
#include "game/devtools/buses/BusesScene.h"
#include "game/devtools/buses/YardPart.h"
#include "game/devtools/demo/DemoScene.h"
#include "game/devtools/gallery/Gallery.h"
#include "game/devtools/gallery/RewardGallery.h"
#include "game/devtools/people/PeopleTests.h"
#include "game/devtools/proving/ProvingScene.h"
#include "game/devtools/route/DrivingRecord.h"
#include "game/devtools/route/PlaceVisit.h"
#include "game/devtools/route/RideCommands.h"
#include "game/devtools/route/RideStarts.h"
#include "game/devtools/route/RideTrace.h"
#include "game/devtools/route/RouteScene.h"
#include "game/devtools/sounds/SoundTour.h"
#include "game/devtools/square/SquareScene.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testlab/CareerLoop.h"
#include "game/devtools/testlab/RideSteps.h"
#include "game/devtools/testlab/TestLabGameLoop.h"

namespace devtools {

// Without `extern` a constant at namespace scope would be private to this file and could not be
// linked from elsewhere. The performance monitor appears in both lists: its commands are added at
// registration, its Bootstrap waits for the first scene. The designated initialisers must keep the
// order in which the struct declares its fields.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBusesScene),    STEP(AddYardPartCommand),    STEP(RegisterRouteScene),
                       STEP(AddRideCommands),       STEP(AddRideStartCommands),  STEP(AddDrivingRecordCommand),
                       STEP(AddPlaceVisitCommands), STEP(AddTestLabCommand),     STEP(AddCareerCommand),
                       STEP(AddBoardCommand),       STEP(RegisterGallery),       STEP(RegisterRewardGallery),
                       STEP(RegisterDemo),          STEP(AddSoundCommands),      STEP(RegisterProvingScene),
                       STEP(RegisterBundlesScene),  STEP(RegisterSquareScene),   STEP(PerfMonitor::AddConsoleCommands),
                       STEP(TestGround::Register),  STEP(AddPeopleTestCommands), STEP(AddRideTraceCommand)},
    .afterFirstScene = {STEP(PerfMonitor::Bootstrap)},
};

} // namespace devtools
